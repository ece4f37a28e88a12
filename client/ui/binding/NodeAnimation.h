#pragma once

#include "engine/math/Types.h"
#include "engine/object/Ref.h"

namespace engine {
class Node;
}

namespace client {

/// A movement of an object in its parent, or a change of its scale.
struct NodeAnimation {
    bool isScale = false;
    glm::vec3 to{0};
    /// Of real time: windows move while the game stands still.
    float seconds = 0;
    /// How high it jumps on the way.
    float jump = 0;
    /// Goes beyond its end and comes back.
    bool overshoots = false;
};

/// Starts from where the object is. What moves it already goes on.
void Animate(engine::Node& object, const NodeAnimation& animation);

}  // namespace client
