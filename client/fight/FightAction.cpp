/*
 * Leads a fighter through one action at a time, whose state is in mRun. PlayAction replaces the
 * old run and starts the routine Play, which prepares the new one and casts it; entries of attList
 * then go to the animator, with playIndex as the position in that list. Update moves the parts on
 * and watches for an animator that is missing, changed or stuck, in which case Strand gives the
 * course up. Leave works on mRun, so it must come before mRun is replaced. After RemoveSelf player
 * is null, and steps that may run later have to check it.
 */
#include "client/fight/FightAction.h"

#include "client/camera/CameraManager.h"
#include "client/camera/CameraShake.h"
#include "client/core/CoroutineMgr.h"
#include "client/core/Logger.h"
#include "client/core/TimeScaleMgr.h"
#include "client/field/SplitScreenCameraMgr.h"
#include "client/field/VirCamManager.h"
#include "client/fight/FightCameras.h"
#include "client/fight/FightEntry.h"
#include "client/fight/FightStates.h"
#include "client/fight/FightTextureShow.h"
#include "client/fight/RowFaults.h"
#include "client/objects/ModelDataEx.h"
#include "client/objects/ModelViewEx.h"
#include "client/objects/ObjAnimator.h"
#include "client/objects/ObjBaseEx.h"
#include "client/objects/ObjManagerEx.h"
#include "client/scenes/GameLogic.h"
#include "client/tables/TableText.h"
#include "engine/animate/Animator.h"
#include "engine/base/Log.h"
#include "engine/base/Numbers.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/run/Loop.h"

namespace client {
namespace {

using Entry = FightActionData::Step;

/// Seconds in which any animator goes on, if it can.
constexpr float LongestHoldUp = 3;

/// An entry that only lets the animator leave its state.
bool IsExit(const Entry& entry) {
    return !entry.empty() && entry[0].first == "exit";
}

/// Of "1;40|3;50": the last one before a greater number of targets.
float ChooseFov(const std::string& fovData, int targetCount) {
    // With "1;40|3;50", two targets give 40 and three give 50. No target at all gives -1, as the
    // first count is already too great. The counts must rise from left to right, because the
    // search stops at the first one that is too great.
    float fov = -1;
    for (const auto cell : SplitText(fovData, '|')) {
        const auto parts = SplitText(cell, ';');
        if (parts.size() < 2 || parts[0] == "-1") continue;
        const auto count = engine::ParseInt32(parts[0]);
        const auto value = engine::ParseReal(parts[1]);
        if (!count || !value) continue;
        if (*count > targetCount) break;
        fov = static_cast<float>(*value);
    }
    return fov;
}

}  // namespace

FightAction::FightAction(ObjBaseEx& owner, const std::string& skipStateName)
    : move(owner), player(&owner), mSkipStateName(skipStateName) {}

FightAction::~FightAction() = default;

FightAction* FightAction::Of(std::uint64_t id) {
    ObjBaseEx* object = ObjManagerEx::Instance().GetObj(id);
    return object ? Of(*object) : nullptr;
}

FightAction* FightAction::Of(const ObjBaseEx& object) {
    return dynamic_cast<FightAction*>(object.Action());
}

std::uint64_t FightAction::Id() const {
    return player->GetObjId();
}

// Null also after RemoveSelf, when there is no player any more.
engine::Ref<engine::Animator> FightAction::Animator() const {
    return player && player->Animator() ? player->Animator()->Ani() : nullptr;
}

bool FightAction::IsAtRest() const {
    const auto animator = Animator();
    return animator && animator->CurrentState(0).name == "Idleattack";
}

/// A blow that scripts play by themselves. At rest it only holds the course up.
void FightAction::OnAniPlay(const std::string& trigger) {
    const bool isBlow = trigger == "hit" || trigger == "defenses";
    // IsOnCourse comes first because it also makes sure that there is an animator to ask. The mark
    // stays until OnRest, where IsLost decides whether the blow has thrown the fighter off his
    // course.
    if (isBlow && IsOnCourse() && !IsAtRest() && Animator()->Trigger(trigger)) mRun->isFlinching = true;
}

void FightAction::HearClipEvents(engine::Node& animator) {
    animator.GetOrAdd<AnimatorEvent>()->mNeedOperation = true;
}

// The handle is empty when there is no host for routines. Otherwise the routine is noted with the
// kind of reset that ends it, for StopOrdered; finished ones are cleared out here, so the list
// does not grow with them.
engine::RoutineHandle FightAction::Order(Until until, engine::Routine routine) {
    if (!CoroutineMgr::Instance) return {};
    std::erase_if(mOrdered, [](const Ordered& ordered) { return !ordered.routine.IsRunning(); });
    // Its first step may already end the action, and whatever that has ordered.
    const unsigned reset = mResets;
    engine::RoutineHandle handle = engine::Start(CoroutineMgr::Instance->Obj, std::move(routine));
    if (reset == mResets)
        mOrdered.push_back({until, handle});
    else
        handle.Stop();
    return handle;
}

// The start.

void FightAction::PlayAction(const std::shared_ptr<FightRun>& run) {
    // The old run is kept, as its shielding and its camera are still needed after mRun has
    // changed.
    const auto before = mRun;
    // After its end the last action may still be on its way home, or not at rest there. An "exit" that its animator has
    // not used would break the next course.
    const bool isReturning = move.Data() || end.WaitsForRest();
    if (move.Data()) ways.ReturnHome();
    if (before->IsUnderWay() || isReturning) BreakAnimation();
    if (before->IsUnderWay()) {
        bullets.RemoveAll();
        GiveBack();
    }
    before->request.OnClearFightHitData(*before);
    // This has to leave the old run, so it stands before the assignment to mRun.
    Leave();
    run->action = weak_from_this();
    mRun = run;
    mMayStandUp = mIsDead;
    Wake();
    if (before->phase == FightRun::Phase::Left) FightCameras::LeaveCam(before->curCamID);
    // The states that would show the others again do not come any more.
    if (std::exchange(before->bShielding, false) && !Tell(LuaFunc::OnShowOtherPlayer)) return;

    // The start may come much later, when the animator is ready. By then the action may be gone or
    // may have another run, so it is held weakly and checked again.
    const auto begin = [weak = weak_from_this(), run] {
        const auto action = weak.lock();
        const auto host = CoroutineMgr::Instance;
        if (action && action->IsPresent(run) && host) engine::Start(host->Obj, Play(action, run));
    };
    ObjAnimator* animator = player->Animator();
    if (animator && !animator->bInit())
        animator->AddAction(begin);
    else
        begin();
}

// Both pointers are taken by value, so they live in the routine while it waits. After each wait
// the run may have been replaced or stranded, and then the routine ends without touching it.
engine::Routine FightAction::Play(std::shared_ptr<FightAction> action, std::shared_ptr<FightRun> run) {
    const auto isWanted = [&] { return action->IsPresent(run) && !run->isStranded; };
    action->Begin();
    if (const std::string& picture = run->data->SkillBeginPic; picture != "null") {
        action->show.OnPlayTexture(picture);
        // The picture gets this moment before the fighter takes his place.
        co_await engine::Seconds(0.05);
        if (!isWanted()) co_return;
    }
    action->ways.TakePlace();
    action->hits.PrepareDefenders();
    if (run->data->Delay > 0) {
        co_await engine::Seconds(run->data->Delay);
        if (!isWanted()) co_return;
    }
    action->Cast();
}

void FightAction::Begin() {
    move.MoveBackIsLock = false;
    defence.Clear();
    FightRun& run = *mRun;
    FightWish& wish = run.request.wish;
    run.phase = FightRun::Phase::Plays;
    run.isTarget = false;
    // CheckAnimator compares this with the present animator. If it was replaced or is gone, the
    // triggers set for this run are lost with it, and the run is stranded.
    run.leader = Animator();
    if (run.leader) TellRowFaults(run, *run.leader);
    ways.Begin();
    run.posX = wish.x;
    run.posZ = wish.z;
    run.FovValue = ChooseFov(wish.fovData, wish.targetCount);
    if (run.ActionType == eActionType::MAINATTACK && wish.allHitOverTellLua) {
        // Without entries for defenders there would be no hit to report on, so the wish is dropped
        // and the rest of the action plays on.
        if (run.fightActionData->defList.empty()) {
            engine::LogError("attack record Id = " + std::to_string(run.data->Id) +
                             ", AllHitOverTellLua state Error, have not hit");
            wish.allHitOverTellLua = false;
        } else {
            run.request.OnInitFightHitData();
        }
    }
    if (const auto cameras = CameraManager::Instance; cameras && GameLogic::Instance && !wish.isSkipSkill)
        if (const auto shake = cameras->GetCurCameraShakeComponent()) shake->OpenShake = true;
    screen.OnInitShakeCurve();
}

// The entries for the animator.

void FightAction::Cast() {
    FightRun& run = *mRun;
    const auto& list = run.fightActionData->attList;
    const bool attacks = run.ActionType == eActionType::MAINATTACK || run.ActionType == eActionType::ASSIST;
    if (run.playIndex >= list.size() || !attacks) return;
    // GoOn may cast the same run a second time, and the bullets are then counted afresh.
    run.BulletIndexDic.clear();
    const Entry& first = list[run.playIndex];
    // An action in place hands over a whole group of entries at once. Any other sends its first
    // entry alone and leaves playIndex at 1, which IsLost reads as the run-up while a forward move
    // lasts.
    if (first.find("inplace")) return PlaySkill();
    PlayAni(first);
    ++run.playIndex;
    if (run.data->IsReady == 1) ways.OnStateExit(MoveActionType::Forword);
}

// True from the first entry given to the animator until the way home begins. The callers rely on
// the animator being there when this is true.
bool FightAction::IsOnCourse() const {
    const bool isGoingHome = end.WaitsForRest() || (move.Data() && move.Data()->mType == MoveActionType::Back);
    return mRun->phase == FightRun::Phase::Plays && !mRun->isStranded && mRun->playIndex > 0 && !isGoingHome &&
           Animator();
}

// A flinching fighter whose "exit" is still set can go on after the blow. If the trigger has been
// used up, nothing leads him back into the course. During the run-up the move itself still goes
// on, so that does not count.
bool FightAction::IsLost() const {
    const auto& way = move.Data();
    const bool isRunningUp = way && way->mType == MoveActionType::Forword && mRun->playIndex == 1;
    return mRun->isFlinching && IsOnCourse() && !isRunningUp && !Animator()->Trigger("exit");
}

// Either the animator has fallen back to rest in the middle of the course, or an "exit" is pending
// that it does not take, without a flinch or a clip to wait for. Update asks before and after its
// steps, so a hold-up that they resolve does not count.
bool FightAction::IsHeldUp() const {
    if (!IsOnCourse() || move.Data()) return false;
    const auto animator = Animator();
    return IsAtRest() || (!mRun->isFlinching && animator->Trigger("exit") && !animator->WaitsForClip(0));
}

void FightAction::GoOn() {
    const auto animator = Animator();
    // Measured in the animator's own time: at half speed, six seconds of game time make up the
    // three that are allowed. A stopped animator adds nothing.
    const float passed = animator->IsRunning() ? engine::Time().delta * animator->speed : 0;
    // It could not go on yet.
    if (passed == 0) return;
    if ((mRun->heldUpTime += passed) > LongestHoldUp) {
        Logger::Error("FightAttAction[{0}] ActStr: it leads {1} to no state", mRun->data->Id, player->GetName());
        // Outside its rest the animator would stay stuck in its state, so it is reset before the
        // run is given up.
        if (!IsAtRest()) BreakAnimation();
        return Strand();
    }
    // The last "exit" was told too early, or while the fighter flinched.
    if (!IsAtRest() || !animator->Trigger("exit")) return;
    // Nobody is hit twice.
    if (mRun->hitPoints > 0) return Strand();
    animator->ResetTrigger("exit");
    mRun->playIndex = 0;
    Cast();
}

// Plays one group of entries, up to the next "exit". For exit, a, b, exit, c the first call sends
// "exit", a and b and stops at index 3; the next one sends "exit" and c. An index past the end
// does nothing.
void FightAction::PlaySkill() {
    FightRun& run = *mRun;
    const auto& list = run.fightActionData->attList;
    if (run.playIndex >= list.size()) return;
    if (IsExit(list[run.playIndex])) {
        player->AniPlay("exit");
        ++run.playIndex;
    }
    while (run.playIndex < list.size()) {
        PlayAni(list[run.playIndex++]);
        if (run.playIndex < list.size() && IsExit(list[run.playIndex])) return;
    }
}

void FightAction::PlayAni(const Entry& entry) {
    using Kind = engine::AnimatorController::ParameterKind;
    const auto animator = Animator();
    if (!animator) return Logger::Error("vq Player animator missing id = {0}", Id());
    // Names that the animator does not have are passed over. A switch is on for 1 and off for
    // other numbers, and a trigger is set whatever its value is.
    for (const auto& [name, value] : entry)
        for (const auto& parameter : animator->Parameters()) {
            if (parameter.name != name) continue;
            const int number = engine::ToInt32(value);
            if (parameter.kind == Kind::Real) animator->SetReal(name, value);
            if (parameter.kind == Kind::Integer) animator->SetInteger(name, number);
            if (parameter.kind == Kind::Switch) animator->SetSwitch(name, number == 1);
            // Defenders fall when their turn has come.
            if (parameter.kind == Kind::Trigger && name != "floatdown") animator->SetTrigger(name);
        }
}

void FightAction::OnChangeLayer(const std::string& vLayerName, float vValue) {
    // A layer is either on or off here; a value between, such as 0.5, changes nothing.
    if (player->Animator() && (vValue == 0 || vValue == 1))
        player->Animator()->OnSetAnimatorLayerState(vLayerName, vValue == 1);
}

// The frame.

void FightAction::Update() {
    if (mRests) return;
    // A dead fighter who gets a new action is first given a frame in which time passes. OnRest may
    // clear mIsDead by then; otherwise CheckAnimator would strand the new run at once.
    if (mMayStandUp) {
        // Not while time stands still.
        mMayStandUp = engine::Time().delta == 0;
        return;
    }
    const bool wasHeldUp = IsHeldUp();
    // Each step may call the scripts, and these may end whatever the next one would go on with.
    CheckAnimator();
    move.Update();
    effects.Update();
    bullets.Update();
    if (player) end.Update();
    if (player) hitStop.Update();
    // What the animator was told in this frame may still lead it on.
    if (wasHeldUp && IsHeldUp()) GoOn();
    mRests = MayRest();
}

// A stranded run may be away from its place without being busy, but it still is while it is under
// way or its answer is owed.
bool FightAction::IsBusy() const {
    if (mRun->phase == FightRun::Phase::Left) return false;
    const bool isAnswered = mRun->request.stage == FightRequest::Stage::Answered;
    return mRun->IsUnderWay() || !isAnswered || (ways.IsAway() && !mRun->isStranded);
}

bool FightAction::MayRest() const {
    return !IsBusy() && !end.WaitsForRest() && !hitStop.BSlowDown() && !move.Data() && effects.IsEmpty() &&
           bullets.IsEmpty();
}

// Without its animator, or before its time.

void FightAction::CheckAnimator() {
    if (!player || mRun->isStranded) return;
    // The run waits for an animator that is not ready. Once the model is loaded and not about to
    // show, that is taken as final, and the request is answered without having played.
    if (mRun->phase == FightRun::Phase::Waits) {
        const ObjAnimator* animator = player->Animator();
        const ModelDataEx* model = player->ModelData();
        const bool isLoaded = model && model->State() == ModelState::LoadOver && !player->IsAboutToShow();
        if (animator && !animator->bInit() && isLoaded) Refuse();
    } else if (IsBusy() && (mIsDead || !mRun->leader || mRun->leader != Animator())) {
        Strand();
    }
}

void FightAction::Refuse() {
    // The answer is for this run, which is no longer in mRun when the routine starts.
    const auto run = mRun;
    Leave();
    mRun = FightRequest::Nothing();
    // The action before left its way home, and the picture, to this one.
    GiveBack();
    if (ways.IsAway()) ways.ReturnHome();
    if (const auto host = CoroutineMgr::Instance)
        engine::Start(host->Obj, FightEntry::AnswerFor(run, player->weak_from_this()));
}

// Gives up the course but not the duties at its end. A living fighter goes home if the run had not
// ended or he is still away; a dead one falls where he is, and the end is played over if it had
// not come yet. A way home that has begun is left to finish by itself.
void FightAction::Strand() {
    mRun->isStranded = true;
    // The state that would unlock the way home is not left any more.
    move.MoveBackIsLock = false;
    // From its rest it would begin the course anew, also when it is revived.
    if (const auto animator = Animator()) {
        player->AniPlay("skillid", -1);
        animator->ResetTrigger("exit");
    }
    const bool hasEnded = mRun->phase == FightRun::Phase::Ended;
    if (hasEnded) end.BreakOff();
    // The way home leads to its end.
    if (end.WaitsForRest() || (move.Data() && move.Data()->mType == MoveActionType::Back)) return;
    // What is left here is a forward move or none, and it must not run on into the fall or the way
    // home.
    move.OnClear();
    if (mIsDead) ways.Fall();
    if (!mIsDead && (!hasEnded || ways.IsAway())) return ways.GoHome();
    if (!hasEnded) end.PlayOver(true);
}

// The run is not ended here. The next Update finds the fighter dead and strands it if it is still
// busy.
void FightAction::OnDead() {
    mIsDead = true;
    Wake();
}

void FightAction::OnRest() {
    mIsDead = false;
    ForgetSkipName();
    // This has to be asked before the flinch is cleared, since IsLost depends on it.
    const bool isLost = IsLost();
    mRun->isFlinching = false;
    if (isLost) Strand();
    // The scripts hear of that, and may remove the object.
    if (!player) return;
    // After a blow on its way home it would begin the same course again.
    if (move.Data() && move.Data()->mType == MoveActionType::Back) player->AniPlay("skillid", -1);
    // Some actions end elsewhere.
    if (!mRun->IsUnderWay() && !move.Data()) ways.Stay();
    defence.EnterDefaultState();
}

void FightAction::Leave() {
    end.Forget();
    mRun->request.Leave(*mRun);
}

void FightAction::GiveBack() {
    scene.GiveBack();
    screen.GiveBack();
}

void FightAction::BreakAnimation() {
    // The name of the state that is broken off must be read before the reset changes it.
    if (const auto animator = Animator()) mSkipStateName = animator->CurrentState(0).name;
    player->ResetAnimator();
    OnInitAnimAllParam();
}

// An ordinary reset spares the routines that only a full one ends, and puts them back on the list.
// The list is taken out first, so that the loop does not run over what it adds. The new count
// tells Order that a reset came during a first step.
void FightAction::StopOrdered(Until until) {
    ++mResets;
    // Stopping one may destroy this player's last owner, but not before the end of the frame.
    for (Ordered& ordered : std::exchange(mOrdered, {}))
        if (until == Until::FullReset || ordered.end == Until::AnyReset)
            ordered.routine.Stop();
        else
            mOrdered.push_back(ordered);
    hitStop.End();
}

// With false it clears the playing parts and keeps the run. RemoveSelf calls it that way when
// player is already null, so the steps before the early return must not use player.
void FightAction::OnReplaySkill(bool vNeedAllOperation) {
    OnInitAnimAllParam();
    TimeScaleMgr::Instance.SetFightScale(1);
    StopOrdered(vNeedAllOperation ? Until::FullReset : Until::AnyReset);
    effects.RemoveAll();
    bullets.RemoveAll();
    // Asked before the move is cleared, as its data is part of the answer.
    const bool isAway = move.Data() || ways.IsAway();
    move.OnClear();
    move.MoveBackIsLock = false;
    scene.ReleaseSceneModels();
    show.StopSounds();
    if (!vNeedAllOperation) return;

    const auto pictures = FuncMgr::Instance;
    if (mRun->IsUnderWay() && pictures && pictures->fightTextureShow) pictures->fightTextureShow->Reset();
    if (isAway) ways.ReturnHome();
    if (const ModelViewEx* view = player->ModelView(); view && view->Materials()) {
        view->Materials()->DisableRimLightKeyWord();
        view->Materials()->RevertDissolvedMatData();
    }
    if (const auto screens = SplitScreenCameraMgr::Instance) screens->OnClearLight();
    screen.Reset();
    defence.GiveUp();
    mIsDead = false;
    // With the shielding off, OnInitAttackData shows the boards again; it would leave them alone
    // otherwise.
    mRun->bShielding = false;
    OnInitAttackData();
    Leave();
    mRun = FightRequest::Nothing();
    if (const auto cameras = VirCamManager::Instance) cameras->PlayeDefaultVirtualCam();
}

// Works on the present run, so a full reset calls it before that run is left and replaced.
void FightAction::OnInitAttackData() {
    FightRun& run = *mRun;
    scene.GiveBack();
    scene.PlayShowMainLight(true);
    if (!run.bShielding) scene.HideBoards(false);
    show.ForgetSounds();
    run.ActionType = eActionType::None;
    run.shakeCurveDic->clear();
    if (const auto pictures = FuncMgr::Instance; pictures && pictures->fightTextureShow)
        pictures->fightTextureShow->OnReleaseTexture();
}

void FightAction::OnInitAnimAllParam() {
    using Kind = engine::AnimatorController::ParameterKind;
    const auto animator = Animator();
    if (!animator) return;
    for (const auto& parameter : animator->Parameters()) {
        if (parameter.kind == Kind::Real) animator->SetReal(parameter.name, 0);
        // Integers go to -1, the same value with which Strand takes back "skillid".
        if (parameter.kind == Kind::Integer) animator->SetInteger(parameter.name, -1);
        if (parameter.kind == Kind::Switch) animator->SetSwitch(parameter.name, false);
        if (parameter.kind == Kind::Trigger) animator->ResetTrigger(parameter.name);
    }
}

// Takes the fighter out of his action, whether the object goes or only gets new data. What is
// needed afterwards is read first, because Leave and the new mRun change it. A staying object also
// gets its animator reset and the owed answer; both need player, so they come before it is
// cleared.
void FightAction::RemoveSelf() {
    const auto run = mRun;
    const int camera = run->curCamID;
    // An object that only got new data is not gone for the scripts: they still wait for the answer.
    const bool stays = ObjManagerEx::Instance().GetObj(Id()) == player;
    // A run that was given to no action, or whose action is gone, has nobody to answer for here.
    const bool isOwed = !run->action.expired() && run->request.stage != FightRequest::Stage::Answered;
    defence.GiveUp();
    GiveBack();
    if (stays) {
        hitStop.End();
        // Its next action begins at rest, and it does not fall any more if it was told to die before.
        const bool isActing = run->IsUnderWay() || move.Data() || end.WaitsForRest();
        isActing ? BreakAnimation() : player->ResetAnimator();
    }
    Leave();
    if (const auto host = CoroutineMgr::Instance; host && stays) {
        // The others are shown a frame later, so that a new action which shields as well can keep
        // them hidden without a flicker.
        if (run->bShielding) engine::Start(host->Obj, ShowOthersLater(run));
        if (isOwed) engine::Start(host->Obj, FightEntry::AnswerFor(run, player->weak_from_this()));
    }
    player = nullptr;
    mRun = FightRequest::Nothing();
    defence.Clear();
    OnReplaySkill(false);
    FightCameras::LeaveCam(camera);
}

engine::Routine FightAction::ShowOthersLater(std::shared_ptr<FightRun> run) {
    co_await engine::NextFrame();
    // The unit is looked up again, as its object may have another action after the wait. The flag
    // is cleared in either case, so the scripts are told once at most.
    const FightAction* action = Of(run->unit);
    const bool hidesAgain = action && action->mRun->bShielding;
    if (std::exchange(run->bShielding, false) && !hidesAgain) LuaCall::Do(LuaFunc::OnShowOtherPlayer);
}

// Places.

ObjBaseEx* FightAction::FirstTarget() const {
    const auto& targets = mRun->Targets();
    return targets.empty() ? nullptr : ObjManagerEx::Instance().GetObj(targets[0]);
}

engine::Ref<engine::Node> FightAction::GetMountPointDefault(int value) const {
    return player->GetMountPoint(value);
}

engine::Ref<engine::Node> FightAction::GetTargetPointDefault(int value) const {
    const FightRun& run = *mRun;
    // A chosen point goes before the targets. Without the camera manager there is no node for it,
    // and the first target has to serve.
    if (run.HasPoint() && VirCamManager::Instance)
        return VirCamManager::Instance->GetCellGameObj(run.posX, run.posZ, run.request.wish.y);
    const ObjBaseEx* target = FirstTarget();
    return target ? target->GetMountPoint(value) : nullptr;
}

glm::vec3 FightAction::GetTargetPointPositionDefault(int value) const {
    if (mRun->HasPoint()) return {mRun->posX, 0, mRun->posZ};
    const ObjBaseEx* target = FirstTarget();
    const auto point = target ? target->GetMountPoint(value) : nullptr;
    // The origin stands for a missing target or mount point, so the result alone does not tell a
    // failure from a real place there.
    return point ? point->Position() : glm::vec3(0);
}

glm::quat FightAction::GetQuaternion(bool ofTarget) const {
    if (ofTarget && mRun->HasPoint()) return engine::LookRotation(FacingOf(mRun->request.wish.y));
    const ObjBaseEx* target = ofTarget ? FirstTarget() : nullptr;
    // When the target is asked for but can't be found, the fighter's own rotation is given.
    return (target ? target : player)->GetRotation();
}

}  // namespace client
