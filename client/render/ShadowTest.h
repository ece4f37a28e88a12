#pragma once

#include <array>

#include "engine/math/Types.h"

namespace engine {
class Camera;
}

namespace client {

/// Fits the box of a light around what throws shadows: StartTest, Test for each of them, EndTest.
class ShadowTest {
public:
    /// Begins a new box. With `shadowDistance`, whatever lies farther from a game's camera is out of sight. The light
    /// comes from `rotation`, whose third angle does not count, and from `shadowStart` above the ground.
    void StartTest(const engine::Camera* camera, glm::vec3 rotation, float shadowDistance, float shadowStart);
    /// Takes it into the box, unless it must be in sight for that and is not.
    bool Test(const engine::Bounds& bounds, bool testAABB);
    /// Works out the matrices; false when nothing was taken. With `testHeight` the box reaches far enough for the
    /// shadows to meet the ground.
    bool EndTest(bool testHeight);

    /// From the surfaces towards the light.
    glm::vec3 ToLight() const { return shadowRotation * glm::vec3(0, 0, -1); }

    // The outcome.
    glm::mat4 viewMatrix{1}, projMatrix{1};
    glm::vec4 cascadeSplitDistance{0};

private:
    static constexpr float scale = 0.503f;

    std::array<engine::Plane, 6> planes;
    bool success = false;
    float pitch = 0;
    float tanX = 1;
    glm::quat shadowRotation{1, 0, 0, 0};
    glm::mat4 viewMatrixInv{1};
    /// The box so far, in the space of the light.
    engine::Bounds mBox;
};

}  // namespace client
