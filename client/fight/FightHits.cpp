// How an attacker hits its targets; FightDefence.cpp has how they take it.

#include <algorithm>

#include "client/core/CoroutineMgr.h"
#include "client/fight/FightAction.h"
#include "client/fight/FightCameras.h"
#include "client/objects/ObjBaseEx.h"
#include "client/objects/ObjManagerEx.h"
#include "client/tables/TableText.h"
#include "engine/base/Log.h"

namespace client {
namespace {

/// "0.1;0.5"; nothing unless both are there.
std::pair<float, float> ReadPair(std::string_view text) {
    const auto parts = SplitText(text, ';');
    if (parts.size() < 2 || parts[0].empty() || parts[1].empty()) return {0, 0};
    return {StrictFloat(parts[0]), StrictFloat(parts[1])};
}

}  // namespace

void FightAction::SetDefData(std::uint64_t target, std::size_t index) {
    FightAction* defender = Of(target);
    if (!defender || defender == this) return;
    defender->defence.SetDefData(Id(), *mRun, static_cast<int>(index));
    const auto known = [defender](const auto& weak) { return weak.lock().get() == defender; };
    if (std::ranges::none_of(mDefenders, known)) mDefenders.push_back(defender->weak_from_this());
}

void FightAction::SetGroupDefData() {
    for (const std::uint64_t id : mRun->Targets()) SetDefData(id, mRun->defPlayIndex);
}

void FightAction::OnAttactOther(float time) {
    FightRun& run = *mRun;
    if (!run.data) return;
    const ObjBaseEx* target = nullptr;
    for (const std::uint64_t id : run.Targets())
        if ((target = ObjManagerEx::Instance().GetObj(id))) break;
    if (target && target != player) {
        const glm::vec3 place = target->GetPosition();
        const glm::vec3 goal = place + target->Direction() * run.data->Dis;
        const glm::quat rotation = player->GetRotation();
        Wake();
        if (time == 0) {
            player->SetPosition(goal);
        } else {
            move.GoTarget({goal, rotation}, time / speed, MoveType::TIME,
                          Arrival(MoveActionType::Forword, [this, rotation] { Face(rotation); }),
                          MoveActionType::Forword);
            run.posX = place.x;
            run.posZ = place.z;
        }
    }
    SetGroupDefData();
    FightCameras::OnRefreshBindCameraTargets(*this);
}

void FightAction::OnAttackStartPoint(const std::string& _slowdownData) {
    const auto run = mRun;
    if (!run->data) return;
    const auto halves = SplitText(_slowdownData, '|');
    const bool hasData = halves.size() > 1;
    const auto [delay, slowdown] = hasData ? ReadPair(halves[0]) : std::pair(0.0f, 0.0f);
    const auto [defDelay, defSlowdown] = hasData ? ReadPair(halves[1]) : std::pair(0.0f, 0.0f);
    SetGroupDefData();
    FightCellOnHit(defSlowdown, defDelay);
    if (!IsPresent(run)) return;
    if (run->defPlayIndex + 1 < run->request->targetList.size()) ++run->defPlayIndex;
    if (slowdown != 0) HoldStill(slowdown, delay);
}

void FightAction::FightCellOnHit(float defSlowdown, float defDelay) {
    if (!mRun->HasPoint()) return;
    Tell(LuaFunc::FightCellOnHit, Id(), mRun->posX, mRun->posZ,
         HitDelayOf(*mRun->fightActionData, static_cast<int>(mRun->defPlayIndex)), defSlowdown, defDelay);
}

void FightAction::OnCurePoint() {
    Tell(LuaFunc::OnCurePoint, Id());
}

void FightAction::OnFloatDown() {
    for (const std::uint64_t id : mRun->Targets())
        if (ObjBaseEx* target = ObjManagerEx::Instance().GetObj(id)) target->OnDefFloatDown();
}

// Standing still.

void FightAction::HoldStill(float seconds, float delay) {
    slowdownTime = seconds;
    SetSlowdownSpeed(0, true, delay);
}

void FightAction::SetSlowdownSpeed(float speed, bool bStart, float delay) {
    Order(Until::AnyReset, StartSlowDown(shared_from_this(), speed, bStart, delay));
}

engine::Routine FightAction::StartSlowDown(std::shared_ptr<FightAction> action, float speed, bool bStart, float delay) {
    co_await engine::Seconds(delay);
    action->bSlowdown = bStart;
    action->Wake();
    if (!action->player) co_return;
    action->isHeld = bStart;
    if (!action->player->IsFreeze()) action->player->SpeedAniSpeed(speed);
    action->effects.SetSlowdownSpeed(speed);
}

// Waiting for the last reactions.

void FightAction::OnInitFightHitData() {
    std::map<std::uint64_t, int> hits;
    for (const auto& group : mRun->request->targetList)
        for (const std::uint64_t id : group) ++hits[id];
    for (const auto& [id, count] : hits)
        if (FightAction* defender = Of(id); defender && defender != this) {
            defender->defence.CountHits(Id(), count);
            mRun->mAwaited.push_back(id);
        }
}

void FightAction::OnClearFightHitData() {
    for (const auto& group : mRun->request->targetList)
        for (const std::uint64_t id : group)
            if (FightAction* defender = Of(id)) defender->defence.ForgetHits(Id());
    mRun->mAwaited.clear();
}

void FightAction::OnDefHitAnimFinish(std::uint64_t defender) {
    if (std::erase(mRun->mAwaited, defender) == 0)
        return engine::LogError("OnDefHitAnimFinish   Error  the same obj Finish");
    TellLuaCastOver();
}

}  // namespace client
