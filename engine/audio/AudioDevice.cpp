/*
 * Opens an OpenAL device and drives the sources that have joined its list, once a frame, from the
 * loop's Present phase. Update first replaces a lost device, then places the listener, lets
 * sources start or adjust themselves, renders if the output is silent, and last lets sources
 * notice their end. Silent output uses a loopback device, which makes samples only when Render
 * asks for them, so sounds last as long there as on a card. Sources reach the device through
 * Current(), which therefore has to stay set until Close has stopped them.
 */
#define AL_ALEXT_PROTOTYPES
#include "engine/audio/AudioDevice.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <algorithm>
#include <utility>

#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundStream.h"
#include "engine/base/Log.h"
#include "engine/object/Node.h"
#include "engine/run/Loop.h"

namespace engine {
namespace {

AudioDevice* current = nullptr;

/// The library's space is right-handed.
glm::vec3 Turned(glm::vec3 vector) {
    return {vector.x, vector.y, -vector.z};
}

}  // namespace

AudioDevice* AudioDevice::Current() {
    return current;
}

AudioDevice::AudioDevice(Loop& loop, Output output) {
    Open(output);
    current = this;
    // The callback captures nothing and looks the device up anew, so a loop that outlives the
    // device finds null and does nothing.
    loop.Add(Phase::Present, [] {
        if (current) current->Update();
    });
}

AudioDevice::~AudioDevice() {
    Close();
    current = nullptr;
}

void AudioDevice::Open(Output output) {
    if (output == Output::Speakers) {
        mDevice = alcOpenDevice(nullptr);
        if (!mDevice) LogWarning("There is no sound card: sounds play silently.");
    }
    // A missing card turns Speakers into silent output here. IsLost then reports false, so Update
    // does not try for a card again.
    mSilent = !mDevice;
    if (mSilent) mDevice = alcLoopbackOpenDeviceSOFT(nullptr);

    // The limiter and the head model would change the samples that are rendered silently.
    const ALCint exact[] = {ALC_FORMAT_CHANNELS_SOFT,
                            ALC_STEREO_SOFT,
                            ALC_FORMAT_TYPE_SOFT,
                            ALC_FLOAT_SOFT,
                            ALC_FREQUENCY,
                            Frequency,
                            ALC_HRTF_SOFT,
                            ALC_FALSE,
                            ALC_OUTPUT_LIMITER_SOFT,
                            ALC_FALSE,
                            0};
    mContext = mDevice ? alcCreateContext(mDevice, mSilent ? exact : nullptr) : nullptr;
    if (!mContext || !alcMakeContextCurrent(mContext))
        LogError("The sound library does not start: no sound will play.");
    // Sources say themselves how they fade with the distance.
    alDistanceModel(AL_NONE);
}

void AudioDevice::Close() {
    // Stop takes the source out of mSources, so the loop runs over a copy. It comes first because
    // releasing a voice needs the context that is destroyed below.
    for (const Ref<AudioSource> source : std::vector(mSources)) source->Stop();
    mBuffers.clear();
    alcMakeContextCurrent(nullptr);
    if (mContext) alcDestroyContext(std::exchange(mContext, nullptr));
    if (mDevice) alcCloseDevice(std::exchange(mDevice, nullptr));
}

bool AudioDevice::IsLost() const {
    ALCint isConnected = ALC_TRUE;
    if (!mSilent) alcGetIntegerv(mDevice, ALC_CONNECTED, 1, &isConnected);
    return !isConnected;
}

void AudioDevice::Replace() {
    // The copy outlives the list, which ReleaseVoice empties and GoOn fills again. ReleaseVoice
    // leaves a source's state alone, so Close finds nothing left to stop and GoOn still knows
    // whether the source was waiting, playing or paused.
    const std::vector<Ref<AudioSource>> sources = mSources;
    for (const Ref<AudioSource> source : sources) source->ReleaseVoice();
    Close();
    Open(Output::Speakers);
    for (const Ref<AudioSource> source : sources) source->GoOn();
}

void AudioDevice::SetPaused(bool paused) {
    // Kept for silent output too: Render and Update read it, though there is no card to pause.
    mPaused = paused;
    if (mSilent || !mDevice) return;
    paused ? alcDevicePauseSOFT(mDevice) : alcDeviceResumeSOFT(mDevice);
}

void AudioDevice::Update() {
    if (!mPaused && IsLost()) Replace();
    if (!mContext) return;
    PlaceListener();
    // A source that ends leaves the list.
    for (const Ref<AudioSource> source : std::vector(mSources)) source->Advance();
    if (mSilent) Render(Time().unscaledDelta);
    NoticeEnds();
}

void AudioDevice::NoticeEnds() {
    for (const Ref<AudioSource> source : std::vector(mSources)) source->NoticeEnd();
}

unsigned AudioDevice::BufferOf(const std::shared_ptr<AudioClip>& clip, int channels) {
    const auto place = static_cast<std::size_t>(channels - 1);
    const auto known = mBuffers.find(clip);
    if (known != mBuffers.end() && known->second[place]) return known->second[place];
    // A new entry is the occasion to drop those of clips that are gone. A playing source holds its
    // clip in mPlayed, so a buffer in use does not expire. An entry may have only one of its two
    // buffers; OpenAL ignores the 0 of the other.
    std::erase_if(mBuffers, [](const auto& entry) {
        if (entry.first.expired()) alDeleteBuffers(2, entry.second.data());
        return entry.first.expired();
    });
    // A new entry starts with two zeros, and slot 0 is mono, slot 1 stereo. A zero is what marks a
    // buffer as still to be made.
    unsigned& buffer = mBuffers[clip][place];
    alGenBuffers(1, &buffer);
    Upload(buffer, channels, *clip, 0, clip->Moments());
    return buffer;
}

void AudioDevice::PlaceListener() {
    alListenerf(AL_GAIN, std::max(0.0f, AudioListener::masterVolume));
    const Ref<AudioListener> listener = AudioListener::Current();
    if (!listener) return;
    const Node& node = listener->GetNode();
    const glm::vec3 place = Turned(node.Position());
    const glm::vec3 directions[] = {Turned(node.Forward()), Turned(node.Up())};
    alListenerfv(AL_POSITION, &place.x);
    alListenerfv(AL_ORIENTATION, &directions[0].x);
}

void AudioDevice::Render(float seconds) {
    mHeard.clear();
    // No time is owed for a pause, so nothing is caught up afterwards.
    if (mPaused) return;
    mOwed += static_cast<double>(seconds) * Frequency;
    // The small surplus keeps rounded frame times from losing a sample.
    const auto count = static_cast<std::size_t>(mOwed + 1e-3);
    // The fraction is carried over: at 144 frames a second each owes 306.25 samples, so three
    // frames render 306 and the fourth 307. After rounding up, the rest may be slightly negative,
    // which the next frame evens out.
    mOwed -= static_cast<double>(count);
    mHeard.resize(count * 2);
    // Long clips come in pieces, also within a long frame.
    constexpr std::size_t Piece = Frequency / 10;
    // A piece is a tenth of a second, while a stream queues about one second. NoticeEnds after
    // each piece refills the queue before it runs dry at normal speed.
    for (std::size_t done = 0; done < count; done += Piece) {
        alcRenderSamplesSOFT(mDevice, &mHeard[done * 2], static_cast<ALCsizei>(std::min(Piece, count - done)));
        NoticeEnds();
    }
}

}  // namespace engine
