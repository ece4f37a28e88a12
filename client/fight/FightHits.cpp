#include "client/fight/FightHits.h"

#include <algorithm>
#include <map>
#include <set>

#include "client/fight/FightAction.h"
#include "client/objects/ObjBaseEx.h"
#include "client/objects/ObjManagerEx.h"
#include "client/tables/Table.h"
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

auto Is(const FightAction& action) {
    return [&action](const std::weak_ptr<FightAction>& weak) { return weak.lock().get() == &action; };
}

}  // namespace

// The data of the defenders.

void FightHits::SetDefData(std::uint64_t target, std::size_t index) {
    FightAction* defender = FightAction::Of(target);
    if (!defender || defender == &mAction) return;
    defender->defence.SetDefData(mAction.Id(), mAction.Run(), static_cast<int>(index));
    if (std::ranges::none_of(mDefenders, Is(*defender))) mDefenders.push_back(defender->weak_from_this());
}

void FightHits::PrepareDefenders() {
    if (mAction.Run().ActionType != eActionType::MAINATTACK) return;
    std::set<std::uint64_t> seen;
    for (const auto& group : mAction.Run().request.wish.targetList)
        for (const std::uint64_t id : group)
            if (seen.insert(id).second) SetDefData(id, 0);
}

void FightHits::SetGroupDefData() {
    for (const std::uint64_t id : mAction.Run().Targets()) SetDefData(id, mAction.Run().defPlayIndex());
}

void FightHits::ClearFightInfo() {
    for (const auto& weak : std::exchange(mDefenders, {}))
        if (const auto defender = weak.lock()) defender->defence.ClearFightInfo(mAction.Id());
}

// Hit points.

void FightHits::OnAttackStartPoint(const std::string& _slowdownData) {
    const auto run = mAction.CurrentRun();
    if (!run->data) return;
    const auto halves = SplitText(_slowdownData, '|');
    const bool hasData = halves.size() > 1;
    const auto [delay, slowdown] = hasData ? ReadPair(halves[0]) : std::pair(0.0f, 0.0f);
    const auto [defDelay, defSlowdown] = hasData ? ReadPair(halves[1]) : std::pair(0.0f, 0.0f);
    SetGroupDefData();
    FightCellOnHit(defSlowdown, defDelay);
    if (!mAction.IsPresent(run)) return;
    ++run->hitPoints;
    if (slowdown != 0) mAction.hitStop.Hold(slowdown, delay);
}

void FightHits::FightCellOnHit(float defSlowdown, float defDelay) {
    const FightRun& run = mAction.Run();
    if (!run.HasPoint()) return;
    mAction.Tell(LuaFunc::FightCellOnHit, mAction.Id(), run.posX, run.posZ,
                 HitDelayOf(*run.fightActionData, static_cast<int>(run.defPlayIndex())), defSlowdown, defDelay);
}

void FightHits::OnCurePoint() {
    mAction.Tell(LuaFunc::OnCurePoint, mAction.Id());
}

void FightHits::OnFloatDown() {
    for (const std::uint64_t id : mAction.Run().Targets())
        if (ObjBaseEx* target = ObjManagerEx::Instance().GetObj(id)) target->OnDefFloatDown();
}

// Waiting for the last reactions.

void FightHits::OnInitFightHitData() {
    std::map<std::uint64_t, int> hits;
    for (const auto& group : mAction.Run().request.wish.targetList)
        for (const std::uint64_t id : group) ++hits[id];
    for (const auto& [id, count] : hits)
        if (FightAction* defender = FightAction::Of(id); defender && defender != &mAction) {
            defender->defence.CountHits(mAction, count);
            mAwaited.push_back(defender->weak_from_this());
        }
}

void FightHits::OnClearFightHitData() {
    for (const auto& weak : std::exchange(mAwaited, {}))
        if (const auto defender = weak.lock()) defender->defence.ForgetHits(mAction);
}

void FightHits::OnDefHitAnimFinish(const FightAction& defender) {
    if (std::erase_if(mAwaited, Is(defender)) == 0)
        return engine::LogError("OnDefHitAnimFinish   Error  the same obj Finish");
    mAction.end.OnReaction();
}

void FightHits::GiveUp(const FightAction& defender) {
    std::erase_if(mAwaited, Is(defender));
}

void FightHits::LookForLost() {
    for (const auto& weak : std::vector(mAwaited))
        if (const auto defender = weak.lock(); defender && !defender->Animator()) defender->defence.EnterDefaultState();
}

// Hits that can't come.

void FightHits::Forgo(std::uint64_t target, int hits) {
    if (FightAction* defender = FightAction::Of(target)) defender->defence.Forgo(mAction, hits);
}

void FightHits::ForgoPoint(int hits) {
    for (const std::uint64_t id : std::vector(mAction.Run().Targets())) Forgo(id, hits);
    ++mAction.Run().hitPoints;
}

void FightHits::ForgoRest() {
    const auto run = mAction.CurrentRun();
    const bool isWhole = std::ranges::none_of(run->request.Runs(), [](const auto& one) {
        return one->isHit || one->isStranded || one->phase == FightRun::Phase::Left;
    });
    if (mAwaited.empty() || isWhole) return;
    for (const auto& [state, bullets] : run->fightActionData->bulletList)
        for (const int id : bullets)
            if (const auto row = Table::FightBullet.Get(id); row && row->WhichBullet >= run->BulletIndexDic[state])
                ForgoPoint(HitsOf(*row, *run));
    // Only at a target point do the scripts hear of the other ones, and have not.
    while (run->HasPoint() && run->hitPoints < run->request.wish.targetList.size()) ForgoPoint(1);
}

}  // namespace client
