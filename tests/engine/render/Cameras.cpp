/*
 * Checks how a camera turns world points into pixels and back, with numbers small enough to work
 * out by hand. The fixture puts a perspective camera 10 units before the origin on a 320 by 180
 * screen, and the tests then change its fields and matrices. Screen points carry the distance from
 * the camera as z, which is what lets them be turned back.
 */
#include "engine/math/Space.h"
#include "tests/engine/render/Stage.h"

using namespace engine;

namespace {

class Cameras : public Stage {
protected:
    Cameras() : Stage(DeviceKind::Null) {
        camera->GetNode().SetLocalPosition({0, 0, -10});
        camera->orthographic = false;
        camera->fieldOfView = 90;
    }
    static void ExpectNear(glm::vec3 a, glm::vec3 b) {
        EXPECT_LT(glm::distance(a, b), 1e-2f) << a.x << " " << a.y << " " << a.z;
    }
};

TEST_F(Cameras, PointsGoToTheScreenAndBack) {
    // At a distance of 10 a camera of 90 degrees sees 20 units over 180 pixels: 9 pixels a unit.
    ExpectNear(camera->WorldToScreen({0, 0, 0}), {160, 90, 10});
    ExpectNear(camera->WorldToScreen({2, -1, 0}), {178, 81, 10});
    ExpectNear(camera->ScreenToWorld({178, 81, 10}), {2, -1, 0});
    ExpectNear(camera->WorldToScreen({0, 0, -12}), {160, 90, -2});
    const Ray ray = camera->ScreenToRay({178, 81});
    ExpectNear(ray.direction, glm::normalize(glm::vec3(2, -1, 10)));
    // The ray starts on the near plane, not at the camera: 0.03 of (2, -1, 10) goes 0.3 forward.
    ExpectNear(ray.origin, glm::vec3(0, 0, -10) + glm::vec3(2, -1, 10) * 0.03f);

    camera->viewport = {0.5f, 0, 0.5f, 1};
    ExpectNear(camera->WorldToScreen({0, 0, 0}), {240, 90, 10});
    EXPECT_FLOAT_EQ(camera->Aspect(), 160 / 180.0f);
    camera->targetTexture = std::make_shared<RenderTexture>(100, 50);
    EXPECT_EQ(camera->PixelSize(), glm::ivec2(50, 50));
}

TEST_F(Cameras, MatricesThatWereSetStayUntilTheyAreReset) {
    const glm::mat4 projection = Orthographic(3, 1, 0, 9);
    camera->SetProjection(projection);
    camera->SetWorldToCamera(glm::mat4(1));
    // A matrix that was set outranks the fields, so the 20 degrees show only after the reset
    // below.
    camera->fieldOfView = 20;
    const auto other = AddCamera("Other");
    other->CopyFrom(*camera);
    EXPECT_EQ(other->Projection(), projection);
    EXPECT_EQ(other->WorldToCamera(), glm::mat4(1));
    camera->ResetProjection();
    camera->ResetWorldToCamera();
    EXPECT_EQ(camera->Projection(), Perspective(20, 320 / 180.0f, camera->nearPlane, camera->farPlane));
    // The matrix of the camera holds the flip of z.
    ExpectNear(camera->CameraToWorld()[2], {0, 0, -1});
}

}  // namespace
