/*
 * Plays short visual effects in a stepped loop and checks what has reached the material, sprite or
 * node after a known time. Steps are given in seconds, so an expected number follows from the
 * frame count times the step length. The plain fixture supplies a node to hang components on. The
 * burning tests add a draw made by hand, because their effects write to the material during
 * rendering; the other tests read the result straight after a step or a call.
 */
#include "client/widgets/FiveRadar.h"
#include "client/widgets/Flip.h"
#include "client/widgets/FrameAnimations.h"
#include "client/widgets/Registration.h"
#include "client/widgets/ShowAnimations.h"
#include "client/widgets/SpriteHelper.h"
#include "client/widgets/UIBurningEffect.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/RenderPipeline.h"
#include "engine/render/Renderer.h"
#include "engine/widget/WidgetAtlas.h"
#include "engine/widget/WidgetSprite.h"
#include "engine/widget/WidgetTexture.h"
#include "engine/widget/WidgetTweens.h"
#include "tests/client/ui/Windows.h"
#include "tests/engine/render/Stage.h"

using namespace client;
using namespace engine;
using testing::ElementsAre;

namespace {

class Effects : public WithWindows {
protected:
    // Members are initialised before this body runs, so the node exists before the types are
    // registered. Components come later, from derived fixtures or the tests.
    Effects() { RegisterWidgets(Types::All()); }
    const Ref<Node> node = NewNode("Effect", root->list[0]);
};

/// The texture is drawn by hand: its material gets what the effect writes.
class Burning : public Effects {
protected:
    Burning() { RenewMaterial(); }
    /// As a panel does whose widgets have changed.
    void RenewMaterial() {
        material = std::make_shared<Material>();
        // 7 is far from the values expected below, which lie between 0 and 1.5, so a property that
        // still reads 7 was not written.
        for (const char* name : {"_Threshold", "_DissolveAmount", "_Blend"}) material->SetFloat(PropertyId(name), 7);
    }
    void Draw(int frames) {
        for (int i = 0; i < frames; ++i) {
            loop.Step(0.25f);
            // The clock moves first, so the effect writes the state of the new time. The material
            // is looked up again for every frame, which lets a test swap it between two draws.
            texture->onRender(material, 0);
        }
    }
    float Get(const char* name) const { return material->GetFloat(PropertyId(name)); }

    const Ref<WidgetTexture> texture = node->Add<WidgetTexture>();
    std::shared_ptr<Material> material;
};

TEST_F(Burning, AChapterWaitsForTheScripts) {
    const auto effect = node->Add<UIBurningEffect>();
    effect->ShowStartChapterUISpreadEffect();
    effect->SetCanStartBurning(true);  // too early
    Draw(4);
    // Four frames of 0.25 s make one second and 0.55; after two seconds the spread is complete at
    // 1.1.
    EXPECT_NEAR(Get("_Threshold"), 0.55f, 0.0001f);
    EXPECT_EQ(Get("_DissolveAmount"), 0);
    Draw(4);
    EXPECT_NEAR(Get("_Threshold"), 1.1f, 0.0001f);
    // Hidden and shown again, it still waits.
    node->SetActive(false);
    node->SetActive(true);
    Draw(4);
    EXPECT_EQ(Get("_DissolveAmount"), 0);
    effect->SetCanStartBurning(true);
    Draw(4);
    EXPECT_NEAR(Get("_DissolveAmount"), 0.75f, 0.0001f);
    // The dissolve needs eight frames to reach 1.5. Four are done, four more finish it, and the
    // last two bring the blend to 0.5.
    Draw(4 + 2);
    EXPECT_NEAR(Get("_Blend"), 0.5f, 0.0001f);
    // Burnt parts stay so, whatever else changes in the window.
    Draw(4);
    // The new material starts with 7 everywhere, so the end values can only appear if the effect
    // goes on writing after it has finished.
    RenewMaterial();
    Draw(1);
    EXPECT_EQ(Get("_Blend"), 0);
    EXPECT_NEAR(Get("_DissolveAmount"), 1.5f, 0.0001f);

    // A fire that is lit again while it burns waits again.
    for (int i = 0; i < 2; ++i) {
        // The first round lights a fire that has burnt out, the second one that is a second into
        // burning. Eight frames complete the spread and four more show that permission from an
        // earlier round does not count.
        effect->ShowStartChapterUISpreadEffect();
        Draw(8);
        Draw(4);
        EXPECT_EQ(Get("_DissolveAmount"), 0);
        effect->SetCanStartBurning(true);
        Draw(4);
    }
}

TEST_F(Burning, APageBurnsOnce) {
    const auto effect = node->Add<ContinueUIBurningEffect>();
    Draw(1);
    EXPECT_EQ(Get("_DissolveAmount"), 0);
    effect->ShowContinueUIEffect();
    Draw(3);
    EXPECT_NEAR(Get("_DissolveAmount"), 0.75f, 0.0001f);
    // Twelve frames after the call the amount is held at 1.5, and the material renewed afterwards
    // receives it too.
    Draw(9);
    RenewMaterial();
    Draw(1);
    EXPECT_NEAR(Get("_DissolveAmount"), 1.5f, 0.0001f);
}

TEST_F(Burning, AnotherPictureTakesOver) {
    const auto sprite = NewNode("Other", root->list[0])->Add<WidgetSprite>();
    const auto effect = node->Add<UIBurningEffect>();
    effect->ShowStartChapterUISpreadEffect();
    // The node handed over becomes the one that is drawn on: the texture leaves the 7 alone, while
    // the sprite gets 0.25 * 0.55 = 0.1375.
    effect->SetCurrentSpriteWeigetInChildren(sprite->GetNode());
    Draw(1);
    EXPECT_EQ(Get("_Threshold"), 7) << "the first one still changes";
    sprite->onRender(material, 0);
    EXPECT_NEAR(Get("_Threshold"), 0.1375f, 0.0001f);
}

TEST_F(Effects, FramesFollowEachOther) {
    const auto sprite = node->Add<WidgetSprite>();
    const auto animation = node->Add<SpriteAnimationLogic>();
    animation->SetSpriteString("a;b;;c");
    EXPECT_EQ(animation->mSpriteName.size(), 4u);
    std::vector<std::string> shown;
    for (int i = 0; i < 6; ++i) {
        // New names do not restart the sequence. Three frames have been shown, and position 3
        // wraps round two names to 1, so "e" comes before "d". The empty name between the
        // semicolons counts as a frame.
        if (i == 3) animation->SetSpriteString("d;e");
        loop.Step(0.3f);
        shown.push_back(sprite->SpriteName());
    }
    EXPECT_THAT(shown, ElementsAre("a", "b", "", "e", "d", "e"));
}

TEST_F(Effects, ARendererFadesAndGoes) {
    node->Add<MeshRenderer>()->SetSharedMaterial(std::make_shared<Material>());
    const auto fade = node->Add<TestAlpha>();
    fade->StopChange();
    fade->StartChangeFormTime();
    fade->StartAlphaEnable(false);
    loop.Step(0.1f);
    EXPECT_TRUE(node->Active());
    // Frames go on while the game stands still.
    loop.GetClock().scale = 0;
    // Zero alpha alone does not hide the node: it stays active for three frames at time scale 0
    // and goes within two frames once time runs again.
    node->Get<Renderer>()->OwnMaterial()->SetFloat(PropertyId("_Alpha"), 0);
    for (int i = 0; i < 3; ++i) loop.Step(0.1f);
    EXPECT_TRUE(node->Active());
    loop.GetClock().scale = 1;
    for (int i = 0; i < 2; ++i) loop.Step(0.1f);
    EXPECT_FALSE(node->Active());
    // Showing takes effect within the call, with no step needed.
    fade->StartAlphaEnable(true);
    EXPECT_TRUE(node->Active());
    // A fade that is asked for again while the object is hidden is over.
    fade->StopChange();
    fade->StartChangeFormTime();
    node->SetActive(false);
    fade->StartChangeFormTime();
    fade->StartAlphaEnable(true);
    EXPECT_TRUE(node->Active());
}

TEST_F(Effects, ARadarHasFiveCorners) {
    const auto radar = node->Add<FiveRadar>();
    // Both values fit a radius of 10 + 90 * value: 0.5 gives 55 and 1 gives 100. The fifth corner
    // lies 72 degrees left of the top, so its x is -100 * sin(72°) = -95.1. Five triangles need 15
    // indices.
    radar->SetPro(0.5f, 0, 0, 0, 1);
    const MeshData& data = node->GetBelow<MeshRenderer>()->mesh->Data();
    EXPECT_EQ(data.positions[1], glm::vec3(0, 55, 0));
    EXPECT_EQ(data.uvs[1], glm::vec2(0, 0.55f));
    EXPECT_NEAR(data.positions[5].x, -95.1f, 0.01f);
    EXPECT_EQ(data.indices.size(), 15u);
}

TEST_F(Effects, APageTurnsForOneAndAHalfSeconds) {
    RenderPipeline pipeline(device);
    const auto quad = node->Add<MeshRenderer>();
    loop.Step();
    quad->SetSharedMaterial(std::make_shared<Material>());
    const auto page = node->Add<Flip>();
    EXPECT_FALSE(quad->Enabled());
    page->SetFlip();
    // 0.75 s of 1.5 s gives a parameter of 0.5. Four more steps reach 1.75 s, past the end, and
    // the quad is switched off again.
    for (int i = 0; i < 3; ++i) loop.Step(0.25f);
    EXPECT_TRUE(quad->Enabled());
    EXPECT_NEAR(quad->OwnMaterial()->GetFloat(PropertyId("_Param")), 0.5f, 0.001f);
    for (int i = 0; i < 4; ++i) loop.Step(0.25f);
    EXPECT_FALSE(quad->Enabled());
    // The effect covers the screen, also when that becomes wider.
    EXPECT_EQ(node->LocalScale().x, 1334);
    device.Resize(1600, 750);
    // The new width arrives with the next step, even though the quad is disabled by now.
    loop.Step();
    EXPECT_EQ(node->LocalScale().x, 1600);
}

using Pages = Stage;

// The white quad is added after the only draw, so its page texture can hold nothing but the orange
// square. Half green is 127.5, rounded to 128.
TEST_F(Pages, ShowTheLastFinishedFrame) {
    AddSquare({160, 90, 0}, 400, {1, 0.5f, 0, 1});
    Draw();
    const auto quad = AddSquare({0, 0, 0}, 1, {1, 1, 1, 1});
    quad->GetNode().Add<Flip>()->SetFlip();
    const auto page = quad->OwnMaterial()->GetTexture(PropertyId("_MainTex"));
    EXPECT_EQ(page->Read().At(160, 90), (ByteColor{255, 128, 0, 255}));
}

TEST_F(Effects, TweensAreSwitched) {
    const auto tween = node->Add<WidgetTweenPosition>();
    // Off from the start, so that only the toggle can set the tween going.
    tween->SetEnabled(false);
    tween->to = {10, 0, 0};
    const auto toggle = node->Add<TweenToggle>();
    toggle->Tweens = {tween};
    toggle->SetToggle(true);
    for (int i = 0; i < 8; ++i) loop.Step(0.2f);
    EXPECT_EQ(node->LocalPosition().x, 10);
    // Asking for the state it already has must not replay the tween; a restart would move x away
    // from 10.
    toggle->SetToggle(true);
    loop.Step(0.2f);
    EXPECT_EQ(node->LocalPosition().x, 10);
}

TEST_F(Effects, AtlasesHaveGreyTwins) {
    for (const char* name : {"Common", "CommonGrey"})
        bundles->assets["UI/AtlasNew/" + std::string(name) + ".asset"] = std::make_shared<WidgetAtlas>();
    const auto sprite = node->Add<WidgetSprite>();
    sprite->SetAtlas("Common", "");
    std::vector<std::string> atlases;
    // The order covers both requests on both states. Repeating true must not append "Grey" a
    // second time.
    for (const bool grey : {false, true, true, false}) {
        SpriteHelper::SetSpriteGrey(sprite, grey);
        atlases.push_back(sprite->AtlasName());
    }
    EXPECT_THAT(atlases, ElementsAre("Common", "CommonGrey", "CommonGrey", "Common"));
}

}  // namespace
