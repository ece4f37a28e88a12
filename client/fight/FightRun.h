#pragma once

#include <algorithm>
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "client/fight/FightRequest.h"
#include "client/tables/FightActionData.h"
#include "engine/math/Types.h"
#include "engine/object/Ref.h"

namespace engine {
class Animator;
}

namespace client {

class CurveSriptable;
class FightAction;

/// The role of a unit in an action.
enum class eActionType : std::int32_t { None = 0, MAINATTACK = 1, DEFINE = 2, ASSIST = 3 };

/// The curves that the shakes of an action name.
using ShakeCurves = std::map<std::string, std::shared_ptr<CurveSriptable>>;

/// The part of one unit in a request. The unit's next action puts another one in its place, and so does a reset:
/// whatever waits for this one then finds that it is over.
struct FightRun {
    enum class Phase {
        /// Until the usual camera shows and the unit's animator stands.
        Waits,
        Plays,
        /// Its cast is over, and what that has begun still goes on: first its bullets count, then its shield.
        AwaitsBullets,
        AwaitsShield,
        /// Came to its end by itself. Effects ordered before still come, and an action that ends in two ways ends once
        /// more.
        Ended,
        /// Given up before its end: the unit was skipped, went, or began another action. Nothing of it begins any more.
        Left
    };

    FightRun(FightRequest& request, std::uint64_t unit, eActionType role)
        : request(request), unit(unit), ActionType(role) {}

    FightRequest& request;
    /// As the scripts called it.
    const std::uint64_t unit;
    /// The player of the unit, from its start until it leaves the request.
    std::weak_ptr<FightAction> action;
    eActionType ActionType;
    Phase phase = Phase::Waits;

    std::shared_ptr<const FightActionData> fightActionData = std::make_shared<FightActionData>();
    /// Nothing before the first action of an object.
    std::shared_ptr<const FightAttActionRecord> data;
    std::vector<int> multiBullet;

    // Places and moves.

    /// Moving on to the next target makes that one's place the target point.
    float posX = FightWish::NoPoint, posZ = FightWish::NoPoint;
    /// The place that cameras on rails are moved to.
    glm::vec3 StartActionPos{0};

    // How far it is.

    /// The animator that leads the action.
    engine::Ref<engine::Animator> leader;
    /// Its animator can't lead it on any more, or its unit is dead: the action only goes home and ends.
    bool isStranded = false;
    /// The next entries for the animator.
    std::size_t playIndex = 0;
    /// Seconds for which the action has waited for the animator to go on, all together.
    float heldUpTime = 0;
    /// Hit points and bullets so far. Each one is for the next group of targets.
    std::size_t hitPoints = 0;
    /// Bullets fired by the name of the state.
    std::map<std::string, int> BulletIndexDic;
    /// Another action aims at its unit: it shows and fires nothing more, but plays on.
    bool isTarget = false;
    /// Its unit reacts to a blow, until it is at rest again.
    bool isFlinching = false;
    /// Its unit can't end it, and the scripts still wait for the answer; see FightEntry::AnswerFor.
    bool isOwed = false;
    /// The scripts have hidden the others. Meanwhile it does not end.
    bool bShielding = false;

    // Pictures and cameras.

    /// The state whose pictures came before the first animation. It does not show them again.
    std::string startTextureStateName = "null";
    /// -1 for none.
    int curCamID = -1;
    float FovValue = -1;
    std::shared_ptr<ShakeCurves> shakeCurveDic = std::make_shared<ShakeCurves>();

    bool IsUnderWay() const { return phase < Phase::Ended; }
    bool HasPoint() const { return posX != FightWish::NoPoint; }
    /// The present group of targets. The last one stays.
    std::size_t defPlayIndex() const {
        const std::size_t groups = request.wish.targetList.size();
        return std::min(hitPoints, std::max<std::size_t>(groups, 1) - 1);
    }
    /// Empty when there is none.
    const std::vector<std::uint64_t>& Targets() const {
        static const std::vector<std::uint64_t> none;
        const std::size_t group = defPlayIndex();
        return group < request.wish.targetList.size() ? request.wish.targetList[group] : none;
    }
};

}  // namespace client
