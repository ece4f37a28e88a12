/*
 * Checks two ways in which a figure turns to something. AnimatorIK changes its weight while the
 * loop runs, whereas LookAtController does so when the test calls it. Both tests build nodes and a
 * controller by hand and read the public weights after each stage.
 */
#include <gtest/gtest.h>

#include "client/objects/AnimatorIK.h"
#include "client/objects/LookAtController.h"
#include "engine/object/Node.h"
#include "engine/run/Loop.h"

using namespace client;
using namespace engine;

namespace {

TEST(AnimatorIK, TheLookComesAndGoesOverSevenPasses) {
    Loop loop;
    const auto controller = std::make_shared<AnimatorController>();
    controller->layers = {{.name = "Base Layer", .looksAt = true}, {.name = "Face Layer"}};
    const auto node = NewNode("Anna");
    node->Add<Animator>()->SetController(controller);
    const auto look = node->Add<AnimatorIK>();
    const auto lamp = NewNode("Lamp");
    const auto top = NewNode("Top", NewNode("Glass", lamp));
    // Each pass adds 0.1 until the weight is 0.7: six give 0.6, the seventh arrives, and the
    // eighth changes nothing.
    const auto pass = [&](int count) {
        for (int i = 0; i < count; ++i) loop.Step();
        return look->CurWeight;
    };

    // The target is sought by name below the given node, and Top lies two levels below Lamp. If no
    // child has the name, as with Bottom later, the node itself is the target.
    look->FindChildLookAt = true;
    look->OnSetIKState(true, lamp);
    EXPECT_EQ(look->LookAtPosition, top);
    EXPECT_NEAR(pass(3), 0.3f, 1e-5);
    look->OnSetIKState(true, nullptr);  // does not begin again
    EXPECT_NEAR(pass(3), 0.6f, 1e-5);
    EXPECT_EQ(pass(2), 0.7f);

    look->OnSetIKState(false, nullptr);
    look->ChildName = "Bottom";
    look->OnSetIKState(true, lamp);
    EXPECT_EQ(look->LookAtPosition, lamp);
    pass(3);
    look->OnSetIKState(false, nullptr);
    EXPECT_NEAR(pass(1), 0.6f, 1e-5);  // from the full weight
    // Six passes would do from 0.6; the other two must not take the weight below 0.
    EXPECT_EQ(pass(8), 0);
}

TEST(LookAtController, TurnsToWhoeverLooksAndBlinksWhenItTurnsAway) {
    Loop loop;
    const auto controller = std::make_shared<AnimatorController>();
    controller->parameters = {{"facetype"}};
    const auto node = NewNode("Anna"), chest = NewNode("Center", node), camera = NewNode("Camera");
    NewNode("Bip Head", chest);
    const auto animator = node->Add<Animator>();
    animator->SetController(controller);
    const auto look = node->Add<LookAtController>();
    loop.Step(0.25f);
    look->CalculateLookat();
    EXPECT_FALSE(look->IKON);  // nobody looks

    look->GetCurCam(camera);
    // Half a turn is what makes the look begin, and turning back ends it below.
    chest->SetLocalEuler({0, 180, 0});
    look->CalculateLookat();
    EXPECT_TRUE(look->IKON);
    EXPECT_NEAR(look->weightHead, 0.425f, 1e-4);
    // The first call went half the way to 0.85; four more have to end on it exactly.
    for (int i = 0; i < 4; ++i) look->CalculateLookat();
    EXPECT_EQ(look->weightHead, 0.85f);

    chest->SetLocalEuler({0, 0, 0});
    look->blinktime = 5;
    loop.Step(0.02f);
    look->CalculateLookat();
    EXPECT_EQ(animator->Integer("facetype"), 200);
    // Still 5, so the blink on turning away leaves the time of the usual ones alone. The -1 lies
    // outside the range checked at the end, so passing there takes a newly drawn time.
    EXPECT_EQ(std::exchange(look->blinktime, -1), 5) << "this was none of its usual ones";
    for (int i = 0; i < 5; ++i) loop.Step(0.25f);
    EXPECT_EQ(animator->Integer("facetype"), 20);
    for (int i = 0; i < 5; ++i) look->CalculateLookat();
    EXPECT_FALSE(look->IKON);

    look->CalculateBlink();
    EXPECT_EQ(look->blinktime, std::floor(look->blinktime));
    EXPECT_GE(look->blinktime, 3);
    EXPECT_LE(look->blinktime, 8);
}

}  // namespace
