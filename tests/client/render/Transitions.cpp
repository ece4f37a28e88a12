/*
 * Checks an effect that keeps one frame of a camera and lays it over the live picture until it is
 * wiped away. StartEffect asks for the frame, the next step takes it, Play runs the wipe, and
 * StopEffect or OnDestroySelf lets it go. The square is red when the frame is taken and often
 * turned blue afterwards, so the colour of a pixel tells the kept frame from the live one.
 */
#include "client/render/ScreenCaptureEffect.h"
#include "tests/client/render/StackStage.h"

using namespace client;
using namespace engine;

namespace {

constexpr Color Red{1, 0, 0, 1}, Blue{0, 0, 1, 1};

/// Shows the frame that was kept on the right of its progress.
constexpr const char* Wipe = R"(
@texture _ScreenTex black
@float _Progress 0
@pass Wipe
@depth Disabled Off
@vertex
out vec2 uv;
void main() { uv = inUv; gl_Position = ClipPosition(); }
@fragment
uniform sampler2D _ScreenTex;
uniform float _Progress;
in vec2 uv;
void main() {
    if (uv.x < _Progress) discard;
    outColor = texture(_ScreenTex, uv);
}
)";

class Transitions : public StackStage {
protected:
    Transitions() {
        // With a neighbour below, so that the mask's logarithm lies nearer to a layer above both.
        data->overlayVolumeLayerMask |= GAMELAYER::PostMask >> 1;
        manager->FillResources(data);
        square->SharedMaterial()->SetColor("_Color", Red);
    }
    void TurnBlue() { square->SharedMaterial()->SetColor("_Color", Blue); }
    static Ref<ScreenCaptureEffect> AddEffect() {
        const auto effect = NewNode("Effect")->Add<ScreenCaptureEffect>();
        effect->material = std::make_shared<Material>(Shader::Parse(Wipe, "Wipe"));
        // A straight line over one second, so the progress equals the time played.
        effect->curve = Curve::Linear(0, 0, 1, 1);
        return effect;
    }
    /// In steps of a quarter of its time.
    Picture Step() {
        loop.Step(0.25f);
        return display.LastFrame();
    }

    Ref<MeshRenderer> square = AddSquare({160, 90, 0}, 320, Red);
    Ref<ScreenCaptureEffect> effect = AddEffect();
    int captured = 0, over = 0;
};

TEST_F(Transitions, AFrameIsKeptUntilItIsLetGoAndDissolves) {
    effect->StartEffect(camera, [this] { ++captured; });
    // Comes before the frame is taken and so has no effect: the picture stays, and this callback
    // is not among the calls counted at the end.
    effect->Play([this] { ++over; });
    EXPECT_EQ(Step().At(5, 5), ByteColor(255, 0, 0));
    EXPECT_EQ(captured, 1);
    TurnBlue();
    for (int i = 0; i < 5; ++i) EXPECT_EQ(Step().At(5, 5), ByteColor(255, 0, 0)) << "nobody let it go yet";

    effect->Play([this] {
        ++over;
        effect->OnDestroySelf();
    });
    for (int i = 0; i < 3; ++i) Step();
    // The three steps stand at progress 0, 0.25 and 0.5. Half of 320 is 160, so the live blue
    // shows at 155 and the kept red at 165.
    const Picture half = display.LastFrame();
    EXPECT_EQ(half.At(155, 90), ByteColor(0, 0, 255));
    EXPECT_EQ(half.At(165, 90), ByteColor(255, 0, 0));
    for (int i = 0; i < 4; ++i) Step();
    EXPECT_EQ(display.LastFrame().At(315, 90), ByteColor(0, 0, 255));
    EXPECT_EQ(over, 1);
    // The callback destroyed the effect, which also has to take its material and its volume of
    // priority 999 out of the stack.
    EXPECT_FALSE(effect);
    EXPECT_FALSE(manager->ScreenMeshMaterial);
    for (const Volume* volume : VolumeStack::Seen(~0u)) EXPECT_LT(volume->priority, 999);
}

TEST_F(Transitions, TheLookOfTheFrameGoesWithIt) {
    const auto look = NewNode("Look")->Add<Volume>();
    look->GetNode().SetLayer(GAMELAYER::PostLayer);
    look->sharedProfile = std::make_shared<VolumeProfile>();
    look->sharedProfile->Add<ColorAdjustments>()->saturation.Override(-1);
    // Before the first frame of the camera.
    effect->StartEffect(camera, {});
    Step();
    DestroyNow(look->GetNode());
    // The look is gone and the square is red, which has no blue at all. Blue near 76 can therefore
    // come only from the kept grey frame.
    EXPECT_NEAR(Step().At(5, 5).b, 76, 1) << "still grey";
    effect->StopEffect();
    EXPECT_EQ(Step().At(5, 5), ByteColor(255, 0, 0));
}

TEST_F(Transitions, APictureLooksTheSameWhereNoCameraHasPostEffects) {
    const auto look = NewNode("Look")->Add<Volume>();
    look->GetNode().SetLayer(GAMELAYER::PostLayer);
    look->sharedProfile = std::make_shared<VolumeProfile>();
    look->sharedProfile->Add<ColorAdjustments>()->saturation.Override(-1);
    effect->StartEffect(camera, {});
    EXPECT_NEAR(Step().At(5, 5).r, 76, 1);
    // The look stays alive here, and the kept picture must read the same with either way of
    // clearing.
    for (const auto clear : {Camera::Clear::Depth, Camera::Clear::Color}) {
        camera->clear = clear;
        EXPECT_NEAR(Step().At(5, 5).r, 76, 1) << static_cast<int>(clear);
    }
}

TEST_F(Transitions, ANewOneEndsTheOldOneAndALostCameraHoldsNothingUp) {
    effect->StartEffect(camera, {});
    Step();
    effect->Play([this] { ++over; });
    const auto lost = AddCamera("Lost");
    effect->StartEffect(lost, [this] { ++captured; });
    // Counted before any step: starting anew calls back for the play that was cut short, so nobody
    // waits for it in vain.
    EXPECT_EQ(over, 1);
    DestroyNow(lost);
    Step();
    // The camera went before its frame could be taken, yet the callback still comes.
    EXPECT_EQ(captured, 1);
}

TEST_F(Transitions, OfAnotherEffectLeaveNoPictureOfTheOneBefore) {
    effect->StartEffect(camera, {});
    Step();
    const auto next = AddEffect();
    next->StartEffect(camera, {});
    Step();
    // A second effect destroys the first one, not just its picture.
    EXPECT_FALSE(effect);
    TurnBlue();
    EXPECT_EQ(Step().At(5, 5), ByteColor(255, 0, 0));
    next->StopEffect();
    // Blue at once, so neither of the two kept frames is left over the live picture.
    EXPECT_EQ(Step().At(5, 5), ByteColor(0, 0, 255));
}

}  // namespace
