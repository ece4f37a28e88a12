#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace client {

class FightAction;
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
/// to end answers the scripts (FightEnd).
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

    enum class Stage {
        /// Until the last part has ended and the usual camera shows.
        Plays,
        /// The scene is as it was before. The scripts may want to see the last reactions.
        Over,
        Answered
    };
    Stage stage = Stage::Plays;

    /// A part that ends in two ways does so twice, and so does its request, unless it waits for reactions.
    void End(FightRun& run);
    void Leave(FightRun& run);
    /// True when all units have left: the scripts hear nothing more.
    bool IsDeserted() const;
    /// True when nobody is left who could answer.
    bool IsAbandoned() const;
    /// Whether the answer is due, and that unit gives it: the last one to end, or whoever stands in for it.
    bool IsAnsweredBy(const FightRun& run) const;

    // The scripts may want to see all hits through before the answer, whoever makes them. Each defender counts his own.

    void OnInitFightHitData();
    /// The unit is skipped or begins anew. Reactions count for the attacker.
    void OnClearFightHitData(const FightRun& run);
    /// Not every hit comes: a unit was broken off, or a bullet lost. Once no part is under way, only those are awaited
    /// that the scripts have heard of.
    void LoseHits() { mLosesHits = true; }
    /// Fewer hits have come than there are groups of targets.
    bool LacksHits() const;
    bool AwaitsAllHits() const { return !mLosesHits || IsUnderWay(); }
    void OnDefHitAnimFinish(const FightAction& defender);
    /// Gives up hits on a defender that is dead or gone.
    void GiveUp(const FightAction& defender);
    /// May call the scripts.
    bool HaveAllReacted();

private:
    bool IsUnderWay() const;

    std::vector<std::unique_ptr<FightRun>> mRuns;
    /// The last part that has ended.
    const FightRun* mLast = nullptr;
    /// Defenders who have not reacted to their last hit yet.
    std::vector<std::weak_ptr<FightAction>> mAwaited;
    bool mLosesHits = false;
};

}  // namespace client
