#include <gtest/gtest.h>

#include "client/objects/AnimatorIK.h"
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
    const auto pass = [&](int count) {
        for (int i = 0; i < count; ++i) loop.Step();
        return look->CurWeight;
    };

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
    EXPECT_EQ(pass(8), 0);
}

}  // namespace
