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
    EXPECT_THAT(Calls(),
                ElementsAre("FightCellOnHit 1 40 30 0.1 0 0", "CheckDead 2", "OnHitObjAnimOver 2", "OnDeadOver 2"));
}

TEST_F(FightStates, SwitchLayersWhenTheyEnd) {
    ChangeFighters(R"({"AnimatorPlayEffect": {}})", R"({"AnimatorOpenLayer": {"gLayerName": "Base Layer"}})");
    ActionOf(1).Animator()->SetLayerWeight(0, 0);
    Strike();
    Pass(0.6f);
    EXPECT_EQ(ActionOf(1).Animator()->LayerWeight(0), 0);
    Pass(0.3f);
    EXPECT_EQ(ActionOf(1).Animator()->LayerWeight(0), 1);
    ActionOf(1).OnChangeLayer("Base Layer", 0.5f);
    EXPECT_EQ(ActionOf(1).Animator()->LayerWeight(0), 1);
}

TEST_F(FightStates, OfWhomNobodyKnowsAreLoggedWhereTheyMatter) {
    const auto events = engine::NewNode("Stray", engine::NewNode("Gone"))->Add<AnimatorEvent>();
    events->OnAttackStartPoint("");
    events->OnHideOrShowWeapon("1");
    EXPECT_THAT(log.Take(), IsEmpty());
    events->OnCastBulletEvent();
    events->OnFloatDown();
    EXPECT_THAT(log.Take(), ElementsAre(testing::EndsWith("AnimatorEvent Obj Missing : Stray"),
                                        testing::EndsWith("vq AnimatorEvent Obj Missing : Stray")));
}

TEST_F(FightStates, ClipsOfACutSceneTellNobody) {
    Strike();
    ActionOf(1).Animator()->GetNode().Get<AnimatorEvent>()->mNeedOperation = false;
    Pass(0.6f);
    EXPECT_THAT(Calls(), IsEmpty());
}

}  // namespace
