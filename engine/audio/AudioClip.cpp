#include "engine/audio/AudioClip.h"

#include <sndfile.h>

#include <algorithm>
#include <cstring>

#include "engine/asset/AssetKinds.h"
#include "engine/base/Log.h"

namespace engine {
namespace {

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
    return bytes.size() < std::uint64_t{size} + 8;
}

}  // namespace

float AudioClip::Length() const {
    if (mChannels <= 0 || mFrequency <= 0) return 0;
    return static_cast<float>(mSamples.size() / static_cast<std::size_t>(mChannels)) / static_cast<float>(mFrequency);
}

std::shared_ptr<AudioClip> ReadAudioClip(std::string_view bytes, const std::string& file) {
    SF_VIRTUAL_IO access{MemoryFile::Size, MemoryFile::Seek, MemoryFile::Read, nullptr, MemoryFile::Tell};
    MemoryFile memory{bytes};
    SF_INFO info{};
    const std::unique_ptr<SNDFILE, int (*)(SNDFILE*)> sound(sf_open_virtual(&access, SFM_READ, &info, &memory),
                                                            sf_close);
    const auto fail = [&](const std::string& fault) {
        LogError(file + ": " + fault);
        return nullptr;
    };
    if (!sound) return fail(sf_strerror(nullptr));
    if (info.channels > 2) return fail("a sound has one or two channels");

    sf_command(sound.get(), SFC_SET_CLIPPING, nullptr, SF_TRUE);
    std::vector<std::int16_t> samples;
    std::vector<std::int16_t> piece(65536);
    // The number of frames in the head is only a promise: memory grows with what is really there.
    while (const sf_count_t count = sf_read_short(sound.get(), piece.data(), static_cast<sf_count_t>(piece.size())))
        samples.insert(samples.end(), piece.begin(), piece.begin() + count);
    const auto frames = static_cast<sf_count_t>(samples.size()) / info.channels;
    if (frames == 0 || frames < info.frames || IsCutWave(bytes)) return fail("the sound is cut short");
    return std::make_shared<AudioClip>(info.channels, info.samplerate, std::move(samples));
}

void RegisterAudioAssets(AssetKinds& kinds) {
    kinds.Add(typeid(AudioClip), {".mp3", ".ogg", ".wav"},
              [](const AssetFile& file) { return ReadAudioClip(file.bytes, file.name); });
}

}  // namespace engine
