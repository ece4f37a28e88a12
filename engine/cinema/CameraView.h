#pragma once

#include "engine/math/Types.h"

namespace engine {

/// Where a picture is taken from, and through which lens.
struct CameraView {
    glm::vec3 position{0};
    glm::quat rotation{1, 0, 0, 0};
    float fieldOfView = 60;
    float nearPlane = 0.3f;
    float farPlane = 1000;
};

/// The factor is clamped to 0..1.
CameraView Mix(const CameraView& from, const CameraView& to, float factor);

}  // namespace engine
