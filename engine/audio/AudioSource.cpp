#include "engine/audio/AudioSource.h"

#include <AL/al.h>
#include <AL/alext.h>

#include <algorithm>
#include <cmath>

#include "engine/audio/AudioDevice.h"
#include "engine/base/Log.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"
#include "engine/run/Loop.h"

namespace engine {
namespace {

Ref<AudioListener> ears;

using Samples = AudioClip::SampleList;

Samples Doubled(const Samples& single) {
    Samples pairs;
    pairs.reserve(single.size() * 2);
    for (const std::int16_t sample : single) pairs.insert(pairs.end(), 2, sample);
    return pairs;
}

Samples Mixed(const Samples& pairs) {
    Samples single;
    single.reserve(pairs.size() / 2);
    for (std::size_t i = 0; i + 1 < pairs.size(); i += 2)
        single.push_back(static_cast<std::int16_t>((pairs[i] + pairs[i + 1]) / 2));
    return single;
}

}  // namespace

void AudioSource::OnEnable() {
    if (playOnAwake) Play();
}

void AudioSource::OnDisable() {
    Stop();
}

void AudioSource::Play(float delay) {
    if (!AudioDevice::Current() || !IsRunning() || !clip || clip->HasFailed()) return;
    if (mState == State::Paused && mPlayed == clip && delay <= 0) return Resume();
    const float time = IsPlaying() ? 0 : mTime;
    Stop();
    if (!TakeVoice()) return LogWarning(Description() + ": too many sounds play at once");
    mTime = time;
    mPlayed = clip;
    mState = State::Waiting;
    mStart = Time().Real() + std::max(0.0f, delay);
    Advance();
}

void AudioSource::Stop() {
    if (mState != State::Stopped) ReleaseVoice();
    mState = State::Stopped;
    mTime = 0;
    mPlayed.reset();
}

void AudioSource::Pause() {
    if (mState != State::Playing) return;
    alSourcePause(mVoice);
    mState = State::Paused;
}

void AudioSource::Resume() {
    if (mState != State::Paused) return;
    mState = State::Playing;
    Apply();
    alSourcePlay(mVoice);
}

float AudioSource::PlayTime() const {
    if (mState != State::Playing && mState != State::Paused) return mTime;
    float seconds = 0;
    alGetSourcef(mVoice, AL_SEC_OFFSET, &seconds);
    return seconds;
}

void AudioSource::SetPlayTime(float seconds) {
    const float length = mPlayed ? mPlayed->Length() : clip ? clip->Length() : 0;
    mTime = std::clamp(seconds, 0.0f, length);
    if (mState == State::Playing || mState == State::Paused) alSourcef(mVoice, AL_SEC_OFFSET, mTime);
}

void AudioSource::Begin() {
    if (mPlayed->Samples().empty()) return Stop();
    Upload();
    mState = State::Playing;
    Apply();
    alSourcef(mVoice, AL_SEC_OFFSET, mTime);
    mTime = 0;
    alSourcePlay(mVoice);
}

void AudioSource::Upload() {
    // The library places single channels in space and plays pairs as they are. A flat sound goes in as a pair: a single
    // channel in the middle would come out softer.
    const int channels = spatialBlend > 0 ? 1 : 2;
    const bool fits = mPlayed->Channels() == channels;
    const Samples changed = fits ? Samples() : channels == 2 ? Doubled(mPlayed->Samples()) : Mixed(mPlayed->Samples());
    const Samples& samples = fits ? mPlayed->Samples() : changed;
    alBufferData(mBuffer, channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples.data(),
                 static_cast<ALsizei>(samples.size() * sizeof samples[0]), mPlayed->Frequency());
    alSourcei(mVoice, AL_BUFFER, static_cast<ALint>(mBuffer));
}

void AudioSource::Apply() {
    const Ref<AudioListener> listener = AudioListener::Current();
    const glm::vec3 head = listener ? listener->GetNode().Position() : glm::vec3(0);
    const float distance = glm::distance(head, GetNode().Position());
    const float blend = Clamp01(spatialBlend);
    const float fading = distance > minDistance ? std::max(0.0f, minDistance) / distance : 1;
    // A half-blended sound stands half-way.
    const glm::vec3 place = Lerp(head, GetNode().Position(), blend);
    const float wide = std::sin(glm::radians(std::clamp(spread, 0.0f, 180.0f) / 2));

    alSourcef(mVoice, AL_GAIN, mute ? 0 : Clamp01(volume) * Lerp(1, fading, blend));
    alSourcef(mVoice, AL_PITCH, std::max(0.0f, pitch));
    alSourcei(mVoice, AL_LOOPING, loop);
    alSourcef(mVoice, AL_ROLLOFF_FACTOR, 0);
    alSource3f(mVoice, AL_POSITION, place.x, place.y, -place.z);
    alSourcef(mVoice, AL_SOURCE_RADIUS, distance * blend * wide);
}

void AudioSource::Advance() {
    // The small surplus keeps rounded frame times from missing the moment by a frame.
    if (mState == State::Waiting && Time().Real() + 1e-4 >= mStart && mPlayed->IsReady()) return Begin();
    if (mState == State::Playing) Apply();
}

void AudioSource::NoticeEnd() {
    ALint state = AL_PLAYING;
    if (mState == State::Playing) alGetSourcei(mVoice, AL_SOURCE_STATE, &state);
    if (state == AL_STOPPED) Stop();
}

bool AudioSource::TakeVoice() {
    alGenSources(1, &mVoice);
    if (!mVoice) return false;
    alGenBuffers(1, &mBuffer);
    AudioDevice::Current()->mSources.push_back(this);
    return true;
}

void AudioSource::ReleaseVoice() {
    alDeleteSources(1, &mVoice);
    alDeleteBuffers(1, &mBuffer);
    mVoice = mBuffer = 0;
    std::erase(AudioDevice::Current()->mSources, Ref<AudioSource>(this));
}

Ref<AudioListener> AudioListener::Current() {
    return ears && ears->IsRunning() ? ears : nullptr;
}
void AudioListener::OnEnable() {
    ears = this;
}
void AudioListener::OnPause(bool paused) {
    if (AudioDevice* device = AudioDevice::Current()) device->SetPaused(paused);
}

void RegisterAudioTypes(Types& types) {
    types.Add<AudioSource>("AudioSource");
    types.Add<AudioListener>("AudioListener");
}

}  // namespace engine
