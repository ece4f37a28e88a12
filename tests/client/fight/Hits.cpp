/*
 * Strikes a defender through the script functions and checks how it reacts, how long both stand
 * still and when the attacker may end. Run sends the script text, Pass lets seconds go by, and the
 * results are read from states, animator speeds and the calls that reach the scripts. Calls hands
 * out what has gathered since it was last read, so each expectation covers only the time since
 * then.
 */
#include "tests/client/fight/FightStage.h"

using namespace client;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class Hits : public FightStage {
protected:
    /// The states that 2 goes through while 1 hits it so often.
    std::vector<std::string> React(int hits) {
        std::vector<std::string> states;
        for (int i = 0; i < hits; ++i) {
            Run("FightFunction.CallPlayHit(2, 1, 0, 0)");
            // The state is read 0.04 s after the hit, while a reaction still runs, and the 0.5 s
            // below let it end, so that the next hit begins at rest.
            Pass(0.04f);
            states.push_back(StateOf(2));
            Pass(0.5f);
        }
        return states;
    }
};

TEST_F(Hits, HoldBothStillForAMoment) {
    // The attacker stops about 0.1 s after the hit for 0.5 s: his speed is 1 at 0.56 s, 0 at 0.66
    // and 1.14, and 1 again at 1.30. The second pair goes to the scripts, swapped to 0.3 0.2.
    ChangeFighters(R"("OnAttackStartPoint", "")", R"("OnAttackStartPoint", "0.1;0.5|0.2;0.3")");
    Strike();
    Pass(0.56f);
    EXPECT_THAT(Calls(), ElementsAre("FightCellOnHit 1 40 30 0.1 0.3 0.2"));
    EXPECT_EQ(ActionOf(1).Animator()->speed, 1);
    Pass(0.1f);
    EXPECT_EQ(ActionOf(1).Animator()->speed, 0);
    Pass(0.48f);
    EXPECT_EQ(ActionOf(1).Animator()->speed, 0);
    Pass(0.16f);
    EXPECT_EQ(ActionOf(1).Animator()->speed, 1);
    // A frozen object stays so.
    objects.GetObj(2)->SetFreezeState(true);
    // The wait outlasts the hold of 0.1 s, whose end must not set the speed of a frozen animator
    // back to 1.
    ActionOf(2).hitStop.Hold(0.1f, 0);
    Pass(0.5f);
    EXPECT_EQ(ActionOf(2).Animator()->speed, 0);
}

TEST_F(Hits, PlayTheEntriesOfEachAttackerInTheirOrder) {
    ChangeFighters(R"("when": ["hit"]}])",
                   R"("when": ["hit"]}, {"to": "Fall", "when": ["floatdown"]}, {"to": "Ward", "when": ["defenses"]}])");
    // The attacker takes his time to arrive.
    Attack({{"GoParam", "9"}});
    struct Case {
        const char *entries, *defends;
        std::vector<std::string> states;
    };
    const std::string rest = "Idleattack";
    // Each hit uses up one reaction. In the third row the leading floatdown is passed over, two
    // hits show Hurt and the third finds nothing left; when he defends, only the last reaction
    // turns into Ward.
    for (const auto& [entries, defends, states] :
         std::vector<Case>{{"hit;1:skillid;-1", "0", {"Hurt", rest, rest}},
                           {"hit;1:skillid;-1", "1", {"Ward", rest, rest}},
                           {"floatdown;1:hit;1:hit;1", "0", {"Hurt", "Hurt", rest}},
                           {"floatdown;1:hit;1:hit;1", "1", {"Hurt", "Ward", rest}},
                           // The fall belongs to the reaction before it, and is no reaction of its own.
                           {"hit;1:floatdown;1", "0", {"Fall", rest, rest}}}) {
        Defence({{"DefStr", entries}});
        Run(std::string("FightFunction.PlayAction(1, '2', 'Anna01', -9999, -9999, 0, 0, ") + defends +
            ", '', true, false, '', false, false, false, '')");
        EXPECT_EQ(React(3), states) << entries;
        EXPECT_THAT(Lines(), Contains("warning [Warning] def ani less"));
        Run("FightFunction.ClearAllSkillEffect(1)");
        Pass(0.1f);
    }
    Defence({{"DefStr", "hit;1"}});
    Strike();
    React(2);
    Run("FightFunction.CallBulletHit(2, 1, 0)");  // begins anew
    Pass(0.04f);
    EXPECT_EQ(StateOf(2), "Hurt");
}

TEST_F(Hits, HoldBackTheEndUntilTheLastReaction) {
    const auto strikeAndWait = [this] {
        Run("FightFunction.PlayAction(1, '2', 'Anna01', 40, 30, -90, 0, 0, '', true, false, '', false, false, true, "
            "'')");
    };
    // At a tenth of its speed the flinch outlasts the way home, which parts HitOver from
    // OnCastOver.
    ChangeFighters(R"("clip": "Flinch")", R"("clip": "Flinch", "speed": 0.1)");
    strikeAndWait();
    Pass(3);
    EXPECT_THAT(Calls(), ElementsAre("FightCellOnHit 1 40 30 0.1 0 0", "HitOver 1"));
    Pass(1);
    EXPECT_THAT(Calls(), ElementsAre("OnHitObjAnimOver 2", "OnCastOver 1"));

    // A defender who goes, or dies before his last hit, is not waited for.
    for (const char* end : {"dies", "goes"}) {
        // Without an answer 2 plays no reaction, so 1 waits until the defence gives up or 2 is
        // gone. The nil holds for the second round as well.
        if (end == std::string("dies")) Run("Answers.FightCellOnHit = nil");
        strikeAndWait();
        Pass(2);
        EXPECT_THAT(Calls(), ElementsAre("FightCellOnHit 1 40 30 0.1 0 0", "HitOver 1")) << end;
        if (end == std::string("dies"))
            ActionOf(2).defence.GiveUp();
        else
            objects.RemoveObj(2);
        Pass(0.04f);
        EXPECT_THAT(Calls(), ElementsAre("OnCastOver 1")) << end;
    }
    EXPECT_THAT(Lines(), IsEmpty());
}

TEST_F(Hits, MayBeMoreOrOfMoreAttackersThanExpected) {
    Place(3, 30, 32);
    Run(R"(function Answers.FightCellOnHit(attacker)
               FightFunction.CallPlayHit(2, attacker, 0, 0)
               FightFunction.CallPlayHit(2, attacker, 0, 0)
           end
           for _, attacker in ipairs {1, 3} do
               FightFunction.PlayAction(attacker, '2', 'Anna01', 40, 30, -90, 0, 0, '', true, false, '', false, false,
                   true, '')
           end)");
    Pass(3);
    const auto calls = Calls();
    EXPECT_THAT(calls, Contains("OnCastOver 1"));
    EXPECT_THAT(calls, Contains("OnCastOver 3"));
}

TEST_F(Hits, ShowWhatTheActionListsForThem) {
    Table::FightEffect.Parse(
        Row(7, "Name Delay Duration Target Follow Mount", {{"Name", "Spark"}, {"Follow", "1"}, {"Mount", "2"}}));
    AddTemplate("Effect_/Skill/Spark.prefab", R"({"name": "Spark"})");
    // The entries go with the hits in order: the first is empty and the second is 7, so only the
    // second hit shows the spark.
    Defence({{"DefStr", "hit;1:hit;1"}, {"EffStr", ":7"}});
    Strike();
    React(1);
    EXPECT_FALSE(Part(*objects.GetObj(2), "Spark(Clone)"));
    Run("FightFunction.CallPlayHit(2, 1, 0, 0)");
    EXPECT_TRUE(Part(*objects.GetObj(2), "Spark(Clone)"));
}

}  // namespace
