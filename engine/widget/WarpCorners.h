#pragma once

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

namespace engine {

/// A rectangle, and the free quadrilateral onto which it is bent together with everything in and around it.
struct WarpCorners {
    glm::vec2 DefaultLeftTop{0};
    glm::vec2 DefaultLeftBottom{0};
    glm::vec2 DefaultRightTop{0};
    glm::vec2 DefaultRightBottom{0};
    glm::vec2 OffsetLeftTop{0};
    glm::vec2 OffsetLeftBottom{0};
    glm::vec2 OffsetRightTop{0};
    glm::vec2 OffsetRightBottom{0};

    /// Around `center`; the other corners are yet to be set.
    static WarpCorners Around(glm::vec2 center, glm::vec2 size);

    /// Interpolates between the four corners, beyond them too. A rectangle without area bends nothing.
    glm::vec3 Bend(glm::vec3 point) const;
    bool operator==(const WarpCorners&) const = default;
};

}  // namespace engine
