/*
 * Keeps, by attacker, which reaction of the object comes next, and, by request, how many hits are
 * still to be answered. SetDefData begins an attack, OnBulletHit announces a hit to the scripts,
 * and their answer comes back through OnHit, which counts the hit and plays the reaction. CountHit
 * and EnterDefaultState end in Settle, which finishes the counts that IsOver accepts. Scripts may
 * change both containers while they are called, so references into them must not be used
 * afterwards.
 */
#include "client/fight/FightDefence.h"

#include <algorithm>
#include <utility>

#include "client/core/Logger.h"
#include "client/fight/FightAction.h"
#include "client/objects/ModelViewEx.h"
#include "client/objects/ObjBaseEx.h"
#include "engine/base/Log.h"

namespace client {

// The keys count from 1: hit 0 reads key 1. A hit at or past the size of the list, or a missing
// key, gives an empty text.
std::string HitDelayOf(const FightActionData& data, int hit) {
    const auto* delay = hit < std::ssize(data.HitDelayList) ? data.HitDelayList.find(hit + 1) : nullptr;
    return delay ? *delay : "";
}

const FightDefence::Attack* FightDefence::Find(std::uint64_t attacker) const {
    const auto found = mAttacks.find(attacker);
    return found == mAttacks.end() ? nullptr : &found->second;
}

// Replaces what was kept of this attacker, so isWarding is false again.
void FightDefence::SetDefData(std::uint64_t attacker, const FightRun& run, int index) {
    mAction.Run().isTarget = true;
    mAttacks[attacker] = {run.fightActionData, run.shakeCurveDic, index, run.request.wish.defense};
}

// The entry stays without its data: OnBulletHit still finds the attacker and names him to the
// scripts, while FindReaction has nothing to play.
void FightDefence::ClearFightInfo(std::uint64_t attacker) {
    if (const auto found = mAttacks.find(attacker); found != mAttacks.end()) found->second.fightActionData = nullptr;
}

void FightDefence::OnHit(std::uint64_t attacker, float slowdown, int multi, float delay) {
    Attack& attack = mAttacks[attacker];
    if (multi != -1) attack.playIndex = 0;
    const bool reacts = FindReaction(attack);
    // The scripts may end the attack meanwhile, or the object.
    const Attack now = attack;
    // The hit counts even if there is no reaction to it, or a request would wait for it in vain.
    CountHit(attacker, reacts);
    if (!reacts) return Logger::Warn("def ani less");
    if (mAction.Player()) React(now);
    if (mAction.Player() && slowdown != 0) mAction.hitStop.Hold(slowdown, delay);
}

/// Goes on to the entry behind the reaction that comes now, or tells that there is none.
bool FightDefence::FindReaction(Attack& attack) {
    if (!attack.fightActionData) return false;
    const auto& list = attack.fightActionData->defList;
    auto index = static_cast<std::size_t>(attack.playIndex);
    if (index >= list.size()) return false;
    attack.isWarding = attack.defense && list[index].find("hit");
    // A fall came with the reaction before it. Nobody wards off the hit behind it.
    if (!attack.isWarding && !list[index].empty() && list[index][0].first == "floatdown") ++index;
    // The fall may have been the last entry.
    if (index >= list.size()) return false;
    // One past the entry to play. With the entries hit, floatdown, hit and playIndex 0, the first
    // call gives 1 for entry 0; the second skips the fall at 1 and gives 3 for entry 2.
    attack.playIndex = static_cast<int>(index) + 1;
    return true;
}

// Needs an attack for which FindReaction returned true, since it uses fightActionData unchecked
// and plays entry playIndex - 1.
void FightDefence::React(const Attack& attack) {
    const auto& list = attack.fightActionData->defList;
    const auto next = static_cast<std::size_t>(attack.playIndex);
    ObjBaseEx& player = *mAction.Player();
    mAction.Run().isFlinching = true;
    if (attack.isWarding)
        player.AniPlay("defenses");
    else
        mAction.PlayAni(list[next - 1]);
    if (next < list.size() && list[next].find("floatdown")) player.AniPlay("floatdown");
    if (const ModelViewEx* view = player.ModelView(); view && view->Materials())
        view->Materials()->FlashHit();
    else
        engine::LogError("PlayHitAni   player.mModelData.mModelView == nul  name =  " + player.GetName());
    mAction.show.OnPlayHit(attack, attack.playIndex - 1);
}

void FightDefence::OnBulletHit(std::uint64_t attacker, int multi) {
    const std::uint64_t id = mAction.Id();
    const Attack* attack = Find(attacker);
    const FightAction* from = FightAction::Of(attacker);
    if (!attack) {
        // An action of its own has made the object forget the attacker, whom the scripts then can't answer.
        if (from) from->Run().request.LoseHits();
        mAction.Tell(LuaFunc::FightOnhit, id, id, -1, "", multi);
        return;
    }
    // Comes before Tell, since the scripts may answer inside it, and CountHit lowers only what is
    // already open.
    if (from) AnnounceHit(from->Run());
    const std::string delay = attack->fightActionData ? HitDelayOf(*attack->fightActionData, attack->playIndex) : "";
    mAction.Tell(LuaFunc::FightOnhit, attacker, id, multi == -1 ? attack->playIndex : multi, delay, multi);
}

// Requests that wait for the last hit.

FightDefence::Count* FightDefence::FindCount(const FightRequest& request) {
    // Compares addresses, not contents. The pointer holds until mCounts changes.
    const auto found =
        std::ranges::find_if(mCounts, [&](const Count& count) { return count.request.get() == &request; });
    return found == mCounts.end() ? nullptr : &*found;
}

void FightDefence::CountHits(std::shared_ptr<FightRequest> request, int hits) {
    mCounts.push_back({std::move(request), hits});
}

// Drops the count without a word to the request or the scripts.
void FightDefence::ForgetHits(const FightRequest& request) {
    std::erase_if(mCounts, [&](const Count& count) { return count.request.get() == &request; });
}

void FightDefence::AnnounceHit(const FightRun& run) {
    Count* count = FindCount(run.request);
    if (!count) return;
    ++count->announced;
    ++count->open[&run];
}

// Looks for the count through the present run of the attacker, so a hit of one who is gone, or is
// busy with another request, is not counted.
void FightDefence::CountHit(std::uint64_t attackerId, bool reacts) {
    const FightAction* attacker = FightAction::Of(attackerId);
    Count* count = attacker ? FindCount(attacker->Run().request) : nullptr;
    if (!count) return;
    // A hit that nobody announced must not push this below 0, because IsOver subtracts it.
    if (int& open = count->open[&attacker->Run()]; open > 0) --open;
    if (++count->CurDefHitNumber > count->DefTotalHitNumber)
        engine::LogError("CurDefHitNumber greater than DefTotalHitNumber   error!!!");
    // Set before Settle, which would otherwise end the count at the last hit, in the middle of the
    // reaction.
    count->isReacting |= reacts;
    Settle();
}

void FightDefence::EnterDefaultState() {
    for (Count& count : mCounts) count.isReacting = false;
    Settle();
}

bool FightDefence::IsOver(const Count& count) const {
    int due = count.DefTotalHitNumber;
    if (!count.request->AwaitsAllHits()) {
        // The answer to a hit of somebody who has left does not count any more.
        int announced = count.announced;
        for (const auto& [run, hits] : count.open)
            if (run->action.expired()) announced -= hits;
        // With 3 hits in total, 2 announced and 1 of those open from an expired action, min(3, 2 -
        // 1) makes 1 due.
        due = std::min(due, announced);
    }
    // A reaction holds the count open only where the object has an animator and is not frozen.
    const bool mayRest = mAction.Animator() && !mAction.Player()->IsFreeze();
    return count.CurDefHitNumber >= due && !(count.isReacting && mayRest);
}

// Searches from the start after each count, since the callbacks may add or remove some.
void FightDefence::Settle() {
    while (mAction.Player()) {
        const auto found = std::ranges::find_if(mCounts, [this](const Count& count) { return IsOver(count); });
        if (found == mCounts.end()) return;
        // Taken out before the callback, so that a nested Settle can't finish it again.
        const Count count = std::move(*found);
        mCounts.erase(found);
        count.request->OnDefHitAnimFinish(mAction);
        if (count.CurDefHitNumber == 0) continue;
        const FightRun& attacker = *count.request->Runs()[0];
        if (attacker.action.expired())
            engine::LogError("ExitDefaultState Attack Obj Missing : " + std::to_string(attacker.unit));
        else
            mAction.Tell(LuaFunc::OnHitObjAnimOver, mAction.Id());
    }
}

// Counts that only waited for the reaction to end finish in the usual way; GiveUp takes those that
// still lack hits.
void FightDefence::OnDead() {
    EnterDefaultState();
    if (mAction.Player()) GiveUp();
}

// Empties the list first, so that the requests may change it during the loop.
void FightDefence::GiveUp() {
    for (const Count& count : std::exchange(mCounts, {})) count.request->GiveUp(mAction);
}

}  // namespace client
