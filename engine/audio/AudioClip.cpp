#include "engine/audio/AudioClip.h"

#include <sndfile.h>

#include <algorithm>
#include <cstring>

#include "engine/asset/AssetKinds.h"
#include "engine/base/Log.h"

namespace engine {
namespace {

/// In seconds. A longer sound is read on a thread of its own, so that nothing waits for it.
constexpr float LongSound = 10;

/// Lets the library read from memory.
struct MemoryFile {
    std::string_view bytes;
    sf_count_t place = 0;

    static MemoryFile& Of(void* file) { return *static_cast<MemoryFile*>(file); }
    static sf_count_t Size(void* file) { return static_cast<sf_count_t>(Of(file).bytes.size()); }
    static sf_count_t Tell(void* file) { return Of(file).place; }
    static sf_count_t Seek(sf_count_t offset, int from, void* file) {
        const sf_count_t start = from == SEEK_SET ? 0 : from == SEEK_CUR ? Tell(file) : Size(file);
        return Of(file).place = std::clamp<sf_count_t>(start + offset, 0, Size(file));
    }
    static sf_count_t Read(void* target, sf_count_t count, void* file) {
        count = std::min(count, Size(file) - Tell(file));
        std::memcpy(target, Of(file).bytes.data() + Tell(file), static_cast<std::size_t>(count));
        Of(file).place += count;
        return count;
    }
};

/// A WAV file says how long it is; the library plays what is there without a word.
bool IsCutWave(std::string_view bytes) {
    if (!bytes.starts_with("RIFF") || bytes.size() < 8) return false;
    std::uint32_t size;
    std::memcpy(&size, bytes.data() + 4, sizeof size);
    // Recorders that write as they go leave the largest number there, others leave out the padding byte at the end.
    return size != 0xFFFFFFFF && bytes.size() + 1 < std::uint64_t{size} + 8;
}

struct SoundFile {
    explicit SoundFile(std::string_view bytes) : memory{bytes} {
        SF_VIRTUAL_IO access{MemoryFile::Size, MemoryFile::Seek, MemoryFile::Read, nullptr, MemoryFile::Tell};
        sound = sf_open_virtual(&access, SFM_READ, &info, &memory);
    }
    ~SoundFile() {
        if (sound) sf_close(sound);
    }
    SoundFile(const SoundFile&) = delete;

    MemoryFile memory;
    SF_INFO info{};
    SNDFILE* sound;
};

/// Empty, after one log line, when something is wrong with it.
AudioClip::SampleList ReadSamples(std::string_view bytes, const std::string& name, const std::atomic<bool>& stop) {
    const SoundFile file(bytes);
    const auto fail = [&](const std::string& fault) {
        LogError(name + ": " + fault);
        return AudioClip::SampleList();
    };
    if (!file.sound) return fail(sf_strerror(nullptr));
    if (file.info.channels > 2) return fail("a sound has one or two channels");

    sf_command(file.sound, SFC_SET_CLIPPING, nullptr, SF_TRUE);
    AudioClip::SampleList samples;
    AudioClip::SampleList piece(65536);
    // The length in the head is only a promise: memory grows with what is really there.
    while (const sf_count_t count =
               stop ? 0 : sf_read_short(file.sound, piece.data(), static_cast<sf_count_t>(piece.size())))
        samples.insert(samples.end(), piece.begin(), piece.begin() + count);
    // Some MP3 files name no length, and the library's guess is a little too long.
    const double promised = 0.98 * static_cast<double>(file.info.frames) * file.info.channels;
    const bool isShort = samples.empty() || static_cast<double>(samples.size()) < promised || IsCutWave(bytes);
    return isShort && !stop ? fail("the sound is cut short") : samples;
}

}  // namespace

AudioClip::AudioClip(int channels, int frequency, SampleList samples)
    : mChannels(channels), mFrequency(frequency), mLength(0), mSamples(std::move(samples)) {
    if (channels > 0 && frequency > 0)
        mLength = static_cast<float>(mSamples.size()) / static_cast<float>(channels * frequency);
}

AudioClip::AudioClip(int channels, int frequency, float length, Reader reader)
    : mChannels(channels), mFrequency(frequency), mLength(length) {
    mReading = std::async(std::launch::async, [this, reader = std::move(reader)] { return reader(mStop); });
}

AudioClip::~AudioClip() {
    mStop = true;
    if (mReading.valid()) mReading.wait();
}

bool AudioClip::IsReady() const {
    return !mReading.valid() || mReading.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

const AudioClip::SampleList& AudioClip::Samples() const {
    if (mReading.valid()) mSamples = mReading.get();
    if (mSamples.empty()) mLength = 0;
    return mSamples;
}

std::shared_ptr<AudioClip> ReadAudioClip(std::string_view bytes, const std::string& file) {
    const SF_INFO info = SoundFile(bytes).info;
    const auto length = static_cast<float>(static_cast<double>(info.frames) / std::max(info.samplerate, 1));
    if (length > LongSound && info.channels <= 2)
        return std::make_shared<AudioClip>(info.channels, info.samplerate, length,
                                           [bytes = std::string(bytes), file](const std::atomic<bool>& stop) {
                                               return ReadSamples(bytes, file, stop);
                                           });
    AudioClip::SampleList samples = ReadSamples(bytes, file, false);
    if (samples.empty()) return nullptr;
    return std::make_shared<AudioClip>(info.channels, info.samplerate, std::move(samples));
}

void RegisterAudioAssets(AssetKinds& kinds) {
    kinds.Add(typeid(AudioClip), {".mp3", ".ogg", ".wav"}, [](const AssetFile& file) -> PreparedAsset {
        const auto clip = ReadAudioClip(file.bytes, file.name);
        return {[clip](const AssetSource&) { return clip; }, {}};
    });
}

}  // namespace engine
