/*
 * Takes a sound from Play to its end as a small state machine around one OpenAL voice. Play takes
 * the voice and waits; Advance calls Begin once the start is due and the clip is ready; NoticeEnd
 * feeds a stream and stops the source when the voice has run out. A source holds a voice and
 * stands in the device's list in every state but Stopped, so TakeVoice and ReleaseVoice change
 * both together. Clips up to LongClip share a buffer from the device, longer ones get a
 * SoundStream of their own.
 */
#include "engine/audio/AudioSource.h"

#include <AL/al.h>
#include <AL/alext.h>

#include <algorithm>
#include <cmath>

#include "engine/audio/AudioDevice.h"
#include "engine/audio/SoundStream.h"
#include "engine/base/Log.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"
#include "engine/run/Clock.h"

namespace engine {
namespace {

Ref<AudioListener> ears;

/// In seconds. To copy a longer clip as a whole would hold up a frame.
constexpr float LongClip = 10;

}  // namespace

AudioSource::AudioSource() = default;
AudioSource::~AudioSource() = default;

void AudioSource::OnEnable() {
    if (playOnAwake) Play();
}

void AudioSource::OnDisable() {
    Stop();
}

void AudioSource::Play(float delay) {
    if (!AudioDevice::Current() || !IsRunning() || !clip || clip->HasFailed()) return;
    if (mState == State::Paused && mPlayed == clip && delay <= 0) return Resume();
    // Read before Stop clears it. A sound that is already playing or waiting starts over from 0; a
    // stopped one starts where SetPlayTime put it.
    const float time = IsPlaying() ? 0 : mTime;
    Stop();
    if (!TakeVoice()) return LogWarning(Description() + ": too many sounds play at once");
    mTime = time;
    mPlayed = clip;
    mState = State::Waiting;
    mStart = Time().Real() + std::max(0.0f, delay);
    // Without a delay, a clip that is ready starts now and not a frame later.
    Advance();
}

void AudioSource::Stop() {
    // A stopped source has no voice to give back, so Stop may be called repeatedly, and also when
    // no device exists.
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
    // The fields may have changed during the pause; the first samples should already follow them.
    Apply();
    alSourcePlay(mVoice);
}

float AudioSource::PlayTime() const {
    if (mState != State::Playing && mState != State::Paused) return mTime;
    if (mStream) return mStream->PlayTime();
    float seconds = 0;
    alGetSourcef(mVoice, AL_SEC_OFFSET, &seconds);
    return seconds;
}

void AudioSource::SetPlayTime(float seconds) {
    const float length = mPlayed ? mPlayed->Length() : clip ? clip->Length() : 0;
    mTime = std::clamp(seconds, 0.0f, length);
    if (mState != State::Playing && mState != State::Paused) return;
    if (!mStream) return alSourcef(mVoice, AL_SEC_OFFSET, mTime);
    // Seek stops the voice and empties its queue, so it has to be filled again, and started again
    // if it was playing. A paused one waits for Resume.
    mStream->Seek(mTime);
    mStream->Feed(loop);
    if (mState == State::Playing) alSourcePlay(mVoice);
}

void AudioSource::Begin() {
    if (mPlayed->Samples().empty()) return Stop();
    // Decided once for each start, because it settles whether the voice gets mono or stereo
    // samples. Raising spatialBlend later does not place the sound.
    mIsPlaced = spatialBlend > 0;
    const int channels = mIsPlaced ? 1 : 2;
    if (mPlayed->Length() > LongClip)
        mStream = std::make_unique<SoundStream>(mVoice, mPlayed, channels);
    else
        alSourcei(mVoice, AL_BUFFER, static_cast<ALint>(AudioDevice::Current()->BufferOf(mPlayed, channels)));
    // SetPlayTime reaches the voice only while playing or paused, and Resume acts only on a paused
    // source. A stream needs SetPlayTime even at 0, as that call fills its queue for the first
    // time.
    mState = State::Paused;
    if (mStream || mTime > 0) SetPlayTime(mTime);
    mTime = 0;
    Resume();
}

void AudioSource::Apply() {
    alSourcef(mVoice, AL_PITCH, std::max(0.0f, pitch));
    // A stream repeats by queueing its beginning again in Feed; the voice's own looping would
    // repeat just the queued pieces.
    alSourcei(mVoice, AL_LOOPING, loop && !mStream);
    const float gain = mute ? 0 : Clamp01(volume);
    if (!mIsPlaced) return alSourcef(mVoice, AL_GAIN, gain);

    const Ref<AudioListener> listener = AudioListener::Current();
    const glm::vec3 head = listener ? listener->GetNode().Position() : glm::vec3(0);
    const float distance = glm::distance(head, GetNode().Position());
    const float blend = Clamp01(spatialBlend);
    // With minDistance 2 and a distance of 8 the sound fades to 0.25; a blend of 0.5 makes that
    // 0.625.
    const float fading = distance > minDistance ? std::max(0.0f, minDistance) / distance : 1;
    // A half-blended sound stands half-way.
    const glm::vec3 place = Lerp(head, GetNode().Position(), blend);
    // The radius fills the angle at any distance: a spread of 60 degrees gives sin 30 = 0.5, so at
    // distance 8 and full blend the radius is 4.
    const float wide = std::sin(glm::radians(std::clamp(spread, 0.0f, 180.0f) / 2));
    alSourcef(mVoice, AL_GAIN, gain * Lerp(1, fading, blend));
    alSource3f(mVoice, AL_POSITION, place.x, place.y, -place.z);
    alSourcef(mVoice, AL_SOURCE_RADIUS, distance * blend * wide);
}

void AudioSource::GoOn() {
    if (!TakeVoice()) return Stop();
    // A waiting source keeps mStart and mTime, and Advance starts it as usual.
    if (mState == State::Waiting) return;
    // Read beforehand, since Begin leaves the source playing.
    const bool isPaused = mState == State::Paused;
    mTime = mReached;
    Begin();
    if (isPaused) Pause();
}

void AudioSource::Advance() {
    mReached = PlayTime();
    // The small surplus keeps rounded frame times from missing the moment by a frame.
    if (mState == State::Waiting && Time().Real() + 1e-4 >= mStart && mPlayed->IsReady()) return Begin();
    if (mState == State::Playing) Apply();
}

void AudioSource::NoticeEnd() {
    if (mState != State::Playing) return;
    // Feeding comes before the look at the state, so that used pieces are replaced in time. A
    // voice that ran dry all the same is started again while the queue holds something.
    const bool hasMore = mStream && mStream->Feed(loop);
    ALint state = AL_PLAYING;
    alGetSourcei(mVoice, AL_SOURCE_STATE, &state);
    if (state != AL_STOPPED) return;
    // A long frame may have come between two pieces.
    hasMore ? alSourcePlay(mVoice) : Stop();
}

bool AudioSource::TakeVoice() {
    // On failure mVoice keeps the 0 that ReleaseVoice left, which is how the lack of a voice
    // shows.
    alGenSources(1, &mVoice);
    if (!mVoice) return false;
    AudioDevice::Current()->mSources.push_back(this);
    return true;
}

void AudioSource::ReleaseVoice() {
    // The stream goes first: its destructor still detaches its buffers from the voice.
    mStream.reset();
    alDeleteSources(1, &mVoice);
    mVoice = 0;
    std::erase(AudioDevice::Current()->mSources, Ref<AudioSource>(this));
}

Ref<AudioListener> AudioListener::Current() {
    // When the last enabled listener is not running, no earlier one takes its place.
    return ears && ears->IsRunning() ? ears : nullptr;
}
void AudioListener::OnEnable() {
    ears = this;
}
void AudioListener::OnPause(bool paused) {
    if (AudioDevice* device = AudioDevice::Current()) device->SetPaused(paused);
}

void RegisterAudioTypes(Types& types) {
    types.Add<AudioSource>();
    types.Add<AudioListener>();
}

}  // namespace engine
