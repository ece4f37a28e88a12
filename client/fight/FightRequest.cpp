/*
 * Keeps the state that the units of one wish share: their runs, who ended last, how far the answer
 * to the scripts has come, and which defenders have yet to react. Runs go from under way to ended
 * through End, or drop out through Leave, and IsAnsweredBy then picks the one that answers.
 * OnInitFightHitData fills the list of awaited defenders, and their reactions or GiveUp empty it.
 */
#include "client/fight/FightRequest.h"

#include <algorithm>
#include <map>
#include <utility>

#include "client/fight/FightAction.h"
#include "engine/base/Log.h"

namespace client {

FightRequest::FightRequest(FightWish asked) : wish(std::move(asked)) {
    const auto add = [this](std::uint64_t unit, eActionType role) {
        mRuns.push_back(std::make_unique<FightRun>(*this, unit, role));
    };
    // The attacker has to be the first run and assistId the second: other methods use the first by
    // its position, and the rows are handed out in this order.
    add(wish.objId, eActionType::MAINATTACK);
    if (!wish.isGroupSkill) return;
    add(wish.assistId, eActionType::ASSIST);
    for (const std::uint64_t id : wish.assistIdList) add(id, eActionType::ASSIST);
}

FightRequest::~FightRequest() = default;

std::shared_ptr<FightRun> FightRequest::Nothing() {
    // A request of its own stands behind the empty run, because a run refers to its request. Its
    // phase counts as left from the start.
    const auto request = std::make_shared<FightRequest>(FightWish());
    FightRun& run = *request->mRuns[0];
    run.ActionType = eActionType::None;
    run.phase = FightRun::Phase::Left;
    return request->Share(run);
}

bool FightRequest::IsUnderWay() const {
    return std::ranges::any_of(mRuns, [](const auto& run) { return run->IsUnderWay(); });
}

bool FightRequest::IsDeserted() const {
    return std::ranges::all_of(mRuns, [](const auto& run) { return run->phase == FightRun::Phase::Left; });
}

bool FightRequest::IsAbandoned() const {
    // A run that no unit has taken up yet counts here just like one whose unit has gone.
    return std::ranges::all_of(mRuns, [](const auto& run) { return run->action.expired(); });
}

void FightRequest::End(FightRun& run) {
    run.phase = FightRun::Phase::Ended;
    mLast = &run;
    // Where the scripts wait for all reactions, the stage stays as it is.
    if (!wish.allHitOverTellLua) stage = Stage::Plays;
}

void FightRequest::Leave(FightRun& run) {
    // A run that has already ended keeps its phase and costs no hits; it only lets go of its unit
    // and of the answer it owed.
    if (run.IsUnderWay()) {
        run.phase = FightRun::Phase::Left;
        LoseHits();
    }
    run.action.reset();
    run.isOwed = false;
}

bool FightRequest::IsAnsweredBy(const FightRun& run) const {
    // Nobody answers twice, or while a partner still plays.
    if (stage == Stage::Answered || IsUnderWay()) return false;
    const auto isHere = [](const FightRun* one) { return one && !one->action.expired(); };
    // Reactions are counted for the attacker: where the scripts wait for them, he answers as long as he is there.
    if (wish.allHitOverTellLua && isHere(mRuns[0].get())) return &run == mRuns[0].get();
    // Next comes the run that ended last. If its unit has gone, the first one in order that still
    // has a unit steps in, so at most one run gets a yes.
    if (isHere(mLast)) return &run == mLast;
    const auto first = std::ranges::find_if(mRuns, [&](const auto& one) { return isHere(one.get()); });
    return first != mRuns.end() && &run == first->get();
}

// Reactions.

void FightRequest::OnInitFightHitData() {
    // Groups {5, 6} and {5} make two hits for 5 and one for 6. The attacker is taken out and does
    // not wait for itself; a target without an action is not awaited.
    std::map<std::uint64_t, int> hits;
    for (const auto& group : wish.targetList)
        for (const std::uint64_t id : group) ++hits[id];
    hits.erase(wish.objId);
    for (const auto& [id, count] : hits)
        if (FightAction* defender = FightAction::Of(id)) {
            defender->defence.CountHits(shared_from_this(), count);
            mAwaited.push_back(defender->weak_from_this());
        }
}

void FightRequest::OnClearFightHitData(const FightRun& run) {
    // Only the attacker's run clears the reactions; an assistant that is reset leaves them in
    // place.
    if (&run != mRuns[0].get()) return;
    for (const auto& weak : std::exchange(mAwaited, {}))
        if (const auto defender = weak.lock()) defender->defence.ForgetHits(*this);
}

bool FightRequest::LacksHits() const {
    // Compares the hit points of all runs together with the number of groups: two points for three
    // groups lack one. Without groups nothing is lacking.
    std::size_t hits = 0;
    for (const auto& run : mRuns) hits += run->hitPoints;
    return hits < wish.targetList.size();
}

void FightRequest::OnDefHitAnimFinish(const FightAction& defender) {
    const auto before = mAwaited.size();
    GiveUp(defender);
    // An unchanged size means that this defender was not awaited, or had been taken out before.
    if (mAwaited.size() == before) engine::LogError("OnDefHitAnimFinish   Error  the same obj Finish");
}

void FightRequest::GiveUp(const FightAction& defender) {
    std::erase_if(mAwaited, [&](const auto& weak) { return weak.lock().get() == &defender; });
}

bool FightRequest::HaveAllReacted() {
    // Walks over a copy, because a defender may take itself off the list during these calls.
    for (const auto& weak : std::vector(mAwaited))
        if (const auto defender = weak.lock())
            // A defender that was dead before the action may not react at all.
            defender->IsDead() ? defender->defence.OnDead() : defender->defence.Settle();
    return mAwaited.empty();
}

}  // namespace client
