#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

#include "client/fight/FightRun.h"

namespace client {

class FightAction;

/// The text that scripts get with a hit, from 0: that of its column.
std::string HitDelayOf(const FightActionData& data, int hit);

/// How an object takes the hits of others, of each attacker by itself.
class FightDefence {
public:
    /// Of one attacker, by his id.
    struct Attack {
        /// Nothing once his action has ended.
        std::shared_ptr<const FightActionData> fightActionData;
        std::shared_ptr<const ShakeCurves> shakeCurveDic;
        /// The next reaction.
        int playIndex = 0;
        bool defense = false;
        /// The present reaction wards the hit off.
        bool isWarding = false;
    };

    explicit FightDefence(FightAction& action) : mAction(action) {}

    /// Null for who has not attacked.
    const Attack* Find(std::uint64_t attacker) const;
    void SetDefData(std::uint64_t attacker, const FightRun& run, int index);
    void ClearFightInfo(std::uint64_t attacker);
    void Clear() { mAttacks.clear(); }

    /// Plays the next reaction to that attacker, or the first one again when `multi` is not -1. It then holds still for
    /// `slowdown` seconds, after a delay.
    void OnHit(std::uint64_t attacker, float slowdown, int multi, float delay);
    /// Tells the scripts that a bullet has come.
    void OnBulletHit(std::uint64_t attacker, int multi);

    // Requests may wait until all have taken their last hit, see FightRequest::OnInitFightHitData.

    void CountHits(std::shared_ptr<FightRequest> request, int hits);
    void ForgetHits(const FightRequest& request);
    /// The scripts hear of one that they will answer.
    void AnnounceHit(const FightRun& run);
    /// Back at rest: after the last hit the scripts hear of it.
    void EnterDefaultState();
    /// Ends the counts to which nothing is missing any more.
    void Settle();
    /// Requests wait for no more hits on a dead object.
    void OnDead();
    /// The same for one that goes, or is skipped.
    void GiveUp();

private:
    struct Count {
        std::shared_ptr<FightRequest> request;
        int DefTotalHitNumber = 0, announced = 0, CurDefHitNumber = 0;
        /// Announced and not answered yet, by who makes them.
        std::map<const FightRun*, int> open;
        /// Until the object is back at rest.
        bool isReacting = false;
    };

    static bool FindReaction(Attack& attack);
    void React(const Attack& attack);
    Count* FindCount(const FightRequest& request);
    void CountHit(std::uint64_t attacker, bool reacts);
    bool IsOver(const Count& count) const;

    FightAction& mAction;
    std::map<std::uint64_t, Attack> mAttacks;
    std::vector<Count> mCounts;
};

}  // namespace client
