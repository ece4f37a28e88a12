/*
 * Tests the cameras of a fight: which pose the view takes in a phase, how a drag moves it between
 * key poses, how virtual cameras hand over to each other, and what closing a fight undoes. The
 * fixture builds one camera shared by three fight components, four key poses and four virtual
 * cameras, steps a frame and opens the fight. The tests then call into these components, advance
 * time with Step and read the camera back. The tone mapping weight is checked the same way. A
 * derived fixture adds a skybox and a camera stack for the shield and light effects, read partway
 * through their fades.
 */
#include "client/camera/CameraManager.h"
#include "client/field/Registration.h"
#include "client/field/RoundFightCamera.h"
#include "client/field/RoundFightCamera_N.h"
#include "client/field/SplitScreenCameraMgr.h"
#include "client/field/VirCamManager.h"
#include "client/render/CameraStackManager.h"
#include "client/render/VolumeComponents.h"
#include "client/tables/FightActionData.h"
#include "engine/cinema/CameraBrain.h"
#include "engine/cinema/CinemaTypes.h"
#include "engine/cinema/VirtualCamera.h"
#include "engine/math/Space.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderTypes.h"
#include "engine/render/Renderer.h"
#include "engine/render/Volume.h"
#include "tests/client/resources/Tree.h"

using namespace client;
using engine::NewNode;
using engine::Ref;

namespace {

// The fight is already open when a test body starts, so a test can begin with a phase call. A Ref
// member tests false once its object is destroyed.
class FightCamera : public ContentTree {
protected:
    void SetUp() override {
        engine::RegisterRenderTypes(engine::Types::All());
        engine::RegisterRenderAssets(engine::AssetKinds::All());
        engine::RegisterCinemaTypes(engine::Types::All());
        RegisterField(engine::Types::All());
        Write("Material/SkyBox/Dusk.mat", R"({"shader": "Blended"})");
        Open();
        cameras = NewNode("Cameras")->Add<CameraManager>();
        const auto virtuals = NewNode("Virtual");
        for (const char* name : {FIGHTVCAM::DEFULT, FIGHTVCAM::READY, FIGHTVCAM::OPERATE, FIGHTVCAM::WIN})
            NewNode(name, virtuals)->Add<engine::VirtualCamera>();
        // The manager joins the parent after its four children, so that the cameras can be found
        // by name.
        virtuals->Add<VirCamManager>();
        fight = MakeFight();
        zones = fight->GetNode().Get<RoundFightCamera_N>();
        screens = fight->GetNode().Get<SplitScreenCameraMgr>();
        // A frame passes between building and opening to let the new components start; the second
        // fight in the closing test keeps the same order.
        Step();
        RoundFightCamera::Open();
    }

    /// Four key cameras in the plane z = 0, 10 units apart: the hub below, the others from left to right above.
    static Ref<RoundFightCamera> MakeFight() {
        const auto root = NewNode("Fight");
        const auto fight = root->Add<RoundFightCamera>();
        const auto zones = root->Add<RoundFightCamera_N>();
        const auto screens = root->Add<SplitScreenCameraMgr>();
        // All three components drive the same camera, so a pose set through one of them is what
        // Eye reads.
        fight->mainCamera = zones->cam = screens->MainCamera = NewNode("Eye", root)->Add<engine::Camera>();
        fight->mainCamera->GetNode().Add<engine::CameraBrain>();
        fight->volume = root->Add<engine::Volume>();
        fight->objTarget = NewNode("Target", root);
        const auto group = NewNode("Wide", root);
        const glm::vec3 places[] = {{0, 0, 0}, {-10, 10, 0}, {1, 10, 0}, {10, 10, 0}};
        for (const glm::vec3 place : places) {
            const auto key = NewNode("Key", group);
            key->SetLocalPosition(place);
            const auto lens = key->Add<engine::Camera>();
            // A key just holds a pose and a lens; enabled, it would be a further camera rendering
            // next to the main one.
            lens->SetEnabled(false);
            // The lens widens with height: 40 at the hub, 50 at the three upper keys. A linear
            // blend between keys therefore has a field of view of 40 + y, which the drag test
            // checks.
            lens->fieldOfView = 40 + place.y;
        }
        zones->camGroup = {group};
        return fight;
    }
    glm::vec3 Eye() const { return fight->mainCamera->GetNode().Position(); }

    Ref<CameraManager> cameras;
    Ref<RoundFightCamera> fight;
    Ref<RoundFightCamera_N> zones;
    Ref<SplitScreenCameraMgr> screens;
};

TEST_F(FightCamera, EachPhaseBeginsWhereItsViewIs) {
    // Phase 1 starts at the third key, (1, 10, 0) with lens 50, and moves the target to the given
    // place. Phase 5 below takes the pose passed in instead, and puts the READY camera there.
    RoundFightCamera::InitCameraParam(false, 1, {36, 0, 30}, {}, {});
    EXPECT_EQ(Eye(), glm::vec3(1, 10, 0));
    EXPECT_EQ(fight->Fov, 50);
    EXPECT_EQ(fight->objTarget->LocalPosition(), glm::vec3(36, 0, 30));
    fight->ChangeDefaultCamera();
    RoundFightCamera::InitCameraParam(false, 5, {}, {1, 2, 3}, {0, 90, 0});
    EXPECT_EQ(Eye(), glm::vec3(1, 2, 3));
    EXPECT_EQ(VirCamManager::Instance->OnGetVirCameraObj(FIGHTVCAM::READY)->Position(), glm::vec3(1, 2, 3));

    // Where the player left it, it returns to, also after a won fight.
    RoundFightCamera::InitCameraParam(false, 3, {}, {7, 7, 7}, {});
    EXPECT_TRUE(VirCamManager::Instance->EqualCam(FIGHTVCAM::WIN));
    fight->Reset();
    EXPECT_EQ(Eye(), glm::vec3(1, 10, 0));
    EXPECT_EQ(cameras->GetCurCameraFOV(), 40);
}

TEST_F(FightCamera, AFightClosesWithItsPictures) {
    int closed = 0;
    // The event is static and outlives the test, while the callback refers to a local variable, so
    // it has to be removed before the test returns.
    RoundFightCamera::onClose.Add(this, [&] { ++closed; });
    RoundFightCamera::Close();
    RoundFightCamera::onClose.Remove(this);
    EXPECT_EQ(closed, 1);
    EXPECT_FALSE(cameras->HasCurCamera());
    EXPECT_FALSE(VirCamManager::Instance->GetCurVirCam());

    // A game that begins anew brings another one.
    const Ref<RoundFightCamera> old = fight;
    // The test never destroys the first fight itself; building a second one has to replace it
    // within two frames, after which old tests false.
    const auto next = MakeFight();
    Step(2);
    EXPECT_FALSE(old);
    RoundFightCamera::Open();
    EXPECT_EQ(cameras->GetCurCamera(), next->mainCamera);
}

TEST_F(FightCamera, AFingerSwingsItBetweenTheKeyPoses) {
    RoundFightCamera::InitCameraParam(false, 1, {}, {}, {});
    zones->dragSpeed = 5;
    const auto drag = [&](glm::vec3 way, int steps) {
        for (int i = 0; i < steps; ++i) {
            zones->OnDrag(way, true);
            Step();
        }
    };
    RoundFightCamera::SetNoDragState(true);
    drag({5, 0, 0}, 5);
    EXPECT_EQ(Eye(), glm::vec3(1, 10, 0));
    RoundFightCamera::SetNoDragState(false);

    // Up the screen is down in the world; the larger part of a move counts.
    drag({3, 8, 0}, 2);
    // Of the move (3, 8) only the 8 counts: x stays at 1 while y falls from 10 to below 9.
    EXPECT_NEAR(Eye().x, 1, 1e-4);
    EXPECT_LT(Eye().y, 9);
    drag({2, 0, 0}, 3);
    EXPECT_GT(Eye().x, 1.5f);
    EXPECT_NEAR(cameras->GetCurCameraFOV(), 40 + Eye().y, 0.01f);
    EXPECT_EQ(VirCamManager::Instance->GetCurVirCam()->Position(), Eye());

    // Beyond the edge it slides to the corner and stays there.
    drag({5, 0, 0}, 40);
    // The right edge runs from the hub to (10, 10, 0), so a purely horizontal drag climbs along it
    // and y ends at 10 as well.
    EXPECT_NEAR(glm::distance(Eye(), {10, 10, 0}), 0, 0.1f);

    // Fixed positions count from 1: position 1 is the hub, which is child 0 of the group.
    RoundFightCamera::SetCameraFixPos(1);
    EXPECT_EQ(Eye(), glm::vec3(0));
    // The index counts groups, not keys: the single group has four keys, yet 3 is out of range,
    // and with the list emptied even 0 is.
    EXPECT_THROW(zones->RestCam(3), std::out_of_range);
    zones->camGroup[0]->Child(3)->SetActive(false);
    zones->camGroup.clear();
    EXPECT_THROW(zones->RestCam(0), std::out_of_range);
    // With no group left there are no keys to blend between, and the position must not become NaN.
    drag({5, 0, 0}, 3);
    EXPECT_TRUE(std::isfinite(Eye().x));
}

TEST_F(FightCamera, WhatASkillShowsLeavesItsOwnViewStraight) {
    RoundFightCamera::InitCameraParam(false, 1, {}, {}, {});
    VirCamManager& virtuals = *VirCamManager::Instance;
    const auto own = virtuals.OnGetVirCameraObj(FIGHTVCAM::DEFULT),
               skill = virtuals.OnGetVirCameraObj(FIGHTVCAM::READY);
    const auto lens = own->Get<engine::VirtualCamera>();
    Step(5);
    virtuals.Play(FIGHTVCAM::READY, 0, "0;0", false, VirCamType::ONE);
    skill->SetPosition({0, 0, -50});
    skill->Get<engine::VirtualCamera>()->fieldOfView = 20;
    Step();

    // A short drag on the way back.
    virtuals.Play(FIGHTVCAM::DEFULT, 0, "6;0.5", false, VirCamType::ONE);
    Step(2);
    // The view must still be on its way from z = -50 back to 0 here, or the drag would not fall
    // into a blend.
    ASSERT_LT(Eye().z, -5);
    zones->OnDrag({1, 0, 0}, true);
    // A drag that started from the blended view would pull this camera towards z = -50 and a lens
    // of 20. It has to start from the camera's own pose.
    EXPECT_NEAR(glm::distance(own->Position(), {1, 10, 0}), 0, 1);
    EXPECT_NEAR(lens->fieldOfView, 50, 1);

    // The fight is left during its last hit.
    const float before = lens->fieldOfView;
    virtuals.OpenLastHit(0.5f, {});
    // The factor 0.5 takes the lens from about 50 to about 25. Closing has to undo this, or the
    // narrowed lens would stay on the virtual camera.
    EXPECT_EQ(lens->fieldOfView, before / 2);
    RoundFightCamera::Close();
    EXPECT_EQ(lens->fieldOfView, before);
    EXPECT_FALSE(virtuals.OnGetIsLastHitStateValue());
    // The scripts set a pose too late.
    RoundFightCamera::SetCameraFixPos(2);
    EXPECT_EQ(fight->Fov, 50);
}

TEST_F(FightCamera, ToneMappingStaysUntilTheLastSkillHasClosedIt) {
    // A frame lasts 0.1 s, so opening over 0.4 s gives 0.1 / 0.4 = 0.25 after one frame.
    const auto frames = [&](int count) {
        Step(count);
        return fight->ACSEWeight();
    };
    fight->OnSetVolumeMode("Open", 0.4f);
    EXPECT_NEAR(frames(1), 0.25f, 1e-4);
    fight->OnSetVolumeMode("Close", 0.8f);
    // Closing over 0.8 s takes off 0.125 a frame from wherever the weight stands, so 0.25 is gone
    // after two frames rather than eight.
    EXPECT_NEAR(frames(1), 0.125f, 1e-4);
    EXPECT_NEAR(frames(1), 0, 1e-4);

    fight->OnSetVolumeMode("Open", 0);
    fight->OnSetVolumeMode("Open", 1);
    // Two openings are counted now, and the later one sets the pace: 0.1 s of 1 s.
    EXPECT_NEAR(frames(1), 0.1f, 1e-4);
    fight->OnSetVolumeMode("Close", 0);
    // One of the two openings is still held, so this close sends the weight to 1, at once because
    // its time is 0.
    EXPECT_EQ(frames(1), 1);
    fight->OnSetVolumeMode("Close", 0.2f);
    EXPECT_EQ(frames(2), 0);

    fight->OnClearAcesOperation();
    // A close without an opening must not push the count below zero, or the open that follows
    // would leave the weight at 0.
    fight->OnSetVolumeMode("Close", 1);
    fight->OnSetVolumeMode("Open", 0);
    EXPECT_EQ(frames(1), 1);
    fight->OnSetVolumeMode("Close", 0);
    EXPECT_EQ(frames(1), 0);

    // Nor does it outlast the fight.
    fight->OnSetVolumeMode("Open", 1);
    frames(5);
    RoundFightCamera::Close();
    EXPECT_EQ(frames(5), 0);
    // Had the fight closed with its opening still counted, this pair would leave one over and the
    // weight would end at 1.
    fight->OnSetVolumeMode("Open", 0);
    frames(1);
    fight->OnSetVolumeMode("Close", 0);
    EXPECT_EQ(frames(1), 0);
}

class SplitScreen : public FightCamera {
protected:
    void SetUp() override {
        FightCamera::SetUp();
        stack = NewNode("Stack")->Add<CameraStackManager>();
        // Each layer has a bit of its own, so a mask reads as a sum: 15 is all four, 13 is all but
        // the scene's 2.
        screens->l_role = 1, screens->l_scene = 2, screens->l_skybox = 4, screens->l_cam1 = 8;
        screens->skybox = NewNode("Sky")->Add<engine::MeshRenderer>();
        const auto material = std::make_shared<engine::Material>();
        material->SetColor("_Tint", {0, 0, 0, 1});
        material->SetFloat("_Exposure", 1);
        screens->skybox->SetSharedMaterial(material);
    }
    std::uint32_t Layers() const { return screens->MainCamera->cullingMask; }
    engine::Color Tint() const { return screens->skybox->SharedMaterial()->GetColor("_Tint"); }

    Ref<CameraStackManager> stack;
};

TEST_F(SplitScreen, AShieldTakesTheSceneAwayAndGivesItBack) {
    screens->Shield({.param = "255,128,0,2", .skyBoxName = "Dusk", .fuseTime = 0.4f});
    Step(2);
    EXPECT_EQ(Layers(), 13u);
    // 0.2 s of 0.4 s have passed: red is halfway from 0 to 255 / 255, and exposure halfway from 1
    // to 2.
    EXPECT_NEAR(Tint().r, 0.5f, 1e-4);
    EXPECT_NEAR(screens->skybox->SharedMaterial()->GetFloat("_Exposure"), 1.5f, 1e-4);
    Step(3);
    EXPECT_NEAR(Tint().g, 0.502f, 1e-3);
    // The material built in SetUp was given no shader, so one found here comes from Dusk.
    EXPECT_TRUE(screens->skybox->SharedMaterial()->GetShader());

    screens->Shield({.isShield = false, .param = "2"});
    Step(5);
    EXPECT_EQ(Layers(), 15u);
    // On the way back param is the time in seconds: 0.5 s of 2 s take a quarter off the overlay,
    // while the scene layer already shows again.
    EXPECT_NEAR(stack->OverlaySkyboxAlpha, 0.75f, 1e-4);
    Step(16);
    EXPECT_FALSE(screens->skybox->Enabled());
    EXPECT_EQ(stack->OverlaySkyboxAlpha, 0);

    // Damaged parameters change nothing.
    EXPECT_THROW(screens->Shield({.param = "1,x,2"}), std::invalid_argument);
    EXPECT_FALSE(screens->skybox->Enabled());
    Step();
    EXPECT_EQ(Layers(), 15u);
    // Three numbers with an unknown material, then a time that is no number: neither call may
    // throw, and the mask has to end complete.
    screens->Shield({.param = "0,0,0", .skyBoxName = "Missing"});
    screens->Shield({.isShield = false, .param = "soon"});
    Step(3);
    EXPECT_EQ(Layers(), 15u);
}

TEST_F(SplitScreen, FightersGetAnotherLightForAWhile) {
    // No volume is set yet, and the call has to cope with that.
    screens->ChangeLight({.Delay = 0, .Rot = {1, 2, 3}, .Time = 1});
    screens->replaceVolume = NewNode("Light")->Add<engine::Volume>();
    engine::Volume& volume = *screens->replaceVolume;
    volume.weight = 0;
    volume.Profile()->components.push_back(std::make_shared<RoleLight>());
    screens->ChangeLight({.Delay = 0.1f, .Rot = {1, 2, 3}, .Time = 0.3f});
    EXPECT_EQ(volume.weight, 0);
    // Two frames pass the delay of 0.1 s. Five more make 0.7 s, beyond the 0.4 s at which delay
    // and time together end.
    Step(2);
    EXPECT_EQ(volume.weight, 1);
    EXPECT_EQ(volume.Profile()->Find<RoleLight>()->LightRotation.value, glm::vec3(1, 2, 3));
    Step(5);
    EXPECT_EQ(volume.weight, 0);
    screens->ChangeLight({.Delay = 0.1f, .Rot = {}, .Time = 3});
    Step(2);
    // Ends a light that still has most of its 3 s to run.
    screens->OnClearLight();
    EXPECT_EQ(volume.weight, 0);
}

}  // namespace
