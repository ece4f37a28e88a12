#pragma once

#include <functional>
#include <optional>

#include "client/tables/FightActionData.h"
#include "engine/math/Types.h"

namespace client {

class ObjBaseEx;

/// The purpose of a move: home, to the target, a step on the way, and back from there.
enum class MoveActionType { Back = 0, Forword = 1, TargetGo = 2, TargetBack = 3 };

struct FightPosInfo {
    glm::vec3 mPos{0};
    glm::quat mRotation{1, 0, 0, 0};
};

struct MoveData {
    FightPosInfo mPosInfo;
    MoveActionType mType = MoveActionType::Back;
};

/// Lets one object run over the ground during a fight, one way at a time.
class FightMove {
public:
    using Action = std::function<void()>;

    explicit FightMove(ObjBaseEx& player) : player(player) {}

    /// Looks where it goes. Refused while it runs already. `speed` is in seconds or in units a second, as `type` says;
    /// with 0 it arrives in the next frame.
    void GoTarget(const FightPosInfo& posInfo, float speed, MoveType type, Action endAction, MoveActionType moveType);
    /// Looks at once as it shall look in the end. Breaks off what runs.
    void Back(const FightPosInfo& posInfo, float speed, MoveType type, Action endAction, MoveActionType moveType);
    /// Once a frame.
    void Update();
    /// Stays where it is and never arrives.
    void OnClear();

    const std::optional<MoveData>& Data() const { return data; }

    /// Holds the object at home: the move does not arrive.
    bool MoveBackIsLock = false;

private:
    void Begin(const FightPosInfo& posInfo, float speed, MoveType type, Action endAction, MoveActionType moveType);
    void Arrive();

    ObjBaseEx& player;
    std::optional<MoveData> data;
    Action endAction;
    /// In units a second.
    float speed = 0;
};

}  // namespace client
