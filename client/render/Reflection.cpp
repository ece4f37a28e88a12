/*
 * Provides the steps by which a flat mirror draws the world turned over. A caller makes the camera
 * once, gives it the sky and the mirrored matrices for each viewer, and draws last.
 */
#include "client/render/Reflection.h"

#include <glm/geometric.hpp>

#include "engine/math/Space.h"
#include "engine/object/World.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderPipeline.h"

namespace client {

using engine::Camera;
using engine::CameraSkybox;
using engine::Plane;

glm::mat4 CalculateReflectionMatrix(const Plane& plane) {
    glm::mat4 matrix(1);
    // Takes 2 * dot(normal, p) + 2 * distance times the normal from a point p. With normal (0, 1,
    // 0) and distance -2, y becomes 4 - y.
    for (int column = 0; column < 3; ++column)
        matrix[column] -= glm::vec4(plane.normal * (2 * plane.normal[column]), 0);
    matrix[3] -= glm::vec4(plane.normal * (2 * plane.distance), 0);
    return matrix;
}

Plane CameraSpacePlane(const Camera& camera, glm::vec3 position, glm::vec3 normal, float sideSign) {
    const glm::mat4 toCamera = camera.WorldToCamera();
    const glm::vec3 seen = engine::Normalized(engine::TransformDirection(toCamera, normal)) * sideSign;
    return {seen, -glm::dot(seen, engine::TransformPoint(toCamera, position))};
}

engine::Ref<Camera> AddReflectionCamera(const std::string& name, const engine::Node& surface) {
    const auto node = engine::NewNode(name);
    node->SetPosition(surface.Position());
    node->SetRotation(surface.Rotation());
    const auto camera = node->Add<Camera>();
    camera->SetEnabled(false);
    return camera;
}

void CopySky(const Camera& viewer, const Camera& reflection) {
    const auto seen = viewer.GetNode().Get<CameraSkybox>();
    const auto own = reflection.GetNode().GetOrAdd<CameraSkybox>();
    // Written on each call, also to switch it off, or a reused camera would keep the sky of an
    // earlier viewer.
    own->SetEnabled(seen && seen->Enabled() && seen->material);
    own->material = seen ? seen->material : nullptr;
}

void DrawReflection(Camera& reflection, const engine::RenderSettings& settings) {
    engine::RenderPipeline& pipeline = engine::RenderPipeline::Current();
    const engine::NestedDrawing nested(pipeline);
    pipeline.settings = settings;
    // Mirroring turns the winding of triangles around; without this, culling would drop the front
    // faces and keep the backs.
    pipeline.Context().SetInvertedWinding(true);
    pipeline.RenderSingle(reflection);
}

}  // namespace client
