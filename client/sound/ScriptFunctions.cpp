#include "client/sound/ScriptFunctions.h"

#include "client/codec/ScriptMessages.h"
#include "client/lua/HostTable.h"
#include "client/net/NetManager.h"
#include "client/net/VoiceClips.h"
#include "client/sound/AsrManager.h"
#include "client/sound/LipMgr.h"
#include "client/sound/SoundManager.h"
#include "engine/base/Log.h"

namespace client {

const HostTable soundfunction = {
    "soundfunction",
    OnError::Raise,
    {
        // soundfunction.SetBGM(on): 1 switches music on
        {"SetBGM", {.count = 1}, [](int on) { SoundManager::Instance->SetEnableBGM(on == 1); }},
        // on = soundfunction.GetBGM(): 1 or 0
        {"GetBGM", [] { return SoundManager::Instance->EnableBGM() ? 1 : 0; }},
        // soundfunction.StopBGM(fadeTime)
        {"StopBGM", [](float fadeTime) { SoundManager::Instance->StopBGM(fadeTime); }},
        // soundfunction.StopDialog(fadeTime)
        {"StopDialog", [](float fadeTime) { SoundManager::Instance->StopDialog(fadeTime); }},
        // soundfunction.StopAllEffectMusic(): stops all sounds, spoken lines too, but no music
        {"StopAllEffectMusic", [] { SoundManager::Instance->StopAllSoundEffect(); }},
        // soundfunction.StopSound(tag)
        {"StopSound", [](std::uint32_t tag) { SoundManager::Instance->StopSoundEffectByTag(tag); }},
        // tag = soundfunction.PlaySound(id, [object])
        {"PlaySound",
         [](HostCall& call, int id) {
             const std::uint64_t object = call.Count() == 2 ? call.Read<std::uint64_t>(2) : 0;
             return SoundManager::Instance->PlaySound(id, object);
         }},
        // soundfunction.PlayTimelineSound(id, actor)
        {"PlayTimelineSound", [](int id, int actor) { SoundManager::Instance->PlayTimelineSound(id, actor); }},
        // soundfunction.StartRecording()
        {"StartRecording",
         [] {
             if (!AsrManager::Instance) return engine::LogError("语音脚本没有挂载");
             AsrManager::Instance->OnClickStartButton();
         }},
        // result = soundfunction.StopRecording(): 0 recorded, 1 no microphone, 2 too short, 3 too long
        {"StopRecording",
         [] {
             using Result = AsrManager::eSoundRecordType;
             return static_cast<int>(AsrManager::Instance ? AsrManager::Instance->OnClickStopButton()
                                                          : Result::TooShort);
         }},
        // missing = soundfunction.PlaySpeechVoice(key): 1 when there is no such message, else 0, and SpeechPlayOver()
        // comes at its end
        {"PlaySpeechVoice", [](std::string key) { return AsrManager::Instance->DoPlay(key); }},
        // soundfunction.StopSpeechVoice()
        {"StopSpeechVoice", [] { AsrManager::Instance->DoStop(); }},
        // percent = soundfunction.PlaySkillSetVolume(percent)
        {"PlaySkillSetVolume",
         [](HostCall& call, float percent) {
             SoundManager::Instance->PlaySkillSetVolume(percent);
             return call.LastArgument();
         }},
        // soundfunction.ResetSkillSetVolume(): takes back PlaySkillSetVolume
        {"ResetSkillSetVolume", [] { SoundManager::Instance->ResetSkillSetVolume(); }},
    }};

const HostTable SoundFunctions = {
    "EngineFunction",
    OnError::Raise,
    {
        // EngineFunction.StopLip(): all mouths close
        {"StopLip", Quiet, [] { LipMgr::Instance().StopLip(); }},
        // EngineFunction.NewNetCallChat(packetId, functionId, serviceType, className, table): NewNetCall with what was
        // recorded last, if the message is one for chats
        {"NewNetCallChat", Quiet,
         [](unsigned packetId, unsigned functionId, Strict<int> serviceType, std::string className, TableValue table) {
             const std::string payload = EncodeTable(className, table);
             const std::string clip = AsrManager::Instance->GetClipData();
             NetManager::SendCall(packetId, functionId, serviceType,
                                  AttachVoiceClip(functionId, payload, clip, AsrManager::Instance->GetClipTime()));
         }},
    },
    /*isLiteral=*/true};

}  // namespace client
