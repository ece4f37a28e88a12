/*
 * Records speech into mClip and plays received clips out of soundContainer. A press on start
 * passes the permission check to recordAction, which silences the game and opens the microphone;
 * OnClickStopButton takes the samples, and EndRecording brings the volume back. Received clips go
 * through AddSoundData to DoPlay, where the routine PlayToEnd counts mLastTime down and EndPlay
 * tells the scripts. bSend marks a recording and decides which volume SetGameVolume changes.
 */
#include "client/sound/AsrManager.h"

#include <algorithm>

#include "client/core/Logger.h"
#include "client/lua/LuaCall.h"
#include "client/net/NetManager.h"
#include "client/platform/UsePermission.h"
#include "client/sound/SoundManager.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/Microphone.h"
#include "engine/base/Log.h"
#include "engine/object/Node.h"
#include "engine/platform/Plugin.h"
#include "engine/run/Clock.h"

namespace client {
namespace {

constexpr const char* RecordAudio = "android.permission.RECORD_AUDIO";
constexpr std::size_t KeptBytes = 64 << 20;
/// In seconds.
constexpr int LongestMessage = 30;

void SetVoicePlaying(bool playing) {
    if (SoundManager::Instance) SoundManager::Instance->SetVoicePlaying(playing);
}

}  // namespace

void AsrManager::OnCreate() {
    sound = GetNode().GetOrAdd<engine::AudioSource>();
    NetManager::onVoiceClip.Add(this,
                                [this](const std::string& key, const std::string& pcm) { AddSoundData(key, pcm); });
}

void AsrManager::OnDestroy() {
    // The handler holds `this`, so it must not outlive the component.
    NetManager::onVoiceClip.Remove(this);
    EndRecording();
    if (mPlaying.IsRunning()) SetVoicePlaying(false);
    // Another manager that has taken over Instance stays registered.
    if (Instance == *this) Instance = nullptr;
}

// Recording.

void AsrManager::OnClickStartButton() {
    const auto granted = [this](bool isNew) {
        if (!isNew) recordAction();
    };
    const auto refused = [] { LuaCall::Do(LuaFunc::MicrophoneStateNotify, eSoundRecordType::Requesting); };
    engine::Start(this, AndroidHelper::usePermission(RecordAudio, granted, refused));
}

void AsrManager::recordAction() {
    // Only the first start takes the volume. A second one during a recording would store the 0 set
    // here, and the game would stay silent afterwards.
    if (!bSend) volume = std::exchange(engine::AudioListener::masterVolume, 0.0f);
    bSend = true;
    sound->Stop();
    mClip.clear();
    SpeakTime = 0;
    const bool isOpen = engine::Microphone::Current().Start(LengthSec, frequency);
    if (!isOpen) {
        // bSend is already true here, so this restores the volume taken above.
        EndRecording();
        Logger::Error("The microphone cannot be opened");
    }
    const auto state = isOpen ? eSoundRecordType::Normal : eSoundRecordType::NoMicrophone;
    LuaCall::Do(LuaFunc::MicrophoneStateNotify, static_cast<int>(state));
}

AsrManager::eSoundRecordType AsrManager::OnClickStopButton() {
    engine::Microphone& microphone = engine::Microphone::Current();
    // Both states are read before End() stops the microphone. One that has stopped by itself while
    // bSend is set counts as full.
    const bool isPresent = microphone.IsPresent();
    const bool isFull = !microphone.IsRecording();
    if (!bSend) return isPresent ? eSoundRecordType::TooShort : eSoundRecordType::NoMicrophone;
    std::vector<std::int16_t> samples = microphone.End();
    EndRecording();
    if (!isPresent) return eSoundRecordType::NoMicrophone;
    // Speech beyond the longest clip is lost.
    if (isFull) {
        SpeakTime = LongestMessage;
        return eSoundRecordType::TooLong;
    }
    mClip = std::move(samples);
    // Rounds up to whole seconds: 16,000 samples give 1, 16,001 give 2 and none give 0. A clip of
    // 31 seconds still counts as 30.
    const int seconds = (static_cast<int>(mClip.size()) + frequency - 1) / frequency;
    SpeakTime = std::min(seconds, LongestMessage);
    return mClip.empty() ? eSoundRecordType::TooShort : eSoundRecordType::Normal;
}

void AsrManager::EndRecording() {
    // Clearing the flag first makes further calls do nothing, so a volume set after the recording
    // is not overwritten by the stored one.
    if (!std::exchange(bSend, false)) return;
    engine::Microphone::Current().End();
    if (volume == 0) engine::LogError("设置音量0");
    engine::AudioListener::masterVolume = volume;
}

void AsrManager::SetGameVolume(float volume) {
    // During a recording the value goes to the stored volume, which EndRecording puts into force.
    const bool isRecording = Instance && Instance->bSend;
    (isRecording ? Instance->volume : engine::AudioListener::masterVolume) = volume;
}

std::string AsrManager::GetClipData() const {
    std::string bytes(mClip.size() * sizeof mClip[0], '\0');
    std::copy_n(reinterpret_cast<const char*>(mClip.data()), bytes.size(), bytes.data());
    return bytes;
}

int AsrManager::isMicOk() {
    // The answer to the request is not awaited; the caller has to ask again later.
    if (!engine::Plugin::Current().HasPermission(RecordAudio)) {
        engine::Plugin::Current().RequestPermission(RecordAudio);
        return -1;
    }
    if (engine::Microphone::Current().IsPresent()) return 0;
    Logger::Debug("Failed to find mic device");
    return 1;
}

// Playing.

void AsrManager::AddSoundData(const std::string& key, const std::string& bytes) {
    if (key.empty() || !soundContainer.emplace(key, bytes).second) return;
    mKeys.push_back(key);
    mBytes += bytes.size();
    // mKeys, soundContainer and mBytes change together, so while mBytes is above 0 there is a
    // front key to remove. A clip that alone exceeds the limit removes itself too, and DoPlay then
    // returns 1.
    for (; mBytes > KeptBytes; mKeys.pop_front()) {
        const auto oldest = soundContainer.extract(mKeys.front());
        mBytes -= oldest.mapped().size();
    }
    DoPlay(key);
}

int AsrManager::DoPlay(const std::string& key) {
    const auto found = soundContainer.find(key);
    if (found == soundContainer.end()) return 1;
    SetVoicePlaying(true);
    // An odd last byte is dropped: 5 bytes give 2 samples.
    std::vector<std::int16_t> samples(found->second.size() / sizeof(std::int16_t));
    std::copy_n(found->second.data(), samples.size() * sizeof samples[0], reinterpret_cast<char*>(samples.data()));
    // 48,000 samples last 3 seconds.
    mLastTime = static_cast<float>(samples.size()) / frequency;
    // A running routine goes on with the new mLastTime; a second one would count the same time
    // down twice as fast.
    if (!mPlaying.IsRunning()) mPlaying = engine::Start(this, PlayToEnd());
    sound->Stop();
    sound->mute = false;
    sound->clip = std::make_shared<engine::AudioClip>(1, frequency, std::move(samples));
    sound->Play();
    return 0;
}

engine::Routine AsrManager::PlayToEnd() {
    do {
        do {
            co_await engine::EndOfFrame();
            mLastTime -= engine::Time().delta;
        } while (mLastTime > 0);
        EndPlay();
        // The scripts may have answered with another message.
    } while (mLastTime > 0);
}

void AsrManager::DoStop() {
    sound->Stop();
    EndPlay();
}

void AsrManager::EndPlay() {
    SetVoicePlaying(false);
    // Reset before the scripts are called, because they may call DoPlay, whose new time must
    // survive for the outer loop of PlayToEnd.
    mLastTime = 0;
    LuaCall::Do(LuaFunc::SpeechPlayOver);
}

}  // namespace client
