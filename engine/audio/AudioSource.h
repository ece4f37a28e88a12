#pragma once

#include <memory>

#include "engine/audio/AudioClip.h"
#include "engine/math/Types.h"
#include "engine/object/Component.h"

namespace engine {

class SoundStream;
class Types;

/// Plays one clip at a time. The fields may change while it plays, all but the clip, which counts from the next start.
class AudioSource : public Component {
public:
    AudioSource();
    ~AudioSource() override;

    std::shared_ptr<AudioClip> clip;
    bool playOnAwake = false;
    bool mute = false;
    bool loop = false;
    /// A larger number is less important.
    int priority = 128;
    /// 0 to 1.
    float volume = 1;
    /// Also changes the speed.
    float pitch = 1;
    /// 0: the same everywhere; 1: comes from the node and fades with the distance. A sound that starts with 0 keeps it.
    float spatialBlend = 0;
    /// How wide it is, seen from the listener, in degrees; 0 is a point.
    float spread = 0;
    /// Nearer than this it gets no louder.
    float minDistance = 1;

    // Kept, but without an effect yet: there are neither mixers nor effects on the way to the ear.
    std::shared_ptr<DataRecord> mixerGroup;
    bool bypassEffects = false;
    bool bypassListenerEffects = false;
    bool bypassReverbZones = false;
    /// From -1, the left, to 1.
    float stereoPan = 0;
    float reverbZoneMix = 1;

    /// From the beginning, from where it was paused, or from the time that was set. A delay is in seconds of real time.
    void Play(float delay = 0);
    void Stop();
    void Pause();
    /// Goes on after Pause; has no effect otherwise.
    void Resume();
    /// Also while a delayed start is pending.
    bool IsPlaying() const { return mState == State::Waiting || mState == State::Playing; }
    /// The place in the clip, in seconds.
    float PlayTime() const;
    void SetPlayTime(float seconds);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class AudioDevice;
    enum class State { Stopped, Waiting, Playing, Paused };

    /// Each frame, before and after its sound: starts what is due, and notices the end.
    void Advance();
    void NoticeEnd();
    void Begin();
    /// With a new voice, after another sound card has taken the place of a lost one.
    void GoOn();
    /// Tells the library what the fields say now.
    void Apply();
    /// Takes one of the library's few voices, to be kept until the end of the sound, waits included.
    bool TakeVoice();
    void ReleaseVoice();

    State mState = State::Stopped;
    double mStart = 0;
    /// The place in the clip where the next start begins, in seconds.
    float mTime = 0;
    /// The place in the clip in the last frame: a lost sound card no longer knows it.
    float mReached = 0;
    /// Stays alive while it plays, whatever becomes of its bundle.
    std::shared_ptr<AudioClip> mPlayed;
    unsigned mVoice = 0;
    /// Placed in space; else the same in both ears.
    bool mIsPlaced = false;
    /// Only for a long clip.
    std::unique_ptr<SoundStream> mStream;

    BOOST_DESCRIBE_CLASS(AudioSource, (Component),
                         (clip, playOnAwake, mute, loop, priority, volume, pitch, spatialBlend, spread, minDistance,
                          mixerGroup, bypassEffects, bypassListenerEffects, bypassReverbZones, stereoPan, reverbZoneMix,
                          Play, Stop, Pause, Resume),
                         (), ())
};

/// The ears: sounds that are placed in space are heard from here.
class AudioListener : public Component {
public:
    /// How loud everything is, 0 to 1.
    static inline float masterVolume = 1;
    /// The listener that was enabled last. Null: sounds are heard from the middle of the world.
    static Ref<AudioListener> Current();

protected:
    void OnEnable() override;
    void OnPause(bool paused) override;

private:
    BOOST_DESCRIBE_CLASS(AudioListener, (Component), (masterVolume), (), ())
};

void RegisterAudioTypes(Types& types);

}  // namespace engine
