#include "client/fight/FightAction.h"

#include <algorithm>
#include <cmath>

#include "client/camera/CameraManager.h"
#include "client/camera/CameraShake.h"
#include "client/core/CoroutineMgr.h"
#include "client/core/Logger.h"
#include "client/field/VirCamManager.h"
#include "client/fight/FightActionManager.h"
#include "client/fight/FightStates.h"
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
#include "engine/render/RenderPipeline.h"
#include "engine/run/Loop.h"

namespace client {
namespace {

using Entry = std::vector<std::pair<std::string, float>>;

/// Here the animator goes on to its next state.
bool IsExit(const Entry& entry) {
    return !entry.empty() && entry[0].first == "exit";
}

glm::vec3 FacingOf(float degrees) {
    return {std::sin(glm::radians(degrees)), 0, std::cos(glm::radians(degrees))};
}

/// Of "1;40|3;50": the last one before a greater number of targets.
float ChooseFov(const std::string& fovData, int targetCount) {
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

FightAction::FightAction(ObjBaseEx& owner) : move(owner), player(&owner) {}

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

engine::Ref<engine::Animator> FightAction::Animator() const {
    return player && player->Animator() ? player->Animator()->Ani() : nullptr;
}

void FightAction::HearClipEvents(engine::Node& animator) {
    animator.GetOrAdd<AnimatorEvent>()->mNeedOperation = true;
}

void FightAction::Order(Until end, engine::Routine routine) {
    if (!CoroutineMgr::Instance) return;
    std::erase_if(mOrdered, [](const Ordered& ordered) { return !ordered.routine.IsRunning(); });
    // Its first step may already end the action, and whatever that has ordered.
    const unsigned reset = mResets;
    engine::RoutineHandle handle = engine::Start(CoroutineMgr::Instance->Obj, std::move(routine));
    if (reset == mResets)
        mOrdered.push_back({end, handle});
    else
        handle.Stop();
}

// The start.

void FightAction::PlayAction(std::shared_ptr<FightRun> run) {
    const auto begin = [weak = weak_from_this(), run] {
        const auto action = weak.lock();
        const auto host = CoroutineMgr::Instance;
        if (action && action->player && host) engine::Start(host->Obj, Play(action, run));
    };
    ObjAnimator* animator = player->Animator();
    if (animator && !animator->bInit())
        animator->AddAction(begin);
    else
        begin();
}

engine::Routine FightAction::Play(std::shared_ptr<FightAction> action, std::shared_ptr<FightRun> run) {
    action->Begin(run);
    if (const std::string& picture = run->data->SkillBeginPic; picture != "null") {
        action->show.OnPlayTexture(picture);
        co_await engine::Seconds(0.05);
        if (!action->IsPresent(run)) co_return;
    }
    action->TakePlace();
    action->PrepareDefenders();
    if (run->data->Delay > 0) {
        co_await engine::Seconds(run->data->Delay);
        if (!action->IsPresent(run)) co_return;
    }
    action->Cast();
}

void FightAction::Begin(const std::shared_ptr<FightRun>& next) {
    // Who is still on the way from the last action starts from home, and so does its animator.
    if (move.Data()) {
        if (move.Data()->mType == MoveActionType::Back) PlaySkill();
        ReturnHome();
    }
    move.MoveBackIsLock = false;
    defence.Clear();
    mRun = next;
    Wake();

    FightRun& run = *mRun;
    const FightRequest& request = *run.request;
    run.StartActionPos = run.mStartPos = player->GetPosition();
    run.mStartRotation = player->GetRotation();
    run.posX = request.x;
    run.posZ = request.z;
    run.FovValue = ChooseFov(request.fovData, request.targetCount);
    run.AllHitOverTellLua = request.allHitOverTellLua && run.ActionType == eActionType::MAINATTACK;
    if (run.AllHitOverTellLua && run.fightActionData->defList.empty()) {
        engine::LogError("attack record Id = " + std::to_string(run.data->Id) +
                         ", AllHitOverTellLua state Error, have not hit");
        run.AllHitOverTellLua = false;
    }
    if (run.ActionType == eActionType::MAINATTACK) {
        FightActionManager::OnResetData();
        run.IsSkillState = true;
        if (run.AllHitOverTellLua) OnInitFightHitData();
    }
    if (const auto cameras = CameraManager::Instance; cameras && GameLogic::Instance && !request.isSkipSkill)
        if (const auto shake = cameras->GetCurCameraShakeComponent()) shake->OpenShake = true;

    const engine::RenderSettings& settings = engine::RenderPipeline::Current().settings;
    run.dafaultSky = settings.skybox;
    run.defaultColor = settings.ambientLight;
    show.OnInitShakeCurve();
}

void FightAction::TakePlace() {
    FightRun& run = *mRun;
    const FightRequest& request = *run.request;
    std::optional<glm::vec3> place;
    const FightAction* attacker = run.ActionType == eActionType::ASSIST ? Of(run.MainAttackId) : nullptr;
    if (run.data->StartDistance != 0)
        place = PlaceBefore(run.data->StartDistance);
    else if (attacker && !request.bChangeShow && !request.isSkipSkill)
        place = attacker->player->GetPosition() + run.fightActionData->AssistOffset;
    if (place) player->SetPosition(*place);

    if (const float distance = static_cast<float>(run.data->TargetDistance); distance != 0) {
        const ObjBaseEx* target = FirstTarget();
        float aim = run.StartActionPos.x;
        if (run.HasPoint())
            aim = run.posX;
        else if (target)
            aim = target->GetPosition().x;
        run.StartActionPos = OnGetTrackVirtualCamResultPos(distance, run.StartActionPos, aim);
    }
    player->AniPlay("skillid", -1);
}

std::optional<glm::vec3> FightAction::PlaceBefore(float distance) const {
    const FightRun& run = *mRun;
    glm::vec3 place, forward = player->Direction();
    if (run.HasPoint()) {
        glm::vec3 facing = FacingOf(run.request->y);
        if (facing.x * forward.x > 0) facing.x = -facing.x;
        forward = facing;
        place = glm::vec3(run.posX, 0, run.posZ) + forward * distance;
    } else if (const ObjBaseEx* target = FirstTarget()) {
        place = target->GetPosition() - forward * distance;
    } else {
        return std::nullopt;
    }
    if (run.ActionType == eActionType::ASSIST) place += run.fightActionData->AssistOffset * forward.x;
    return place;
}

glm::vec3 FightAction::OnGetTrackVirtualCamResultPos(float outNetDis, glm::vec3 startPos, float targetX) const {
    const float rest = std::abs(startPos.x - targetX) - outNetDis;
    startPos.x += player->GetCamp() == 2 ? rest : -rest;
    return startPos;
}

void FightAction::PrepareDefenders() {
    if (mRun->ActionType != eActionType::MAINATTACK) return;
    std::vector<std::uint64_t> seen;
    for (const auto& group : mRun->request->targetList)
        for (const std::uint64_t id : group)
            if (std::ranges::find(seen, id) == seen.end()) {
                seen.push_back(id);
                SetDefData(id, 0);
            }
}

// The entries for the animator.

void FightAction::Cast() {
    FightRun& run = *mRun;
    const auto& list = run.fightActionData->attList;
    const bool attacks = run.ActionType == eActionType::MAINATTACK || run.ActionType == eActionType::ASSIST;
    if (run.playIndex >= list.size() || !attacks) return;
    run.BulletIndexDic.clear();
    FightActionManager::OnActionStartBack();
    run.isCounted = true;
    const Entry& first = list[run.playIndex];
    if (std::ranges::find(first, "inplace", &Entry::value_type::first) != first.end()) return PlaySkill();
    PlayAni(first);
    ++run.playIndex;
    if (run.data->IsReady == 1) OnStateExit(MoveActionType::Forword);
}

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
    if (player->Animator() && (vValue == 0 || vValue == 1))
        player->Animator()->OnSetAnimatorLayerState(vLayerName, vValue == 1);
}

// Moves.

void FightAction::OnStateExit(MoveActionType type) {
    if (!mRun->data) return;
    Wake();
    switch (type) {
        case MoveActionType::Forword:
            return GoTo(mRun->data->Dis, mRun->data->GoParam, static_cast<MoveType>(mRun->data->GoType), type);
        case MoveActionType::TargetGo:
            return GoTo(mRun->data->ProcessDis, mRun->fightActionData->processGoSpeed,
                        mRun->fightActionData->processGoType, type);
        case MoveActionType::TargetBack:
            return GoToSecondStart();
        case MoveActionType::Back:
            return GoHome();
    }
}

/// To the target, but for the distance that is kept from it.
void FightAction::GoTo(float distance, float parameter, MoveType moveType, MoveActionType type) {
    const FightRun& run = *mRun;
    glm::vec3 goal;
    if (run.HasPoint()) {
        goal = glm::vec3(run.posX, 0, run.posZ) + FacingOf(run.request->y) * distance;
    } else if (const ObjBaseEx* target = FirstTarget()) {
        goal = target->GetPosition() + target->Direction() * distance;
    } else {
        Logger::Error("vq playaction defPlayIndex = {0}", run.defPlayIndex);
        return Logger::Error("vq playaction playerID = {0}", run.Targets().empty() ? 0 : run.Targets()[0]);
    }
    const glm::quat rotation = player->GetRotation();
    move.GoTarget({goal, rotation}, AtSpeed(parameter, moveType), moveType,
                  Arrival(type,
                          [this, rotation] {
                              PlaySkill();
                              Face(rotation);
                          }),
                  type);
}

void FightAction::GoToSecondStart() {
    const FightRun& run = *mRun;
    const FightAction* attacker = run.ActionType == eActionType::ASSIST ? Of(run.MainAttackId) : nullptr;
    std::optional<glm::vec3> goal = glm::vec3(0);
    if (run.data->SecondStartDis != 0)
        goal = PlaceBefore(run.data->SecondStartDis);
    else if (attacker)
        goal = attacker->player->GetPosition() + run.fightActionData->AssistOffset;
    if (!goal) return;
    const auto& [speed, type] = std::pair(run.fightActionData->processBackSpeed, run.fightActionData->processBackType);
    move.Back({*goal, run.mStartRotation}, AtSpeed(speed, type), type, Arrival(MoveActionType::TargetBack, [] {}),
              MoveActionType::TargetBack);
}

void FightAction::GoHome() {
    const auto run = mRun;
    if (run->fightActionData->bulletList.empty() && !PlayHitOver()) return;
    const auto type = static_cast<MoveType>(run->data->BackType);
    move.Back({run->mStartPos, run->mStartRotation}, AtSpeed(run->data->BackParam, type), type,
              Arrival(MoveActionType::Back,
                      [this] {
                          PlaySkill();
                          AttackPlayOver();
                      }),
              MoveActionType::Back);
    if (IsPresent(run) && run->request->isMoveBackCastOver) PlayOver(true);
}

FightMove::Action FightAction::Arrival(MoveActionType type, FightMove::Action then) {
    return [this, type, then = std::move(then)] {
        effects.OnSetEffectLoop(type);
        then();
    };
}

float FightAction::AtSpeed(float parameter, MoveType type) const {
    return type == MoveType::Speed ? parameter * speed : parameter / speed;
}

void FightAction::Face(glm::quat rotation) {
    player->SetNexDirection(rotation * glm::vec3(0, 0, 1));
}

void FightAction::ReturnHome() {
    move.OnClear();
    player->SetPosition(mRun->mStartPos);
    Face(mRun->mStartRotation);
}

// The frame.

void FightAction::Update() {
    if (mRests) return;
    // Each step may call the scripts, and these may end whatever the next one would go on with.
    move.Update();
    effects.Update();
    bullets.Update();
    if (player && mRun->waitIdle) AttackPlayOver();
    if (player) GoOnWithoutOthers();
    if (player && bSlowdown && (slowdownTime -= engine::Time().delta) <= 0) {
        bSlowdown = false;
        SetSlowdownSpeed(1, false, 0.1f);
    }
    mRests = MayRest();
}

bool FightAction::MayRest() const {
    const FightRun& run = *mRun;
    const bool waits = run.waitIdle || run.isDeserted || (run.AllHitOverTellLua && run.IsSkillState);
    return !waits && !bSlowdown && !move.Data() && effects.IsEmpty() && bullets.IsEmpty();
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
    if (run.HasPoint() && VirCamManager::Instance)
        return VirCamManager::Instance->GetCellGameObj(run.posX, run.posZ, run.request->y);
    const ObjBaseEx* target = FirstTarget();
    return target ? target->GetMountPoint(value) : nullptr;
}

glm::vec3 FightAction::GetTargetPointPositionDefault(int value) const {
    if (mRun->HasPoint()) return {mRun->posX, 0, mRun->posZ};
    const ObjBaseEx* target = FirstTarget();
    const auto point = target ? target->GetMountPoint(value) : nullptr;
    return point ? point->Position() : glm::vec3(0);
}

glm::quat FightAction::GetQuaternion(bool ofTarget) const {
    if (ofTarget && mRun->HasPoint()) return engine::LookRotation(FacingOf(mRun->request->y));
    const ObjBaseEx* target = ofTarget ? FirstTarget() : nullptr;
    return (target ? target : player)->GetRotation();
}

}  // namespace client
