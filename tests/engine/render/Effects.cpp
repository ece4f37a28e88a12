/*
 * Checks what particles, trails and sprite masks show as time goes on. Tests move time by calling
 * loop.Step, so births and deaths can be counted: a system from AddSystem gives 10 particles a
 * second, each 10 wide and living for one second. They then draw or read the last frame, and
 * compare counts and pixels. Mirror draws a second camera in the middle of the first one's frame,
 * for the case that both show the same particles.
 */
#include "engine/math/Space.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/RenderPipeline.h"
#include "engine/render/SpriteMask.h"
#include "engine/render/TrailRenderer.h"
#include "tests/engine/render/Stage.h"

using namespace engine;

namespace {

class Effects : public Stage {
protected:
    /// One particle at the node each tenth of a second, which stands still for a second.
    Ref<ParticleSystem> AddSystem(Ref<Node> parent = nullptr) {
        const auto node = NewNode("System", parent);
        // The node stays off until the fields are set, because play begins when it is switched on
        // and must not start with half of the values.
        node->SetActive(false);
        const auto system = node->Add<ParticleSystem>();
        system->shape.enabled = false;
        system->startSpeed = {0, 0};
        system->startLifetime = {1, 1};
        system->startSize = {10, 10};
        system->startColor = {0, 1, 0, 1};
        system->rate = 10;
        system->SetSharedMaterial(std::make_shared<Material>(Shader::BuiltIn("Blended")));
        node->SetActive(true);
        return system;
    }
};

TEST_F(Effects, ParticlesAreBornShownChangedAndGone) {
    const auto system = AddSystem();
    system->GetNode().SetLocalPosition({50, 50, 0});
    EXPECT_TRUE(system->IsPlaying());
    loop.Step(0.25f);
    EXPECT_EQ(system->ParticleCount(), 2);
    Picture picture = Draw();
    EXPECT_EQ(picture.At(46, 54), ByteColor(0, 255, 0));
    EXPECT_EQ(picture.At(44, 50), ByteColor(0, 0, 0));

    for (Particle& particle : system->Particles()) particle.position = {100, 0, 0};
    EXPECT_EQ(Draw().At(150, 50), ByteColor(0, 255, 0));

    system->Stop();
    // Stopping ends the births only. The system counts as playing until its last particle has
    // died, at most one second later.
    EXPECT_TRUE(system->IsPlaying());
    for (int i = 0; i < 5; ++i) loop.Step(0.25f);
    EXPECT_EQ(system->ParticleCount(), 0);
    EXPECT_FALSE(system->IsPlaying());

    system->Play();
    loop.Step(0.25f);
    system->GetNode().SetActive(false);
    EXPECT_TRUE(system->WorldBounds().IsEmpty()) << "old ones flash when it comes back behind the late hooks";
}

TEST_F(Effects, ABurstComesOnceForEachPlay) {
    const auto system = AddSystem();
    system->GetNode().SetActive(false);
    system->loop = false;
    system->duration = 0.04f;
    system->startDelay = 0.02f;
    system->rate = 0;
    system->burst = 3;
    system->GetNode().SetActive(true);
    // The first step ends with the delay.
    for (int i = 0; i < 5; ++i) loop.Step(0.02f);
    // The delay of 0.02 and the duration of 0.04 are over after five steps, yet only one burst has
    // come. Its particles live for a second and still count when the next Play brings 3 more.
    EXPECT_EQ(system->ParticleCount(), 3);
    system->Play();
    for (int i = 0; i < 5; ++i) loop.Step(0.02f);
    EXPECT_EQ(system->ParticleCount(), 6);
}

TEST_F(Effects, APrewarmedSystemBeginsWhereItIsPlacedAfterItWasMade) {
    const auto system = AddSystem();
    system->GetNode().SetActive(false);
    system->prewarm = system->inWorldSpace = true;
    system->GetNode().SetActive(true);
    system->GetNode().SetLocalPosition({50, 50, 0});
    // A step of 0.02 alone gives no particle at this rate; they come from the run made up in
    // advance. That has to wait for this step, or particles in world space would stay where the
    // node was when switched on.
    loop.Step(0.02f);
    ASSERT_GT(system->ParticleCount(), 5);
    EXPECT_EQ(system->Particles().front().position, glm::vec3(50, 50, 0));
}

TEST_F(Effects, ParticlesStretchToWhereTheyFly) {
    const auto system = AddSystem();
    system->GetNode().SetLocalPosition({50, 50, 0});
    system->stretched = true;
    system->lengthScale = 3;
    loop.Step(0.25f);
    // So small a speed serves only as a direction. The length becomes 3 * 10 and covers the pixel
    // 12 to the left, while the width stays 10 and ends 5 above the middle.
    for (Particle& particle : system->Particles()) particle.velocity = {0.01f, 0, 0};
    const Picture picture = Draw();
    EXPECT_EQ(picture.At(38, 50), ByteColor(0, 255, 0));
    EXPECT_EQ(picture.At(50, 57), ByteColor(0, 0, 0));
}

/// Draws another camera while the main one asks.
class Mirror : public Component {
public:
    Ref<Camera> eye;

protected:
    void OnWillRender(Camera& camera) override {
        // The eye can see this node too and would call the hook again; without the check it could
        // draw itself without end.
        if (eye != camera) RenderPipeline::Current().RenderSingle(*eye);
    }

private:
    BOOST_DESCRIBE_CLASS(Mirror, (Component), (), (), ())
};

TEST_F(Effects, ParticlesFaceEachCameraAlsoWhenOneDrawsInsideAnother) {
    const auto system = AddSystem();
    system->GetNode().SetLocalPosition({50, 50, 0});
    const auto eye = AddCamera("Eye");
    eye->SetEnabled(false);
    eye->targetTexture = std::make_shared<RenderTexture>(320, 180, 24);
    eye->GetNode().SetLocalPosition({150, 50, 0});
    // The eye now looks along -x, where a particle still facing the main camera would be seen edge
    // on.
    eye->GetNode().SetLocalEuler({0, -90, 0});
    AddSquare({100, 50, 0}, 10, {1, 0, 0, 1})->GetNode().Add<Mirror>()->eye = eye;
    loop.Step(0.25f);
    EXPECT_EQ(Draw().At(46, 54), ByteColor(0, 255, 0));
    EXPECT_EQ(eye->targetTexture->Read().At(160, 90), ByteColor(0, 255, 0));
    const unsigned uploaded = system->ShownMesh()->Version();
    RenderPipeline::Current().RenderSingle(*eye);
    EXPECT_EQ(system->ShownMesh()->Version(), uploaded) << "all cameras share one mesh";
}

TEST_F(Effects, MirrorsShowParticlesThatHaveNoBacks) {
    const auto system = AddSystem();
    system->GetNode().SetLocalPosition({50, 50, 0});
    system->SetSharedMaterial(std::make_shared<Material>(Shader::BuiltIn("Unlit")));
    loop.Step(0.25f);
    const auto eye = AddCamera("Eye");
    eye->targetTexture = std::make_shared<RenderTexture>(320, 180, 24);
    // The pose maps y to 180 - y, so a particle at 50 shows at 130. Such a flip turns clockwise
    // corners round, and the winding is inverted below to keep the faces from counting as backs.
    eye->SetWorldToCamera(eye->WorldToCamera() * PoseMatrix({0, 180, 0}, glm::quat(1, 0, 0, 0), {1, -1, 1}));
    RenderPipeline::Current().Context().SetInvertedWinding(true);
    RenderPipeline::Current().RenderSingle(*eye);
    EXPECT_EQ(eye->targetTexture->Read().At(50, 130), ByteColor(0, 255, 0));
}

TEST_F(Effects, SystemsRunFasterByHandAndWithTheirChildren) {
    const auto system = AddSystem();
    const auto child = AddSystem(Ref<Node>(system->GetNode()));
    system->simulationSpeed = 2;
    loop.Step(0.26f);
    // Twice the speed makes 0.52 seconds and 5 particles; the child keeps its own speed, 0.26
    // seconds and 2.
    EXPECT_EQ(system->ParticleCount(), 5);
    EXPECT_EQ(child->ParticleCount(), 2);
    system->Simulate(0.36f);
    // Simulate starts both again from nothing, without the speed: 0.36 seconds give 3 each. It
    // leaves them paused, so this step adds none.
    loop.Step(0.25f);
    EXPECT_EQ(system->ParticleCount(), 3);
    EXPECT_EQ(child->ParticleCount(), 3);
    EXPECT_TRUE(child->IsPaused());
    system->Clear();
    EXPECT_EQ(child->ParticleCount(), 0);
}

TEST_F(Effects, ATrailFollowsItsNodeAndFades) {
    const auto node = NewNode("Trail");
    const auto trail = node->Add<TrailRenderer>();
    trail->time = 0.5f;
    trail->startWidth = 16;
    trail->endWidth = 4;
    trail->SetSharedMaterial(std::make_shared<Material>(Shader::BuiltIn("Blended")));
    node->SetLocalPosition({50, 50, 0});
    loop.Step(0.1f);
    node->SetLocalPosition({90, 50, 0});
    loop.Step(0.1f);
    const Picture picture = display.LastFrame();
    // The width runs from 16 at the node to 4 at the tail: halfway it is 10, which ends 5 above
    // the middle.
    EXPECT_EQ(picture.At(70, 53), ByteColor(255, 255, 255));
    EXPECT_EQ(picture.At(70, 57), ByteColor(0, 0, 0));
    EXPECT_EQ(picture.At(86, 56), ByteColor(255, 255, 255)) << "it is wide at the node";
    for (int i = 0; i < 3; ++i) loop.Step(0.25f);
    EXPECT_EQ(display.LastFrame().At(70, 53), ByteColor(0, 0, 0));
}

TEST_F(Effects, MasksShowOrHideWhatTheirPictureCovers) {
    const auto node = NewNode("Mask");
    node->SetLocalPosition({50, 50, 0});
    node->SetLocalScale(glm::vec3(20));
    const auto mask = node->Add<SpriteMask>();
    const auto square = AddSquare({50, 50, 0}, 30, {0, 1, 0, 1}, "Blended");
    square->maskInteraction = MaskInteraction::VisibleInsideMask;
    square->sortingOrder = 3;
    // In the mask, and beside it.
    const auto shown = [&] {
        const Picture picture = Draw();
        return std::pair(picture.At(50, 50).g == 255, picture.At(37, 50).g == 255);
    };
    EXPECT_EQ(shown(), std::pair(true, false));
    square->maskInteraction = MaskInteraction::VisibleOutsideMask;
    EXPECT_EQ(shown(), std::pair(false, true));

    // Another one reaches other orders only.
    mask->isCustomRangeActive = true;
    // The square has order 3, beyond the front of 1, so the mask leaves it alone and both spots
    // show. The second mask reaches up to 3, and that end counts.
    mask->frontSortingOrder = 1;
    EXPECT_EQ(shown(), std::pair(true, true));
    const auto second = node->Add<SpriteMask>();
    second->isCustomRangeActive = true;
    second->frontSortingOrder = 3;
    EXPECT_EQ(shown(), std::pair(false, true));
}

}  // namespace
