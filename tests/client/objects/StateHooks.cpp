/*
 * Checks that a jump keeps a character's pelvis at its height while the object moves, grows or
 * hides, and that the state's end is reported as rest. Three behaviours hang on the Slash state,
 * and the height manager is updated by hand after each change.
 */
#include "client/objects/StateHooks.h"

#include "client/objects/AniHeightManager.h"
#include "tests/client/objects/Stage.h"

using namespace client;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using States = Stage;

TEST_F(States, HoldTheHeightOfAJumpAndEndInRest) {
    AniHeightManager& heights = AniHeightManager::Instance();
    const auto controller =
        std::dynamic_pointer_cast<engine::AnimatorController>(bundles->assets["Model/Anna.controller"]);
    // Must happen before Make(), so that the object is created from a controller that already has
    // the behaviours.
    controller->layers[0].states[2].behaviours = {std::make_shared<AnimatorHeightChange>(),
                                                  std::make_shared<AnimatorHeightChangeOver>(),
                                                  std::make_shared<OnPlayIdel>()};
    ObjBaseEx& anna = Make(1);
    anna.SetScale(2, 0);
    const auto root = Part(anna, "Model/root"), pelvis = Part(anna, "Model/root/Bip001 Pelvis");
    const auto leap = [&] {
        anna.PlayByPer("Slash", 0);
        Step();
        pelvis->SetLocalPosition({0, 1, 0});
        heights.Update();
        EXPECT_EQ(pelvis->Position().y, 1);
    };
    leap();
    // Wherever it goes, and however it grows.
    anna.SetPosition({0, 3, 0});
    anna.SetScale(4, 0);
    heights.Update();
    // 3 for the new position plus the 1 held before; growing from 2 to 4 adds nothing.
    EXPECT_EQ(pelvis->Position().y, 4);
    anna.SetScale(2, 0);
    anna.Hide(0);
    heights.Update();
    EXPECT_GT(pelvis->Position().y, 999999);
    anna.Hide(1);
    anna.SetPosition({0, 0, 0});
    // Again, without having left the state in between.
    AnimatorHeightChange().OnStateEnter(*Part(anna, "Model")->Get<engine::Animator>(), {}, 0);
    heights.Update();
    EXPECT_EQ(pelvis->Position().y, 2);
    anna.PlayByPer("Idleattack", 0);
    Step(2);
    EXPECT_EQ(root->Position().y, 0);
    EXPECT_THAT(Calls(), ElementsAre("1 rests 1"));

    pelvis->SetLocalPosition({0, 0, 0});
    leap();
    // Removed in mid-jump: the next update must get by without the object and log nothing.
    objects.RemoveObj(1);
    heights.Update();
    EXPECT_THAT(Lines(), IsEmpty());
}

}  // namespace
