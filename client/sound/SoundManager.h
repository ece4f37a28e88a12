#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <vector>

#include "client/core/Setting.h"
#include "client/core/SoundKind.h"
#include "client/sound/SoundClipPools.h"
#include "engine/object/Component.h"
#include "engine/run/Routine.h"

namespace engine {
class AudioSource;
}

namespace client {

/// The kind of object that plays the sound: one of the scene or of a window, or an actor of the cut-scene.
enum class PlaySoundType { Normal, Timeline };

/// Plays the rows of the table "Sound" on the seven audio sources beside it: five for effects, then the one for music
/// and the one for spoken lines. Each play has a tag, by which it is stopped, also while its clip still loads; 0 means
/// that nothing was started.
class SoundManager : public engine::Component {
public:
    static constexpr int mSFXChannelsCount = 5;
    static inline engine::Ref<SoundManager> Instance;

    /// The object, if there is one, moves its mouth to a spoken line.
    std::uint32_t PlaySound(int id, std::uint64_t object = 0, PlaySoundType type = PlaySoundType::Normal);
    /// A line in the cut-scene, whose tag and length CutSceneVoices then has; -1 only sets these back.
    void PlayTimelineSound(int id, int actor);

    void StopSoundEffectByTag(std::uint32_t tag);
    /// Spoken lines too, but no music.
    void StopAllSoundEffect();
    // Both fade out for so many seconds, and also drop music that waits behind a fade.
    void StopBGM(float fadeTime);
    void StopDialog(float fadeTime);

    // The player's switches outlive the component. Music that is switched on again begins with the next track that is
    // asked for.

    static bool IsEnabled(SoundKind kind) { return sEnabled[static_cast<int>(kind)]; }
    static bool EnableBGM() { return IsEnabled(SoundKind::Music); }
    static bool EnableSFX() { return IsEnabled(SoundKind::Effect); }
    static bool EnableVioce() { return IsEnabled(SoundKind::Dialog); }
    void SetEnableBGM(bool on);
    void SetEnableSFX(bool on) { Switch(SoundKind::Effect, on); }
    void SetEnableUISFX(bool on) { Switch(SoundKind::UI, on); }
    void SetEnableVioce(bool on);

    /// By the number of the setting, as KindOfVolume tells.
    void SetNowAudioSourceVolume(int setting, float volume) { SetPlayersVolume(KindOfVolume(setting), volume); }
    void SetPlayersVolume(SoundKind kind, float volume);
    float GetVolumeByType(SoundKind kind) const { return mVolumes[static_cast<int>(kind)]; }
    /// Lowers the music to so many percent of the effects' volume, while a skill plays.
    void PlaySkillSetVolume(float percent);
    void ResetSkillSetVolume();
    /// Mutes everything and lets no effect start, while a voice message plays.
    void SetVoicePlaying(bool playing);

    void SetAllSoundPitch(float speed);
    void RemoveAllBGMByChangeScene() { mSoundClipPools.ClearBGMMap(); }
    static std::uint32_t NextTag() { return ++sUniqueTagId; }

protected:
    void OnCreate() override;
    void OnDestroy() override;
    void OnFrame() override;

private:
    enum class FadeMode { None, FadeIn, FadeOut };

    /// A source and the sound that it got last.
    struct MyAudioSource {
        engine::Ref<engine::AudioSource> m_AudioSource;
        /// Null once the time of the sound is over.
        std::shared_ptr<const SoundRecord> sound;
        std::uint32_t m_tag = 0;
        /// The frame in which it began.
        std::uint64_t PalyTime = 0;
        /// Seconds of game time until its clip is given back; 0 when nothing counts them.
        float LastTime = 0;
        /// The whole fade-out in seconds, and the rest of it; 0 while the source is not to be stopped.
        float stopTime = 0, stopTimer = 0;

        /// The sound's row in the table; -1 for none.
        int Id() const;
        bool IsOf(SoundKind kind) const;
        bool IsStopping() const { return stopTime > 0; }
    };

    /// Plays whose clips are still on their way are over; scripts hear the end of spoken lines in the next frame.
    template <class Condition>
    void DropLoading(const Condition& isStopped);
    void DropLoading(SoundKind kind);
    void TellDroppedLines();

    void ApplySetting(Setting what, float value);
    void Switch(SoundKind kind, bool on);
    void SetVolume(SoundKind kind, float volume);

    /// Plays a clip that has arrived, if it is still wanted.
    void Play(const std::shared_ptr<const SoundClip>& clip, std::uint64_t object, PlaySoundType type);
    void OnPlaySoundEffect(const SoundClip& clip);
    /// The index of the effect channel for a new play of that sound.
    int ChooseChannel(const SoundRecord& sound);
    void OnPlayBGMWithFade(const std::shared_ptr<const SoundClip>& clip);
    /// Releases the music that waited until now.
    void SetNextMusic(std::shared_ptr<const SoundClip> clip);
    void StartMusic(const SoundClip& clip);
    void OnPlayDialogWithFade(const SoundClip& clip, std::uint64_t object, PlaySoundType type);
    /// A new sound for a source: what went on with the old one there is over.
    void SetAudioSource(MyAudioSource& source, const SoundClip& clip);

    /// Stops it at once. With a spoken line its speaker's mouth closes.
    void Silence(MyAudioSource& source);
    /// The sources that play sounds with a tag: all but the music.
    std::array<MyAudioSource*, mSFXChannelsCount + 1> Tagged();

    /// How much of its loudness the fade has left to the music.
    float FadeShare() const;
    void UpdateBGMusic(float seconds);
    void CountDown(float seconds);
    void StopMusic(float fadeTime);
    void StopLine(float fadeTime);
    /// Begins a fade-out. `share` is how much of its loudness the source has now.
    void BeginStop(MyAudioSource& source, float fadeTime, float share = 1);
    void UpdateStop(MyAudioSource& source, SoundKind kind, float seconds);
    void FinishStop(MyAudioSource& source);

    engine::Routine OnDialogSoundStopBack(float seconds);
    /// Tells the scripts that a line has ended, if they have not heard it yet.
    void OnDialogSoundStopOperation();

    static inline std::array<bool, static_cast<int>(SoundKind::Count)> sEnabled = {true, true, true, true};
    static inline std::uint32_t sUniqueTagId = 0;

    SoundClipPools mSoundClipPools;
    /// Plays whose clips have not arrived yet, by their tags.
    std::map<std::uint32_t, SoundKind> mLoading;
    /// Spoken lines that were dropped before they began.
    std::vector<std::uint32_t> mDroppedLines;
    std::array<MyAudioSource, mSFXChannelsCount> mSFXChannel;
    MyAudioSource mBGAudioSource, mDialogAudioSource;
    std::array<float, static_cast<int>(SoundKind::Count)> mVolumes = {1, 1, 1, 1};
    bool mVoicePlaying = false;
    /// The player's, while a skill lowers the music; else -1.
    float mLastBGMVolume = -1;

    /// The music that was asked for last; -1 for none.
    int mLastMusicID = -1;
    /// Waits until the track before it has faded out.
    std::shared_ptr<const SoundClip> mNextSoundClip;
    FadeMode mFadeMode = FadeMode::None;
    float mFadeOutTime = 0, mFadeInTime = 0, mFadeTimer = 0;
    /// Music fades to this share of the player's volume. A track that came in by a cross-fade has that of the one
    /// before it.
    float mCurBGVolume = 0;
    /// Sounds that the effect channels play again when effects are switched on; -1 for nothing.
    std::array<int, mSFXChannelsCount> mLastMusicIDs;

    /// The line that has begun and whose end the scripts have not heard of yet, 0 for none.
    std::uint32_t DialogLastTag = 0;
    engine::RoutineHandle DialogSoundStop;

    BOOST_DESCRIBE_CLASS(SoundManager, (Component), (), (), ())
};

}  // namespace client
