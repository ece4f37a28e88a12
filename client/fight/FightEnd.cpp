#include "client/fight/FightEnd.h"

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
    // The last bullet tells of the hits.
    if (bEvent && run->fightActionData->bulletList.empty() && !PlayHitOver()) return;
    run->phase = FightRun::Phase::AwaitsBullets;
    PlayOverToLuaEx();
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
    if (PlayHitOver()) PlayOverToLuaEx();
}

/// Goes on as far as nothing is missing. Each step may call the scripts, which may end the run.
void FightEnd::PlayOverToLuaEx() {
    const auto run = mAction.CurrentRun();
    if (run->phase == FightRun::Phase::AwaitsBullets && mAction.bullets.IsEmpty())
        run->phase = FightRun::Phase::AwaitsShield;
    if (run->phase == FightRun::Phase::AwaitsShield) EndPart();
    if (mAction.IsPresent(run) && run->request.IsAnsweredBy(*run)) Answer();
}

void FightEnd::EndPart() {
    FightRun& run = mAction.Run();
    if (run.bShielding) return;
    if (run.isTarget || run.isStranded) BreakOff();
    run.request.End(run);
    // Some actions end elsewhere, and may have waited there at rest.
    if (mAction.IsAtRest() && !mAction.move.Data()) mAction.ways.Stay();
}

void FightEnd::BreakOff() {
    const FightRun& run = mAction.Run();
    run.request.LoseHits();
    mAction.screen.GiveBack();
    FightCameras::LeaveCam(run.curCamID);
}

void FightEnd::Answer() {
    const auto run = mAction.CurrentRun();
    FightRequest& request = run->request;
    if (request.stage == FightRequest::Stage::Plays) {
        if (const auto cameras = VirCamManager::Instance; cameras && !cameras->IsDefaultCam()) return;
        GiveBackScene();
        request.stage = FightRequest::Stage::Over;
    }
    if (request.wish.allHitOverTellLua && !request.HaveAllReacted()) return;
    if (mAction.IsPresent(run)) TellLuaCastOver();
}

void FightEnd::GiveBackScene() {
    mAction.hits.ClearFightInfo();
    mAction.ForgetSkipName();
    SceneLook::GiveBack();
    for (const auto& one : mAction.Run().request.Runs()) {
        if (const auto action = one->action.lock()) action->scene.GiveBack();
        // A camera that still waits for its delay would show after the end.
        FightCameras::LeaveCam(one->curCamID);
    }
    mAction.OnInitAttackData();
    mAction.LetRunOn();
    mAction.bullets.RemoveAll();
    mAction.move.MoveBackIsLock = false;
}

void FightEnd::TellLuaCastOver() {
    mAction.Run().request.stage = FightRequest::Stage::Answered;
    mAction.Tell(LuaFunc::OnCastOver, mAction.Id());
}

/// A blow may end a strike early: then its other hits do not come, nor the states that would show the others again and
/// bring back the camera.
void FightEnd::MakeUpForStates() {
    const auto run = mAction.CurrentRun();
    if (!run->isStranded && !mAction.IsAtRest()) return;
    if (run->phase == FightRun::Phase::AwaitsShield && run->bShielding && !mAction.scene.ShieldWillFall())
        mAction.scene.PlayShield({.isShield = false});
    FightRequest& request = run->request;
    if (!request.IsAnsweredBy(*run)) return;
    if (request.LacksHits()) request.LoseHits();
    if (const auto cameras = VirCamManager::Instance; cameras && !cameras->IsPlaying(FIGHTVCAM::DEFULT))
        for (const auto& one : request.Runs()) FightCameras::LeaveCam(one->curCamID);
}

void FightEnd::Update() {
    if (waitIdle) AttackPlayOver();
    if (mAction.Player()) MakeUpForStates();
    if (mAction.Player()) PlayOverToLuaEx();
}

}  // namespace client
