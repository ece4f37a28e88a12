#include "client/sound/ScriptFunctions.h"

#include "client/lua/HostTable.h"
#include "client/sound/LipMgr.h"
#include "client/sound/SoundManager.h"

namespace client {

const HostTable soundfunction = {
    "soundfunction",
    OnError::Raise,
    {
        // soundfunction.SetBGM(on): 1 switches music on
        {"SetBGM", {.count = 1}, [](int on) { SoundManager::Instance->SetEnableBGM(on == 1); }},
        // on = soundfunction.GetBGM()
        {"GetBGM", [] { return SoundManager::Instance->EnableBGM() ? 1 : 0; }},
        // soundfunction.StopBGM(fadeTime)
        {"StopBGM", [](float fadeTime) { SoundManager::Instance->StopBGM(fadeTime); }},
        // soundfunction.StopDialog(fadeTime)
        {"StopDialog", [](float fadeTime) { SoundManager::Instance->StopDialog(fadeTime); }},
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
        // percent = soundfunction.PlaySkillSetVolume(percent)
        {"PlaySkillSetVolume",
         [](HostCall& call, float percent) {
             SoundManager::Instance->PlaySkillSetVolume(percent);
             return call.LastArgument();
         }},
        {"ResetSkillSetVolume", [] { SoundManager::Instance->ResetSkillSetVolume(); }},
    }};

const HostTable LipFunctions = {"EngineFunction",
                                OnError::Raise,
                                {
                                    {"StopLip", Quiet, [] { LipMgr::Instance().StopLip(); }},
                                },
                                /*isLiteral=*/true};

}  // namespace client
