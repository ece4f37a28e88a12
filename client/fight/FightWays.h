#pragma once

#include <optional>

#include "client/fight/FightMove.h"
#include "engine/math/Types.h"

namespace client {

class FightAction;

/// Where actions take their object: to its targets, and home again. Each move goes on to the next entries for the
/// animator when it arrives.
class FightWays {
public:
    explicit FightWays(FightAction& action) : mAction(action) {}

    /// Home is where the object stands, unless an action before has taken it away from there.
    void Begin();
    /// Notes the place where the action begins.
    void TakePlace();
    /// The animator leaves a state after which the object moves.
    void OnStateExit(MoveActionType type);
    /// Goes on to the present group of targets in so many seconds.
    void OnAttactOther(float time);
    void GoHome();
    /// Puts it there at once.
    void ReturnHome();
    /// It dies here, and stands up at home unless the scripts bring it elsewhere.
    void Fall();
    /// It is at rest. Its home is here from now on, unless it only fell here.
    void Stay();
    bool IsAway() const { return isAway; }

private:
    void GoTo(float distance, float parameter, MoveType moveType, MoveActionType type);
    void GoToSecondStart();
    /// In front of the target, if there is one.
    std::optional<glm::vec3> PlaceBefore(float distance) const;
    glm::vec3 OnGetTrackVirtualCamResultPos(float outNetDis, glm::vec3 startPos, float targetX) const;
    FightMove::Action Arrival(MoveActionType type, FightMove::Action then);
    float AtSpeed(float parameter, MoveType type) const;
    void Face(glm::quat rotation);

    FightAction& mAction;
    glm::vec3 mStartPos{0};
    glm::quat mStartRotation{1, 0, 0, 0};
    bool isAway = false;
    std::optional<glm::vec3> mFallen;
};

/// Of degrees about the vertical.
glm::vec3 FacingOf(float degrees);

}  // namespace client
