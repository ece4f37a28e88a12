/*
 * Checks the fitted light box by its numbers and the shadows by pixels. The fixture puts a red
 * square ten before a white wall, with light falling at 45 degrees, so a shadow lands as far below
 * its caster as the wall is behind it. ShadowBox is told who casts, and the static settings decide
 * whether it does anything, which is why the destructor sets them back.
 */
#include <glm/matrix.hpp>

#include "client/camera/CameraManager.h"
#include "client/core/GameSetting.h"
#include "client/render/ShadowBox.h"
#include "client/render/VolumeComponents.h"
#include "engine/math/Space.h"
#include "engine/render/Light.h"
#include "tests/client/render/StackStage.h"

using namespace client;
using namespace engine;

namespace {

TEST(ShadowTests, FitABoxOfLightAroundWhatThrowsShadows) {
    ShadowTest test;
    test.StartTest(nullptr, {0, 0, 0}, 0, 0);
    EXPECT_FALSE(test.EndTest(true)) << "nobody there";
    EXPECT_TRUE(test.Test(Bounds::At({0, 0, 0}, {2, 2, 2}), false));
    EXPECT_TRUE(test.EndTest(true));
    const glm::vec4 diagonal(test.projMatrix[0][0], test.projMatrix[1][1], test.projMatrix[2][2],
                             test.projMatrix[3][3]);
    // The corners of a box of size 2 are sqrt(3) = 1.732 from its middle. The scale is 1 / 1.742 =
    // 0.5739, so the fitted box is slightly larger than that.
    EXPECT_LT(glm::length(diagonal - glm::vec4(0.5739f, 0.5739f, -0.5739f, 1)), 1e-3f);

    test.StartTest(nullptr, {0, 0, 0}, 0, 0);
    // A point has no extent, and a box without some margin would mean a division by zero.
    test.Test(Bounds::At({1, 2, 3}, glm::vec3(0)), false);
    EXPECT_TRUE(test.EndTest(true));
    EXPECT_TRUE(std::isfinite(test.projMatrix[0][0])) << "a point still has a box";
}

class Shadows : public StackStage {
protected:
    Shadows() {
        manager->FillResources(data);
        box = NewNode("Shadow box")->Add<ShadowBox>();
        // Down, and away from the camera.
        const auto light = VolumeManager::QuickVolume(GAMELAYER::PostLayer, 1024);
        light->Profile()->Add<RoleLight>()->ShadowRotation.Override({45, 0, 0});
        wall = AddSquare({160, 90, 20}, 100, {1, 1, 1, 1}, "Lit");
        caster = AddSquare({160, 90, 10}, 10, {1, 0, 0, 1}, "Lit");
        box->AddCaster(*caster);
        // Without ambient light a shadowed pixel is exactly black.
        RenderPipeline::Current().settings.ambientLight = {0, 0, 0, 1};
        NewNode("Sun")->Add<Light>()->color = {1, 1, 1, 1};
    }
    ~Shadows() override {
        GameSetting::SetShadowQuality(2);
        GameSetting::SetPerOBjShadow(false);
        CameraManager::UICamera = nullptr;
    }

    Ref<ShadowBox> box;
    Ref<MeshRenderer> wall, caster;
};

TEST_F(Shadows, FallOnTheSceneBesideTheCharacter) {
    const Picture picture = Draw();
    EXPECT_EQ(picture.At(160, 90), ByteColor(255, 0, 0));
    EXPECT_EQ(picture.At(160, 80), ByteColor(0, 0, 0)) << "ten behind, and so ten below";
    EXPECT_EQ(picture.At(160, 70), ByteColor(255, 255, 255));
    EXPECT_EQ(caster->renderingLayerMask, 1u) << "the marks last only for a camera";
    for (const bool receives : {false, true}) {
        wall->receivesShadows = receives;
        EXPECT_EQ(Draw().At(160, 80).r, receives ? 0 : 255);
    }

    caster->GetNode().SetLayer(GAMELAYER::Number(GAMELAYER::InvisibleObj));
    camera->cullingMask &= ~GAMELAYER::Mask(GAMELAYER::InvisibleObj);
    EXPECT_EQ(Draw().At(160, 80), ByteColor(255, 255, 255)) << "it is hidden";
    // Visible again, so that the next check fails if quality 0 still draws shadows.
    caster->GetNode().SetLayer(0);

    GameSetting::SetShadowQuality(0);
    EXPECT_EQ(Draw().At(160, 80), ByteColor(255, 255, 255));
    EXPECT_EQ(Trace("Main").find("Shadows"), std::string::npos);
}

TEST_F(Shadows, ComeFromCharactersOutOfSightButNotFromActors) {
    // Behind the camera.
    caster->GetNode().SetLocalPosition({160, 120, -20});
    EXPECT_EQ(Draw().At(160, 80), ByteColor(0, 0, 0));
    // Added anew as an actor, the same caster no longer counts while it is out of view.
    box->AddCaster(*caster, true);
    EXPECT_EQ(Draw().At(160, 80), ByteColor(255, 255, 255));
}

TEST_F(Shadows, MarkWhoThrowsOneOnItself) {
    GameSetting::SetShadowQuality(0);
    box->AddPerObjRenderers(*caster);
    bool isMarked = false;
    // The marks exist only while a camera draws, so they are read in the capture callback. After
    // Draw the keyword is gone and the mask is back to 1.
    display.Pipeline().onCapture.Add(this, [&](Camera&, const std::shared_ptr<Texture>&) {
        isMarked = caster->SharedMaterial()->HasKeyword("_PEROBJECT_SHADOW") && caster->renderingLayerMask == 5u;
    });
    Draw();
    EXPECT_FALSE(isMarked) << "the player wants none";
    GameSetting::SetPerOBjShadow(true);
    // The first frame with the setting on only gets the programs ready; the marks follow with the
    // next.
    Draw();
    EXPECT_FALSE(isMarked) << "that would hold up the frame: the programs come first";
    Draw();
    EXPECT_TRUE(isMarked);
    EXPECT_NE(Trace("Main").find("PerObject Shadowmap 50"), std::string::npos);
    EXPECT_FALSE(caster->SharedMaterial()->HasKeyword("_PEROBJECT_SHADOW"));
    EXPECT_EQ(caster->renderingLayerMask, 1u);
}

TEST_F(Shadows, ReachTheCameraOfTheWindowsOnlyWhenAsked) {
    const auto cameras = NewNode("Cameras")->Add<CameraManager>();
    cameras->AddCamera("Scene", AddCamera("Scene"), true);
    CameraManager::UICamera = camera;
    EXPECT_FALSE(box->ShadowCascade(*camera));
    box->needUIRoleShadow = true;
    EXPECT_TRUE(box->ShadowCascade(*camera));
    // Taken back, so that the last check rests on the closed scene camera alone.
    box->needUIRoleShadow = false;
    cameras->CloseCurCamera(true);
    EXPECT_TRUE(box->ShadowCascade(*camera)) << "it draws the scene itself";
}

}  // namespace
