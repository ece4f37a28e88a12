/*
 * Carries the data and the hits of an attacker to its targets. Before the action the main attacker
 * gives its data to all targets; at each hit point the present group gets it again with its own
 * index, then the hit is announced to the defenders and told to the scripts. The defenders reached
 * are remembered weakly, so that ClearFightInfo can take the data back from those still there.
 */
#include "client/fight/FightHits.h"

#include <algorithm>
#include <set>

#include "client/fight/FightAction.h"
#include "client/objects/ObjBaseEx.h"
#include "client/objects/ObjManagerEx.h"
#include "client/tables/TableText.h"

namespace client {
namespace {

/// "0.1;0.5"; nothing unless both are there.
std::pair<float, float> ReadPair(std::string_view text) {
    const auto parts = SplitText(text, ';');
    // A single number, or a pair with one side empty such as ";0.5", counts as no pair and gives
    // two zeros.
    if (parts.size() < 2 || parts[0].empty() || parts[1].empty()) return {0, 0};
    return {StrictFloat(parts[0]), StrictFloat(parts[1])};
}

}  // namespace

// The data of the defenders.

void FightHits::SetDefData(std::uint64_t target, std::size_t index) {
    FightAction* defender = FightAction::Of(target);
    // It has gone, or got another id.
    if (!defender) return mAction.Run().request.LoseHits();
    // An attacker among its own targets gets no data from itself.
    if (defender == &mAction) return;
    defender->defence.SetDefData(mAction.Id(), mAction.Run(), static_cast<int>(index));
    const auto isDefender = [=](const auto& weak) { return weak.lock().get() == defender; };
    // Data is set anew for each group, but a defender is remembered once.
    if (std::ranges::none_of(mDefenders, isDefender)) mDefenders.push_back(defender->weak_from_this());
}

void FightHits::PrepareDefenders() {
    if (mAction.Run().ActionType != eActionType::MAINATTACK) return;
    // A target that stands in several groups is prepared once, with the index 0.
    std::set<std::uint64_t> seen;
    for (const auto& group : mAction.Run().request.wish.targetList)
        for (const std::uint64_t id : group)
            if (seen.insert(id).second) SetDefData(id, 0);
}

void FightHits::SetGroupDefData() {
    for (const std::uint64_t id : mAction.Run().Targets()) SetDefData(id, mAction.Run().defPlayIndex());
}

void FightHits::ClearFightInfo() {
    // The list is emptied before the calls, so the next action starts with none.
    for (const auto& weak : std::exchange(mDefenders, {}))
        if (const auto defender = weak.lock()) defender->defence.ClearFightInfo(mAction.Id());
}

// Hit points.

void FightHits::OnAttackStartPoint(const std::string& _slowdownData) {
    const auto run = mAction.CurrentRun();
    if (!run->data) return;
    // "0.1;0.5|0.2;0.3" gives a delay of 0.1 and a hold of 0.5 for the attacker, 0.2 and 0.3 for
    // the defender. Without the bar all four are 0, and the hit still takes place.
    const auto halves = SplitText(_slowdownData, '|');
    const bool hasData = halves.size() > 1;
    const auto [delay, slowdown] = hasData ? ReadPair(halves[0]) : std::pair(0.0f, 0.0f);
    const auto [defDelay, defSlowdown] = hasData ? ReadPair(halves[1]) : std::pair(0.0f, 0.0f);
    SetGroupDefData();
    FightCellOnHit(defSlowdown, defDelay);
    // The scripts may have ended the run while they heard of the hit. Then it is neither counted
    // nor held.
    if (!mAction.IsPresent(run)) return;
    // FightRequest::LacksHits adds these up over all runs.
    ++run->hitPoints;
    if (slowdown != 0) mAction.hitStop.Hold(slowdown, delay);
}

void FightHits::FightCellOnHit(float defSlowdown, float defDelay) {
    const FightRun& run = mAction.Run();
    // The scripts do not hear of this one, and can't answer it.
    if (!run.HasPoint()) return run.request.LoseHits();
    // The defenders learn of the hit before the scripts do, so that they know of it when the
    // answer comes.
    for (const std::uint64_t id : run.Targets())
        if (FightAction* defender = FightAction::Of(id)) defender->defence.AnnounceHit(run);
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

}  // namespace client
