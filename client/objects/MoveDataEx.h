#pragma once

#include "engine/math/Types.h"

namespace client {

/// Where an object is for the game and whom it faces. Its node follows, and may be on its way still.
struct PosEx {
    glm::vec3 mPos{0};
    glm::vec3 mDir{0};
};

/// Where an object heads for, as seen from above: of length 1, or zero.
class MoveDataEx {
public:
    glm::vec3 Direction() const { return mDirection; }
    /// Differences of less than 0.01 do not count.
    void SetDirection(glm::vec3 direction);
    void FaceTo(glm::vec3 from, glm::vec3 target) { SetDirection(target - from); }

private:
    glm::vec3 mDirection{0};
};

}  // namespace client
