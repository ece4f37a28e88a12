#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/math/Types.h"
#include "engine/object/Component.h"
#include "engine/run/Routine.h"

namespace engine {

/// Moves, turns or scales a node from its present state to a given one.
struct NodeTween {
    enum class Part { Position, WorldPosition, Rotation, WorldRotation, Scale };
    enum class Ease {
        Soft,      ///< slower towards the end
        Even,      ///< always as fast
        Overshoot  ///< goes beyond the end and comes back
    };

    Part part = Part::Position;
    /// Rotations are Euler angles; the node turns the shorter way.
    glm::vec3 to{0};
    float seconds = 0;
    /// How high it jumps on the way.
    float jump = 0;
    Ease ease = Ease::Soft;
    /// Goes on while the game stands still.
    bool inRealTime = false;
    /// Not called when the tween is stopped or the node goes.
    std::function<void()> onEnd;
};

/// Earlier tweens of the node go on.
RoutineHandle Animate(Node& node, NodeTween tween);
/// Leaves the node where it is.
void StopTweens(Node& node);
/// Puts the node where its tweens lead, and calls their `onEnd`.
void FinishTweens(Node& node);

/// Hosts the tweens of its node, so that they end with it. `Animate` adds it.
class NodeTweens : public Component {
public:
    struct Tween {
        RoutineHandle routine;
        std::shared_ptr<const NodeTween> tween;
    };
    /// Ended ones stay until the next begins.
    std::vector<Tween> tweens;

private:
    BOOST_DESCRIBE_CLASS(NodeTweens, (Component), (), (), ())
};

}  // namespace engine
