/*
 * Drives a CameraManager through the life of its named cameras: adding, opening, moving, closing
 * and removing them. The fixture registers a camera under its node's name, and a test steps the
 * loop where a change shows only in the next frame. What the manager refuses is read from the
 * captured log, which Take empties, so a check covers just the lines since the previous one. The
 * UI camera is static and is replaced for each test.
 */
#include <gtest/gtest.h>

#include "client/camera/CameraManager.h"
#include "engine/math/Space.h"
#include "engine/object/World.h"
#include "engine/render/Camera.h"
#include "engine/run/Loop.h"
#include "tests/client/core/LogCapture.h"

using namespace client;
using engine::Camera;
using engine::CameraPipelineData;
using engine::CameraType;
using engine::NewNode;
using engine::Ref;

namespace {

class Registry : public testing::Test {
protected:
    Registry() {
        CameraManager::UICamera = NewNode("UI")->Add<Camera>();
        cameras = NewNode("Cameras")->Add<CameraManager>();
    }
    Ref<Camera> Add(const std::string& name, bool open = false) {
        const auto camera = NewNode(name)->Add<Camera>();
        cameras->AddCamera(name, camera, open);
        return camera;
    }
    static std::vector<Ref<Camera>> Stack(Ref<Camera> camera) {
        return camera->GetNode().Get<CameraPipelineData>()->cameraStack;
    }
    static CameraType UIType() { return CameraManager::UICamera->GetNode().Get<CameraPipelineData>()->cameraType; }

    engine::Loop loop;
    Ref<CameraManager> cameras;
    LogCapture log;
};

TEST_F(Registry, OneCameraIsOpenAndTheUiDrawsOverIt) {
    const auto a = Add("A", true), b = Add("B");
    EXPECT_TRUE(a->GetNode().Active());
    EXPECT_FALSE(b->GetNode().Active());
    // Two stale entries prove that opening b replaces the whole stack with the UI camera instead
    // of adding to it.
    b->GetNode().Add<CameraPipelineData>()->cameraStack = {a, a};
    cameras->OpenCamera("B");
    loop.Step();
    EXPECT_FALSE(a->GetNode().Active());
    EXPECT_EQ(Stack(b), std::vector{CameraManager::UICamera});
    EXPECT_EQ(UIType(), CameraType::Overlay);
    EXPECT_TRUE(cameras->CheckCameraIsTrue("B"));
    EXPECT_EQ(log.Take(), std::vector<std::string>());

    // Removing b leaves its node active. The UI camera is still Overlay right after the call and
    // falls back to Base in the next step.
    cameras->RemoveCamera("B");
    EXPECT_TRUE(b->GetNode().Active());
    EXPECT_EQ(UIType(), CameraType::Overlay);
    loop.Step();
    EXPECT_EQ(UIType(), CameraType::Base);
    EXPECT_FALSE(cameras->HasCurCamera());

    cameras->OpenCamera("A");
    cameras->CloseCameraByName("A");
    EXPECT_FALSE(a->GetNode().Active());
    EXPECT_EQ(UIType(), CameraType::Base);

    const auto scene = NewNode("Scene");
    a->GetNode().SetParent(scene);
    cameras->OpenCamera("A");
    scene->SetActive(false);
    loop.Step();
    EXPECT_EQ(UIType(), CameraType::Base) << "the windows stay when a scene is hidden with its camera";
}

TEST_F(Registry, ANameBelongsToTheFirstLivingCamera) {
    const auto first = Add("A", true);
    const auto second = NewNode("Second")->Add<Camera>();
    // The second camera is refused because the name is taken, but the call still leaves the first
    // one closed. It keeps the name and can be opened again.
    cameras->AddCamera("A", second, false);
    EXPECT_EQ(log.Take(), std::vector<std::string>{"warning [Warning] AddCamera vCamera is have!! vName =A"});
    EXPECT_FALSE(first->GetNode().Active());
    cameras->OpenCamera("A");
    EXPECT_EQ(cameras->GetCurCamera(), first);

    // The name is free without a step, so the same AddCamera that was refused above now succeeds
    // and logs nothing.
    DestroyNow(first->GetNode());
    EXPECT_FALSE(cameras->HasCurCamera());
    cameras->AddCamera("A", second, true);
    EXPECT_EQ(cameras->GetCurCamera(), second);
    EXPECT_EQ(log.Take(), std::vector<std::string>());
}

TEST_F(Registry, RequestsThatCannotBeMetAreToldAndChangeNothing) {
    // Takes the whole log, so a request must leave exactly one line, with nothing over from the
    // one before.
    const auto expect = [&](const std::string& line) {
        EXPECT_EQ(log.Take(), std::vector<std::string>{"warning [Warning] " + line});
    };
    cameras->SetCurCameraFOV(20, "A");
    expect("SetCurCameraFOV --- mCurCameraData  == null");
    EXPECT_EQ(cameras->CurCameraScreenPoint2Ray({1, 2, 0}).direction, glm::vec3(0));
    expect("CurCameraScreenPoint2Ray --- mCurCameraData  == null");
    cameras->CloseCurCamera(true);
    expect("CameraStateOperation --- vCameraData is null");
    cameras->OpenCamera("A");
    expect("OpenCamera  vName = A have not camera");
    cameras->AddCamera("A", nullptr, true);
    expect("AddCamera vCamera is null");

    const auto a = Add("A", true);
    cameras->OpenCamera("A");
    expect("OpenCamera  vName = A camera is open");
    cameras->SetCurCameraPosition({1, 2, 3}, "B");
    expect("!!!SetCurCameraPosition --- mName disaffinity mCurCameraData.name = A");
    EXPECT_EQ(a->GetNode().Position(), glm::vec3(0));
    EXPECT_EQ(cameras->GetCurCameraShakeComponent(), nullptr);
    expect("GetCurCameraShakeComponent --- mCurCameraData  == null");
    EXPECT_EQ(cameras->GetCameraPosition("B"), glm::vec3(0));
    expect("GetCameraPosition --- vName = B have not camera");
}

TEST_F(Registry, MovesTellWhenTheyArriveAndMayGoOn) {
    const auto parent = NewNode("Parent");
    parent->SetPosition({10, 0, 0});
    const auto a = Add("A", true);
    a->GetNode().SetParent(parent);
    int arrived = 0;
    // Without a duration the local position is set at once and the callback is not run: arrived is
    // still 0 when the timed moves start.
    cameras->SetCurCameraPosition({1, 0, 0}, "A", 0, [&] { ++arrived; });
    EXPECT_EQ(a->GetNode().LocalPosition(), glm::vec3(1, 0, 0));

    cameras->SetCurCameraPosition({99, 0, 0}, "A", 0.2f, [&] { arrived += 100; });
    loop.Step(0.1f);
    // Replaces the move to 99 halfway. The callback of that one would add 100, so the count of 1
    // below shows that a replaced move does not tell.
    cameras->SetCurCameraPosition({5, 0, 0}, "A", 0.2f, [&] {
        ++arrived;
        // Starts a move from within a callback, so finishing a move must not wipe out what its
        // callback has just set up. Timed moves aim at a world position: the node ends at 7
        // although its parent stands at 10.
        cameras->SetCurCameraPosition({7, 0, 0}, "A", 0.2f, [&] { ++arrived; });
    });
    for (int i = 0; i < 3; ++i) loop.Step(0.1f);
    EXPECT_EQ(arrived, 1);
    for (int i = 0; i < 3; ++i) loop.Step(0.1f);
    EXPECT_EQ(arrived, 2);
    EXPECT_EQ(a->GetNode().Position(), glm::vec3(7, 0, 0));
    // A target that is no number must not reach the node, which stays at 7, but the callback still
    // has to run.
    cameras->SetCurCameraPosition({NAN, 0, 0}, "A", 0.1f, [&] { ++arrived; });
    for (int i = 0; i < 2; ++i) loop.Step(0.1f);
    EXPECT_EQ(arrived, 3) << "scripts may wait for the end of a move to nowhere";
    EXPECT_EQ(a->GetNode().Position(), glm::vec3(7, 0, 0));

    // The shortest way round.
    cameras->SetCurCameraEulerAngles({0, 350, 0}, "A");
    // From 350 to 10 is 20 degrees by way of 0 and 340 the other way.
    cameras->SetCurCameraEulerAngles({0, 10, 0}, "A", 0.2f);
    loop.Step(0.1f);
    loop.Step(0.1f);
    const float angle = cameras->GetCurCameraEulerAngles().y;
    EXPECT_LT(std::abs(engine::DeltaAngle(0, angle)), 10.1f);
}

}  // namespace
