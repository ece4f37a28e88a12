#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/math/Types.h"
#include "engine/object/Ref.h"

namespace engine {

class Collider;

struct RayHit {
    glm::vec3 point{0};
    float distance = 0;
    /// Names the node that was hit and its bounds.
    Ref<Collider> collider;
};

/// The nearest collider of these layers (see LayerMask) that the ray enters within `length`. A ray without direction
/// hits nothing.
std::optional<RayHit> Cast(const Ray& ray, float length, std::uint32_t layers);
/// All of them, the nearest first.
std::vector<RayHit> CastAll(const Ray& ray, float length, std::uint32_t layers);

}  // namespace engine
