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

    // Attackers may wait until all have taken their last hit. Each of them counts his own.

    void CountHits(FightAction& attacker, int hits);
    void ForgetHits(const FightAction& attacker);
    /// So many of his hits don't come.
    void Forgo(const FightAction& attacker, int hits);
    /// Back at rest: after the last hit the scripts and the attacker hear of it.
    void EnterDefaultState();
    /// Dead or gone: nobody waits for more hits.
    void GiveUp();

private:
    struct Count {
        std::weak_ptr<FightAction> attacker;
        std::uint64_t attackerId = 0;
        int DefTotalHitNumber = 0, CurDefHitNumber = 0;
        /// Until the object is back at rest.
        bool isReacting = false;
    };

    static bool FindReaction(Attack& attack);
    void React(const Attack& attack);
    Count* FindCount(const FightAction* attacker);
    void CountHit(std::uint64_t attacker, bool reacts);
    /// Tells of those who have hit for the last time.
    void Settle();

    FightAction& mAction;
    std::map<std::uint64_t, Attack> mAttacks;
    std::vector<Count> mCounts;
};

}  // namespace client
