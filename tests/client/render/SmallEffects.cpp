/*
 * Steps small visual effects through the loop by hand and checks what they leave behind after each
 * step. The first fixture looks only at state: texture offsets, scales, shapes and particle
 * velocities. The second puts effects beside widgets in a panel, where the render queue, the layer
 * or the drawn pixels show which lies over which. Many tests go through a second round or switch
 * an effect off, since an effect has to begin anew or give back what it changed.
 */
#include "client/render/ChangeRenderQueue.h"
#include "client/render/MaterialAnimations.h"
#include "client/render/ParticleAnimations.h"
#include "engine/render/ParticleSystem.h"
#include "engine/widget/WarpCorners.h"
#include "engine/widget/WidgetCamera.h"
#include "engine/widget/WidgetDrawCall.h"
#include "engine/widget/WidgetPanel.h"
#include "engine/widget/WidgetTexture.h"
#include "tests/engine/render/Stage.h"

using namespace client;

namespace {

// No test here reads a pixel, so a null device will do.
class SmallEffects : public Stage {
protected:
    SmallEffects() : Stage(engine::DeviceKind::Null) {}

    engine::Ref<engine::MeshRenderer> square = AddSquare({160, 90, 0}, 10, {});
};

// The offsets walk a grid of four by four: three steps of 0.25 to the right, then back to 0 and
// one row down, from 0.75 to 0.5.
TEST_F(SmallEffects, TurnTheLeavesOfAFlipBook) {
    const auto material = square->SharedMaterial();
    const auto book = square->GetNode().Add<RenderMaterilAnimate>();
    // Read before any step, so adding the component must itself have put the first picture in
    // place.
    std::vector<glm::vec2> offsets = {material->GetTextureOffset("_MainTex")};
    for (int i = 0; i < 4; ++i) {
        loop.Step(0.11f);
        offsets.push_back(material->GetTextureOffset("_MainTex"));
    }
    EXPECT_EQ(offsets, (std::vector<glm::vec2>{{0, 0.75}, {0.25, 0.75}, {0.5, 0.75}, {0.75, 0.75}, {0, 0.5}}));
    // A slow one does not wait with its first picture.
    book->fps = 0.5f;
    // At half a picture a second the next one would be due after two seconds. No step is made
    // here, yet the offset goes from (0, 0.5) to (0.25, 0.5), so switching on turns a leaf by
    // itself.
    for (const bool on : {false, true}) book->SetEnabled(on);
    EXPECT_EQ(material->GetTextureOffset("_MainTex"), glm::vec2(0.25, 0.5));
}

TEST_F(SmallEffects, ShrinkFromTheirOwnSizeEachTime) {
    const auto node = engine::Ref<engine::Node>(square->GetNode());
    // Asleep while the fields are set, so that the first run already has the delay and the curve.
    node->SetActive(false);
    const auto life = node->Add<UVColorAnimation>();
    life->StartDelay = 0.5f;
    life->StartLifetime = 0.5f;
    life->UseSizeOverLifetime = true;
    // With the delay the scale reads: hidden at 0.25 s, 10 at 0.5 s, 10 * 0.5 = 5 at 0.75 s and 0
    // from 1 s on.
    life->SizeOverLifetime = engine::Curve::Linear(0, 1, 1, 0);
    // The first round leaves the scale at 0. The second must find 10 again, or everything in it
    // would stay at 0.
    for (int round = 0; round < 2; ++round) {
        // The effect switched itself off at the end of the round before, so waking the node alone
        // would not start it.
        life->SetEnabled(true);
        node->SetActive(true);
        loop.Step(0.25f);
        EXPECT_FALSE(square->Enabled());
        loop.Step(0.25f);
        EXPECT_TRUE(square->Enabled());
        EXPECT_EQ(node->LocalScale(), glm::vec3(10));
        loop.Step(0.25f);
        EXPECT_EQ(node->LocalScale(), glm::vec3(5));
        for (int i = 0; i < 2; ++i) loop.Step(0.25f);
        EXPECT_EQ(node->LocalScale(), glm::vec3(0));
        EXPECT_FALSE(life->Enabled());
        node->SetActive(false);
    }
}

TEST_F(SmallEffects, KnowTheTimeOfTheCutInsFromTheirStartOn) {
    const auto early = square->GetNode().Add<TextureUvUpdate>();
    early->material = square->SharedMaterial();
    loop.Step();
    TextureUvUpdate::SetShowTime(2);
    // No step lies between setting the time and this line, so components that have started get it
    // at once.
    EXPECT_EQ(early->material->GetFloat("_mTime"), 2);
    const auto late = square->GetNode().Add<TextureUvUpdate>();
    // A material of its own, because the square's already holds 2 and would pass the check without
    // any work by the late component.
    late->material = std::make_shared<engine::Material>();
    loop.Step();
    EXPECT_EQ(late->material->GetFloat("_mTime"), 2);
}

// At speed 2 a step of 0.25 s moves the texture by 0.5, but only on the square in view.
TEST_F(SmallEffects, ScrollWhatIsSeen) {
    const auto unseen = AddSquare({-500, 90, 0}, 10, {});
    for (const auto& renderer : {square, unseen}) renderer->GetNode().Add<UVAnimation>()->SpeedX = 2;
    const auto offset = [](const auto& renderer) { return renderer->SharedMaterial()->GetTextureOffset("_MainTex").x; };
    loop.Step(0.25f);
    EXPECT_EQ(offset(square), 0.5f) << "from the first picture on";
    EXPECT_EQ(offset(unseen), 0);
    square->GetNode().SetLocalPosition({-500, 90, 0});
    for (int i = 0; i < 3; ++i) loop.Step(0.25f);
    // Out of sight the component is switched off, and something else has to wake it when the
    // square returns.
    EXPECT_FALSE(square->GetNode().Get<UVAnimation>()->Enabled());
    square->GetNode().SetLocalPosition({160, 90, 0});
    loop.Step(0.25f);
    // The time out of sight counts too: five steps make 1.25 s, and 1.25 * 2 = 2.5.
    EXPECT_EQ(offset(square), 2.5f);
}

TEST_F(SmallEffects, MoveAndStretchWhereParticlesBegin) {
    const auto node = engine::NewNode("Effect");
    node->SetActive(false);
    const auto system = engine::NewNode("Part", node)->Add<engine::ParticleSystem>();
    const auto plain = engine::NewNode("Plain", node)->Add<engine::ParticleSystem>();
    // A system whose shape is off must be passed over; the last check of this test finds it
    // unmoved.
    plain->shape.enabled = false;
    const auto change = node->Add<ParticleShapeCurve>();
    // Reaches 1 at half of the time and 2 at its end, so the second half tests that the way is
    // held at its end.
    change->curve = engine::Curve::Linear(0, 0, 1, 2);
    change->durationTime = 1;
    change->needPosition = change->needScale = true;
    change->endPosition = {4, 0, 0};
    // Both ends ask for 7 in z, which tells a z that is left alone from one that is blended.
    change->startScale = {1, 1, 7};
    change->endScale = {3, 5, 7};
    for (int round = 0; round < 2; ++round) {
        node->SetActive(true);
        loop.Step(0.25f);
        // The first step after waking still shows time 0. The next one stands at 0.25 s, where the
        // curve gives 0.5: position 4 * 0.5 = 2, scale 1 to 3 gives 2 and 1 to 5 gives 3.
        EXPECT_EQ(system->shape.position, glm::vec3(0));
        loop.Step(0.25f);
        EXPECT_EQ(system->shape.position, glm::vec3(2, 0, 0));
        EXPECT_EQ(system->shape.scale, glm::vec3(2, 3, 1)) << "not along the shape";
        // The curve goes beyond the end.
        for (int i = 0; i < 4; ++i) loop.Step(0.25f);
        EXPECT_EQ(system->shape.position, glm::vec3(4, 0, 0));
        node->SetActive(false);
    }
    EXPECT_EQ(plain->shape.position, glm::vec3(0));
}

TEST_F(SmallEffects, SwirlParticles) {
    const auto node = engine::NewNode("Swirl");
    const auto system = node->Add<engine::ParticleSystem>();
    // No new particles, so the two set by hand keep their places in the list.
    system->rate = 0;
    node->Add<Vortex>()->strength = 2;
    system->Particles() = {{.position = {1, 0, 0}, .velocity = {5, 1, 3}, .remainingLifetime = 9, .startLifetime = 9},
                           {.velocity = {5, 1, 3}, .remainingLifetime = 9, .startLifetime = 9}};
    loop.Step(0.1f);
    // The way from the centre, (1, 0), is turned a quarter clockwise and taken times 2, which
    // gives (0, -2). It replaces the old x and y, while z stays 3.
    EXPECT_EQ(system->Particles()[0].velocity, glm::vec3(0, -2, 3));
    // A particle right at the centre has no direction to turn, so its velocity is kept.
    EXPECT_EQ(system->Particles()[1].velocity, glm::vec3(5, 1, 3));
    // About the system, wherever it stands.
    system->inWorldSpace = true;
    node->SetLocalPosition({100, 0, 0});
    // One unit from the system at 100, so the result is the same as before; measured from the
    // origin it would not show that the node's place counts.
    system->Particles() = {{.position = {101, 0, 0}, .remainingLifetime = 9, .startLifetime = 9}};
    loop.Step(0.1f);
    EXPECT_EQ(system->Particles()[0].velocity, glm::vec3(0, -2, 0));
}

class EffectsInWindows : public Stage {
protected:
    // The panel already exists here, although it is declared last, because members are made before
    // the body runs.
    EffectsInWindows() {
        engine::WidgetCamera::RunIn(loop);
        camera->GetNode().Add<engine::WidgetCamera>();
        panel->GetNode().SetPosition({160, 90, 0});
    }

    engine::Ref<engine::WidgetTexture> AddPicture(int depth) {
        const auto picture = engine::NewNode("picture", panel->GetNode())->Add<engine::WidgetTexture>();
        // A texture of its own keeps each picture in a draw call of its own, so that each has a
        // queue to compare.
        picture->SetMainTexture(std::make_shared<engine::Texture>(engine::Picture(4, 4)));
        picture->SetDepth(depth);
        picture->SetSize(2, 2);
        return picture;
    }
    engine::Ref<engine::MeshRenderer> AddPart(engine::Ref<engine::Node> effect, int queue) {
        const auto part = engine::NewNode("part", effect)->Add<engine::MeshRenderer>();
        part->mesh = engine::Mesh::Quad();
        // Queues belong to materials, so parts that shared one could not be told apart.
        part->SetSharedMaterial(std::make_shared<engine::Material>());
        part->SharedMaterial()->SetQueue(queue);
        return part;
    }
    static int QueueOf(engine::Ref<engine::MeshRenderer> part) { return part->SharedMaterial()->Queue(); }

    engine::Ref<engine::WidgetPanel> panel = engine::NewNode("panel")->Add<engine::WidgetPanel>();
};

// Different queues are ranked and equal ones share a rank: 2500 becomes first + 1, and both 3100
// become first + 2. The widget above then has to move to first + 3.
TEST_F(EffectsInWindows, AreDrawnBetweenTheWidgetsInTheirOwnOrder) {
    const auto below = AddPicture(1), above = AddPicture(5);
    const auto effect = engine::NewNode("effect", panel->GetNode());
    const auto glow = AddPart(effect, 3100), spark = AddPart(effect, 2500), smoke = AddPart(effect, 3100);
    const auto change = effect->Add<ChangeRenderQueue>();
    change->SetBackgroundWidget(below);
    // The picture added at depth 0 pushes the background from 3000 to 3001 in the second round,
    // and the effect must move along with it.
    for (int opened = 0; opened < 2; ++opened) {
        loop.Step();
        const int first = below->DrawCall()->RenderQueue();
        EXPECT_EQ(first, 3000 + opened);
        EXPECT_EQ(QueueOf(spark), first + 1);
        EXPECT_EQ(QueueOf(glow), first + 2);
        EXPECT_EQ(QueueOf(smoke), first + 2);
        EXPECT_EQ(above->DrawCall()->RenderQueue(), first + 3);
        // Another widget comes below them all.
        AddPicture(0);
    }
    change->SetEnabled(false);
    EXPECT_EQ(QueueOf(spark), 2500);
    EXPECT_EQ(QueueOf(glow), 3100);
}

TEST_F(EffectsInWindows, MayHaveALayerOfTheirOwn) {
    const auto below = AddPicture(1), above = AddPicture(5);
    const auto effect = engine::NewNode("effect", panel->GetNode());
    const auto part = AddPart(effect, 3000);
    const auto change = effect->Add<ChangeRenderLayermask>();
    change->SetBackgroundWidget(below);
    loop.Step();
    EXPECT_EQ(below->DrawCall()->RenderingLayer(), 0);
    EXPECT_EQ(part->renderingLayerMask, 1u << 24);
    // The widget above goes to 2 rather than 1, which leaves a layer between the two widgets.
    EXPECT_EQ(above->DrawCall()->RenderingLayer(), 2);
    change->SetEnabled(false);
    EXPECT_EQ(part->renderingLayerMask, 1u);
}

TEST_F(EffectsInWindows, FollowAWidgetNowAndThen) {
    const auto picture = AddPicture(1);
    const auto free = engine::NewNode("free"), bound = engine::NewNode("bound");
    const auto alone = AddPart(free, 7), low = AddPart(bound, 2000), high = AddPart(bound, 3100);
    free->Add<ChangeRenderQueueEx>();
    // With no widget a fixed queue is set as soon as the component is added; the part's own 7 does
    // not matter.
    EXPECT_EQ(QueueOf(alone), 3025);
    // Asleep until its widget is set, or it would start like the free one above.
    bound->SetActive(false);
    bound->Add<ChangeRenderQueueEx>()->BackgroundWidget = picture;
    bound->SetActive(true);
    const auto expect = [&] {
        // The lowest part takes the very queue of the widget, not the one after it as with
        // ChangeRenderQueue. The draw call is asked for anew each time, since a rebuild may
        // replace it.
        EXPECT_EQ(QueueOf(low), picture->DrawCall()->RenderQueue());
        EXPECT_EQ(QueueOf(high), QueueOf(low) + 1);
    };
    for (int i = 0; i < 3; ++i) loop.Step();
    expect();
    // Another panel comes below.
    panel->renderQueue = engine::WidgetPanel::RenderQueue::StartAt;
    panel->startingRenderQueue = 3200;
    panel->RebuildAllDrawCalls();
    // The effect does not look at its widget in each frame, so it gets some frames to notice the
    // new queue.
    for (int i = 0; i < 14; ++i) loop.Step();
    EXPECT_GE(QueueOf(low), 3200);
    expect();
}

TEST_F(EffectsInWindows, DoNotShowBeforeTheirWidget) {
    const auto square = AddSquare({160, 90, 0}, 140, {1, 0, 0, 1}, "Blended");
    const auto widget = AddPicture(0);
    widget->SetAlpha(0);
    const auto change = square->GetNode().Add<ChangeRenderQueue>();
    change->SetBackgroundWidget(widget);
    // The point lies on the square, which reaches from 90 to 230, but outside the tiny widget, so
    // its colour tells of the effect alone.
    EXPECT_EQ(Draw().At(200, 90), engine::ByteColor(0, 0, 0));
    widget->SetAlpha(1);
    EXPECT_EQ(Draw().At(200, 90), engine::ByteColor(255, 0, 0));
    change->MarkAsChanged();  // as when a model has come
    // Marking it while the widget shows must not cost even one dark frame.
    EXPECT_EQ(Draw().At(200, 90), engine::ByteColor(255, 0, 0));

    widget->SetAlpha(0);
    change->MarkAsChanged();
    EXPECT_EQ(Draw().At(200, 90), engine::ByteColor(0, 0, 0));
    change->SetEnabled(false);
    EXPECT_EQ(Draw().At(200, 90), engine::ByteColor(255, 0, 0)) << "it stands by itself again";
}

TEST_F(EffectsInWindows, AreCutAtThePanelsEdgeAndBentWithIt) {
    panel->SetClipping(engine::WidgetPanel::Clipping::SoftClip);
    // Around the panel at (160, 90) this leaves x from 110 to 210 and y from 60 to 120. The square
    // is larger on each side, so the edges seen are the panel's.
    panel->SetBaseClipRegion({0, 0, 100, 60});
    panel->SetClipSoftness({0, 20});
    const auto square = AddSquare({160, 90, 0}, 140, {1, 0, 0, 1}, "Blended");
    const auto change = square->GetNode().Add<ChangeRenderQueue>();
    change->SetBackgroundWidget(AddPicture(0));
    engine::Picture picture = Draw();
    EXPECT_EQ(picture.At(209, 90), engine::ByteColor(255, 0, 0));
    EXPECT_EQ(picture.At(211, 90), engine::ByteColor(0, 0, 0));
    // Half of the way through the soft edge, which is as wide as the softness says.
    EXPECT_NEAR(picture.At(130, 110).r, 128, 10);
    EXPECT_EQ(picture.At(130, 121), engine::ByteColor(0, 0, 0));

    // The right half moves up.
    auto corners = engine::WarpCorners::Around({160, 90}, {140, 140});
    corners.OffsetLeftTop = corners.DefaultLeftTop;
    // Both lower corners rise from y 20 to 90 while the upper ones stay at 160. The square then
    // ends at 90, between the two points checked below.
    corners.OffsetLeftBottom = {90, 90};
    corners.OffsetRightTop = corners.DefaultRightTop;
    corners.OffsetRightBottom = {230, 90};
    change->OnRefreshUIEffect(corners);
    picture = Draw();
    EXPECT_EQ(picture.At(170, 92), engine::ByteColor(255, 0, 0));
    EXPECT_EQ(picture.At(170, 88), engine::ByteColor(0, 0, 0));
}

}  // namespace
