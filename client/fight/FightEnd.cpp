// How an action ends: by itself, or because somebody skips it or goes.

#include <algorithm>

#include "client/core/TimeScaleMgr.h"
#include "client/field/RoundFightCamera.h"
#include "client/field/SplitScreenCameraMgr.h"
#include "client/field/VirCamManager.h"
#include "client/fight/FightAction.h"
#include "client/fight/FightActionManager.h"
#include "client/fight/FightTextureShow.h"
#include "client/objects/ModelViewEx.h"
#include "client/objects/ObjBaseEx.h"
#include "client/objects/ObjManagerEx.h"
#include "client/render/CameraStackManager.h"
#include "engine/animate/Animator.h"
#include "engine/render/RenderPipeline.h"

namespace client {

void FightAction::AttackPlayOver() {
    const auto animator = Animator();
    mRun->waitIdle = !animator || animator->CurrentState(0).name != "Idleattack";
    if (!mRun->waitIdle && !mRun->request->isMoveBackCastOver) PlayOver(false);
}

void FightAction::PlayOver(bool bEvent) {
    const auto run = mRun;
    if (!run->data) return;
    if (!run->fightActionData->bulletList.empty()) {
        if (!bullets.IsEmpty()) {
            run->waitBullet = true;
            return;
        }
    } else if (bEvent && !PlayHitOver()) {
        return;
    }
    if (!run->waitBullet) PlayOverToLuaEx();
}

bool FightAction::PlayHitOver() {
    BeHelpOver();
    return Tell(LuaFunc::HitOver, Id());
}

void FightAction::BeHelpOver() {
    const std::uint64_t helper = mRun->request->helpObjId;
    if (ObjBaseEx* unit = helper ? ObjManagerEx::Instance().GetObj(helper) : nullptr) unit->AniPlay("protectback");
}

void FightAction::PlayOverToLua() {
    if (PlayHitOver() && std::exchange(mRun->waitBullet, false)) PlayOverToLuaEx();
}

void FightAction::PlayOverToLuaEx() {
    const auto run = mRun;
    run->isWaitSheiding = run->bShielding;
    if (run->bShielding) return;
    FightActionManager::OnActionOverBack();
    run->isCounted = false;
    run->isSilent = !FightActionManager::ActionIsOver();
    // Only the attacker knows whose reactions are awaited.
    if (!run->isSilent && run->ActionType == eActionType::ASSIST && run->request->allHitOverTellLua)
        run->isSilent = HandOver();
    if (!run->isSilent) Finish();
}

void FightAction::Finish() {
    const auto run = mRun;
    if (const auto cameras = VirCamManager::Instance; cameras && !cameras->IsDefaultCam()) {
        cameras->AddAction([weak = weak_from_this(), run] {
            if (const auto action = weak.lock(); action && action->IsPresent(run)) action->PlayOverToLuaEx();
        });
        return;
    }
    for (const auto& weak : std::exchange(mDefenders, {}))
        if (const auto defender = weak.lock()) defender->defence.ClearFightInfo(Id());
    mSkipStateName.clear();
    OnInitAttackData();
    mOrdered.clear();
    bullets.RemoveAll();
    move.MoveBackIsLock = false;
    run->AttackActionIsOver = true;
    TellLuaCastOver();
}

void FightAction::TellLuaCastOver() {
    FightRun& run = *mRun;
    const bool isComplete = run.mAwaited.empty() && run.IsSkillState && run.AttackActionIsOver;
    if (run.AllHitOverTellLua && !isComplete) return;
    run.IsSkillState = false;
    OnClearFightHitData();
    Tell(LuaFunc::OnCastOver, Id());
}

void FightAction::OnInitAttackData() {
    FightRun& run = *mRun;
    show.OnInitAttackData();
    run.AssistId = run.MainAttackId = 0;
    run.AssistGroup.clear();
    run.ActionType = eActionType::None;
    run.shakeCurveDic->clear();
    if (const auto pictures = FuncMgr::Instance; pictures && pictures->fightTextureShow)
        pictures->fightTextureShow->OnReleaseTexture();
    if (!run.bShielding) ObjManagerEx::Instance().SetFightNameBoardHide(false);

    engine::RenderSettings& settings = engine::RenderPipeline::Current().settings;
    if (const auto color = std::exchange(run.defaultColor, {})) {
        settings.ambientLight = *color;
        settings.skybox = run.dafaultSky;
    }
}

// Those who take part together.

void FightAction::Leave() {
    defence.GiveUp();
    const auto run = mRun;
    if (!std::exchange(run->isCounted, false)) return;
    FightActionManager::OnActionOverBack();
    // The last one tells the scripts, and that would have been this one.
    if (FightActionManager::ActionIsOver()) HandOver();
}

bool FightAction::HandOver() {
    std::vector<std::uint64_t> others = mRun->AssistGroup;
    others.insert(others.begin(), {mRun->MainAttackId, mRun->AssistId});
    for (const std::uint64_t id : others) {
        FightAction* other = Of(id);
        if (!other || other == this || !other->mRun->isSilent) continue;
        other->mRun->isSilent = false;
        other->mRun->isDeserted = true;
        other->Wake();
        return true;
    }
    return false;
}

void FightAction::GoOnWithoutOthers() {
    const auto run = mRun;
    if (std::exchange(run->isDeserted, false)) Finish();
    if (IsPresent(run) && run->AllHitOverTellLua && run->AttackActionIsOver && run->IsSkillState) TellLuaCastOver();
}

// Breaking off.

void FightAction::OnSetSkipSkillName() {
    const auto animator = Animator();
    if (animator) mSkipStateName = ObjManagerEx::GetAnimatorStateInfoName(animator->CurrentState(0)).value_or("");
}

void FightAction::StopOrdered(Until end) {
    ++mResets;
    // Stopping one may destroy this player's last owner, but not before the end of the frame.
    for (Ordered& ordered : std::exchange(mOrdered, {}))
        if (end == Until::FullReset || ordered.end == Until::AnyReset)
            ordered.routine.Stop();
        else
            mOrdered.push_back(ordered);
    bSlowdown = false;
    if (std::exchange(isHeld, false) && player && !player->IsFreeze()) player->SpeedAniSpeed(1);
}

void FightAction::OnReplaySkill(bool vNeedAllOperation) {
    OnInitAnimAllParam();
    // Objects also go while others fight.
    if (vNeedAllOperation || !mOrdered.empty()) TimeScaleMgr::Instance.SetFightScale(1);
    StopOrdered(vNeedAllOperation ? Until::FullReset : Until::AnyReset);
    effects.RemoveAll();
    bullets.RemoveAll();
    const bool isAway = move.Data() || (mRun->data && !mRun->AttackActionIsOver);
    move.OnClear();
    move.MoveBackIsLock = false;
    show.ReleaseSceneModels();
    show.StopSounds();
    if (!vNeedAllOperation) return;

    if (const auto stack = CameraStackManager::Instance) stack->OnResetRadialBlur();
    if (const auto camera = RoundFightCamera::Intance) camera->OnClearAcesOperation();
    if (isAway) {
        ReturnHome();
        if (const auto pictures = FuncMgr::Instance; pictures && pictures->fightTextureShow)
            pictures->fightTextureShow->Reset();
    }
    if (const ModelViewEx* view = player->ModelView(); view && view->Materials()) {
        view->Materials()->DisableRimLightKeyWord();
        view->Materials()->RevertDissolvedMatData();
    }
    if (const auto screens = SplitScreenCameraMgr::Instance) screens->OnClearLight();
    Leave();
    mRun->bShielding = false;
    OnInitAttackData();
    mRun = std::make_shared<FightRun>();
    // This may let others tell the scripts of their end.
    if (const auto cameras = VirCamManager::Instance) cameras->PlayeDefaultVirtualCam();
}

void FightAction::OnInitAnimAllParam() {
    using Kind = engine::AnimatorController::ParameterKind;
    const auto animator = Animator();
    if (!animator) return;
    for (const auto& parameter : animator->Parameters()) {
        if (parameter.kind == Kind::Real) animator->SetReal(parameter.name, 0);
        if (parameter.kind == Kind::Integer) animator->SetInteger(parameter.name, -1);
        if (parameter.kind == Kind::Switch) animator->SetSwitch(parameter.name, false);
        if (parameter.kind == Kind::Trigger) animator->ResetTrigger(parameter.name);
    }
}

void FightAction::RemoveSelf() {
    Leave();
    player = nullptr;
    mRun = std::make_shared<FightRun>();
    defence.Clear();
    OnReplaySkill(false);
}

}  // namespace client
