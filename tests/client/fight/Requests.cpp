/*
 * Checks what becomes of a request to play an action, from the text of a script to the first
 * movement. Requests that cannot be played must still be answered or logged, wrong names in the
 * tables are reported, and a name may be exchanged for that of a changed show. Later tests read
 * the parsed targets from the run of fighter 1 and measure its movement from x = 30 towards
 * fighter 2 at 40. FightStage serves as the fixture without additions.
 */
#include "client/fight/ActionDef.h"
#include "client/fight/FightEntry.h"
#include "tests/client/fight/FightStage.h"

using namespace client;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

using Requests = FightStage;

// There is no fighter 9. The scripts still get the same three calls that close an action, so
// nothing that waits for its end waits forever.
TEST_F(Requests, ThatCannotBePlayedAreAnswered) {
    struct Case {
        const char *arguments, *line;
    };
    // The third case logs only the complaint about its targets, so that check comes before the
    // search for the fighter. In the second the missing fighter is told before the missing target.
    for (const auto& [arguments, line] :
         std::vector<Case>{{"9, '2', 'Anna01', 40, 30, -90, 0", "error player is mising id = 9"},
                           {"9, '', 'Anna01', -9999, 30, -90, 0", "error player is mising id = 9"},
                           {"9, '2:2', 'Anna01', 40, 30, -90, 2", "error More than one dozen And Help"},
                           {"9, '7', 'Nothing', 40, 30, -90, 0", "error player is mising id = 9"}}) {
        Run(std::string("FightFunction.PlayAction(") + arguments +
            ", 0, '', true, false, '', false, false, false, '')");
        EXPECT_THAT(Calls(), ElementsAre("PlayCardShowCut", "HitOver 9", "OnCastOver 9"));
        EXPECT_THAT(Lines(), ElementsAre(line));
    }
    // Fighter 1 exists, but without a target and with -9999 for a place it has nowhere to go.
    Run("FightFunction.PlayAction(1, '', 'Anna01', -9999, 30, 0, 0, 0, '', true, false, '', false, false, false, '')");
    EXPECT_THAT(Lines(), ElementsAre("error Action NO Target And Pos Is Error"));
    // Nobody begins while a row is missing.
    Table::FightAttAction.Parse("");
    Strike();
    Pass(0.5f);
    EXPECT_EQ(PlaceOf(1).x, 30);
    // Drops what the strike above has told, so that the last check sees only the group request.
    Calls();
    Run("FightFunction.GroupPlayAction('1:2', '', 'Anna01', 40, 30, -90, 0, 0, '', true, false, '', '', false, false, "
        "false, '|', '-1')");
    EXPECT_THAT(Calls(), IsEmpty());
}

TEST_F(Requests, TellOfEachNameThatNothingAnswersToOnce) {
    // Each column carries a mistake: a misspelt parameter, two names that are no states, and a row
    // 9 that the camera table does not have.
    Attack({{"ActStr", "skilid;3:exit;1:skillid;-1"},
            {"EffStr", "Skil01;7:Skill01;8"},
            {"BulletStr", "Skill1;5"},
            {"CamStr", "Skill01;9"}});
    Strike();
    EXPECT_THAT(Lines(), ElementsAre(HasSubstr("FightAttAction[1001] ActStr: "),
                                     HasSubstr("FightAttAction[1001]: \"Skil01\" is no state in FightAniState"),
                                     HasSubstr("FightAttAction[1001]: \"Skill1\" is no state in FightAniState"),
                                     HasSubstr("FightAttAction[1001] CamStr: FightCameraEx has no row 9")));
    Strike();
    // The same attack is not reported again, otherwise each strike would fill the log anew.
    EXPECT_THAT(Lines(), IsEmpty());
}

TEST_F(Requests, FindTheChangedShowOfAnAction) {
    std::string rows = "INT\nId\n";
    int id = 1;
    for (const char* name :
         {"Atk", "Atk_AC101", "Atk_3", "Atk_AC103", "Atk_a2b7", "Atk_AC127", "Atk_12_B_C", "Atk_AC112_C", "Plain_1"})
        rows += std::to_string(id++) + "\t" + name + "\t\t1001\t-1\t-1\t\n";
    Table::FightAction.Parse(rows);
    // The dictionary is made from the rows, so it has to be built again after they are parsed.
    TableHelper::InitDictionary();
    // The digits of the asked name are joined and added to 100: a2b7 gives 27 and so AC127, and a
    // name without digits counts as 1 and gives AC101. A last part such as _C is kept. Plain_1 has
    // no such row and keeps its name.
    for (const auto& [asked, played] : std::map<std::string, std::string>{{"Atk", "Atk_AC101"},
                                                                          {"Atk_3", "Atk_AC103"},
                                                                          {"Atk_a2b7", "Atk_AC127"},
                                                                          {"Atk_12_B_C", "Atk_AC112_C"},
                                                                          {"Plain_1", "Plain_1"}}) {
        const FightWish wish{.objId = 1, .name = asked, .targetList = {{2}}, .bChangeShow = true};
        const auto request = std::make_shared<FightRequest>(wish);
        EXPECT_EQ(FightEntry::TryPlayAction(request), 0);
        EXPECT_EQ(request->wish.name, played);
    }
}

TEST_F(Requests, ReadTheirTargets) {
    Run("FightFunction.PlayAction(1, '2;1;9;2:2::1', 'Anna01', 40, 30, -90, 0, 0, '3,x,4', true, false, "
        "'1;30|x|3;45|-1;9|5;60', "
        "false, false, false, '')");
    const FightRun& run = ActionOf(1).Run();
    // Colons part the groups and semicolons the fighters. In the first group the unknown 9 and the
    // second 2 are dropped, and the 1 behind the empty group is not taken.
    EXPECT_THAT(run.request.wish.targetList, ElementsAre(ElementsAre(2, 1), ElementsAre(2)));
    EXPECT_EQ(run.request.wish.targetCount, 2);
    EXPECT_THAT(run.multiBullet, ElementsAre(3, 4));
    // With two groups of targets the 30 of "1;30" is taken and not the 45 of "3;45"; the part
    // without a number does no harm.
    EXPECT_EQ(run.FovValue, 30);
}

TEST_F(Requests, WaitForTheDelayAndTheFirstPicture) {
    Attack({{"Delay", "0.5"}, {"SkillBeginPic", ""}});
    Strike();
    Pass(0.54f);
    // The delay of 0.5 is over by now, yet the fighter still stands; it has set off 0.1 seconds
    // later.
    EXPECT_EQ(PlaceOf(1).x, 30);
    Pass(0.1f);
    EXPECT_GT(PlaceOf(1).x, 30);
}

TEST_F(Requests, MoveInTheirTimeAtAnyFrameRate) {
    struct Case {
        float frame, speed, seconds;
    };
    // The length of a frame must not change the duration, while double speed halves 0.3 to 0.15
    // seconds.
    for (const auto& [frame, speed, seconds] :
         std::vector<Case>{{0.05f, 1, 0.3f}, {0.01f, 1, 0.3f}, {0.01f, 2, 0.15f}}) {
        ActionOf(1).SetSpeed(speed);
        Strike();
        float time = 0;
        // The limit of one second ends the loop even if the move never does.
        while (ActionOf(1).move.Data() && time < 1) {
            loop.Step(frame);
            time += frame;
        }
        // The end is only noticed on a frame, so the measured time may be off by the length of
        // one.
        EXPECT_NEAR(time, seconds, frame) << frame << " " << speed;
        EXPECT_NEAR(PlaceOf(1).x, 38, 0.11f);
        // The fighter is taken out of its action here, so that the next round starts from home
        // again.
        Run("FightFunction.ClearAllSkillEffect(1)");
        Pass(0.1f);
    }
    // A locked object waits at home.
    bool isHome = false;
    FightMove& move = ActionOf(1).move;
    move.MoveBackIsLock = true;
    ActionOf(1).Wake();
    move.Back(
        {{31, 5, 30}}, 10, MoveType::Speed, [&] { isHome = true; }, MoveActionType::Back);
    Pass(0.5f);
    EXPECT_FALSE(isHome);
    // The fighter has arrived at x = 31, but the callback is held back by the lock. The height of
    // 5 that was asked for is not taken over.
    EXPECT_EQ(PlaceOf(1), glm::vec3(31, 0, 30));
    EXPECT_NEAR(objects.GetObj(1)->Direction().z, 1, 1e-4f) << "it looks as it does there";
    move.MoveBackIsLock = false;
    Pass(0.02f);
    EXPECT_TRUE(isHome);
    // Who is there already arrives in the next frame.
    isHome = false;
    ActionOf(1).Wake();
    // The distance is only 0.05, so the second that was asked for is not waited out.
    move.Back(
        {{31.05f, 5, 30}}, 1, MoveType::TIME, [&] { isHome = true; }, MoveActionType::Back);
    Pass(0.02f);
    EXPECT_TRUE(isHome);
}

TEST_F(Requests, MayWaitForAnythingElse) {
    int done = 0;
    const auto act = [&] {
        ++done;
        // The exception must not leave the coroutine: Pass returns as usual and the action has run
        // once.
        throw std::runtime_error("No matter");
    };
    engine::Start(CoroutineMgr::Instance->Obj, ActionDef::WaitToDoSomething(0.1, act));
    Pass(0.08f);
    EXPECT_EQ(done, 0);
    Pass(0.06f);
    EXPECT_EQ(done, 1);
}

}  // namespace
