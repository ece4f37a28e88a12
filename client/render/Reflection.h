#pragma once

#include "engine/math/Types.h"
#include "engine/object/Ref.h"

namespace engine {
class Camera;
class Node;
struct RenderSettings;
}  // namespace engine

namespace client {

// Shared by mirrors and water.

/// Mirrors the world at a plane.
glm::mat4 CalculateReflectionMatrix(const engine::Plane& plane);
/// The plane through a point of the world, as the camera sees it; negative turns its front around.
engine::Plane CameraSpacePlane(const engine::Camera& camera, glm::vec3 position, glm::vec3 normal, float sideSign = 1);
/// A camera that only draws when it is told to, at the place of the surface.
engine::Ref<engine::Camera> AddReflectionCamera(const std::string& name, const engine::Node& surface);
/// Gives the reflection the sky of the viewer; without one, it shows that of the scene.
void CopySky(const engine::Camera& viewer, const engine::Camera& reflection);
/// Draws what the camera sees of the world turned over, under settings that end with it. Its matrices are set before.
void DrawReflection(engine::Camera& reflection, const engine::RenderSettings& settings);

}  // namespace client
