#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace client {

class FightAction;

/// How an attacker hits its targets. The scripts answer each hit with FightDefence::OnHit, and may want to hear of the
/// end only after the last reaction.
class FightHits {
public:
    explicit FightHits(FightAction& action) : mAction(action) {}

    // Defenders get the data of the action: all of them before it begins, then group by group.

    void PrepareDefenders();
    void SetGroupDefData();
    /// The action is over.
    void ClearFightInfo();

    /// "0.1;0.5|0.2;0.3": after a delay the attacker stands still for a time; the same for the defender, which the
    /// scripts hear.
    void OnAttackStartPoint(const std::string& _slowdownData);
    void OnCurePoint();
    void OnFloatDown();

    // Waiting for the last reactions.

    void OnInitFightHitData();
    void OnClearFightHitData();
    void OnDefHitAnimFinish(const FightAction& defender);
    /// Gives up hits on a defender that is dead or gone.
    void GiveUp(const FightAction& defender);
    bool AllHaveReacted() const { return mAwaited.empty(); }
    /// A defender who has lost his model meanwhile never comes to rest.
    void LookForLost();

    // Hits that can't come are not waited for.

    void Forgo(std::uint64_t target, int hits);
    /// So many hits for each of the present group, and then the next one is present.
    void ForgoPoint(int hits);
    /// Gives up all hits that a broken-off action has not made yet.
    void ForgoRest();

private:
    void SetDefData(std::uint64_t target, std::size_t index);
    void FightCellOnHit(float defSlowdown, float defDelay);

    FightAction& mAction;
    /// Defenders with the data of an action of this one, and those of them who have not reacted to their last hit yet.
    std::vector<std::weak_ptr<FightAction>> mDefenders, mAwaited;
};

}  // namespace client
