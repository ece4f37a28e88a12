/*
 * Checks the behaviours that hang on the states of a fighter's animator, and the events of its
 * clips. ChangeFighters exchanges a piece of the fighters' description for one with the behaviour
 * under test, after which a strike or a trigger drives the animator through its states. The other
 * half of the tests is about models without an object, which must pass through the same states
 * without harm.
 */
#include "client/fight/FightStates.h"
#include "tests/client/fight/FightStage.h"

using namespace client;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using FightStates = FightStage;

TEST_F(FightStates, WhoDiesHasReactedBefore) {
    ChangeFighters(R"("Hurt": {"clip")",
                   R"("Hurt": {"behaviours": [{"AnimatorCheckDead": {}}, {"AnimatorDead": {}}], "clip")");
    Run("FightFunction.PlayAction(1, '2', 'Anna01', 40, 30, -90, 0, 0, '', true, false, '', false, false, true, '')");
    Pass(0.6f);
    // The reaction is reported as over before the death is, though both behaviours sit on the same
    // state.
    EXPECT_THAT(Calls(),
                ElementsAre("FightCellOnHit 1 40 30 0.1 0 0", "CheckDead 2", "OnHitObjAnimOver 2", "OnDeadOver 2"));
}

TEST_F(FightStates, SwitchLayersWhenTheyEnd) {
    ChangeFighters(R"({"AnimatorPlayEffect": {}})", R"({"AnimatorOpenLayer": {"gLayerName": "Base Layer"}})");
    // The weight starts at 0, so that the 1 set at the end of the state can be seen.
    ActionOf(1).Animator()->SetLayerWeight(0, 0);
    Strike();
    Pass(0.6f);
    EXPECT_EQ(ActionOf(1).Animator()->LayerWeight(0), 0);
    Pass(0.3f);
    EXPECT_EQ(ActionOf(1).Animator()->LayerWeight(0), 1);
    ActionOf(1).OnChangeLayer("Base Layer", 0.5f);
    // The base layer keeps its full weight although 0.5 was asked for.
    EXPECT_EQ(ActionOf(1).Animator()->LayerWeight(0), 1);
}

TEST_F(FightStates, OfWhomNobodyKnowsAreLoggedWhereTheyMatter) {
    const auto events = engine::NewNode("Stray", engine::NewNode("Gone"))->Add<AnimatorEvent>();
    // These two events do nothing without an object and stay silent, while the two after them
    // leave a line each.
    events->OnAttackStartPoint("");
    events->OnHideOrShowWeapon("1");
    EXPECT_THAT(log.Take(), IsEmpty());
    events->OnCastBulletEvent();
    events->OnFloatDown();
    EXPECT_THAT(log.Take(), ElementsAre(testing::EndsWith("AnimatorEvent Obj Missing : Stray"),
                                        testing::EndsWith("vq AnimatorEvent Obj Missing : Stray")));

    // A model that its object has left goes from state to state.
    const auto animator = ActionOf(1).Animator();
    // Under a foreign parent the behaviours no longer find their object. Each state must then log
    // and return, so that the animator can still go on to the next.
    animator->GetNode().SetParent(engine::NewNode("Left"));
    animator->SetInteger("skillid", 1);
    Pass(0.1f);
    animator->SetTrigger("exit");
    Pass(0.1f);
    animator->SetTrigger("hit");
    Pass(0.4f);
    EXPECT_THAT(Lines(), ElementsAre("error [Error] AnimatorPlayEffect Obj Missing : Model",
                                     "error [Error] AnimatorMoveBack Obj Missing : Model",
                                     "error AnimatorDefaultState Obj Missing : Model"));
}

TEST_F(FightStates, AreLeftAsAlwaysByWhoGetsNewDataOutsideOfAFight) {
    ChangeFighters(R"("Hurt": {"clip": "Flinch",)",
                   R"("Hurt": {"clip": "Flinch", "behaviours": [{"OnPlayIdel": {}}],)");
    Run("CharacterFunction.AnimatorPlay(1, 1, 'hit')");
    Pass(0.1f);
    // The object is added again with a copy of its own data while it has been hurt for only 0.1
    // seconds.
    objects.AddObj(std::make_shared<InitBaseData>(objects.GetObj(1)->InitData()));
    Pass(0.1f);
    EXPECT_THAT(Calls(), ElementsAre("1 stands", "1 rests 1"));
}

TEST_F(FightStates, ClipsOfACutSceneTellNobody) {
    Strike();
    // The hit that a strike tells within this time comes from an event of the clip, and with this
    // switch off it is kept back.
    ActionOf(1).Animator()->GetNode().Get<AnimatorEvent>()->mNeedOperation = false;
    Pass(0.6f);
    EXPECT_THAT(Calls(), IsEmpty());
}

}  // namespace
