/*
 * Turns ids of table rows into sounds on the audio sources of the node and tells the Lua scripts
 * when a spoken line is over. A play gets a tag, waits in mLoading while its clip is fetched, and
 * then goes to an effect channel, the music source or the speech source, unless it was dropped
 * meanwhile. OnFrame moves the fades on, gives finished clips back and reports dropped lines.
 * Scripts may call back into the manager from such a report, so its own state is settled first. A
 * clip that arrives goes back to mSoundClipPools by its tag, whether it was heard or not.
 */
#include "client/sound/SoundManager.h"

#include <algorithm>
#include <limits>
#include <stdexcept>
#include <utility>

#include "client/core/GameSetting.h"
#include "client/core/Logger.h"
#include "client/core/TimeScaleMgr.h"
#include "client/lua/LuaCall.h"
#include "client/objects/ModelViewEx.h"
#include "client/objects/ObjBaseEx.h"
#include "client/objects/ObjManagerEx.h"
#include "client/sound/CutSceneVoices.h"
#include "client/sound/LipMgr.h"
#include "client/tables/Table.h"
#include "engine/animate/Animator.h"
#include "engine/audio/AudioSource.h"
#include "engine/object/Node.h"
#include "engine/run/Clock.h"

namespace client {
namespace {

bool IsKnown(int kind) {
    return kind >= 0 && kind < static_cast<int>(SoundKind::Count);
}

bool IsLeftOut(const SoundRecord& sound) {
    return TimeScaleMgr::Instance.DoubleSpeedState && sound.IsAccelerate == 1;
}

/// While time stands still, sounds play as they are.
float TimeScale() {
    const float scale = engine::Time().scale;
    return scale != 0 ? scale : 1;
}

// For a Timeline sound the object is the number of an actor in the cut-scene. Otherwise it is an
// object id, and one made for a window goes before one in the scene.
engine::Ref<engine::Animator> FindSpeaker(std::uint64_t object, PlaySoundType type) {
    if (type == PlaySoundType::Timeline)
        return CutSceneVoices::Current ? CutSceneVoices::Current->GetAnimParent(static_cast<int>(object)) : nullptr;
    const ObjManagerEx& objects = ObjManagerEx::Instance();
    const ObjBaseEx* preview = objects.GetObjForUI(object);
    const ObjBaseEx* speaker = preview ? preview : objects.GetObj(object);
    const auto model = speaker && speaker->ModelView() ? speaker->ModelView()->Model() : nullptr;
    return model ? model->Get<engine::Animator>() : nullptr;
}

}  // namespace

int SoundManager::MyAudioSource::Id() const {
    return sound ? sound->Id : -1;
}
bool SoundManager::MyAudioSource::IsOf(SoundKind kind) const {
    return sound && sound->SoundType == static_cast<int>(kind);
}

void SoundManager::OnCreate() {
    const auto sources = GetNode().GetAll<engine::AudioSource>();
    if (sources.size() < mSFXChannelsCount + 2) throw std::runtime_error("A SoundManager needs seven audio sources");
    for (std::size_t i = 0; i < mSFXChannel.size(); ++i) mSFXChannel[i].m_AudioSource = sources[i];
    mBGAudioSource.m_AudioSource = sources[mSFXChannelsCount];
    mDialogAudioSource.m_AudioSource = sources[mSFXChannelsCount + 1];
    mLastMusicIDs.fill(-1);
    Instance = this;
    GameSetting::onChange.Add(this, [this](Setting what, float value) { ApplySetting(what, value); });
}

void SoundManager::OnDestroy() {
    GameSetting::onChange.Remove(this);
    // A newer manager may already have taken the place, and its entry must stay.
    if (Instance == *this) Instance = nullptr;
}

// A cross-fade and a stop do not work on the music together: StopMusic ends the fade mode, and
// StartMusic clears stopTime through SetAudioSource. Dropped lines come last, so that those
// dropped during these updates are told too.
void SoundManager::OnFrame() {
    const float seconds = engine::Time().delta;
    UpdateBGMusic(seconds);
    CountDown(seconds);
    UpdateStop(mBGAudioSource, SoundKind::Music, seconds);
    UpdateStop(mDialogAudioSource, SoundKind::Dialog, seconds);
    TellDroppedLines();
}

std::uint32_t SoundManager::PlaySound(int id, std::uint64_t object, PlaySoundType type) {
    const auto sound = id != -1 ? Table::Sound.Get(id) : nullptr;
    if (!sound) return 0;
    const std::uint32_t tag = NextTag();
    if (!IsKnown(sound->SoundType)) {
        Logger::Warn("The sound {0} is of no kind: {1}", id, sound->SoundType);
        return 0;
    }
    const auto kind = static_cast<SoundKind>(sound->SoundType);
    if (kind == SoundKind::Music) {
        // The id is remembered before the switch is tested, so the same track asked for again
        // starts nothing until another track or StopBGM has replaced it.
        if (std::exchange(mLastMusicID, id) == id) return 0;
        if (CutSceneVoices::Current) CutSceneVoices::Current->ResetSound();
    }
    if (!IsEnabled(kind)) return 0;

    // Of music and of lines only the newest one begins.
    if (kind == SoundKind::Music || kind == SoundKind::Dialog) DropLoading(kind);
    // The entry and the tag in the cut-scene have to be there before the clip is asked for, as
    // Play looks both up when the clip arrives.
    mLoading.emplace(tag, kind);
    if (type == PlaySoundType::Timeline && CutSceneVoices::Current) CutSceneVoices::Current->DialogAudioTag = tag;
    const engine::Ref<SoundManager> self = this;
    mSoundClipPools.GetSoundClip(sound, tag, [=](const std::shared_ptr<const SoundClip>& clip) {
        if (!self) return;
        if (clip)
            self->Play(clip, object, type);
        else
            self->mLoading.erase(tag);
    });
    return tag;
}

void SoundManager::PlayTimelineSound(int id, int actor) {
    if (CutSceneVoices* scene = CutSceneVoices::Current) {
        scene->DialogAudioTag = 0;
        scene->DialogAudioTime = 0;
    }
    PlaySound(id, static_cast<std::uint64_t>(actor), PlaySoundType::Timeline);
}

void SoundManager::Play(const std::shared_ptr<const SoundClip>& clip, std::uint64_t object, PlaySoundType type) {
    const auto play = mLoading.find(clip->mTag);
    if (play == mLoading.end()) return mSoundClipPools.ForceRemoveClipByTag(clip->mTag);
    const SoundKind kind = play->second;
    CutSceneVoices* scene = CutSceneVoices::Current;
    if (type == PlaySoundType::Timeline && scene && scene->DialogAudioTag == clip->mTag)
        scene->DialogAudioTime = clip->Audioclip->Length();
    // Lines keep their entry for now, because OnPlayDialogWithFade first runs scripts that may
    // still drop it.
    if (kind == SoundKind::Dialog) return OnPlayDialogWithFade(*clip, object, type);
    mLoading.erase(play);
    if (kind == SoundKind::Music)
        OnPlayBGMWithFade(clip);
    else
        OnPlaySoundEffect(*clip);
}

template <class Condition>
void SoundManager::DropLoading(const Condition& isStopped) {
    std::erase_if(mLoading, [&](const auto& play) {
        const auto [tag, kind] = play;
        if (!isStopped(tag, kind)) return false;
        // Only noted here: a script called in the middle of erase_if could start or stop plays and
        // so change mLoading under it.
        if (kind == SoundKind::Dialog) mDroppedLines.push_back(tag);
        return true;
    });
}

void SoundManager::DropLoading(SoundKind kind) {
    DropLoading([kind](std::uint32_t, SoundKind other) { return other == kind; });
}

void SoundManager::TellDroppedLines() {
    // The list is emptied before the first call, so lines that scripts drop meanwhile land in a
    // fresh list and are told in the next frame.
    for (const std::uint32_t tag : std::exchange(mDroppedLines, {})) LuaCall::Do(LuaFunc::OnDialogSoundEndBack, tag);
}

void SoundManager::SetAudioSource(MyAudioSource& source, const SoundClip& clip) {
    const SoundRecord& sound = *clip.TbSound;
    const auto kind = static_cast<SoundKind>(sound.SoundType);
    engine::AudioSource& player = *source.m_AudioSource;
    player.Stop();
    player.clip = clip.Audioclip;
    player.volume = GetVolumeByType(kind) * sound.Volume;
    player.spread = sound.Spread;
    player.pitch = kind == SoundKind::Effect ? TimeScale() : 1;
    player.priority = sound.Priority;
    player.spatialBlend = sound.PanLevel;
    player.minDistance = sound.MinDistance;
    player.loop = sound.IsLoop == 1;
    // The old tag must be released before the next line overwrites it, and after the player has
    // got its new clip.
    mSoundClipPools.ForceRemoveClipByTag(source.m_tag);
    // Fields that are not named here fall back to their defaults, which ends a running count of
    // LastTime and a fade-out of the old sound.
    source = {.m_AudioSource = source.m_AudioSource, .sound = clip.TbSound, .m_tag = clip.mTag};
}

// Effects.

void SoundManager::OnPlaySoundEffect(const SoundClip& clip) {
    const SoundRecord& sound = *clip.TbSound;
    if (mVoicePlaying || IsLeftOut(sound)) return mSoundClipPools.ForceRemoveClipByTag(clip.mTag);
    MyAudioSource& channel = mSFXChannel[static_cast<std::size_t>(ChooseChannel(sound))];
    SetAudioSource(channel, clip);
    // A negative delay counts as none. At a time scale of 2 a delay of 1 becomes 0.5, so it
    // shrinks with the game.
    const float delay = std::max(0.0f, sound.Delay) / TimeScale();
    channel.PalyTime = engine::Time().frame;
    channel.LastTime = delay + clip.Audioclip->Length();
    channel.m_AudioSource->Play(delay);
}

// Prefers, in this order, a channel that still has the same sound but no longer plays it, the
// first idle one, and the one with the highest priority number, whose sound is then cut off. When
// the sound already plays CurMaxPlayingCount times, its oldest play makes room, even if another
// channel is idle.
int SoundManager::ChooseChannel(const SoundRecord& sound) {
    constexpr int None = -1;
    int idle = None, reuse = None, oldest = None, leastImportant = 0, playing = 0;
    std::uint64_t start = std::numeric_limits<std::uint64_t>::max();
    for (int i = 0; i < mSFXChannelsCount; ++i) {
        const MyAudioSource& channel = mSFXChannel[static_cast<std::size_t>(i)];
        const bool isPlaying = channel.m_AudioSource->IsPlaying();
        if (idle == None && !isPlaying) idle = i;
        if (!channel.m_AudioSource->clip) continue;
        if (channel.Id() == sound.Id) {
            mLastMusicIDs[static_cast<std::size_t>(i)] = sound.Id;
            if (reuse == None && !isPlaying) reuse = i;
            playing += isPlaying;
            if (isPlaying && channel.PalyTime < start) {
                oldest = i;
                start = channel.PalyTime;
            }
        }
        // Tested after each channel with a clip, as a later one may be older. With a limit of 2
        // and the sound on channel 0 since frame 90 and on 3 since frame 40, playing reaches 2 at
        // channel 3, where oldest has become 3, and that one is reused.
        if (playing >= sound.CurMaxPlayingCount) reuse = oldest;
        const int least = mSFXChannel[static_cast<std::size_t>(leastImportant)].m_AudioSource->priority;
        if (least < channel.m_AudioSource->priority) leastImportant = i;
    }
    return reuse != None ? reuse : idle != None ? idle : leastImportant;
}

void SoundManager::StopSoundEffectByTag(std::uint32_t tag) {
    DropLoading([tag](std::uint32_t other, SoundKind kind) { return other == tag && kind != SoundKind::Music; });
    for (MyAudioSource* source : Tagged())
        if (source->m_tag == tag) Silence(*source);
}

void SoundManager::StopAllSoundEffect() {
    DropLoading([](std::uint32_t, SoundKind kind) { return kind != SoundKind::Music; });
    for (MyAudioSource* source : Tagged()) Silence(*source);
}

// Leaves tag, sound and LastTime as they are, because CountDown still has to give the clip back.
void SoundManager::Silence(MyAudioSource& source) {
    source.m_AudioSource->Stop();
    if (&source == &mDialogAudioSource) LipMgr::Instance().StopLip();
}

std::array<SoundManager::MyAudioSource*, SoundManager::mSFXChannelsCount + 1> SoundManager::Tagged() {
    std::array<MyAudioSource*, mSFXChannelsCount + 1> sources;
    std::ranges::transform(mSFXChannel, sources.begin(), [](MyAudioSource& channel) { return &channel; });
    sources.back() = &mDialogAudioSource;
    return sources;
}

void SoundManager::CountDown(float seconds) {
    for (MyAudioSource* source : Tagged()) {
        // Endless sounds are held until they have been stopped.
        if (source->LastTime <= 0 || (source->m_AudioSource->loop && source->m_AudioSource->IsPlaying())) continue;
        // A loop of 4 seconds without delay keeps its 4 while it plays; once it is stopped they
        // run down, and then the clip goes back.
        source->LastTime -= seconds;
        if (source->LastTime > 0) continue;
        mSoundClipPools.ForceRemoveClipByTag(source->m_tag);
        source->sound = nullptr;
        // One sound a frame is enough.
        return;
    }
}

// Music.

void SoundManager::OnPlayBGMWithFade(const std::shared_ptr<const SoundClip>& clip) {
    const SoundRecord& sound = *clip->TbSound;
    const bool isPlaying = mBGAudioSource.m_AudioSource->IsPlaying() && !mBGAudioSource.IsStopping();
    // Happens when track B is asked for while A plays, and then A again before B has loaded: A
    // simply plays on.
    const bool goesOn = isPlaying && mFadeMode != FadeMode::FadeOut && mBGAudioSource.Id() == sound.Id;
    if (goesOn) return mSoundClipPools.ForceRemoveClipByTag(clip->mTag);
    // Read before mFadeInTime changes, since FadeShare divides by it during a fade-in.
    const float share = FadeShare();
    mFadeInTime = sound.FadeInTime;
    SetNextMusic(isPlaying && sound.FadeOutTime > 0 ? clip : nullptr);
    if (!mNextSoundClip) {
        mCurBGVolume = sound.Volume;
        return StartMusic(*clip);
    }
    mFadeMode = FadeMode::FadeOut;
    // With a share of 0.25 and 4 seconds the timer starts at 3, where FadeShare gives 1 - 3 / 4 =
    // 0.25 again, so 1 second is left.
    mFadeOutTime = sound.FadeOutTime;
    // Music that is on its way in or out goes on from there.
    mFadeTimer = mFadeOutTime * (1 - share);
}

void SoundManager::SetNextMusic(std::shared_ptr<const SoundClip> clip) {
    const auto before = std::exchange(mNextSoundClip, std::move(clip));
    if (before) mSoundClipPools.ForceRemoveClipByTag(before->mTag);
}

void SoundManager::StartMusic(const SoundClip& clip) {
    SetAudioSource(mBGAudioSource, clip);
    mFadeMode = mFadeInTime > 0 ? FadeMode::FadeIn : FadeMode::None;
    mFadeTimer = 0;
    // SetAudioSource has set the full volume, which would be heard until the next UpdateBGMusic.
    if (mFadeMode == FadeMode::FadeIn) mBGAudioSource.m_AudioSource->volume = 0;
    mBGAudioSource.m_AudioSource->Play();
}

// The divisors are above 0, because StartMusic and OnPlayBGMWithFade enter a fading mode only with
// a positive time. The last step of a fade-in can overshoot, as 2.1 of 2 seconds, and is cut to 1.
float SoundManager::FadeShare() const {
    switch (mFadeMode) {
        case FadeMode::FadeIn:
            return std::min(mFadeTimer / mFadeInTime, 1.0f);
        case FadeMode::FadeOut:
            return 1 - mFadeTimer / mFadeOutTime;
        default:
            return 1;
    }
}

void SoundManager::UpdateBGMusic(float seconds) {
    if (mFadeMode == FadeMode::None) return;
    const bool isIn = mFadeMode == FadeMode::FadeIn;
    mFadeTimer += seconds;
    const bool isOver = mFadeTimer >= (isIn ? mFadeInTime : mFadeOutTime);
    // The exchange empties the slot without giving the clip back, as its tag now belongs to the
    // source; the temporary pointer keeps the clip alive during StartMusic.
    if (isOver && !isIn) return StartMusic(*std::exchange(mNextSoundClip, nullptr));
    mBGAudioSource.m_AudioSource->volume = GetVolumeByType(SoundKind::Music) * mCurBGVolume * FadeShare();
    if (isOver) mFadeMode = FadeMode::None;
}

void SoundManager::StopBGM(float fadeTime) {
    mLastMusicID = -1;
    if (EnableBGM()) StopMusic(fadeTime);
}

void SoundManager::StopMusic(float fadeTime) {
    // FadeShare reads the mode, so the share is taken before the mode is reset.
    const float share = FadeShare();
    DropLoading(SoundKind::Music);
    mFadeMode = FadeMode::None;
    SetNextMusic(nullptr);
    BeginStop(mBGAudioSource, fadeTime, share);
}

// Spoken lines.

void SoundManager::OnPlayDialogWithFade(const SoundClip& clip, std::uint64_t object, PlaySoundType type) {
    const SoundRecord& sound = *clip.TbSound;
    const bool isLeftOut = IsLeftOut(sound);
    if (!isLeftOut) OnDialogSoundStopOperation();
    // The scripts may have answered with another line, or stopped this one.
    const bool isWanted = mLoading.erase(clip.mTag) > 0;
    if (!isWanted || isLeftOut) return mSoundClipPools.ForceRemoveClipByTag(clip.mTag);

    const float length = clip.Audioclip->Length();
    SetAudioSource(mDialogAudioSource, clip);
    // Two clocks run for a line: LastTime gives the clip back, while the routine tells the scripts
    // that it is over.
    mDialogAudioSource.LastTime = length;
    mDialogAudioSource.m_AudioSource->Play();
    DialogLastTag = clip.mTag;
    DialogSoundStop = engine::Start(this, OnDialogSoundStopBack(length));

    const engine::Ref<engine::Animator> speaker = FindSpeaker(object, type);
    if (!speaker) return LipMgr::Instance().StopLip();
    // The lip data has the name of the clip without its ending: "a/b.wav" leads to "a/b_lipSync".
    // A name without a dot, or with its only dot in front, moves no mouth.
    const auto ending = sound.FullPathName.rfind('.');
    if (ending != std::string::npos && ending > 0)
        LipMgr::Instance().PlayLip(sound.FullPathName.substr(0, ending) + "_lipSync", speaker, length);
}

engine::Routine SoundManager::OnDialogSoundStopBack(float seconds) {
    co_await engine::Seconds(seconds);
    OnDialogSoundStopOperation();
}

// Reached from the timer, from a finished stop and from the next line. The routine is stopped so
// that it cannot end a later line, and the tag is cleared before the call, so a line is told once
// even if the scripts come back here.
void SoundManager::OnDialogSoundStopOperation() {
    DialogSoundStop.Stop();
    if (const std::uint32_t tag = std::exchange(DialogLastTag, 0)) LuaCall::Do(LuaFunc::OnDialogSoundEndBack, tag);
}

void SoundManager::StopDialog(float fadeTime) {
    if (EnableVioce()) StopLine(fadeTime);
}

// SetEnableVioce calls this directly, because the test in StopDialog already fails once the switch
// is off.
void SoundManager::StopLine(float fadeTime) {
    DropLoading(SoundKind::Dialog);
    BeginStop(mDialogAudioSource, fadeTime);
}

// Stopping softly.

void SoundManager::BeginStop(MyAudioSource& source, float fadeTime, float share) {
    if (!source.m_AudioSource->IsPlaying()) return;
    if (!(fadeTime > 0)) return FinishStop(source);
    if (source.IsStopping()) {
        // A shorter fade that already runs is kept.
        if (fadeTime >= source.stopTime) return;
        // With 3 of 4 seconds left and a new time of 2, the share is 0.75 and stopTimer becomes
        // 1.5 of 2.
        share = source.stopTimer / source.stopTime;
    }
    source.stopTime = fadeTime;
    source.stopTimer = fadeTime * share;
}

void SoundManager::UpdateStop(MyAudioSource& source, SoundKind kind, float seconds) {
    if (!source.IsStopping()) return;
    source.stopTimer -= seconds;
    if (source.stopTimer <= 0) return FinishStop(source);
    source.m_AudioSource->volume = GetVolumeByType(kind) * source.stopTimer / source.stopTime;
}

void SoundManager::FinishStop(MyAudioSource& source) {
    source.stopTime = 0;
    Silence(source);
    // The scripts may answer with the next line.
    if (&source == &mDialogAudioSource) OnDialogSoundStopOperation();
}

// Settings.

void SoundManager::ApplySetting(Setting what, float value) {
    switch (what) {
        case Setting::MusicOn:
            return SetEnableBGM(value != 0);
        case Setting::EffectsOn:
            return SetEnableSFX(value != 0);
        case Setting::VoiceOn:
            return SetEnableVioce(value != 0);
        case Setting::UISoundsOn:
            return SetEnableUISFX(value != 0);
        case Setting::MusicVolume:
            return SetPlayersVolume(SoundKind::Music, value);
        case Setting::EffectsVolume:
            return SetPlayersVolume(SoundKind::Effect, value);
        case Setting::VoiceVolume:
            return SetPlayersVolume(SoundKind::Dialog, value);
        case Setting::UISoundsVolume:
            return SetPlayersVolume(SoundKind::UI, value);
        default:
            return;
    }
}

void SoundManager::SetEnableBGM(bool on) {
    // This can only clear the flag of the scene: once it is false, switching music on leaves it
    // so.
    if (CutSceneVoices* scene = CutSceneVoices::Current; scene && scene->enableBGM) scene->enableBGM = on;
    sEnabled[static_cast<int>(SoundKind::Music)] = on;
    if (!on) StopMusic(0);
}

void SoundManager::SetEnableVioce(bool on) {
    Switch(SoundKind::Dialog, on);
    if (!on) StopLine(0);
}

void SoundManager::Switch(SoundKind kind, bool on) {
    if (std::exchange(sEnabled[static_cast<int>(kind)], on) == on) return;
    if (!on) {
        DropLoading(kind);
        for (const MyAudioSource& channel : mSFXChannel)
            if (channel.IsOf(kind)) channel.m_AudioSource->Stop();
        return;
    }
    for (std::size_t i = 0; i < mSFXChannel.size() && mSFXChannel[i].sound; ++i)
        if (mSFXChannel[i].IsOf(kind)) PlaySound(mLastMusicIDs[i]);
}

void SoundManager::SetPlayersVolume(SoundKind kind, float volume) {
    if (kind == SoundKind::Count) return;
    // The player's new wish also counts after a skill.
    if (kind == SoundKind::Music) mLastBGMVolume = -1;
    SetVolume(kind, volume);
}

// Sources in a fade are passed over, because UpdateBGMusic and UpdateStop work out their volume
// from mVolumes in each frame.
void SoundManager::SetVolume(SoundKind kind, float volume) {
    mVolumes[static_cast<int>(kind)] = volume;
    const auto apply = [&](const MyAudioSource& source) {
        if (source.IsOf(kind) && !source.IsStopping()) source.m_AudioSource->volume = source.sound->Volume * volume;
    };
    if (mFadeMode == FadeMode::None) apply(mBGAudioSource);
    apply(mDialogAudioSource);
    std::ranges::for_each(mSFXChannel, apply);
}

void SoundManager::PlaySkillSetVolume(float percent) {
    const float effects = GetVolumeByType(SoundKind::Effect), music = GetVolumeByType(SoundKind::Music);
    const float target = percent / 100 * effects;
    // With effects at 0.8 and 50 percent the target is 0.4: music at 1 goes down to it, music at
    // 0.3 stays.
    if (!EnableBGM() || !EnableSFX() || effects <= 0 || !(music > target)) return;
    // A second skill must not save the volume that the first one has lowered.
    if (mLastBGMVolume == -1) mLastBGMVolume = music;
    SetVolume(SoundKind::Music, target);
}

void SoundManager::ResetSkillSetVolume() {
    if (mLastBGMVolume != -1) SetVolume(SoundKind::Music, std::exchange(mLastBGMVolume, -1.0f));
}

// Muted sources run on, so fades, LastTime and the end of a line keep their pace. New music and
// lines may start and stay muted, while OnPlaySoundEffect turns new effects away.
void SoundManager::SetVoicePlaying(bool playing) {
    mVoicePlaying = playing;
    mBGAudioSource.m_AudioSource->mute = playing;
    mDialogAudioSource.m_AudioSource->mute = playing;
    // Effects may have been switched off meanwhile.
    if (!playing || EnableSFX())
        for (const MyAudioSource& channel : mSFXChannel) channel.m_AudioSource->mute = playing;
}

void SoundManager::SetAllSoundPitch(float speed) {
    for (const MyAudioSource& channel : mSFXChannel) channel.m_AudioSource->pitch = speed;
}

}  // namespace client
