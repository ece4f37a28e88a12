/*
 * Checks how the scene's camera and the camera named Windows are stacked: which one gets the post
 * effects, in which passes models and widgets of the windows are drawn, and where blurs come in
 * between. Most tests fill the manager with its resources, place coloured squares, draw a frame
 * and then compare pixels and the list of passes from Trace(). Without FillResources() the extra
 * passes do not take place. Later tests turn to the radial blur, the replacement of the manager,
 * the overlay sky, and the shadow and light of characters.
 */
#include <gmock/gmock.h>

#include "client/core/GameSetting.h"
#include "client/render/UICameraPost.h"
#include "client/render/VolumeComponents.h"
#include "engine/render/RenderingLayers.h"
#include "engine/widget/WidgetCamera.h"
#include "engine/widget/WidgetDrawCall.h"
#include "engine/widget/WidgetPanel.h"
#include "engine/widget/WidgetTexture.h"
#include "tests/client/render/StackStage.h"

using namespace client;
using namespace engine;
using testing::HasSubstr;
using testing::Not;

namespace {

constexpr Color Red{1, 0, 0, 1}, Green{0, 1, 0, 1}, Blue{0, 0, 1, 1};

/// A square between the widgets.
class Model : public MeshRenderer, public ICustomForward {
public:
    // The tests change these fields after the model has been added, so the manager must ask for
    // them anew in each frame.
    int layering = 1;
    bool enablePost = false;
    bool ownCamera = false;

    // Active for the windows' camera alone; the scene's camera must leave the model out.
    bool IsActive(const Camera& camera) const override { return camera.GetNode().Name() == "Windows"; }
    bool ClearDepth() const override { return true; }
    bool ResetDepth() const override { return true; }
    int Layering() const override { return layering; }
    int LayeringOffset() const override { return 1; }
    bool EnablePost() const override { return enablePost; }
    // The settings are filled in either way, but only a true result puts them to use. A size of 45
    // is half of the 90 units between the middle and the edge of the picture, which makes the
    // model twice as large.
    bool OverrideCamera(AddForwardsSettings& settings) const override {
        settings.orthographic = true;
        settings.sizeOrFov = 45;
        return ownCamera;
    }

private:
    BOOST_DESCRIBE_CLASS(Model, (MeshRenderer), (), (), ())
};

class WindowBlur : public Component, public IInsertPost {
public:
    // Layer 3 is drawn after the blur and stays sharp, while everything below it is blurred.
    int layer = 3;
    bool IsActive(const Camera& camera) const override { return camera.GetNode().Name() == "Windows"; }
    int Layer() const override { return layer; }
    int LayeringOffset() const override { return 1; }

private:
    BOOST_DESCRIBE_CLASS(WindowBlur, (Component), (), (), ())
};

class CameraStack : public StackStage {
protected:
    // Borrows the mesh and material of an ordinary square and then destroys that renderer, so that
    // the node shows the model only. The node itself stays. The same layering goes into the mask
    // and into the field, because the passes select by mask while the manager asks the model.
    Ref<Model> AddModel(glm::vec3 middle, float side, Color color, int layering) {
        const auto square = AddSquare(middle, side, color, "Blended");
        const auto model = square->GetNode().Add<Model>();
        model->mesh = square->mesh;
        model->SetSharedMaterial(square->SharedMaterial());
        model->renderingLayerMask = SetAdditionalRenderlayerMask(1, layering);
        model->GetNode().SetLayer(5);
        model->layering = layering;
        manager->AddForward(*model);
        DestroyNow(square);
        return model;
    }
};

// The red model on layer 2 wants post effects, so these run between pass 1 and pass 2. The passes
// before them stand at 450 and the later ones at 1000. The last pass is number 5, as the highest
// layering of 5 plus its offset of 1 calls for six passes, counted from 0.
TEST_F(CameraStack, ModelsStandInExtraPassesBeforeAndAfterThePostEffects) {
    AddWindows();
    manager->FillResources(data);
    AddModel({20, 20, 0}, 10, Red, 2)->enablePost = true;
    AddModel({60, 20, 0}, 10, Green, 5);
    AddSquare({100, 20, 0}, 10, Blue);
    const Picture picture = Draw();
    EXPECT_EQ(Trace("Windows"),
              "Per Scene 250\nRender Opaques 250\nOpaques 250\nSkybox 400\nRender Transparents 450\n"
              "Additional Forwards 0 450\nAdditional Forwards 1 450\nTransparents 450\nPost 550\n"
              "Additional Forwards 2 1000\nAdditional Forwards 3 1000\nAdditional Forwards 4 1000\n"
              "Additional Forwards 5 1000\n");
    EXPECT_EQ(picture.At(20, 20), ByteColor(255, 0, 0));
    EXPECT_EQ(picture.At(60, 20), ByteColor(0, 255, 0));
    EXPECT_EQ(picture.At(100, 20), ByteColor(0, 0, 255));
}

TEST_F(CameraStack, WidgetsOnHighLayersShowWithoutAnyModel) {
    AddWindows();
    manager->FillResources(data);
    const auto widget = AddSquare({20, 20, 0}, 10, Red, "Blended");
    widget->GetNode().SetLayer(5);
    // No model is added, so the mask alone must call for the passes. Layer 3 is the highest in
    // use, and pass 2 is the last one.
    widget->renderingLayerMask = GetAdditionalRenderlayerMask(3);
    EXPECT_EQ(Draw().At(20, 20), ByteColor(255, 0, 0));
    EXPECT_THAT(Trace("Windows"), HasSubstr("Additional Forwards 2 "));
    EXPECT_THAT(Trace("Windows"), Not(HasSubstr("Additional Forwards 3 ")));
}

TEST_F(CameraStack, AModelHasAProjectionOfItsOwnAndFreshDepth) {
    AddWindows();
    manager->FillResources(data);
    // Twice as large around the middle, though something nearer stands there already.
    AddModel({160, 90, 5}, 10, Red, 1)->ownCamera = true;
    // Nearer to the camera than the red model at depth 5, and drawn earlier. Red still wins at the
    // middle, because the model asks for cleared depth.
    AddSquare({160, 90, 0}, 6, Green)->GetNode().SetLayer(5);
    const auto after = AddSquare({200, 90, 0}, 10, Blue, "Blended");
    after->GetNode().SetLayer(5);
    after->renderingLayerMask = GetAdditionalRenderlayerMask(2);
    const Picture picture = Draw();
    EXPECT_EQ(picture.At(160, 90), ByteColor(255, 0, 0));
    // A side of 10 reaches 5 from the middle and, doubled, 10: 169 is inside and 171 outside.
    EXPECT_EQ(picture.At(169, 90), ByteColor(255, 0, 0));
    EXPECT_EQ(picture.At(171, 90), ByteColor(0, 0, 0));
    // The projection must be back to normal by now. Under the model's own one this square would
    // move from 40 to 80 beside the middle, to 240.
    EXPECT_EQ(picture.At(200, 90), ByteColor(0, 0, 255));
}

TEST_F(CameraStack, OneCameraHasThePostEffectsAndWhatComesBeforeMayBeSmaller) {
    using R = CameraResolutionType;
    // One combination per row, with the resolution and post effects expected of the scene's camera
    // (base) and the windows' camera (overlay).
    struct Row {
        bool isHalf, isBare;  // whether the scene's camera keeps what is there
        bool windowsWant;
        R base, overlay;
        bool basePost, overlayPost;
    };
    AddWindows();
    manager->FillResources(data);
    const auto model = AddModel({20, 20, 0}, 10, Red, 1);
    // The first three rows use half resolution, the others do not. No row gives post effects to
    // both cameras. They go to the windows when the model wants them and otherwise to the scene,
    // unless the scene's camera keeps what is there, in which case neither has them.
    for (const Row& row : {Row{true, false, false, R::All, R::Full, true, false},
                           {true, false, true, R::Half, R::All, false, true},
                           {true, true, false, R::Half, R::All, false, false},
                           {false, false, false, R::Default, R::Default, true, false},
                           {false, false, true, R::Default, R::Default, false, true},
                           {false, true, false, R::Default, R::Default, false, false}}) {
        GameSetting::onChange(Setting::HalfResolution, row.isHalf);
        GameSetting::onChange(Setting::HalfHeight, 90);
        // Clearing depth only keeps the colours that are already there, which is what isBare
        // stands for.
        camera->clear = row.isBare ? Camera::Clear::Depth : Camera::Clear::Color;
        model->enablePost = row.windowsWant;
        EXPECT_EQ(Draw().At(20, 20), ByteColor(255, 0, 0));
        EXPECT_EQ(DataOf(camera).m_ResolutionType, row.base);
        EXPECT_EQ(DataOf(windows).m_ResolutionType, row.overlay);
        EXPECT_EQ(DataOf(camera).renderPostProcessing, row.basePost);
        EXPECT_EQ(DataOf(windows).renderPostProcessing, row.overlayPost);
    }
    // The width follows from the half height of 90 and the shape of the picture: 90 * 320 / 180 is
    // 160.
    EXPECT_EQ(DataOf(camera).m_HalfWidth, 160);
    GameSetting::onChange(Setting::ColorGrading, 0);
    DepthOfField::freeze = true;
    Draw();
    EXPECT_FALSE(DataOf(camera).renderPostProcessing);
}

TEST_F(CameraStack, ACameraThatIsNoLongerChosenIsDrawnAsUsual) {
    AddWindows();
    manager->FillResources(data);
    AddSquare({20, 20, 0}, 10, Red);
    AddModel({60, 20, 0}, 10, Green, 1);
    Draw();
    const auto small = AddCamera("Small");
    small->depth = 1;
    // Covers the last quarter of each axis, from 240 to 320 and from 135 to 180, so the pixel at
    // 300, 170 shows its blue background.
    small->viewport = {0.75f, 0.75f, 0.25f, 0.25f};
    small->background = Blue;
    const Picture picture = Draw();
    EXPECT_EQ(picture.At(20, 20), ByteColor(255, 0, 0));
    // The model belongs to the windows' camera, which must still draw it after the small camera
    // has taken over its role.
    EXPECT_EQ(picture.At(60, 20), ByteColor(0, 255, 0));
    EXPECT_EQ(picture.At(300, 170), ByteColor(0, 0, 255));
    EXPECT_EQ(DataOf(small).volumeLayerMask, data->overlayVolumeLayerMask);
}

TEST_F(CameraStack, ABlurTakesWhatLiesBelowAndKeepsItsLight) {
    // Four times the usual 320 by 180, so places in the scene are multiplied by 4 to find their
    // pixels: the square's middle at 160 is pixel 640, and its edge at 180 is pixel 720.
    display.Device().Resize(1280, 720);
    AddWindows();
    manager->FillResources(data);
    AddSquare({160, 90, 0}, 40, {1, 1, 1, 1});
    const auto over = AddSquare({240, 90, 0}, 4, Red, "Blended");
    over->GetNode().SetLayer(5);
    over->renderingLayerMask = GetAdditionalRenderlayerMask(3);
    // Averages green only. White counts in it and the red square does not, so the mean follows the
    // light of what is blurred.
    const auto mean = [](const Picture& picture) {
        double sum = 0;
        for (const ByteColor pixel : picture.pixels) sum += pixel.g;
        return sum / double(picture.pixels.size());
    };
    const double sharp = mean(Draw());
    const auto blur = NewNode("Blur")->Add<WindowBlur>();
    manager->AddPost(*blur);
    const Picture picture = Draw();
    EXPECT_EQ(DataOf(camera).antialiasing, Antialiasing::None);
    // The red square at 240 lies on layer 3, above the blur, and keeps its pure colour.
    EXPECT_EQ(picture.At(960, 360), ByteColor(255, 0, 0));
    EXPECT_GT(picture.At(730, 360).g, 20) << "ten pixels beside the square";
    // Ten pixels inside the edge, where the blur has taken some of the white away. Together with
    // the line before, this shows that it spreads both ways.
    EXPECT_LT(picture.At(710, 360).g, 235);
    // A blur may move light but not add or lose it; one percent is left for rounding and the rim
    // of the picture.
    EXPECT_NEAR(mean(picture) / sharp, 1, 0.01);
    EXPECT_THAT(Trace("Windows"), HasSubstr("Additional Forwards 1 450\nDual Box Blur Frame 450\n"
                                            "Additional Forwards 2 450\nAdditional Forwards 3 450\n"));
}

TEST_F(CameraStack, AWidgetBlursWhatLiesBelowIt) {
    AddWindows();
    manager->FillResources(data);
    WidgetCamera::RunIn(loop);
    windows->GetNode().Add<WidgetCamera>();
    const auto panel = NewNode("panel")->Add<WidgetPanel>();
    panel->GetNode().SetLayer(5);
    // Gives each picture a texture of its own, with the depth deciding which lies on top.
    const auto add = [&](int depth) {
        const auto picture = NewNode("picture", panel->GetNode())->Add<WidgetTexture>();
        picture->GetNode().SetLayer(5);
        picture->SetMainTexture(std::make_shared<Texture>(engine::Picture(4, 4)));
        picture->SetDepth(depth);
        return picture;
    };
    const auto background = add(0), above = add(1);
    const auto blur = NewNode("blur", panel->GetNode())->Add<UICameraPost>();
    blur->SetBackgroundWidget(background);
    Draw();
    // The widget above the background is lifted to layer 2, so that it is drawn after the blur and
    // stays sharp.
    EXPECT_EQ(above->DrawCall()->RenderingLayer(), 2);
    EXPECT_THAT(Trace("Windows"), HasSubstr("Dual Box Blur Frame 450\nAdditional Forwards 0"));
    blur->SetEnabled(false);
    Draw();
    EXPECT_THAT(Trace("Windows"), Not(HasSubstr("Blur")));
}

TEST_F(CameraStack, ARadialBlurGrowsFromWhatWasAppliedLast) {
    manager->FillResources(data);
    const auto blur = manager->GetPostSetting<RadialBlur>();
    // This step sets the frame time that the first value below is computed with.
    loop.Step(0.125f);
    manager->OnPlayRadialBlur(0.5f, 1, 0, 0.5f, 0.5f);
    // Playing takes effect at once: one frame of 0.125 s in a duration of 0.5 s is a quarter of
    // the way from 0 to 1.
    EXPECT_FLOAT_EQ(blur->BlurRadius.value, 0.25f);
    // Each frame goes from the value applied last, not from the start, by the share of time
    // passed. At 0.25 s the share is 0.5: 0.25 + 0.5 * 0.75 = 0.625. At 0.375 s it is 0.75: 0.625
    // + 0.75 * 0.375 = 0.90625. At 0.5 s it reaches 1 and stays there.
    for (const float radius : {0.625f, 0.90625f, 1.0f, 1.0f}) {
        loop.Step(0.125f);
        EXPECT_FLOAT_EQ(blur->BlurRadius.value, radius);
    }
    // Reaching the end does not switch the effect off; only the reset does.
    EXPECT_TRUE(blur->IsActive());
    manager->OnResetRadialBlur();
    EXPECT_FALSE(blur->IsActive());
}

TEST_F(CameraStack, ANewStackTakesThePlaceOfTheOldOne) {
    manager->FillResources(data);
    AddSquare({20, 20, 0}, 10, Red);
    Draw();
    const auto next = CameraStackManager::RuntimeInitializeModule();
    // The old manager is destroyed, so the reference to it turns false, and Instance points to the
    // new one.
    EXPECT_FALSE(manager);
    EXPECT_EQ(CameraStackManager::Instance, next);
    EXPECT_EQ(Draw().At(20, 20), ByteColor(255, 0, 0));
    // With empty data the scene must still be drawn, though without the manager's own passes.
    next->FillResources(std::make_shared<CameraStackData>());
    EXPECT_EQ(Draw().At(20, 20), ByteColor(255, 0, 0));
    EXPECT_THAT(Trace("Main"), Not(HasSubstr("Per Scene")));
}

TEST_F(CameraStack, TheOverlaySkyHidesTheSceneInItsMiddle) {
    manager->FillResources(data);
    // The shader has a RoleSkybox pass and nothing else, so a square that uses it does not appear
    // in the ordinary passes. Its depth test lets it cover whatever lies in front.
    const auto sky = Shader::Parse(
        "@pass RoleSkybox\n@depth Always Off\n@cull Off\n@vertex\nvoid main() { gl_Position = ClipPosition(); }\n"
        "@fragment\nvoid main() { outColor = vec4(0.0, 0.0, 1.0, 1.0); }\n",
        "Sky");
    AddSquare({20, 20, 0}, 10, Red);
    // Larger than the red square and in the same place, it hides red as soon as the sky is shown,
    // which takes an alpha above zero.
    AddSquare({20, 20, 0}, 30, Green)->SharedMaterial()->SetShader(sky);
    EXPECT_EQ(Draw().At(20, 20), ByteColor(255, 0, 0));
    manager->OverlaySkyboxAlpha = 1;
    EXPECT_EQ(Draw().At(20, 20), ByteColor(0, 0, 255));
}

/// Throws a shadow, and shows green where there is light.
constexpr const char* Shadowed = R"(
@include Scene
@pass Forward
@vertex
out vec3 place;
void main() { place = WorldPosition().xyz; gl_Position = ClipPosition(); }
@fragment
in vec3 place;
void main() { outColor = vec4(1.0, PerObjectLight(place), 0.0, 1.0); }
@pass ShadowCaster
@colormask None
@vertex
void main() { gl_Position = CasterPosition(); }
@fragment
void main() {}
)";

TEST_F(CameraStack, CharactersThrowAShadowThatNoOtherCameraKeeps) {
    manager->FillResources(data);
    const auto shader = Shader::Parse(Shadowed, "Shadowed");
    const auto wall = AddSquare({160, 90, 20}, 100, Red);
    wall->SharedMaterial()->SetShader(shader);
    const auto caster = AddSquare({160, 90, 10}, 10, Red);
    caster->SharedMaterial()->SetShader(shader);
    // Bit 1 keeps the caster among the ordinary things, and bit 2 is the one that
    // perRenderinglayermask below selects. The wall lacks it and only receives the shadow.
    caster->renderingLayerMask = 1 | 2;
    CustomShadowData& shadow = DataOf(camera).m_CustomShadowData;
    shadow.drawPerobj = true;
    shadow.perRenderinglayermask = 2;
    // The light shines to the right, and away from the camera.
    const glm::quat way = LookRotation({1, 0, 1});
    // The view starts at 120, 90, -30 and goes equally far right and forward. After 40 it passes
    // the caster's middle at 160 in depth 10, and after 50 it meets the wall at 170 in depth 20.
    // That is where the shadow lies, from 165 to 175.
    shadow.perobjViewMatrix = ViewMatrix({120, 90, -30}, way);
    shadow.perobjProjectionMatrix = Orthographic(50, 1, 0, 200);
    // Points back towards the light, against the way it shines.
    shadow.perobjlightDirection = glm::vec4(way * glm::vec3(0, 0, -1), 0);
    shadow.perobjDephtBias = 2;
    const Picture picture = Draw();
    EXPECT_EQ(picture.At(160, 90), ByteColor(255, 255, 0)) << "the caster, in the light";
    EXPECT_EQ(picture.At(170, 90), ByteColor(255, 0, 0)) << "its shadow, ten to the right";
    EXPECT_EQ(picture.At(180, 90), ByteColor(255, 255, 0));
    // The shadow map must not remain among the global properties, or the next camera would use it.
    EXPECT_FALSE(GlobalProperties().GetTexture("_PerObjectShadowmap"));

    const struct {
        ShadowCasting mode;
        float turn;
        bool isShadowed;
    } cases[] = {{ShadowCasting::Off, 0, false},
                 {ShadowCasting::On, 180, false},  // its back throws none
                 {ShadowCasting::TwoSided, 180, true},
                 {ShadowCasting::ShadowsOnly, 0, true}};
    for (const auto& test : cases) {
        // The caster keeps the mode and turn of the last case, ShadowsOnly and 0, for the checks
        // after the loop.
        caster->shadowCasting = test.mode;
        caster->GetNode().SetLocalEuler({0, test.turn, 0});
        EXPECT_EQ(Draw().At(170, 90), ByteColor(255, test.isShadowed ? 0 : 255, 0)) << static_cast<int>(test.mode);
    }
    wall->SetEnabled(false);
    // With the wall off, nothing else could fill this pixel: the caster throws its shadow but is
    // not drawn itself.
    EXPECT_EQ(Draw().At(160, 90), ByteColor(0, 0, 0)) << "a shadow without a body";
    wall->SetEnabled(true);

    // Nothing carries bit 4, so there is no caster, and the pass for the shadow map is left out
    // altogether.
    shadow.perRenderinglayermask = 4;
    EXPECT_EQ(Draw().At(170, 90), ByteColor(255, 255, 0));
    EXPECT_THAT(Trace("Main"), Not(HasSubstr("Shadowmap")));
}

TEST_F(CameraStack, ScriptsLightTheModelsInWindowsWhateverTheirProfileSays) {
    manager->FillResources(data);
    manager->SetUIRoleLight(Red, Green, {10, 0, 0});
    manager->SetUIRoleShadow(Blue, {20, 0, 0}, {30, 0, 0}, -2);
    VolumeStack& volumes = VolumeStack::Current();
    // Evaluates the volumes as the windows' camera would, by its layer mask, without drawing a
    // frame.
    volumes.Update({}, data->overlayVolumeLayerMask);
    EXPECT_EQ(volumes.Get<RoleLight>().LightColor.value, Red);
    EXPECT_EQ(volumes.Get<RoleLight>().ShadowStart.value, -2);
    // The third argument of SetUIRoleShadow() ends up as the rotation, with a small tolerance for
    // the conversion of angles.
    EXPECT_NEAR(volumes.Get<RoleSelfShadow>().ShadowRotation.value.x, 30, 1e-3f);
}

TEST_F(CameraStack, TheLightOfCharactersMovesWithTheCamera) {
    manager->FillResources(data);
    camera->GetNode().SetLocalEuler({0, 90, 0});
    // The high priority of 1024 lets this volume win over others on the layer.
    const auto volume = VolumeManager::QuickVolume(GAMELAYER::PostLayer, 1024);
    volume->Profile()->Add<RoleLight>()->LightRotation.Override({0, 0, 0});
    Draw();
    // From behind the camera, which looks along +x.
    const glm::vec4 direction = GlobalProperties().GetVector("_RoleLightDir");
    // With no rotation of its own the light comes from behind the camera. The vector points
    // towards the light, so for a view along +x it is -1 on x.
    EXPECT_NEAR(direction.x, -1, 1e-4f);
    EXPECT_NEAR(direction.z, 0, 1e-4f);
    EXPECT_EQ(GlobalProperties().GetFloat("_TARVO_SceneExposure"), 1);
}

}  // namespace
