/*
 * Checks which virtual camera the CameraBrain shows when fight actions, last hits, scene changes
 * and an introduction ask VirCamManager for one. The fixture writes small camera prefabs, opens
 * the project and builds a brain, two scene cameras and the manager over them. Tests then send
 * requests to the manager and read the answer from the manager's current camera and from the
 * position of the brain's node. Time moves only through Step, so a result checked without a Step
 * must hold at once.
 */
#include "client/camera/CameraManager.h"
#include "client/field/Registration.h"
#include "client/field/SplitScreenCameraMgr.h"
#include "client/field/VirCamManager.h"
#include "client/scenes/SceneLoader.h"
#include "engine/cinema/CameraBrain.h"
#include "engine/cinema/CameraCart.h"
#include "engine/cinema/CinemaTypes.h"
#include "engine/cinema/VirtualCamera.h"
#include "engine/math/Space.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderTypes.h"
#include "tests/client/resources/Tree.h"

using namespace client;
using engine::NewNode;
using engine::Ref;

namespace {

class VirtualCameras : public ContentTree {
protected:
    void SetUp() override {
        engine::RegisterRenderTypes(engine::Types::All());
        engine::RegisterCinemaTypes(engine::Types::All());
        RegisterField(engine::Types::All());
        // Raised by 10 before each use, so X gets the offset 20, Y 30 and LastHitCam 40. As each
        // prefab follows its own Mark, the x of the picture tells which camera shows.
        int x = 10;
        for (const char* name : {"X", "Y", "LastHitCam"})
            Write("Camera/Prefab/" + std::string(name) + ".prefab",
                  R"({"name": "Any", "components": [{"VirtualCamera": {"offset": [)" + std::to_string(x += 10) +
                      R"(, 0, 0], "body": "Follows", "follow": "Any/Mark"}}], "children": [{"name": "Mark"}]})");
        // The cart is inactive and starts at position 3 on a way from z 0 to z 4. The test of the
        // introduction relies on this: it expects z 0, so the ride must set the position back and
        // not merely wake the cart.
        Write("Camera/Prefab/Intro.prefab", R"({"name": "Intro", "components": [
            {"VirtualCamera": {"body": "Rides", "follow": "Intro/Cart"}}, {"VirCamActiveDollyCart": {}}], "children": [
            {"name": "Cart", "active": false, "components": [
                {"CameraCart": {"path": "Intro/Way", "speed": 10, "position": 3}}, {"VirCamDollyCartOver": {}}]},
            {"name": "Way", "components": [{"CameraPath": {"points": [[0, 0, 0], [0, 0, 4]]}}]}]})");
        Open();

        const auto screens = NewNode("Screens")->Add<SplitScreenCameraMgr>();
        screens->MainCamera = NewNode("Main")->Add<engine::Camera>();
        brain = screens->MainCamera->GetNode().Add<engine::CameraBrain>();
        const auto node = NewNode("Cameras");
        // Both are children of the manager's node and stand there before the manager is added.
        // Unlike the prefabs above they belong to the scene, so a change of scene must leave them.
        for (const char* name : {FIGHTVCAM::DEFULT, FIGHTVCAM::READY})
            NewNode(name, node)->Add<engine::VirtualCamera>();
        cameras = node->Add<VirCamManager>();
        Step();
    }
    float X() const { return brain->GetNode().Position().x; }
    // AssetDic is keyed by the names that SetAssetName makes, so the path goes through it first. A
    // false result means that the bundle manager has let go of the prefab.
    bool IsHeld(const std::string& name) const {
        return manager->AssetDic.contains(MBundleManager::SetAssetName("Camera/Prefab/" + name + ".prefab"));
    }

    Ref<engine::CameraBrain> brain;
    Ref<VirCamManager> cameras;
};

TEST_F(VirtualCameras, AnActionCameraMakesWayWithoutAJump) {
    EXPECT_TRUE(cameras->IsDefaultCam());
    cameras->Play("Y", 0, "0;0", false, VirCamType::ONE);
    EXPECT_EQ(X(), 30);
    const Ref<engine::Node> before = cameras->GetCurVirCam();
    // The blend takes 0.3, so right after the call the picture still stands at Y's 30 although X
    // is already the current camera. With "0;0" above, the change to 30 showed at once.
    cameras->Play("X", 0, "6;0.3", false, VirCamType::ONE);
    EXPECT_EQ(X(), 30);
    EXPECT_TRUE(cameras->EqualCam("X"));
    EXPECT_FALSE(cameras->OnGetVirCameraObj("Y"));
    ASSERT_EQ(brain->customBlends.size(), 1u);
    EXPECT_EQ(brain->customBlends[0].to, "X");
    EXPECT_EQ(brain->customBlends[0].blend.style, engine::CameraBlend::Style::Linear);
    Step();
    // Y can no longer be found by name right after Play, but its node dies only with the next
    // frame. That is why this Ref is checked after a Step.
    EXPECT_FALSE(before);
    Step(3);
    EXPECT_EQ(X(), 20);

    // The different amounts show that both callbacks ran once: 1 + 10 = 11. The second return to
    // the default camera adds nothing, so callbacks are dropped once they have been told.
    int told = 0;
    cameras->AddAction([&] { told += 1; });
    cameras->AddAction([&] { told += 10; });
    cameras->PlayeDefaultVirtualCam();
    EXPECT_EQ(told, 11);
    EXPECT_TRUE(brain->customBlends.empty());
    cameras->PlayeDefaultVirtualCam();
    EXPECT_EQ(told, 11);
}

TEST_F(VirtualCameras, WhatWaitsGoesWithTheScene) {
    cameras->Play("X", 0, "0;0", false, VirCamType::ONE);
    // Y is still waiting for its delay when the scene changes. Both the camera that shows and the
    // one that waits must go, together with their prefabs.
    cameras->Play("Y", 0.3f, "0;0", false, VirCamType::ONE);
    Step();
    const Ref<engine::Node> anchor = cameras->GetCellGameObj(2, 3, 90);
    // The values 45 and 90 lead to one shared anchor, named after the first argument and 90.
    EXPECT_EQ(cameras->GetCellGameObj(2, 3, 45), anchor);
    EXPECT_EQ(anchor->Name(), "2_90");
    EXPECT_EQ(cameras->GetCellGameObj(-9999, -9999, 30)->Position(), glm::vec3(36, 0, 30.5f));
    SceneLoader::onChangeScene();
    // Joined by "or", so a single survivor among the two cameras and the anchor fails the check.
    EXPECT_FALSE(cameras->OnGetVirCameraObj("X") || cameras->OnGetVirCameraObj("Y") || anchor);
    EXPECT_TRUE(cameras->OnGetVirCameraObj(FIGHTVCAM::READY));
    Step(5);
    EXPECT_FALSE(cameras->GetCurVirCam());
    EXPECT_FALSE(IsHeld("X") || IsHeld("Y"));
    cameras->Play("Y", 0.2f, "0;0", false, VirCamType::ONE);
    Step(3);
    EXPECT_EQ(X(), 30);
    EXPECT_TRUE(IsHeld("Y"));
}

TEST_F(VirtualCameras, TheLastHitStandsInForTheDefaultCamera) {
    const auto standard = cameras->GetCurVirCam()->Get<engine::VirtualCamera>();
    standard->fieldOfView = 40;
    // Without this the change to the last hit would blend, and X() could not be read in the same
    // frame.
    brain->defaultBlend.time = 0;
    cameras->OpenLastHit(0.5f, {7, 0, 8});
    EXPECT_TRUE(cameras->EqualCam(FIGHTVCAM::LastHit));
    // The x of the place that was given, 7, plus LastHitCam's offset of 40.
    EXPECT_EQ(X(), 7 + 40);
    // The factor 0.5 narrows the default camera's view from 40 to 20. CloseLastHit has to bring
    // back the 40.
    EXPECT_EQ(standard->fieldOfView, 20);
    const auto near = cameras->GetCurVirCam()->Get<engine::VirtualCamera>();
    near->fieldOfView = 30;
    // A second call while the last hit is open must not scale again: 30 stays 30 and does not
    // become 3.
    cameras->OpenLastHit(0.1f, {7, 0, 8});
    EXPECT_EQ(near->fieldOfView, 30);
    cameras->Play("X", 0, "0;0", false, VirCamType::ONE);
    cameras->PlayeDefaultVirtualCam();
    EXPECT_TRUE(cameras->EqualCam(FIGHTVCAM::LastHit));
    cameras->CloseLastHit();
    EXPECT_TRUE(cameras->IsDefaultCam());
    EXPECT_EQ(standard->fieldOfView, 40);
}

TEST_F(VirtualCameras, TheFirstLastHitMayFallUnderTheCameraOfAnAction) {
    cameras->Play("X", 0, "0;0", false, VirCamType::ONE);
    // Here the last hit opens while X plays, the other way round from the test above. The end of
    // the action must still lead to LastHit, and only closing it leads to the default camera.
    cameras->OpenLastHit(0.5f, {7, 0, 8});
    cameras->PlayeDefaultVirtualCam();
    EXPECT_TRUE(cameras->EqualCam(FIGHTVCAM::LastHit));
    cameras->CloseLastHit();
    EXPECT_TRUE(cameras->IsDefaultCam());
}

TEST_F(VirtualCameras, TheIntroductionRidesToItsEndAndTheFightGetsReady) {
    cameras->StartBeforeReadyCam("Intro");
    EXPECT_EQ(brain->GetNode().Position().z, 0);  // the cart began anew
    Step(2);
    // The tolerance admits z up to 2.01, about half of the way, so the ride has not reached its
    // end at 4 yet.
    EXPECT_NEAR(brain->GetNode().Position().z, 1, 1.01f);
    EXPECT_TRUE(cameras->EqualCam("Intro"));
    Step(5);
    EXPECT_TRUE(cameras->EqualCam(FIGHTVCAM::READY));
}

TEST_F(VirtualCameras, RequestsThatMakeNoSenseChangeNothing) {
    cameras->Play("", 0, "0;0", false, VirCamType::ONE);
    cameras->Play("Missing", 0, "0;0", false, VirCamType::ONE);
    EXPECT_TRUE(Logged("VirCam resObj is null ; bundle:Camera/Prefab/Missing.prefab"));
    EXPECT_TRUE(cameras->IsDefaultCam());
    // Three empty entries serve as a marker: a blend that was accepted would change their number.
    // The strings below lack a part, hold something that is no number, or name a style that does
    // not exist.
    brain->customBlends.resize(3);
    for (const char* blend : {"", "6", "x;1", "6;x", "99;1"}) cameras->Play("X", 0, blend, false, VirCamType::ONE);
    EXPECT_EQ(brain->customBlends.size(), 3u);
}

TEST_F(VirtualCameras, WhatWasAskedForWithoutAPictureShowsWhenItIsBack) {
    cameras->Play("X", 0, "0;0", false, VirCamType::ONE);
    int told = 0;
    cameras->AddAction([&] { ++told; });
    brain->GetNode().SetActive(false);
    cameras->Play("Y", 0, "0;0", false, VirCamType::ONE);
    EXPECT_FALSE(cameras->GetCurVirCam()) << "the old one goes";
    EXPECT_TRUE(cameras->IsPlaying("Y")) << "an action that is broken off takes it back";
    // The brain's node is inactive, so the default camera cannot show yet and the callback has to
    // wait, however many frames pass. It is told once, after the node is active again.
    cameras->PlayeDefaultVirtualCam();
    Step(1);
    EXPECT_EQ(told, 0);
    brain->GetNode().SetActive(true);
    Step(1);
    EXPECT_TRUE(cameras->EqualCam(FIGHTVCAM::DEFULT));
    EXPECT_EQ(told, 1) << "a fight may wait for it";

    // But not in the next fight.
    cameras->InitFightLastCameraParam({5, 0, 0}, {}, 30);
    cameras->Play("Y", 0.3f, "0;0", false, VirCamType::ONE);
    // No frame has passed since Y was asked for, so its delay is still running. Neither Y nor the
    // default camera may turn up once the brain is back.
    cameras->HidDefaultVirtualCamera();
    brain->GetNode().SetActive(false);
    Step(5);
    brain->GetNode().SetActive(true);
    Step(1);
    EXPECT_FALSE(cameras->GetCurVirCam());
}

}  // namespace
