#include "client/fight/ScriptFunctions.h"

#include <algorithm>

#include "client/core/CoroutineMgr.h"
#include "client/core/Logger.h"
#include "client/core/TimeScaleMgr.h"
#include "client/field/SplitScreenCameraMgr.h"
#include "client/field/VirCamManager.h"
#include "client/fight/FightAction.h"
#include "client/fight/FightEntry.h"
#include "client/fight/FightTextureShow.h"
#include "client/lua/HostTable.h"
#include "client/lua/LuaManager.h"
#include "client/objects/ModelViewEx.h"
#include "client/objects/ObjManagerEx.h"
#include "client/tables/TableText.h"
#include "client/text/ExpressionHelper.h"
#include "engine/base/Log.h"

namespace client {
namespace {

/// "101;102:103": groups of objects. Who is not there is left out, and an empty group ends the list.
void ReadTargets(const std::string& text, FightWish& wish) {
    std::vector<std::uint64_t> all;
    const auto add = [](std::vector<std::uint64_t>& list, std::uint64_t id) {
        if (std::ranges::find(list, id) == list.end()) list.push_back(id);
    };
    for (const auto group : SplitText(text, ':')) {
        if (group.empty()) break;
        auto& targets = wish.targetList.emplace_back();
        for (const auto cell : SplitText(group, ';')) {
            const auto id = ParseId(cell);
            if (!id || !ObjManagerEx::Instance().GetObj(*id)) continue;
            add(targets, *id);
            add(all, *id);
        }
    }
    wish.targetCount = static_cast<int>(all.size());
}

/// The arguments that both kinds of requests have: 3 to 12, and three that begin at `last`.
FightWish ReadWish(const HostCall& call, int last) {
    return {.name = call.Read<std::string>(3),
            .x = call.Read<float>(4),
            .z = call.Read<float>(5),
            .y = call.Read<float>(6),
            .helpObjId = call.Read<std::uint64_t>(7),
            .defense = call.Read<int>(8) == 1,
            .bulletStr = call.Read<std::string>(9),
            .bLeft = call.Read<bool>(10),
            .bChangeShow = call.Read<bool>(11),
            .fovData = call.Read<std::string>(12),
            .isMoveBackCastOver = call.Read<bool>(last),
            .isSkipSkill = call.Read<bool>(last + 1),
            .allHitOverTellLua = call.Read<bool>(last + 2)};
}

void Play(FightWish wish, const std::string& targets) {
    ReadTargets(targets, wish);
    if (wish.isSkipSkill) {
        FightEntry::OnClearAllSkillEffect(wish.objId);
        if (wish.isGroupSkill) FightEntry::OnClearAllSkillEffect(wish.assistId);
        for (const std::uint64_t id : wish.assistIdList) FightEntry::OnClearAllSkillEffect(id);
    }
    if (!wish.isGroupSkill) engine::LogInfo("skillName = " + wish.name + ", targetStr = " + targets);
    if (const auto host = CoroutineMgr::Instance)
        engine::Start(host->Obj, FightEntry::StartPlayAction(std::make_shared<FightRequest>(std::move(wish))));
}

void PlayAction(const HostCall& call, std::uint64_t attacker, const std::string& targets) {
    FightWish wish = ReadWish(call, 13);
    wish.objId = attacker;
    wish.textureName = call.Read<std::string>(16);
    Play(std::move(wish), targets);
}

void GroupPlayAction(const HostCall& call, const std::string& fighters, const std::string& targets) {
    if (targets.empty()) return;
    const auto ids = SplitText(fighters, ':');
    const auto attacker = ParseId(ids[0]), assistant = ParseId(ids.size() > 1 ? ids[1] : "");
    if (!attacker || !assistant) throw std::invalid_argument("No fighters : " + fighters);
    FightWish wish = ReadWish(call, 14);
    wish.objId = *attacker;
    wish.textureName = call.Read<std::optional<std::string>>(17).value_or("|");
    wish.isGroupSkill = true;
    wish.assistId = *assistant;
    wish.assistBulletStr = call.Read<std::string>(13);
    const auto assistants = call.Read<std::string>(18);
    if (assistants != "-1")
        for (const auto cell : SplitText(assistants, '|'))
            if (const auto id = ParseId(cell)) wish.assistIdList.push_back(*id);
    Play(std::move(wish), targets);
}

/// Of an object; a missing one is logged for the function that asked.
FightAction* ActionOf(std::uint64_t object, const char* function) {
    FightAction* action = FightAction::Of(object);
    if (!action) Logger::Error("{0} Obj Missing : {1}", function, object);
    return action;
}

void PlayDefaultVirtualCam() {
    if (VirCamManager::Instance) VirCamManager::Instance->PlayeDefaultVirtualCam();
}

}  // namespace

const HostTable FightFunction = {
    "FightFunction",
    OnError::Swallow,
    {
        // FightFunction.PlayAction(attacker, "2;3:4", action, x, z, angle, helper, defends, "1,2", isLeft, isChanged,
        // "1;40|3;50", isOverWhenHomeBegins, isSkipped, waitsForHits, picture): plays a row of "FightAction" at groups
        // of targets. (x, z) is where they are hit, -9999 for nowhere, and the angle the way there; the helper protects
        // them, or is 0; with defends 1 they ward it off. "1,2": a bullet flies for each number, which FightOnhit hands
        // back. "1;40|3;50": the field of view for one target and for three. The picture takes the place of the one in
        // "FightTexture"; "" keeps that
        {"PlayAction",
         [](HostCall& call, std::uint64_t attacker, std::string targets) { PlayAction(call, attacker, targets); }},
        // FightFunction.GroupPlayAction("attacker:assistant", "2;3:4", action, x, z, angle, helper, defends, "1,2",
        //                               isLeft, isChanged, "1;40|3;50", assistants' "1,2", isOverWhenHomeBegins,
        //                               isSkipped, waitsForHits, picture, "further|assistants"): PlayAction for several
        //                               who attack together; "-1" for no further ones. Nothing without targets
        {"GroupPlayAction",
         [](HostCall& call, std::string fighters, std::string targets) { GroupPlayAction(call, fighters, targets); }},
        // FightFunction.ClearAllSkillEffect(object): breaks off what it plays
        {"ClearAllSkillEffect", [](std::uint64_t object) { FightEntry::OnClearAllSkillEffect(object); }},
        // FightFunction.PlayAllOver(): nothing
        {"PlayAllOver", [] {}},

        // FightFunction.CallPlayHit(defender, attacker, secondsOfStandingStill, afterSeconds): the answer to a hit
        {"CallPlayHit", [](std::uint64_t defender, std::uint64_t attacker, float slowdown,
                           float delay) { FightEntry::OnPlayDefHit(defender, attacker, slowdown, delay); }},
        // FightFunction.CallBulletHit(defender, attacker, number): the answer to the hit of a bullet
        {"CallBulletHit",
         [](std::uint64_t defender, std::uint64_t attacker, int multi) {
             if (FightAction* action = FightAction::Of(defender)) action->defence.OnHit(attacker, 0, multi, 0.1f);
         }},

        // FightFunction.OnSetIdelPosture(object, on): the layer "Posture Layer" of its controller, as for somebody who
        // is tired
        {"OnSetIdelPosture",
         [](std::uint64_t object, bool state) { ObjManagerEx::Instance().OnSetIdelPosture(object, state); }},
        // FightFunction.OnSetAnimatorLayerState(object, on, layer): the layer of its controller that has this name
        {"OnSetAnimatorLayerState",
         [](std::uint64_t object, bool state, std::string layer) {
             ObjManagerEx::Instance().OnSetAnimatorLayerState(object, state, layer);
         }},
        // FightFunction.setFighterMesh(object, on): nothing
        {"setFighterMesh", [](std::uint64_t, bool) {}},
        // FightFunction.setMeshFix(on): only remembered
        {"setMeshFix", [](bool on) { ModelViewEx::bFixTriangle = on; }},

        // on = FightFunction.SetTimeDoubleSpeedState(on)
        {"SetTimeDoubleSpeedState",
         [](HostCall& call, bool state) {
             TimeScaleMgr::Instance.SetDoubleSpeedState(state);
             return call.LastArgument();
         }},
        // tick = FightFunction.SetAllPlayerActionSpeed(factor)
        {"SetAllPlayerActionSpeed",
         [](float speed) {
             FightEntry::SetAllPlayerActionSpeed(speed);
             return LuaManager::GetNowTick();
         }},
        // FightFunction.PauseAction()
        {"PauseAction", [] { FightEntry::PauseAction(); }},
        // tick = FightFunction.ResumeAction()
        {"ResumeAction",
         [] {
             FightEntry::ResumeAction();
             return LuaManager::GetNowTick();
         }},

        // FightFunction.PlayDefaultVirtualCam()
        {"PlayDefaultVirtualCam", [] { PlayDefaultVirtualCam(); }},
        // FightFunction.PlayFightOperateCam(type): 0 shows the whole fight, anything else the choice of a target
        {"PlayFightOperateCam",
         [](int type) {
             if (VirCamManager::Instance) VirCamManager::Instance->PlayFightOperateCam(type);
         }},
        // FightFunction.ResetFight()
        {"ResetFight",
         [] {
             PlayDefaultVirtualCam();
             const auto pictures = FuncMgr::Instance;
             if (pictures && pictures->fightTextureShow) pictures->fightTextureShow->Reset();
             if (SplitScreenCameraMgr::Instance) SplitScreenCameraMgr::Instance->EndShield();
         }},
        // FightFunction.CacheSkillDesModifyParas({1, 2, 3}): for the descriptions of skills in this fight
        {"CacheSkillDesModifyParas",
         [](std::vector<int> values) {
             ExpressionHelper::SkillDesModifyParas = std::move(values);
             ExpressionHelper::IsInFight = true;
         }},

        // effect = FightFunction.CreateFightEffect(object, row): nothing without the object
        {"CreateFightEffect",
         [](std::uint64_t object, int row) -> std::optional<std::tuple<int>> {
             FightAction* action = ActionOf(object, "CreateFightEffect");
             if (!action) return std::nullopt;
             return action->effects.PlayEffect(row, -1);
         }},
        // FightFunction.SetFightEffectOrientation(effect, target, mount, object): towards a place on the target
        {"SetFightEffectOrientation",
         [](int effect, std::uint64_t target, int mount, std::uint64_t object) {
             if (FightAction* action = ActionOf(object, "SetFightEffectOrientation"))
                 action->effects.SetEffectOrientation(effect, target, mount);
         }},
        // FightFunction.SetFightEffectScale(effect, scale, withShape, object)
        {"SetFightEffectScale",
         [](int effect, float scale, bool needShape, std::uint64_t object) {
             if (FightAction* action = ActionOf(object, "SetFightEffectScale"))
                 action->effects.SetEffectScale(effect, scale, needShape);
         }},
    },
};

}  // namespace client
