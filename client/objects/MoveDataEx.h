#pragma once

#include "engine/math/Types.h"

namespace client {

/// The position and the facing of an object for the game. Its node follows, and may still be on its way.
struct PosEx {
    glm::vec3 mPos{0};
    glm::vec3 mDir{0};
};

/// The direction in which an object moves, on the ground: of length 1, or zero.
class MoveDataEx {
public:
    /// Keeps the direction as it is.
    bool IsNoChangeFace = false;

    glm::vec3 Direction() const { return mDirection; }
    /// Differences of less than 0.01 do not count.
    void SetDirection(glm::vec3 direction);
    void FaceTo(glm::vec3 from, glm::vec3 target) { SetDirection(target - from); }

private:
    glm::vec3 mDirection{0};
};

}  // namespace client
