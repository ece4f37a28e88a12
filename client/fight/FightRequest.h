#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace client {

struct FightRun;

/// An action as scripts ask for it.
struct FightWish {
    /// As a coordinate: there is no target point.
    static constexpr float NoPoint = -9999;

    std::uint64_t objId = 0;
    /// Of the table "FightAction".
    std::string name;
    /// Groups of objects, in the order in which the action reaches them.
    std::vector<std::vector<std::uint64_t>> targetList;
    /// How many different ones that are.
    int targetCount = 0;
    float x = NoPoint, z = NoPoint;
    /// Degrees about the vertical, used with the point.
    float y = 0;
    /// The unit that protects the target, 0 for none.
    std::uint64_t helpObjId = 0;
    bool defense = false;
    std::string bulletStr;
    /// The attacker stands on the left.
    bool bLeft = false;
    bool bChangeShow = false;
    /// "1;40|3;50": fields of view by the number of targets.
    std::string fovData;
    bool isMoveBackCastOver = false;
    bool isSkipSkill = false;
    bool allHitOverTellLua = false;
    std::string textureName;

    // Assistants, who attack at his side.

    bool isGroupSkill = false;
    std::uint64_t assistId = 0;
    std::vector<std::uint64_t> assistIdList;
    std::string assistBulletStr;
};

/// A request of the scripts, from their call to the answer, with the parts of all units that play in it. Each unit ends
/// its part, or leaves it before: it is skipped, goes, or begins another action. The others play on, and the last one
/// to end tells the scripts.
class FightRequest : public std::enable_shared_from_this<FightRequest> {
public:
    explicit FightRequest(FightWish asked);
    ~FightRequest();

    FightWish wish;

    /// The attacker's part is the first.
    const std::vector<std::unique_ptr<FightRun>>& Runs() const { return mRuns; }
    /// Keeps the whole request.
    std::shared_ptr<FightRun> Share(FightRun& run) { return {shared_from_this(), &run}; }
    /// The part of a unit without an action.
    static std::shared_ptr<FightRun> Nothing();

    // The end.

    /// Ends a part. True when its unit must tell the scripts now: no other part is under way.
    bool End(FightRun& run);
    /// Gives a part up. If no other is under way, a unit that has ended already tells the scripts instead.
    void Leave(FightRun& run);
    /// True when all units have left: the scripts hear nothing more.
    bool IsDeserted() const;
    /// True once, for the part whose unit must tell the scripts in place of one that has left.
    bool TakeOver(const FightRun& run);

    /// The scripts have heard of the end.
    bool isAnswered = false;

private:
    bool IsUnderWay() const;
    /// Makes a unit tell the scripts in its next frame; null for nobody.
    void LeaveItTo(FightRun* run);

    std::vector<std::unique_ptr<FightRun>> mRuns;
    /// The part that tells the scripts, as soon as somebody has to.
    FightRun* mTeller = nullptr;
    /// The teller has not taken over yet.
    bool mIsHandedOver = false;
};

}  // namespace client
