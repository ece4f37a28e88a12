#include "client/fight/FightRequest.h"

#include <algorithm>
#include <utility>

#include "client/fight/FightAction.h"

namespace client {

FightRequest::FightRequest(FightWish asked) : wish(std::move(asked)) {
    const auto add = [this](std::uint64_t unit, eActionType role) {
        mRuns.push_back(std::make_unique<FightRun>(*this, unit, role));
    };
    add(wish.objId, eActionType::MAINATTACK);
    if (!wish.isGroupSkill) return;
    add(wish.assistId, eActionType::ASSIST);
    for (const std::uint64_t id : wish.assistIdList) add(id, eActionType::ASSIST);
}

FightRequest::~FightRequest() = default;

std::shared_ptr<FightRun> FightRequest::Nothing() {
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

bool FightRequest::End(FightRun& run) {
    run.phase = FightRun::Phase::Ended;
    if (IsUnderWay()) return false;
    FightRun& attacker = *mRuns[0];
    // Only the attacker knows whose reactions are awaited.
    if (wish.allHitOverTellLua && &run != &attacker && !attacker.action.expired()) {
        LeaveItTo(&attacker);
        return false;
    }
    mTeller = &run;
    return true;
}

void FightRequest::Leave(FightRun& run) {
    if (run.IsUnderWay()) run.phase = FightRun::Phase::Left;
    run.action.reset();
    if (isAnswered || IsUnderWay() || (mTeller && mTeller != &run)) return;
    // The last one tells the scripts, and that would have been this one.
    const auto other = std::ranges::find_if(mRuns, [](const auto& one) { return !one->action.expired(); });
    LeaveItTo(other == mRuns.end() ? nullptr : other->get());
}

void FightRequest::LeaveItTo(FightRun* run) {
    mTeller = run;
    mIsHandedOver = run != nullptr;
    if (const auto action = run ? run->action.lock() : nullptr) action->Wake();
}

bool FightRequest::TakeOver(const FightRun& run) {
    return mTeller == &run && std::exchange(mIsHandedOver, false);
}

}  // namespace client
