#include "client/fight/FightEnd.h"

#include <utility>

#include "client/field/VirCamManager.h"
#include "client/fight/FightAction.h"
#include "client/fight/FightCameras.h"
#include "client/fight/SceneLook.h"
#include "client/objects/ObjBaseEx.h"
#include "client/objects/ObjManagerEx.h"
#include "engine/animate/Animator.h"

namespace client {

void FightEnd::AttackPlayOver() {
    const FightRun& run = mAction.Run();
    waitIdle = !run.isStranded && !mAction.IsAtRest();
    // After a hit there may have been no state to leave, and the next action would leave its own too early.
    if (const auto animator = mAction.Animator(); animator && !waitIdle) animator->ResetTrigger("exit");
    if (!waitIdle && !run.request.wish.isMoveBackCastOver) PlayOver(false);
}

void FightEnd::PlayOver(bool bEvent) {
    const auto run = mAction.CurrentRun();
    if (!run->data) return;
    if (!run->fightActionData->bulletList.empty()) {
        if (!mAction.bullets.IsEmpty()) {
            waitBullet = true;
            return;
        }
    } else if (bEvent && !PlayHitOver()) {
        return;
    }
    if (!waitBullet) PlayOverToLuaEx();
}

bool FightEnd::PlayHitOver() {
    BeHelpOver();
    return mAction.Tell(LuaFunc::HitOver, mAction.Id());
}

void FightEnd::BeHelpOver() {
    const std::uint64_t helper = mAction.Run().request.wish.helpObjId;
    if (ObjBaseEx* unit = helper ? ObjManagerEx::Instance().GetObj(helper) : nullptr) unit->AniPlay("protectback");
}

void FightEnd::PlayOverToLua() {
    if (PlayHitOver() && std::exchange(waitBullet, false)) PlayOverToLuaEx();
}

void FightEnd::OnShieldOver() {
    if (isWaitSheiding) PlayOverToLuaEx();
}

void FightEnd::PlayOverToLuaEx() {
    const auto run = mAction.CurrentRun();
    const bool isBrokenOff = run->isHit || run->isStranded;
    isWaitSheiding = run->bShielding;
    if (run->bShielding) {
        // The states that would end the shield show nothing any more.
        if (isBrokenOff && !mAction.scene.ShieldWillFall()) mAction.scene.PlayShield({.isShield = false});
        return;
    }
    if (isBrokenOff) {
        // Camera and tones, too, go back at once.
        mAction.screen.GiveBack();
        FightCameras::LeaveCam(run->curCamID);
        if (!mAction.IsPresent(run)) return;
    }
    const bool isLast = run->request.End(*run);
    // Some actions end elsewhere, and may have waited there at rest.
    if (mAction.IsAtRest() && !mAction.move.Data()) mAction.ways.Stay();
    if (isLast) Finish();
}

void FightEnd::Finish() {
    const auto run = mAction.CurrentRun();
    if (const auto cameras = VirCamManager::Instance; cameras && !cameras->IsDefaultCam()) {
        cameras->AddAction([weak = mAction.weak_from_this(), run] {
            if (const auto action = weak.lock(); action && action->IsPresent(run)) action->end.PlayOverToLuaEx();
        });
        return;
    }
    mAction.hits.ForgoRest();
    if (!mAction.IsPresent(run)) return;
    mAction.hits.ClearFightInfo();
    mAction.ForgetSkipName();
    SceneLook::GiveBack();
    for (const auto& one : run->request.Runs())
        if (const auto action = one->action.lock()) action->scene.GiveBack();
    mAction.OnInitAttackData();
    mAction.LetRunOn();
    mAction.bullets.RemoveAll();
    mAction.move.MoveBackIsLock = false;
    if (mAction.IsPresent(run)) TellLuaCastOver();
}

void FightEnd::TellLuaCastOver() {
    FightRequest& request = mAction.Run().request;
    if (request.wish.allHitOverTellLua) {
        if (request.isAnswered) return;
        awaitsReactions = !mAction.hits.AllHaveReacted();
        // The unit may have rested while it waited for the camera.
        if (awaitsReactions) return mAction.Wake();
    }
    request.isAnswered = true;
    mAction.hits.OnClearFightHitData();
    mAction.Tell(LuaFunc::OnCastOver, mAction.Id());
}

void FightEnd::OnReaction() {
    if (awaitsReactions) TellLuaCastOver();
}

void FightEnd::Update() {
    if (waitIdle) AttackPlayOver();
    if (!mAction.Player()) return;
    const FightRun& run = mAction.Run();
    if (run.request.TakeOver(run)) Finish();
    if (awaitsReactions) mAction.hits.LookForLost();
    if (awaitsReactions) TellLuaCastOver();
}

}  // namespace client
