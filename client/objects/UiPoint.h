#pragma once

#include "engine/math/Types.h"

namespace client {

/// The point of the UI that lies over a point of the scene: in the world, or in the units of windows. Zero without a
/// camera for either.
glm::vec3 UiPointOver(glm::vec3 scenePoint);
glm::vec2 UiPointInUnits(glm::vec3 scenePoint);

}  // namespace client
