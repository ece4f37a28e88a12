/*
 * Checks what objects write to the animators of their models, and when. A test calls an ObjBaseEx,
 * lets frames pass with Step and reads the Animator back, often through Values(). A model that
 * Make has set up stands at 20, 0, 100 and -1, and the tests look for departures from these
 * numbers and for the way back.
 */
#include "client/core/LipSyncSequence.h"
#include "client/tables/Table.h"
#include "tests/client/objects/Stage.h"

using namespace client;

namespace {

class Animators : public Stage {
protected:
    engine::Animator& AnimatorOf(std::uint64_t id) {
        return *Part(*objects.GetObj(id), "Model")->Get<engine::Animator>();
    }
    // Each value is followed by a space, hence the one at the end of the expected texts.
    std::string Values(std::uint64_t id) {
        std::string text;
        for (const char* name : {"actiontype", "facetype", "mouthtype", "skillid"})
            text += std::to_string(AnimatorOf(id).Integer(name)) + " ";
        return text;
    }
};

TEST_F(Animators, BeginAtRest) {
    Make(1);
    EXPECT_EQ(Values(1), "20 0 100 -1 ");
    EXPECT_EQ(AnimatorOf(1).CurrentState(0).name, "Idleattack");
    EXPECT_EQ(AnimatorOf(1).LayerWeight(2), 0);
    // A preview in a window begins differently: its face is 20 instead of 0, and its state is
    // Born.
    const std::uint64_t id = objects.CreatePlayerForUI(engine::NewNode("Window"));
    objects.CreateObjForUI(id).InitByBase(objects.GetParentObjForUI(id), Data(id, OBJ::UIPlayer));
    Step();
    const auto preview = Part(*objects.GetObjForUI(id), "Model")->Get<engine::Animator>();
    EXPECT_EQ(preview->Integer("facetype"), 20);
    EXPECT_EQ(preview->CurrentState(0).name, "Born");
}

// The model is not there before Step, so earlier calls are kept for it. A face and an action are
// different kinds and object 1 gets both. For object 2 `hit` displaces the first action, so
// actiontype stays at 20.
TEST_F(Animators, DoLaterWhatCameTooEarly) {
    objects.AddObj(Data(1));
    ObjBaseEx& anna = *objects.GetObj(1);
    anna.AniPlay("facetype", 5);
    anna.AniPlay("actiontype", 3);
    anna.SpeedAniSpeed(2);
    objects.AddObj(Data(2));
    objects.GetObj(2)->AniPlay("actiontype", 3);
    objects.GetObj(2)->AniPlay("hit");  // only the last of a kind is kept
    Step();
    EXPECT_EQ(Values(1), "3 5 100 0 ");
    EXPECT_EQ(AnimatorOf(1).speed, 2);
    EXPECT_EQ(Values(2), "20 0 100 0 ");
}

TEST_F(Animators, WaitWithoutAControllerOfTheirOwn) {
    auto bare = Data(1);
    bare->ACPath = "";
    objects.AddObj(bare);
    Step();
    AnimatorOf(1).SetController(
        std::dynamic_pointer_cast<engine::AnimatorController>(bundles->assets["Model/Anna.controller"]));
    // The animator could take a value by now, but the object has no controller path and ignores
    // the call: mouthtype is still 0, not even the usual 100.
    objects.GetObj(1)->AnimPlayMouth("200,101");
    objects.AddObj(bare);  // the model brings one, and the object gets new data
    EXPECT_FALSE(objects.GetObj(1)->Animator()->bInit());
    EXPECT_EQ(AnimatorOf(1).Integer("mouthtype"), 0);
}

TEST_F(Animators, MouthsBlendOverLongShapes) {
    ObjBaseEx& anna = Make(1);
    engine::Animator& animator = AnimatorOf(1);
    // Each part is a length and a shape, and "oops" is passed over. The long shapes are blended in
    // as states, while the short one of 50 further down is written to the parameter.
    anna.AnimPlayMouth("200,101|oops|150,100");
    EXPECT_EQ(animator.Integer("mouthtype"), 100);  // the blend leaves it as it was
    Step(2);
    EXPECT_EQ(animator.CurrentState(3).name, "a");
    Step(2);
    EXPECT_EQ(animator.Integer("mouthtype"), 100);
    anna.AnimPlayMouth("50,103");
    EXPECT_EQ(animator.Integer("mouthtype"), 103);
    Step(2);
    EXPECT_EQ(animator.Integer("mouthtype"), 100);
}

TEST_F(Animators, FacesTakeTheMouthAlong) {
    ObjBaseEx& anna = Make(1);
    anna.AnimPlayFace("500,3");
    EXPECT_EQ(Values(1), "20 3 3 -1 ");
    Step(6);
    EXPECT_EQ(Values(1), "20 20 100 -1 ");
    anna.PlayFace(1, 0.15f, 0.25f);
    // Does not displace the first: 1 still shows after two steps, and 0 after five.
    anna.PlayFace(2, 0.15f, 0.25f);
    Step(2);
    EXPECT_EQ(AnimatorOf(1).Integer("facetype"), 1);
    Step(3);
    EXPECT_EQ(AnimatorOf(1).Integer("facetype"), 0);
}

TEST_F(Animators, GetTheMouthShapesOfALine) {
    // The sequence is found through the sound's path: Sound/Hello.mp3 leads to
    // Sound/Hello_lipSync.asset.
    Table::Sound.Parse("INT\nId\n7\t0\tSound/Hello.mp3\t2\t0\t1\t0\t0\t0\t0\t0\t0\t0\t0\n");
    const auto line = std::make_shared<LipSyncSequence>();
    line->length = 2;
    // Ten entries in two seconds last 0.2 each, so 0.99 falls in entry 4 and 1 in entry 5. The end
    // itself, 2, has no shapes.
    for (int i = 0; i < 10; ++i) line->entries.push_back({{i}});
    bundles->assets["Sound/Hello_lipSync.asset"] = line;
    ObjBaseEx& anna = Make(1);
    anna.AnimPlayMouthByID(7);
    ASSERT_EQ(anna.Animator()->Mouth().currentSequence, line);
    EXPECT_EQ(line->GetFrameAtTime(0.99f)->Visemes.at(0), 4);
    EXPECT_EQ(line->GetFrameAtTime(1)->Visemes.at(0), 5);
    EXPECT_TRUE(line->GetFrameAtTime(2)->Visemes.empty());
}

}  // namespace
