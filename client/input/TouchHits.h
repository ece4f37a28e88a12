#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/physics/Casts.h"

namespace client {

class ObjBaseEx;

/// Objects under a point of the screen, for the handlers of touches. Empty without the camera.
namespace TouchHits {

/// How far widgets are looked for.
constexpr float WidgetRay = 100;

bool IsTouchInUI(glm::vec2 point);
std::vector<engine::RayHit> OfUI(glm::vec2 point, float length, std::string_view layer);
std::vector<engine::RayHit> OfScene(glm::vec2 point, float length, std::uint32_t layers);
std::optional<engine::RayHit> FirstOfScene(glm::vec2 point, float length, std::uint32_t layers);
/// The object to whose root the collider belongs, or null.
ObjBaseEx* ObjectOf(const engine::RayHit& hit);

}  // namespace TouchHits
}  // namespace client
