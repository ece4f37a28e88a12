/*
 * Checks how RandomAction picks movements and passes them to an animator on the same node.
 * FakeAnimator stands in for the animator and records the trigger names, while the tests step the
 * loop by fixed times.
 */
#include <gmock/gmock.h>

#include <set>

#include "client/core/RandomAction.h"
#include "engine/object/Types.h"
#include "engine/run/Loop.h"

using namespace client;
using testing::ElementsAre;

namespace {

class FakeAnimator : public engine::Component {
public:
    void SetTrigger(std::string name) { triggers.push_back(std::move(name)); }
    std::vector<std::string> triggers;

private:
    // RandomAction cannot name this local type, so the description is what lets it find
    // SetTrigger.
    BOOST_DESCRIBE_CLASS(FakeAnimator, (Component), (SetTrigger), (), ())
};

class RandomActions : public testing::Test {
protected:
    void SetUp() override {
        engine::Types::All().Add<FakeAnimator>();
        node = engine::NewNode("model");
        actions = node->Add<RandomAction>();
        actions->time = 0.5f;
    }
    engine::Loop loop;
    engine::Ref<engine::Node> node;
    engine::Ref<RandomAction> actions;
};

TEST_F(RandomActions, StartAMovementOnceAndWaitItsTime) {
    const auto animator = node->Add<FakeAnimator>();
    // With these weights the first one is always drawn.
    actions->actionList = {{"wave", 1, 1}, {"yawn", 1, 1}};
    loop.Step(0.3f);
    EXPECT_THAT(animator->triggers, ElementsAre());
    // 0.3 is below the time of 0.5. These steps bring the sum to 6.3, and there is still one
    // trigger.
    for (int i = 0; i < 20; ++i) loop.Step(0.3f);
    EXPECT_THAT(animator->triggers, ElementsAre("wave"));
}

TEST_F(RandomActions, FollowTheirWeights) {
    const auto animator = node->Add<FakeAnimator>();
    actions->actionList = {{"wave", 5, 0}, {"yawn", 5, 0}, {"never", 0, 0}};
    for (int i = 0; i < 200; ++i) loop.Step(0.3f);
    // The set ignores order and repeats, which are random. A weight of 0 is never drawn.
    EXPECT_EQ(std::set(animator->triggers.begin(), animator->triggers.end()), (std::set<std::string>{"wave", "yawn"}));
}

TEST_F(RandomActions, HideWhatCannotMove) {
    actions->actionList = {{"wave", 1, 1}};
    // Without an animator one step turns the node off.
    loop.Step();
    EXPECT_FALSE(node->Active());
}

}  // namespace
