/*
 * Runs shakes on a camera and checks them at chosen moments: what moves, when the callback is
 * told, and that position or matrix come back to rest. The loop advances in fixed steps that hit
 * the far point and the end of a wave, so exact values can be expected. The last tests cover where
 * a CameraShake finds its camera and how a shake ends when its numbers or its camera are gone.
 */
#include <gtest/gtest.h>

#include "client/camera/CameraManager.h"
#include "client/camera/CameraShake.h"
#include "engine/cinema/CameraBrain.h"
#include "engine/cinema/VirtualCamera.h"
#include "engine/math/Space.h"
#include "engine/object/World.h"
#include "engine/render/Camera.h"
#include "engine/run/Loop.h"

using namespace client;
using engine::NewNode;

namespace {

class Shakes : public testing::Test {
protected:
    Shakes() {
        NewNode("View")->Add<engine::VirtualCamera>();
        camera = NewNode("Main")->Add<engine::Camera>();
        camera->GetNode().Add<engine::CameraBrain>();
        shake = camera->GetNode().Add<CameraShake>();
    }
    /// Four times up within a second.
    static CameraShake::Motion Up(float amount, ShakeType type = ShakeType::LocalPosition) {
        // Four waves in 1 second last 0.25 each. The tests step by 0.125, so one step lands on the
        // far point of a wave and the next one back at rest.
        return {.vAllTime = 1,
                .shakeType = type,
                .numberOfShakes = 4,
                .shakeAmount = {0, amount, 0},
                .fovAmount = 10,
                .distance = 0.5f};
    }
    float Y() const { return camera->GetNode().Position().y; }

    engine::Loop loop;
    engine::Ref<engine::Camera> camera;
    engine::Ref<CameraShake> shake;
    int ended = 0;
};

TEST_F(Shakes, MoveTheCameraInWaves) {
    shake->Shake(Up(1), [this] { ++ended; });
    for (int wave = 0; wave < 4; ++wave) {
        loop.Step(0.125f);
        EXPECT_NEAR(Y(), -1, 1e-4f);
        EXPECT_NEAR(camera->fieldOfView, 65, 1e-3f);
        loop.Step(0.125f);
        EXPECT_NEAR(Y(), 0, 1e-4f);
        EXPECT_EQ(ended, 0);
    }
    // The eight steps so far make up the full second, yet nothing has been told. The end comes
    // only once time has gone past it.
    loop.Step(0.125f);
    loop.Step(0.125f);
    EXPECT_EQ(ended, 1);
    EXPECT_EQ(Y(), 0);
    EXPECT_FALSE(shake->IsShaking());
}

TEST_F(Shakes, BendTheViewAndGiveItBack) {
    const glm::mat4 calm = camera->WorldToCamera();
    shake->Shake(Up(1, ShakeType::CameraMatrix), [this] { ++ended; });
    loop.Step(0.125f);
    EXPECT_EQ(Y(), 0);
    const glm::vec3 seen = engine::TransformPoint(camera->WorldToCamera(), {0, 0, 0});
    // The node itself stays put. Only the matrix moves, by half the amount of 1.
    EXPECT_NEAR(seen.y, -0.5f, 1e-4f);
    for (int i = 0; i < 10; ++i) loop.Step(0.125f);
    EXPECT_EQ(ended, 1);
    // Compared exactly, so even a rounding error left in the matrix would fail.
    EXPECT_EQ(camera->WorldToCamera(), calm);
}

TEST_F(Shakes, SeveralAreAveragedAndCanBeBrokenOff) {
    shake->Shake(Up(1), [this] { ended += 1; });
    shake->Shake(Up(3), [this] { ended += 10; });
    loop.Step(0.125f);
    // The mean of both amounts: (1 + 3) / 2 = 2, downwards.
    EXPECT_NEAR(Y(), -2, 1e-4f);
    // Works as a request: the next step ends all shakes, puts the camera back to rest and sets the
    // flag to true again.
    shake->OpenShake = false;
    loop.Step(0.125f);
    EXPECT_EQ(ended, 10);  // only the last one tells
    EXPECT_TRUE(shake->OpenShake);
    EXPECT_EQ(Y(), 0);
}

TEST_F(Shakes, WithoutACameraBesideThemTakeThatOfTheScene) {
    const auto lost = NewNode("Lost")->Add<CameraShake>();
    EXPECT_EQ(CameraShake::GetComponents(), std::vector{shake});
    const auto registry = NewNode("Cameras")->Add<CameraManager>();
    registry->AddCamera("Scene", camera, true);
    // The search for a camera runs on enabling. The first time there was no registered camera to
    // find, so the component has to be switched off and on.
    lost->SetEnabled(false);
    lost->SetEnabled(true);
    EXPECT_EQ(lost->m_Cameras, std::vector{camera});
    EXPECT_EQ(CameraShake::GetComponents().size(), 2u);
    shake->SetEnabled(false);
    EXPECT_EQ(CameraShake::GetComponents(), std::vector{lost});
}

TEST_F(Shakes, AlwaysComeToAnEnd) {
    const auto tell = [this] { ++ended; };
    auto endless = Up(1), none = Up(1);
    endless.vAllTime = 0;
    none.numberOfShakes = 0;
    // No duration or no waves leaves nothing to play, so the callback runs inside Shake, before a
    // step.
    shake->Shake(endless, tell);
    shake->Shake(none, tell);
    EXPECT_EQ(ended, 2);
    loop.Step(0.125f);
    EXPECT_EQ(Y(), 0);

    const auto other = NewNode("Other")->Add<engine::Camera>();
    shake->m_Cameras = {other};
    shake->Shake(Up(1), tell);
    // A camera that vanishes ends the shake in the next step. Below, the camera's own node goes
    // and takes the component with it, so the callback must run during DestroyNow, as no later
    // step would reach it.
    DestroyNow(other->GetNode());
    loop.Step(0.125f);
    EXPECT_EQ(ended, 3);
    shake->m_Cameras = {camera};
    shake->Shake(Up(1), tell);
    DestroyNow(camera->GetNode());
    EXPECT_EQ(ended, 4);
}

}  // namespace
