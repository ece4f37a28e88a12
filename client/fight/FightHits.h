#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace client {

class FightAction;

/// How an attacker hits its targets. The scripts answer each hit with FightDefence::OnHit.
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
    /// A healing works now: the scripts hear of it.
    void OnCurePoint();
    /// Its present targets fall.
    void OnFloatDown();

private:
    void SetDefData(std::uint64_t target, std::size_t index);
    void FightCellOnHit(float defSlowdown, float defDelay);

    FightAction& mAction;
    /// With the data of an action of this one.
    std::vector<std::weak_ptr<FightAction>> mDefenders;
};

}  // namespace client
