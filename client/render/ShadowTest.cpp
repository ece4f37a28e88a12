/*
 * Gathers casters as spheres in the space of a light and makes a view and an orthographic
 * projection around them. StartTest empties the box, each Test that passes widens it, and EndTest
 * works out the matrices. `viewMatrix` is first the space for measuring and then the outcome, so
 * another round needs StartTest again.
 */
#include "client/render/ShadowTest.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/matrix.hpp>

#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/render/Camera.h"

namespace client {

using engine::Bounds;
using engine::TransformPoint;

void ShadowTest::StartTest(const engine::Camera* camera, glm::vec3 rotation, float shadowDistance, float shadowStart) {
    success = false;
    mBox = Bounds();
    planes.fill({glm::vec3(0), 0});
    if (camera) {
        planes = engine::FrustumPlanes(camera->Projection() * camera->WorldToCamera());
        if (shadowDistance > 0 && camera->kind == engine::Camera::Kind::Game) {
            const glm::vec3 forward = camera->GetNode().Forward();
            const glm::vec3 farthest = camera->GetNode().Position() + forward * shadowDistance;
            // The plane faces back to the camera. With the camera at the origin, forward (0, 0, 1)
            // and distance 50, a point at z = 30 gives -30 + 50 = 20, inside; z = 60 gives -10,
            // outside.
            planes[5] = {-forward, glm::dot(forward, farthest)};
        }
    }
    pitch = glm::radians(rotation.x);
    // At a pitch of 45 degrees this is 2, and Test checks bounds twice as large.
    tanX = std::fabs(std::tan(pitch)) + 1;
    shadowRotation = engine::FromEuler({rotation.x, rotation.y, 0});
    viewMatrixInv = engine::PoseMatrix({0, shadowStart, 0}, shadowRotation);
    viewMatrix = glm::inverse(viewMatrixInv);
}

bool ShadowTest::Test(const Bounds& bounds, bool testAABB) {
    if (bounds.IsEmpty()) return false;
    // A shadow may be in sight when its caster is not.
    if (testAABB && !engine::MayTouch(planes, Bounds::At(bounds.Center(), bounds.Size() * tanX))) return false;
    const glm::vec3 half = bounds.Size() * 0.5f;
    const glm::vec3 place(viewMatrix * glm::vec4(bounds.min + half, 1));
    const float radius = glm::length(half);
    mBox.min = glm::min(mBox.min, place - radius);
    mBox.max = glm::max(mBox.max, place + radius);
    return success = true;
}

bool ShadowTest::EndTest(bool testHeight) {
    if (!success) return false;
    const float slope = std::tan(std::fabs(pitch));
    if (testHeight && std::fabs(slope) > 1e-5f) {
        const float height = TransformPoint(viewMatrix, {0, 1, 0}).y > 0 ? mBox.max.y : mBox.min.y;
        // Height 3 at slope 0.5 needs a depth of 6. A nearly level light is left out, as the
        // division would explode.
        mBox.max.z = std::max(mBox.max.z, std::fabs(height) / std::fabs(slope));
    }
    const glm::vec3 center = TransformPoint(viewMatrixInv, mBox.Center());
    // Points still need a box.
    const glm::vec3 reach = glm::max(mBox.Size() * scale, glm::vec3(1e-3f));
    // The larger side serves both axes, so the map's pixels stay square.
    const float half = std::max(reach.x, reach.y);
    viewMatrix = engine::ViewMatrix(center, shadowRotation);
    projMatrix = glm::mat4(1);
    projMatrix[0][0] = projMatrix[1][1] = 1 / half;
    projMatrix[2][2] = -1 / reach.z;
    cascadeSplitDistance = glm::vec4(center, 9999);
    return true;
}

}  // namespace client
