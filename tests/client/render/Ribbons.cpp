/*
 * Moves a model that carries a two-bone ribbon and checks how the bones trail, collide and blow in
 * the wind. The manager owns the list of bones and the curves. It turns the model's motion into a
 * speed and then a ratio that decides how much of the swing is shown, so a test that wants to see
 * swing has to keep the model moving. Every Step is 1/32 s.
 */
#include <gtest/gtest.h>

#include "client/render/SpringBones.h"
#include "client/render/WindManager.h"
#include "engine/math/Space.h"
#include "engine/object/World.h"
#include "engine/run/Loop.h"

using namespace client::Ribbon;

namespace {

/// A model with a ribbon of two bones and a tip, which points to -x.
class Ribbons : public testing::Test {
protected:
    Ribbons() {
        manager->_StiffnessCurve = engine::Curve::Linear(0, 0.01f, 1, 0.01f);
        manager->_DragCurve = engine::Curve::Linear(0, 0.2f, 1, 0.2f);
        manager->_ListRibbonBoneData.emplace_back();
        // Each bone sits on the node that is the child of the one before. They stand at x = 0 and
        // -1, and the tip at -2.
        engine::Ref<engine::Node> node = engine::NewNode("0", model);
        for (auto& bone : bones) {
            const auto next = engine::NewNode("next", node);
            next->SetLocalPosition({-1, 0, 0});
            bone = node->Add<SpringBoneExtend>();
            bone->child = next;
            manager->_ListRibbonBoneData[0]._ListSpringBones.push_back(bone);
            node = next;
        }
        Step();
    }
    void Step() { loop.Step(1 / 32.0f); }
    glm::vec3 Tip() const { return bones[1]->child->Position(); }

    engine::Loop loop;
    engine::Ref<engine::Node> model = engine::NewNode("Model");
    engine::Ref<SpringManagerExtend> manager = model->Add<SpringManagerExtend>();
    std::array<engine::Ref<SpringBoneExtend>, 2> bones;
};

TEST_F(Ribbons, ShowTheirSwingAsFarAsTheModelMoves) {
    EXPECT_EQ(manager->CurrentDynamicRatio(), 0);
    // Ten degrees in one step give 10 * 180 / pi = 572.96, and divided by 900 a ratio of 0.6366.
    // The next step, without movement, takes off 25: 547.96 / 900 = 0.6088.
    model->SetLocalEuler({0, 10, 0});
    Step();
    EXPECT_NEAR(manager->CurrentSpeed(), 572.96f, 0.05f);
    EXPECT_NEAR(manager->CurrentDynamicRatio(), 0.6366f, 0.0001f);
    Step();
    EXPECT_NEAR(manager->CurrentSpeed(), 547.96f, 0.05f);
    EXPECT_NEAR(manager->CurrentDynamicRatio(), 0.6088f, 0.0001f);
}

TEST_F(Ribbons, StayBehindAndKeepTheirLength) {
    model->SetPosition({0, 1, 0});
    Step();
    EXPECT_LT(Tip().y, 0.9f);
    EXPECT_NEAR(glm::distance(bones[0]->GetNode().Position(), bones[1]->GetNode().Position()), 1, 0.001f);
    EXPECT_NEAR(glm::distance(bones[1]->GetNode().Position(), Tip()), 1, 0.001f);

    // A teleport is no movement.
    manager->Clear();
    model->SetPosition({100, 0, 0});
    Step();
    Step();
    // The tip is two from the model, so 100 - 2 = 98. Without Clear it would trail behind, as it
    // did above.
    EXPECT_NEAR(Tip().x, 98, 0.001f);
    EXPECT_NEAR(Tip().y, 0, 0.001f);
}

TEST_F(Ribbons, LieOnTheirColliders) {
    const auto ball = engine::NewNode("Ball");
    ball->SetLocalPosition({-1.9f, -0.3f, 0});
    const auto collider = ball->Add<SpringColliderExtend>();
    manager->_ListAllCollider = {collider};
    manager->Init();
    bones[1]->radius = 0.1f;
    for (int i = 0; i < 60; ++i) {
        // Alternates between 0 and 0.01, since a model at rest has a ratio of 0 and would not show
        // the push of the ball.
        model->SetLocalPosition({0, i % 2 * 0.01f, 0});
        Step();
    }
    EXPECT_GT(Tip().y, 0.1f);

    engine::NewNode("End", ball)->SetLocalPosition({0, 0, 5});
    collider->_Count = 3;
    // The row of spheres runs from the ball towards End. A count of 3 allows the indices 0 to 2.
    EXPECT_EQ(collider->GetColliderPos(2), glm::vec3(-1.9f, -0.3f, 2));
    EXPECT_EQ(collider->GetColliderPos(3), glm::vec3(0)) << "there is no such sphere";
}

TEST_F(Ribbons, SwingInTheWindIfTheirBonesWantIt) {
    const auto wind = engine::NewNode("Wind")->Add<client::WindManager>();
    wind->noiseScale = glm::vec3(0);
    wind->bWind = true;
    Step();
    EXPECT_EQ(wind->WindForce(), glm::vec3(0));  // the noise is 0.5 there, which begins no gust

    // Gusts come and go, and all blow along the node.
    wind->strengthSample = 0.7f;
    int windy = 0;
    for (int i = 0; i < 640; ++i) {
        Step();
        windy += wind->WindForce().z > 0;
        EXPECT_LE(wind->WindForce().z, 0.0201f);
        EXPECT_EQ(wind->WindForce().x, 0);
    }
    // The bounds are a tenth and nine tenths of the 640 steps: there must be both gusts and calm.
    EXPECT_GT(windy, 64);
    EXPECT_LT(windy, 576);

    // Only what moves shows its swing.
    bones[1]->bWind = true;
    float swung = 0;
    for (int i = 0; i < 320; ++i) {
        model->SetLocalPosition({0, i % 2 * 0.01f, 0});
        Step();
        swung = std::max(swung, Tip().z);
    }
    EXPECT_GT(swung, 0.1f);
    // The first bone does not want wind, and it is the one that places the second. So only the tip
    // may leave z = 0.
    EXPECT_NEAR(bones[1]->GetNode().Position().z, 0, 1e-5f);

    while (wind->WindForce().z < 0.005f) Step();
    const float force = wind->WindForce().z;
    wind->bWind = false;
    // Wind that is switched off fades instead of stopping: 0.1 s takes a tenth of the force. The
    // loop above waited for a gust, since fading from zero would prove nothing.
    loop.Step(0.1f);
    EXPECT_NEAR(wind->WindForce().z, force * 0.9f, 1e-6f);
}

TEST_F(Ribbons, AreSetUpByAuthors) {
    RibbonBoneData ribbon;
    EXPECT_FALSE(ribbon.AddSpringBones(nullptr));
    // The model is turned: axes count from the bone.
    model->SetLocalEuler({0, 90, 0});
    EXPECT_TRUE(ribbon.AddSpringBones(bones[0]->GetNode()));
    EXPECT_EQ(ribbon._BoneTitle, "0");
    ASSERT_EQ(ribbon._ListSpringBones.size(), 2u);
    EXPECT_LT(glm::distance(bones[1]->boneAxis, glm::vec3(-1, 0, 0)), 1e-5f);

    manager->_ListRibbonBoneData = {ribbon};
    bones[0]->radius = 0.3f;
    bones[0]->OnRidusChange(0.2f);
    EXPECT_EQ(bones[1]->radius, 0.05f) << "the first call only remembers";
    bones[0]->OnRidusChange(0.3f);
    EXPECT_EQ(bones[1]->radius, 0.3f);

    const auto old = model->Add<SpringColliderExtend>();
    manager->_ListAllCollider = {old};
    // The second record names no bone and must be passed over, which leaves one collider.
    std::vector<RibbonBoneColliderData> records(2);
    records[0]._BoneCollider = bones[0]->GetNode();
    records[0]._Count = 3;
    manager->ReFreshColliders(records);
    ASSERT_EQ(manager->_ListAllCollider.size(), 1u);
    EXPECT_EQ(manager->_ListAllCollider[0]->_Count, 3);
    EXPECT_FALSE(old);

    manager->_StiffnessCurve = engine::Curve({{0, 1, 0, 2}, {4, 5, -3, 0}});
    // Values change ends while the times stay, and the last two numbers of each key change sign in
    // place: the curve rose from 1 to 5 and now falls from 5 to 1.
    manager->ReverseStiffnessCurve();
    EXPECT_EQ(manager->_StiffnessCurve, engine::Curve({{0, 5, 0, -2}, {4, 1, 3, 0}}));
}

}  // namespace
