/*
 * Turns on one post effect after another in a shared volume profile and looks at the pixels where
 * it has to show, and at others that it must leave alone. The fixture gives the main camera its
 * pipeline data with post processing on. Each test places squares, overrides parameters of the
 * profile and draws. Many of the expected values follow from how far a pixel lies from the edge of
 * a square.
 */
#include "engine/render/PostEffects.h"

#include "engine/math/Space.h"
#include "engine/render/CameraPipelineData.h"
#include "engine/render/Tonemapping.h"
#include "tests/engine/render/Stage.h"

using namespace engine;

namespace {

constexpr Color Red{1, 0, 0, 1}, White{1, 1, 1, 1};

class PostEffects : public Stage {
protected:
    PostEffects() {
        data->renderPostProcessing = true;
        // Colors above 1 are cut off before the effects see them, unless a test allows more.
        camera->allowHdr = false;
    }

    /// A perspective in which the plane z = 0 shows as with the usual camera.
    void LookInPerspective() {
        camera->orthographic = false;
        // From 100 units away, half the height of 90 spans an angle whose tangent is 90 / 100 =
        // 0.9; the field of view is twice that.
        camera->fieldOfView = 2 * glm::degrees(std::atan(0.9f));
        camera->GetNode().SetLocalPosition({160, 90, -100});
    }

    // The base class has made the camera by now, and both members are set before the body of the
    // constructor uses the data.
    Ref<CameraPipelineData> data = camera->GetNode().Add<CameraPipelineData>();
    std::shared_ptr<VolumeProfile> profile = NewNode("Volume")->Add<Volume>()->Profile();
};

TEST_F(PostEffects, ThePictureStaysWhereItIsWhileNoneIsActive) {
    AddSquare({20, 20, 0}, 10, Red);
    profile->Add<ColorAdjustments>();
    EXPECT_EQ(Draw().At(20, 20), ByteColor(255, 0, 0));
    // With no effect active the last pass writes straight to the screen, without a detour through
    // another texture.
    EXPECT_EQ(display.Pipeline().Trace().back().target, "Screen");
}

TEST_F(PostEffects, ColorsLoseTheirStrengthWhereGradingIsAllowed) {
    AddSquare({20, 20, 0}, 10, Red);
    profile->Add<ColorAdjustments>()->saturation.Override(-1);
    // Red without saturation turns into a gray of 0.3 x 255 = 76.5.
    EXPECT_NEAR(Draw().At(20, 20).g, 76.5, 1);
    data->m_ColorGrading = false;
    EXPECT_EQ(Draw().At(20, 20), ByteColor(255, 0, 0));
}

TEST_F(PostEffects, ARadialBlurDrawsOutFromItsCentre) {
    AddSquare({100, 90, 0}, 20, White);
    const auto blur = profile->Add<RadialBlur>();
    blur->qualityLevel.Override(RadialBlurQuality::RadialBlur_20Tap_Quality);
    blur->BlurRadius.Override(1);
    Picture picture = Draw();
    // The square covers 90 to 110 and the centre is at 160. Light is drawn outwards, so it shows
    // at 84 but not at 115.
    EXPECT_GT(picture.At(84, 90).r, 60) << "farther out";
    EXPECT_EQ(picture.At(115, 90).r, 0) << "nearer to the centre";
    // The place lies 0.236 from the centre.
    for (const float start : {0.5f, 0.2f}) {
        blur->StartRadius.Override(start);
        EXPECT_EQ(Draw().At(84, 90).r, 0) << start;
    }
}

TEST_F(PostEffects, NeutralTonesBringDownOnlyWhatIsNotCutOffYet) {
    profile->Add<Tonemapping>()->mode.Override(TonemappingMode::Neutral);
    AddSquare({100, 90, 0}, 20, {2, 1, 0.5f, 1});
    // The 2 was cut to 1 beforehand, and what is no brighter than that passes through unchanged.
    EXPECT_EQ(Draw().At(100, 90), ByteColor(255, 255, 128));
    camera->allowHdr = true;
    // 2 - 1.2 * 1.2 / 1.4 = 0.971, and the others in proportion
    const ByteColor seen = Draw().At(100, 90);
    EXPECT_NEAR(seen.r, 248, 2);
    // All channels share the factor 0.971 / 2 = 0.486, so 1 becomes 124 and 0.5 becomes 62.
    EXPECT_NEAR(seen.g, 124, 2);
    EXPECT_NEAR(seen.b, 62, 2);
}

TEST_F(PostEffects, DistortionShiftsWhatLiesBehindIt) {
    AddSquare({100, 90, 0}, 20, White);
    const auto lens = AddSquare({140, 90, -1}, 20, Red);
    // A quarter of the picture is 80 pixels.
    lens->SharedMaterial()->SetShader(Shader::Parse(
        "@queue 3000\n@pass Distortion\n@depth LessEqual Off\n@vertex\nvoid main() { gl_Position = ClipPosition(); }\n"
        "@fragment\nvoid main() { outColor = vec4(-0.125, 0.0, 0.0, 1.0); }\n",
        "Lens"));
    // Ties the lens to the effect, which is set to the same layer below.
    lens->renderingLayerMask = 2;
    profile->Add<Distortion>()->renderingLayer.Override(2);
    const Picture picture = Draw();
    // An eighth of the width is 40 pixels, so the lens at 140 shows the white from 100 and its own
    // red stays unseen.
    EXPECT_EQ(picture.At(140, 90), ByteColor(255, 255, 255));
    EXPECT_EQ(picture.At(100, 90), ByteColor(255, 255, 255));
    EXPECT_EQ(picture.At(155, 90), ByteColor(0, 0, 0));
}

TEST_F(PostEffects, BrightPlacesShineBeyondTheirEdges) {
    AddSquare({100, 90, 0}, 20, White);
    AddSquare({200, 90, 0}, 20, {0.5f, 0.5f, 0.5f, 1});
    profile->Add<Bloom>()->intensity.Override(4);
    profile->Add<Bloom>()->threshold.Override(0.6f);
    const Picture picture = Draw();
    // Both pixels lie 3 beyond the edge of a square. White exceeds the threshold of 0.6 and
    // shines, the gray of 0.5 does not.
    EXPECT_GT(picture.At(113, 90).r, 20);
    EXPECT_EQ(picture.At(213, 90).r, 0);
}

TEST_F(PostEffects, OnlyWhatIsOutOfFocusIsBlurred) {
    LookInPerspective();
    AddSquare({100, 90, 0}, 20, White);
    // At a distance of 400 the side of 80 looks like 20 at the distance of 100, so the square
    // covers 150 to 170 and 169 is its last column.
    AddSquare({160, 90, 300}, 80, White);
    const auto focus = profile->Add<DepthOfField>();
    focus->mode.Override(DepthOfFieldMode::Bokeh);
    focus->focusDistance.Override(100);
    focus->focalLength.Override(1000);
    focus->aperture.Override(0.5f);
    const Picture picture = Draw();
    EXPECT_EQ(picture.At(109, 90).r, 255);
    EXPECT_LT(picture.At(169, 90).r, 230) << "at the edge of the far one";
    data->cameraType = CameraType::Overlay;
    const auto base = AddCamera("Base");
    base->GetNode().Add<CameraPipelineData>()->cameraStack = {camera};
    EXPECT_EQ(Draw().At(169, 90).r, 255) << "no depth of field on an overlay";
}

TEST_F(PostEffects, SlantingEdgesAreSmoothedButNotThoseOfWindows) {
    const auto square = AddSquare({160, 90, 0}, 120, White);
    data->antialiasing = Antialiasing::SubpixelMorphological;
    // How far the upper edge seems to lie from where it is.
    const auto error = [&](float slant) {
        square->GetNode().SetLocalEuler({0, 0, slant});
        const Picture picture = Draw();
        float sum = 0;
        // These 75 columns stay between the two upper corners at each slant that is tried.
        for (int x = 105; x < 180; ++x) {
            float seen = 90;
            // Adding up the brightness of a column gives the height of the edge, with partly
            // covered pixels as fractions.
            for (int y = 90; y < 180; ++y) seen += picture.At(x, y).r / 255.0f;
            const float angle = glm::radians(slant);
            sum += std::abs(seen - 90 - (60 + std::sin(angle) * (x + 0.5f - 160)) / std::cos(angle));
        }
        return sum / 75;
    };
    // Whole steps miss a slanting line by about a quarter of a pixel on average, so this much
    // error means that the orthographic view was not smoothed.
    EXPECT_GT(error(3), 0.2f);
    LookInPerspective();
    for (const auto& [slant, most] : {std::pair(0.0f, 0.001f), {3.0f, 0.05f}, {20.0f, 0.1f}})
        EXPECT_LT(error(slant), most) << slant;
}

}  // namespace
