/*
 * Checks tweens that move, turn and scale nodes over time, stepping the loop and comparing places
 * at chosen moments. The tests also cover how tweens end: by running out, by StopTweens, by
 * FinishTweens or with their node.
 */
#include <gtest/gtest.h>

#include "engine/animate/NodeTween.h"
#include "engine/object/Node.h"
#include "engine/run/Loop.h"

using namespace engine;

namespace {

class Tweens : public testing::Test {
protected:
    Loop loop;
    Ref<Node> parent = NewNode("Parent"), node = NewNode("Node", parent);
};

TEST_F(Tweens, MoveTurnAndGrowToTheirEnd) {
    parent->SetLocalPosition({10, 0, 0});
    node->SetLocalEuler({0, 350, 0});
    int ends = 0;
    const auto count = [&] { ++ends; };
    // The node starts at 10 in the world. Halfway, the default ease has done three quarters of the
    // 4 units, so local x is 3, and the jump is at its top of 3.
    Animate(*node, {.part = NodeTween::Part::WorldPosition, .to = {14, 0, 0}, .seconds = 1, .jump = 3, .onEnd = count});
    Animate(*node, {.part = NodeTween::Part::Rotation, .to = {0, 30, 0}, .seconds = 0.5f, .onEnd = count});
    Animate(*node, {.part = NodeTween::Part::Scale, .to = {3, 1, 1}, .seconds = 1, .ease = NodeTween::Ease::Even});
    loop.Step(0.25f);
    EXPECT_NEAR(node->LocalEuler().y, 20, 1e-3);  // three quarters of 40 degrees, over 0
    loop.Step(0.25f);
    EXPECT_EQ(ends, 1);
    EXPECT_NEAR(node->LocalPosition().x, 3, 1e-5);
    EXPECT_NEAR(node->LocalPosition().y, 3, 1e-5);
    EXPECT_NEAR(node->LocalScale().x, 2, 1e-5);
    loop.Step(0.3f);
    loop.Step(0.3f);
    EXPECT_EQ(ends, 2);
    EXPECT_EQ(node->Position(), glm::vec3(14, 0, 0));
}

TEST_F(Tweens, StopWithoutACallAndFollowTheirClock) {
    bool ended = false;
    Animate(*node, {.to = {8, 0, 0}, .seconds = 1, .ease = NodeTween::Ease::Even, .onEnd = [&] { ended = true; }});
    loop.Step(0.25f);
    StopTweens(*node);
    loop.Step(0.25f);
    // A quarter of 8 is kept where the tween stopped.
    EXPECT_EQ(node->LocalPosition().x, 2);

    Time().scale = 0;
    Animate(*node, {.to = {0, 8, 0}, .seconds = 1});
    Animate(*parent, {.to = {0, 8, 0}, .seconds = 1, .inRealTime = true});
    for (int i = 0; i < 5; ++i) loop.Step(0.25f);
    // Game time stands still, so only the parent's tween in real time gets to its end.
    EXPECT_EQ(node->LocalPosition().y, 0);
    EXPECT_EQ(parent->LocalPosition().y, 8);

    Time().scale = 1;
    DestroyNow(node);
    for (int i = 0; i < 5; ++i) loop.Step(0.25f);
    EXPECT_FALSE(ended);
}

TEST_F(Tweens, AreAtTheirEndWhenAskedTo) {
    int ends = 0;
    Animate(*node, {.to = {8, 0, 0}, .seconds = 1, .onEnd = [&] { ++ends; }});
    loop.Step(0.25f);
    FinishTweens(*node);
    EXPECT_EQ(node->LocalPosition().x, 8);
    for (int i = 0; i < 5; ++i) loop.Step(0.25f);
    // The later steps pass the planned end, which must not call onEnd again.
    EXPECT_EQ(ends, 1);
}

}  // namespace
