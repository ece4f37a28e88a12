/*
 * Breaks off fight actions in frame after frame of their course and checks that the scripts hear
 * of the end as often as they should and that nothing stays changed. The fixture builds fighters,
 * tables, cameras, a light and a scene that let one action change as much as possible, and Trace
 * puts all of it into one text that can be compared with that of an undisturbed run. Calls and
 * Lines gather until they are read, so the tests empty them before the part that counts. The last
 * test walks through a table of single situations in which an action could wait for something that
 * does not come.
 */
#include "client/scenes/GameLogic.h"
#include "engine/object/World.h"
#include "tests/client/fight/FightStage.h"

using namespace client;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// Actions that show and change whatever they can.
class Courses : public FightStage {
protected:
    Courses() {
        std::string text = Fighter;
        // Replaces the first place where the text occurs. If it is missing, find gives npos and
        // replace throws std::out_of_range, so a changed Fighter stops the tests instead of
        // quietly leaving a state out.
        const auto change = [&text](const std::string& from, const std::string& to) {
            text.replace(text.find(from), from.size(), to);
        };
        change(R"("when": ["hit"]}])", R"("when": ["hit"]}, {"to": "Dead", "when": ["dead"]}])");
        change(R"("hit": "trigger")", R"("hit": "trigger", "dead": "trigger", "alive": "trigger")");
        // Only the alive trigger leads out of this state by itself, so a fighter told to die stays
        // dead until a test revives him or clears his action.
        change(R"("Hurt": {)",
               R"("Dead": {"clip": "Rest", "behaviours": [{"AnimatorDead": {}}], "next": [{"to": "Idleattack", "when":
                   ["alive"]}]}, "Hurt": {)");
        change(R"("Back": {"clip": "Rest",)",
               R"("Back": {"clip": "Rest", "behaviours": [{"AnimatorPlayEffect": {}}],)");
        // Skills with a long charge, or states that lead nowhere.
        change(R"({"to": "Run", "when": ["skillid == 1"]}]},)",
               R"({"to": "Run", "when": ["skillid == 1"]}, {"to": "Charge", "when": ["skillid == 7"]},
                  {"to": "Chant", "when": ["skillid == 8"]}, {"to": "Walk", "when": ["actiontype == 1"]}]},
                  "Charge": {"clip": "Rest", "next": [{"to": "Skill01", "when": ["exit"], "after": 4}]},
                  "Chant": {"clip": "Rest", "behaviours": [{"AnimatorCastOver": {}}]},
                  "Walk": {"clip": "Rest", "next": [{"to": "Idleattack", "when": ["actiontype != 1"]}]},)");
        // A fighter that is torn out of the strike is still locked.
        change(R"({"AnimatorMoveBack": {}}])",
               R"({"AnimatorMoveBack": {}}, {"AnimatorMoveBacklock": {}}, {"AnimatorMoveBackUnlock": {}}])");
        // The strike also fires, where the row has bullets.
        change(R"([0.2, "OnAttackStartPoint", ""])", R"([0.1, "OnCastBulletEvent"], [0.2, "OnAttackStartPoint", ""])");
        // Kept as a member because some tests edit this text further and arm the fighters with the
        // result.
        mFighter = text;
        Arm(mFighter);

        engine::NewNode("Tracks")->Add<TrackManager>();
        AddTemplate("Effect_/Skill/Ball.prefab", Spark("Ball"));
        AddTemplate("Effect_/Skill/Spark.prefab", Spark("Spark"));
        Effect(7, {{"Duration", "0.3"}, {"Follow", "1"}, {"Mount", "2"}});
        Bullet(5, {{"Speed", "4"}});
        Defence({{"DefStr", "hit;1:hit;1:hit;1"}});
        Table::AttachPoint.Parse("INT\nId\n0\troot\n2\troot\n");
        cameras = AddCameras();
        SplitScreenCameraMgr& screens = *SplitScreenCameraMgr::Instance;
        screens.l_role = 1;
        screens.l_scene = 2;
        // The mask 3 holds both bits, 1 and 2, so the trace shows it when an action leaves one of
        // them out.
        screens.MainCamera->cullingMask = 3;
        AddTemplate("Camera/Prefab/Close.prefab", R"({"name": "Close", "components": [{"VirtualCamera": {}}]})");
        // Row 1 brings in Close after 0.04 s and row 2 goes back to the default camera at once. An
        // action with "Skill01;1:Back;2" thus has its own camera in the strike and gives it back
        // on the way home.
        Table::FightCameraEx.Parse("INT\nId\n1\tClose\t0.04\t\t0;0\t1\t0\n2\tDefaultVirtualCam\t0\t\t0;0\t0\t0\n");
        light = engine::NewNode("Sun");
        scene = engine::NewNode("Scene")->Add<GameLogic>();
        scene->MainLight = light;
        GameLogic::Instance = scene;
        // Sky and ambient light get known values of their own, since the trace has to tell the
        // resting ones from those that an action sets.
        pipeline.settings.skybox = sky;
        pipeline.settings.ambientLight = {0.5f, 0.5f, 0.5f, 1};
        bundles->assets["Material/SkyBox/Night.mat"] = std::make_shared<engine::Material>(nullptr);
        // Drops what the set-up itself has told the scripts and written to the log.
        Calls();
        log.Take();
    }
    // The table is shared by all tests of the program, so the rows would otherwise outlive this
    // one.
    ~Courses() override { Table::FightCameraEx.Parse(""); }

    static std::string Spark(const std::string& name) {
        return R"({"name": ")" + name + R"(", "components": [{"ParticleSystem": {}}]})";
    }
    /// A course takes so many.
    static constexpr int Length = 55;
    // Steps whole frames of 0.04 s, so that an interruption can be put into a certain frame. One
    // Length of 55 frames is 2.2 s.
    void Frames(int count) {
        for (int i = 0; i < count; ++i) loop.Step(0.04f);
    }
    /// Calls all four anew with that controller.
    void Arm(const std::string& controller) {
        AddController(controller);
        for (const std::uint64_t id : {1, 2, 3, 4}) {
            // The old fighter has to go first, because he was built with the controller that is
            // being replaced.
            objects.RemoveObj(id);
            Call(id);
        }
    }
    /// 2 stands opposite of the others.
    static glm::vec3 HomeOf(std::uint64_t id) {
        // The first number only fills index 0, so that an id can be the index itself; ids from 1
        // to 4 are valid and are not checked. Thus 1 stands at (30, 0, 30), 2 at (40, 0, 30) and 4
        // at (30, 0, 36).
        const float row[] = {0, 30, 30, 33, 36};
        return {id == 2 ? 40 : 30, 0, row[id]};
    }
    // Also used for a fighter who is still there: he then gets new data, which some tests need in
    // the middle of an action.
    void Call(std::uint64_t id) { Place(id, HomeOf(id).x, HomeOf(id).z); }

    /// Everything that an action may leave changed.
    std::string Trace() {
        std::string trace;
        const auto add = [&trace](const char* name, const auto& value) {
            trace += std::string(name) + " " + testing::PrintToString(value) + "\n";
        };
        add("sky", pipeline.settings.skybox == sky);
        // Blue is enough here: it rests at 0.5, while the courses ask for the colour 0,0,255.
        add("ambient", pipeline.settings.ambientLight.b);
        add("light", light->Active());
        add("camera", cameras->IsDefaultCam());
        add("layers", SplitScreenCameraMgr::Instance->MainCamera->cullingMask);
        add("time", engine::Time().scale);
        // Of bullets the pool keeps them for a while.
        add("loads", Held() - bundles->held["Effect_/Skill/Ball.prefab"]);
        // Cameras that did not show stay for the next time.
        const engine::World& world = engine::World::Current();
        // An effect or a bullet that outlives its action shows up as additional components.
        add("parts", world.FindAll<engine::Component>(engine::Search::All).size() -
                         world.FindAll<engine::VirtualCamera>(engine::Search::All).size());
        for (const std::uint64_t id : {1, 2, 3, 4}) {
            // The attackers go from x = 30 towards a target at x = 40, so this coordinate tells
            // whether somebody was left away from home.
            add("place", PlaceOf(id).x);
            add("state", StateOf(id));
            // A hit stop that was not taken back would leave 0 here.
            add("speed", ActionOf(id).Animator()->speed);
        }
        return trace;
    }

    std::string mFighter;
    engine::Ref<VirCamManager> cameras;
    engine::Ref<engine::Node> light;
    engine::Ref<GameLogic> scene;
    std::shared_ptr<engine::Material> sky = std::make_shared<engine::Material>(nullptr);
};

/// How often the scripts heard of the end.
long Ends(const std::vector<std::string>& calls) {
    return std::ranges::count_if(calls, [](const std::string& call) { return call.starts_with("OnCastOver"); });
}

/// Without ids: a unit that was made anew acts after the others.
std::vector<std::string> Names(std::vector<std::string> calls) {
    // A call without arguments has no space; find then gives npos and substr keeps the whole name.
    for (std::string& call : calls) call = call.substr(0, call.find(' '));
    return calls;
}

// Each round runs a course up to a frame, interrupts it, lets it end, puts the fighters right and
// compares the trace with that of the undisturbed run. Then the same course runs once more,
// because something left inside an action may only show when the next one begins.
TEST_F(Courses, LeaveNothingBehindWheneverTheyAreBrokenOff) {
    const std::string options = "40, 30, -90, 0, 0, '', true, false, '', ";
    const std::string strike = "'Anna01', " + options + "false, false, ";
    // Each of these cells changes something that Trace reads: parts and loads, the camera, the
    // layers, the sky and the ambient light, the main light and the time scale.
    const Cells shows = {{"EffStr", "Skill01;7"},
                         {"CamStr", "Skill01;1:Back;2"},
                         {"Shield", "Skill01;1;0.02;0,0,0;Night:0;0.3;0"},
                         {"SkyAndAmbientLight", "Skill01;Night;0,0,255"},
                         {"ShowMainLight", "Skill01;0"},
                         {"SlowSpeed", "Skill01;0.06;0.2;0.5"}};
    Cells fires = shows;
    fires["BulletStr"] = "Skill01;5";
    struct Course {
        const char* name;
        std::string begin;
        Cells cells;
    };
    // The calls differ mainly in their flags. The first one after the options lets the action be
    // over on the way home, and the third one makes it wait for the reactions of the defenders.
    const std::vector<Course> courses = {
        {"alone", "FightFunction.PlayAction(1, '2', " + strike + "false, '')", shows},
        {"over on the way home", "FightFunction.PlayAction(1, '2', 'Anna01', " + options + "true, false, false, '')",
         shows},
        {"waiting for reactions", "FightFunction.PlayAction(1, '2', " + strike + "true, '')", shows},
        {"with a bullet, too", "FightFunction.PlayAction(1, '2:2', " + strike + "true, '')", fires},
        {"together",
         "FightFunction.GroupPlayAction('1:3', '2:2', 'Anna01', " + options + "'', false, false, true, '|', '-1')",
         shows}};
    // The values index acts below, so both lists must keep the same order. KindCount has to stay
    // last, as it gives the number of kinds.
    enum Kind { Skip, Removal, Again, Reset, Death, Revival, Morph, Counter, KindCount };
    const auto interrupt = [this](Kind kind, std::uint64_t unit, const std::string& begin) {
        const std::string id = std::to_string(unit);
        // All texts are built, but only the chosen one runs. The last one also replaces the answer
        // to hits, so that a blow of 4 lands on the chosen unit and the blows of everybody else
        // still land on 2; this answer stays for the rounds that follow.
        const std::string acts[] = {"FightFunction.ClearAllSkillEffect(" + id + ")",
                                    "CharacterFunction.DeleteObj(" + id + ", 0, 0)",
                                    begin,
                                    "FightFunction.ResetFight()",
                                    "CharacterFunction.AnimatorPlay(1, " + id + ", 'dead')",
                                    "CharacterFunction.AnimatorPlay(1, " + id + ", 'dead')",
                                    "CharacterFunction.Morph(" + id + ", 'Anna')",
                                    "function Answers.FightCellOnHit(by) FightFunction.CallPlayHit(tostring(by) == '4' "
                                    "and " +
                                        id + " or 2, by, 0, 0) end FightFunction.PlayAction(4, '" + id +
                                        "', 'Anna01', 30, 30, 90, 0, 0, '', true, false, '', false, false, false, '')"};
        Run(acts[kind]);
        // Death and Revival begin with the same trigger. Only Revival goes on: after three frames
        // as a dead fighter the unit is told to live again.
        if (kind != Revival) return;
        Frames(3);
        Run("CharacterFunction.AnimatorPlay(1, " + id + ", 'alive')");
    };

    for (const Course& course : courses) {
        Attack(course.cells);
        const auto begin = [&] {
            // Another camera of the fight shows, so that the request waits at first.
            cameras->Play("Close", 0, "0;0", false, VirCamType::ONE);
            Run(course.begin);
        };
        begin();
        // The undisturbed course gives the measure for all rounds below: the names of its calls
        // and the trace at rest.
        Frames(Length);
        const auto whole = Names(Calls());
        const std::string trace = Trace();
        ASSERT_EQ(Ends(whole), 1) << testing::PrintToString(whole);
        // One counter runs through kinds, units and frames, which makes 8 * 3 * 55 = 1320 rounds
        // for a course. For i = 100 the kind is 100 % 8 = 4, Death, the unit is 1 + 12 % 3 = 1 and
        // the frame is 12 / 3 = 4.
        for (int i = 0; i < KindCount * 3 * Length; ++i) {
            const auto kind = static_cast<Kind>(i % KindCount);
            const std::uint64_t unit = 1 + i / KindCount % 3;
            const int frame = i / KindCount / 3;
            // These two kinds do not depend on the unit, so doing them once for each frame is
            // enough.
            if (unit != 1 && (kind == Again || kind == Reset)) continue;
            SCOPED_TRACE(testing::Message() << course.name << ", kind " << kind << " of " << unit << " in " << frame);
            begin();
            Frames(frame);
            // Taken before the interruption, so that the calls it causes can be told from the
            // earlier ones.
            const auto before = Calls();
            const bool isAlone = unit == 1 && !course.begin.starts_with("FightFunction.Group");
            // The run must be looked at before the interruption, which may remove the fighter
            // together with it. The reference is not used after that.
            const FightRun& run = ActionOf(1).Run();
            // The end is still owed, although the attacker himself has left or his request is
            // already answered. If he is removed now, the scripts must still hear of hit and end;
            // at other times his removal silences the action.
            const bool isWaiting = Ends(before) == 0 && (run.phase == FightRun::Phase::Left ||
                                                         run.request.stage == FightRequest::Stage::Answered);
            interrupt(kind, unit, course.begin);
            Frames(Length);
            const auto after = Calls();
            auto all = before;
            all.insert(all.end(), after.begin(), after.end());
            // A skip of the only attacker is silent: the scripts hear nothing more, not even the
            // end.
            if (kind == Skip && isAlone) {
                EXPECT_THAT(after, IsEmpty());
            } else if (kind == Removal && isAlone && isWaiting) {
                EXPECT_THAT(after, ElementsAre("PlayCardShowCut", "HitOver 1", "OnCastOver 1"));
            } else if (kind == Removal && isAlone) {
                EXPECT_THAT(after, IsEmpty());
            } else if (kind == Reset) {
                // A reset may neither lose a call nor add one, so both parts together give the
                // undisturbed list.
                EXPECT_EQ(Names(all), whole);
            } else if (kind == Again) {
                // The first one went on while the second one waited for the camera.
                ASSERT_GE(after.size(), whole.size());
                const auto names = Names(all);
                // The last calls must be one whole course, and those before it the beginning of
                // one. If a course tells A, B, C and is begun again after A, the list is A, A, B,
                // C: the last three are the second course and the first A is what the broken one
                // had told. The size asserted above keeps this iterator inside the list.
                const auto second = names.end() - static_cast<std::ptrdiff_t>(whole.size());
                EXPECT_EQ(std::vector(second, names.end()), whole);
                EXPECT_TRUE(std::equal(names.begin(), second, whole.begin())) << testing::PrintToString(all);
            } else {
                // In all other cases one end is told, whether before or after the interruption. A
                // counter adds the end of the strike of 4.
                EXPECT_EQ(Ends(all), kind == Counter ? 2 : 1) << testing::PrintToString(all);
            }
            // Warnings are allowed for the interruption itself, so they are dropped here; the
            // repeated course below must log nothing.
            Lines();

            // Some kinds leave the unit dead, in another shape or gone. This is undone first, and
            // ten frames let everybody settle, since the trace also holds places and states.
            if (kind == Death) Run("FightFunction.ClearAllSkillEffect(" + std::to_string(unit) + ")");
            if (kind == Morph) Run("CharacterFunction.Morph(" + std::to_string(unit) + ")");
            if (!objects.GetObj(unit)) Call(unit);
            Frames(10);
            Calls();
            EXPECT_EQ(Trace(), trace);
            begin();
            Frames(Length);
            EXPECT_EQ(Names(Calls()), whole);
            EXPECT_EQ(Trace(), trace);
            EXPECT_THAT(Lines(), IsEmpty());
            // The rounds share one set of fighters, so after a failure the following ones would
            // only report the same damage again.
            if (HasFailure()) return;
        }
    }
}

TEST_F(Courses, EndWhenTheAttackerDiesInAStrikeThatIsTheEnd) {
    const std::string locks = R"({"AnimatorMoveBacklock": {}}, {"AnimatorMoveBackUnlock": {}})";
    // With AnimatorCastOver in place of the locks the strike itself tells the end. The replacement
    // changes mFighter and hands it on in one step.
    Arm(mFighter.replace(mFighter.find(locks), locks.size(), R"({"AnimatorCastOver": {}})"));
    Attack({{"CamStr", "Skill01;1:Back;2"}});
    for (int frame = 0; frame < Length; ++frame) {
        Calls();
        Strike();
        Frames(frame);
        Run("CharacterFunction.AnimatorPlay(1, 1, 'dead')");
        Frames(Length);
        // Only a missing end is an error here; the death may come before or after the strike has
        // told it.
        EXPECT_GE(Ends(Calls()), 1) << frame;
        Run("CharacterFunction.AnimatorPlay(1, 1, 'alive')");
        Frames(3);
        // He must be at rest again after 0.12 s, because the next round strikes at once.
        EXPECT_EQ(StateOf(1), "Idleattack") << frame;
    }
}

TEST_F(Courses, BeginInTheFrameInWhichTheAttackerIsRevived) {
    Strike();
    Frames(Length);
    const auto whole = Calls();
    Run("CharacterFunction.AnimatorPlay(1, 1, 'dead')");
    Frames(3);
    Calls();
    // No frame passes between the revival and the strike, so the order to strike arrives while the
    // animator has not yet left the dead state.
    Run("CharacterFunction.AnimatorPlay(1, 1, 'alive')");
    Strike();
    Frames(Length);
    EXPECT_EQ(Calls(), whole);
}

TEST_F(Courses, BeginWhenTheAttackerHasStoodUp) {
    const std::string dead = R"("Dead": {"clip": "Rest", "behaviours": [{"AnimatorDead": {}}], )";
    // Puts a state between death and rest. The old text after the found place still holds the way
    // out of Dead, so the new text ends by opening a state Other that takes it over and keeps the
    // braces paired.
    Arm(mFighter.replace(mFighter.find(dead), dead.size(), dead + R"("next": [{"to": "Rise", "when": ["alive"]}]},
                         "Rise": {"clip": "Rest", "loop": false, "next": [{"to": "Idleattack"}]}, "Other": {"clip": "Rest", )"));
    Run("CharacterFunction.AnimatorPlay(1, 1, 'dead')");
    Frames(3);
    Run("CharacterFunction.AnimatorPlay(1, 1, 'alive')");
    Frames(3);
    ASSERT_EQ(StateOf(1), "Rise");
    Calls();
    Strike();
    // Twice the usual time, since the strike has to wait until the attacker has risen.
    Frames(2 * Length);
    EXPECT_THAT(Calls(), ElementsAre(testing::StartsWith("FightCellOnHit"), "HitOver 1", "OnCastOver 1"));
}

TEST_F(Courses, BeginAnewInTheFrameInWhichTheAttackerGetsNewData) {
    Attack({});
    Strike();
    Frames(Length);
    const auto whole = Calls();
    for (int frame = 0; frame < Length; ++frame) {
        Strike();
        Frames(frame);
        // The fighter gets a copy of his own data under the same id, so only the act of giving it
        // can disturb him.
        objects.AddObj(std::make_shared<InitBaseData>(objects.GetObj(1)->InitData()));
        // Drops what the first strike has told, so that the list below belongs to the second one
        // alone.
        Calls();
        Strike();
        Frames(Length);
        EXPECT_EQ(Calls(), whole) << frame;
        EXPECT_EQ(StateOf(1), "Idleattack") << frame;
    }
}

TEST_F(Courses, BeginWhateverTheAttackerDidWhenHeGotNewData) {
    Strike();
    Frames(Length);
    const auto whole = Calls();
    const auto die = [this] { Run("CharacterFunction.AnimatorPlay(1, 1, 'dead')"); };
    // Each case leaves the attacker unable to act, held, dying or hidden, and none of them takes
    // that back. The new data alone has to do it before the strike.
    const std::pair<const char*, std::function<void()>> cases[] = {{"held still by a hit",
                                                                    [this] {
                                                                        ActionOf(1).hitStop.Hold(0.2f, 0);
                                                                        Frames(2);
                                                                    }},
                                                                   {"told to die", die},
                                                                   {"dead and hidden", [&] {
                                                                        die();
                                                                        Frames(3);
                                                                        objects.GetObj(1)->SetObjVisible(false);
                                                                    }}};
    for (const auto& [name, act] : cases) {
        act();
        objects.AddObj(std::make_shared<InitBaseData>(objects.GetObj(1)->InitData()));
        Frames(3);
        Calls();
        Strike();
        Frames(Length);
        EXPECT_EQ(Calls(), whole) << name;
    }
}

TEST_F(Courses, EndWhenABlowEndsAStateThatDoesNotLeadHome) {
    const std::string strike = R"("Skill01": {"clip": "Strike", "loop": false,)";
    const std::string second = R"("Skill02": {"clip": "Strike", "loop": false,)";
    // Closes Skill01 with a way to Skill02 and opens Skill02 in front of the old rest of the text.
    // The second strike thus inherits the behaviours and the way home, while the first one leads
    // only to the second.
    const std::string atOnce = R"("next": [{"to": "Skill02"}]}, )" + second;
    const std::string afterAWay = R"("behaviours": [{"AnimatorTargetGo": {}}], "next": [{"to": "Way"}]},
        "Way": {"clip": "Rest", "next": [{"to": "Skill02", "when": ["exit"]}]}, )" +
                                  second;
    // The first field of ProcessMoveData is the time that the way between the strikes takes, 0.1 s
    // or 0.8 s in the cases below.
    const auto ways = [](const char* seconds) {
        return Cells{{"ActStr", "skillid;1:exit;1:actiontype;2:exit;1:actiontype;3:exit;1:skillid;-1"},
                     {"ProcessDis", "7"},
                     {"ProcessMoveData", std::string(seconds) + ";0;0;0"}};
    };
    const struct {
        const char* name;
        std::string states;
        Cells cells;
    } cases[] = {{"two strikes", atOnce, {}},
                 {"in place", atOnce, {{"IsReady", "0"}, {"ActStr", "skillid;1;inplace;1;exit;1:exit;1:skillid;-1"}}},
                 {"with a short way between them", afterAWay, ways("0.1")},
                 {"with a long one", afterAWay, ways("0.8")}};
    // The number is that of the ends to expect: the strike of 4 is an action with an end of its
    // own, while the bare triggers add none.
    const std::pair<const char*, int> blows[] = {
        {"FightFunction.PlayAction(4, '1', 'Anna01', 30, 30, 90, 0, 0, '', true, false, '', false, false, false, '')",
         2},
        {"CharacterFunction.AnimatorPlay(1, 1, 'hit')", 1},
        {"CharacterFunction.AnimatorPlay(1, 1, 'defenses')", 1}};
    const std::string any = R"("any": [)";
    mFighter.replace(mFighter.find(any), any.size(), any + R"({"to": "Ward", "when": ["defenses"]}, )");
    Run("function Answers.FightCellOnHit(by) FightFunction.CallPlayHit(tostring(by) == '4' and 1 or 2, by, 0, 0) end");
    for (const auto& [name, states, cells] : cases) {
        std::string fighter = mFighter;
        // Works on a copy, so that the states of one case do not pile up in the next.
        Arm(fighter.replace(fighter.find(strike), strike.size(), strike + states));
        Attack(cells);
        // The three blows take turns within a frame: i = 100 means blow 1, the hit trigger, in
        // frame 33.
        for (int i = 0; i < 3 * Length; ++i) {
            const auto& [blow, ends] = blows[i % 3];
            SCOPED_TRACE(testing::Message() << name << ", " << i / 3 << ", " << blow);
            Strike();
            Frames(i / 3);
            Run(blow);
            Frames(3 * Length);
            const auto calls = Calls();
            EXPECT_EQ(Ends(calls), ends);
            // There are two strikes, so a blow may cost a hit but must not repeat one.
            EXPECT_LE(std::ranges::count(calls, "FightCellOnHit 1 40 30 0.1 0 0"), 2);
            EXPECT_EQ(PlaceOf(1).x, 30);
            EXPECT_EQ(StateOf(1), "Idleattack");
        }
    }
}

TEST_F(Courses, GoOnFromRestWhileSomebodyOnlyAimsAtTheAttacker) {
    // The first strike ends at rest, and the second one leads home.
    const std::string strike = R"("Skill01": {"clip": "Strike", "loop": false,)", run = R"({"to": "Run",)";
    // Skill01 now ends at rest, and Skill02 takes over its old way home. The second replacement
    // lets skillid 2 lead from rest to it, so the action has to go on from a state in which it
    // could seem to be over.
    mFighter.replace(mFighter.find(strike), strike.size(),
                     strike + R"("next": [{"to": "Idleattack"}]}, "Skill02": {"clip": "Strike", "loop": false,)");
    Arm(mFighter.replace(mFighter.find(run), run.size(), R"({"to": "Skill02", "when": ["skillid == 2"]}, )" + run));
    Attack({{"ActStr", "skillid;1:exit;1:skillid;2:exit;1:skillid;-1"}});
    Strike();
    Run("FightFunction.PlayAction(4, '1', 'Anna01', 30, 30, 90, 0, 0, '', true, false, '', false, false, false, '')");
    Frames(2 * Length);
    const auto calls = Calls();
    // The space after the 1 belongs to the search, as it ends the id of the attacker.
    EXPECT_EQ(std::ranges::count_if(calls, [](const auto& call) { return call.starts_with("FightCellOnHit 1 "); }), 2);
    EXPECT_EQ(Ends(calls), 2);
}

TEST_F(Courses, ShowTheOthersBeforeTheNextOne) {
    Attack({{"Shield", "Skill01;1;0;0,0,0;Night"}});
    Strike();
    Frames(10);
    ASSERT_THAT(Calls(), testing::Contains("OnHideOtherPlayer"));
    Attack({});
    Strike();
    // No frame has passed since the strike, so the start of the new action itself must show the
    // others again.
    EXPECT_THAT(Calls(), ElementsAre("OnShowOtherPlayer"));
}

TEST_F(Courses, ShowTheOthersWhenTheAttackerGetsNewDataAndHisPartnerPlaysOn) {
    Attack({{"Shield", "Skill01;1;0;0,0,0;Night"}});
    Run("FightFunction.GroupPlayAction('1:3', '2', 'Anna01', 40, 30, -90, 0, 0, '', true, false, '', '', false, false, "
        "false, '|', '-1')");
    Frames(10);
    ASSERT_THAT(Calls(), ElementsAre("OnHideOtherPlayer", "OnHideOtherPlayer"));
    // Both attackers have hidden the others, as the two calls show. New data for 1 must take back
    // his share at once, while 3 goes on and shows them again at his own end.
    Call(1);
    Frames(1);
    EXPECT_THAT(Calls(), testing::Contains("OnShowOtherPlayer"));
    Frames(Length);
    EXPECT_THAT(Calls(), ElementsAre("HitOver 3", "OnShowOtherPlayer", "OnCastOver 3"));
}

TEST_F(Courses, EndAtHomeWhenTheAttackerCanNotGoOn) {
    Attack({});
    for (int frame = 0; frame < Length; ++frame) {
        Strike();
        Frames(frame);
        // A fighter that has become somebody else has no animator to act with.
        Run("CharacterFunction.Morph(1, 'Anna')");
        // Struck twice on purpose: once before the change and once in the foreign shape, which can
        // not play the action. Either way he has to stand at home after one Length.
        Strike();
        Frames(Length);
        EXPECT_EQ(PlaceOf(1).x, 30) << frame;
        Run("CharacterFunction.Morph(1)");
        Frames(10);
    }
}

TEST_F(Courses, EndWhenTheAttackerGetsAnotherIdAndThenNewData) {
    Strike();
    Frames(5);
    Run("CharacterFunction.ChangeModelId({1}, {5})");
    const auto data = std::make_shared<InitBaseData>(objects.GetObj(5)->InitData());
    // The copied data must carry the new id, so that it goes to the renamed fighter and does not
    // make another one.
    data->ObjId = 5;
    objects.AddObj(data);
    Frames(3);
    EXPECT_EQ(Ends(Calls()), 1);
}

TEST_F(Courses, HaveTimeForALongCharge) {
    Attack({{"ActStr", "skillid;7:exit;1:actiontype;2:exit;1:skillid;-1"}});
    Strike();
    // Charge has its exit set after 4, and 3 * 55 frames are 6.6 s, which leaves time for the
    // charge, the strike and the way home.
    Frames(3 * Length);
    const auto calls = Calls();
    EXPECT_EQ(std::ranges::count(calls, "FightCellOnHit 1 40 30 0.1 0 0"), 1);
    EXPECT_EQ(Ends(calls), 1);
}

// Each case sets up something that an action may wait for in vain, and lists the attackers whose
// end must still be told. The cases run one after another with the same fighters and the same
// script state, so their order matters.
TEST_F(Courses, EndWhateverTheyWaitFor) {
    const auto strike = [this](int by, const std::string& at, bool waits = false) {
        Run("FightFunction.PlayAction(" + std::to_string(by) + ", '" + at + "', 'Anna01', -9999, -9999, 0, 0, 0, '', " +
            "true, false, '', false, false, " + (waits ? "true" : "false") + ", '')");
    };
    // Calls a fighter 5 with a model and a controller of which the cases let one be missing.
    const auto ghost = [this](const std::string& model, const std::string& controller) {
        const auto data = Data(5);
        data->ResPath = model;
        data->ACPath = controller;
        objects.AddObj(data);
    };
    struct Case {
        const char* name;
        Cells cells;
        std::function<void()> act;
        std::vector<std::string> ends;
    };
    const Cells bullet = {{"BulletStr", "Skill01;5"}};
    const Cells quick = {{"ActStr", "skillid;1:exit;1:skillid;-1:exit;1"}, {"Dis", "10"}};
    const std::vector<Case> cases = {
        {"under its own camera, hit by another one",
         {},
         [&] {
             // 3 begins before the row changes, so the camera comes in with the action of 1, who
             // is then hit while it is his turn.
             strike(3, "1");
             Frames(2);
             Attack({{"CamStr", "Skill01;1:Back;2"}});
             strike(1, "2");
         },
         {"1", "3"}},
        {"two in one frame that begin later", {{"Delay", "0.2"}}, [&] { strike(1, "2"), strike(3, "2"); }, {"1", "3"}},
        {"another one beside a group",
         {},
         [&] {
             Run("FightFunction.GroupPlayAction('1:3', '2', 'Anna01', 40, 30, -90, 0, 0, '', true, false, '', '', "
                 "false, false, false, '|', '-1')");
             Frames(5);
             strike(4, "2");
         },
         {"3", "4"}},
        {"at nobody", {}, [&] { strike(1, "9"); }, {"1"}},
        {"at nobody, from state to state", quick, [&] { strike(1, "9"); }, {"1"}},
        {"from beside the target", quick, [&] { strike(1, "2"); }, {"1"}},
        {"from beside the target, told while time stands still",
         quick,
         [&] {
             // The order comes while time stands still, and three frames go by before it may go
             // on; the action must neither be lost nor be taken for finished.
             Run("FightFunction.PauseAction()");
             strike(1, "2");
             Frames(3);
             Run("FightFunction.ResumeAction()");
         },
         {"1"}},
        {"from beside the target, by somebody who is frozen",
         quick,
         [&] {
             objects.GetObj(1)->SetFreezeState(true);
             strike(1, "2");
             Frames(3);
             objects.GetObj(1)->SetFreezeState(false);
         },
         {"1"}},
        {"flinching when it arrives",
         {{"ActStr", "skillid;1:exit;1:skillid;-1:exit;1"}},
         [&] {
             strike(1, "2");
             Frames(6);
             Run("CharacterFunction.AnimatorPlay(1, 1, 'hit')");
         },
         {"1"}},
        {"with a skill that its animator lacks",
         {{"ActStr", "skillid;9:exit;1:skillid;-1"}},
         [&] {
             // No state answers to skillid 9, so the strike can not be reached. Together with the
             // wait in the loop below the action has 220 frames, or 8.8 s, to give up.
             strike(1, "2");
             Frames(2 * Length);
         },
         {"1"}},
        {"with one that its animator only begins",
         {{"ActStr", "skillid;8:exit;1:skillid;-1"}},
         [&] {
             // This skill leads to Chant, which has no way out, so waiting for its exit alone
             // would not end.
             strike(1, "2");
             Frames(2 * Length);
         },
         {"1"}},
        {"walking instead",
         {{"ActStr", "actiontype;1:exit;1:actiontype;20:exit;1:skillid;-1"}},
         [&] {
             strike(1, "2");
             Frames(2 * Length);
         },
         {"1"}},
        {"with one in place",
         {{"IsReady", "0"}, {"ActStr", "skillid;9;inplace;1:exit;1:skillid;-1"}},
         [&] {
             strike(1, "2");
             Frames(2 * Length);
         },
         {"1"}},
        {"at no place, where the scripts do not hear of the hit", {}, [&] { strike(1, "2", true); }, {"1"}},
        {"at no speed",
         {{"GoType", "1"}, {"GoParam", "0"}, {"BackType", "1"}, {"BackParam", "0"}},
         [&] { strike(1, "2"); },
         {"1"}},
        {"with a bullet that can't fly",
         bullet,
         [&] {
             // The bullet can not be made, yet the action waits for reactions, so the hit that
             // would answer it does not come from there.
             Bullet(5, {{"BulletName", "Lost.txt"}});
             strike(1, "2", true);
         },
         {"1"}},
        {"together, with bullets that can't fly",
         bullet,
         [&] {
             Bullet(5, {{"BulletName", "Lost.txt"}});
             Run("FightFunction.GroupPlayAction('1:3', '2:2', 'Anna01', -9999, -9999, 0, 0, 0, '', true, false, '', "
                 "'', "
                 "false, false, true, '|', '-1')");
         },
         {"1"}},
        {"with a bullet that is lost on its way",
         bullet,
         [&] {
             Bullet(5, {{"Speed", "0.1"}});
             strike(1, "2", true);
             // At a speed of 0.1 the bullet is still under way after 0.64 s, when all bullets are
             // cleared and its arrival can no longer happen.
             Frames(16);
             TrackManager::Instance->Clear();
         },
         {"1"}},
        {"broken off before the bullet",
         bullet,
         [&] {
             // Rows stay in the table from case to case, so the cases with bullets set their own
             // first; empty cells bring back the defaults.
             Bullet(5, {});
             strike(1, "2", true);
             Frames(2);
             strike(3, "1");
         },
         {"1", "3"}},
        {"at somebody without a model",
         {},
         [&] {
             ghost("Ghost", "Model/Anna");
             Frames(2);
             Run("function Answers.FightCellOnHit(attacker) FightFunction.CallPlayHit(5, attacker, 0, 0) end "
                 "FightFunction.PlayAction(1, '5', 'Anna01', 40, 30, -90, 0, 0, '', true, false, '', false, false, "
                 "true, '')");
         },
         {"1"}},
        {"by somebody without a model",
         {},
         [&] {
             ghost("Ghost", "Model/Anna");
             strike(5, "2");
         },
         {"5"}},
        {"by somebody without a controller",
         {},
         [&] {
             ghost("Anna", "Model/Ghost");
             strike(5, "2");
         },
         {"5"}},
        {"at somebody whom the hit freezes",
         {},
         [&] {
             // Only OnCastOver thaws 2, so an attacker who waited for the frozen reaction would
             // wait for his own end.
             Run("function Answers.FightCellOnHit(attacker) FightFunction.CallPlayHit(2, attacker, 0, 0) "
                 "CharacterFunction.SetObjFreezeState(2, true) end "
                 "function Answers.OnCastOver() CharacterFunction.SetObjFreezeState(2, false) end "
                 "FightFunction.PlayAction(1, '2', 'Anna01', 40, 30, -90, 0, 0, '', true, false, '', false, false, "
                 "true, '')");
         },
         {"1"}},
        {"at somebody who gets another id",
         {},
         [&] {
             // The id changes right after the hit, so the reaction goes on under 7 while the
             // attacker was told to strike 2.
             Run("function Answers.FightCellOnHit(attacker) FightFunction.CallPlayHit(2, attacker, 0, 0) "
                 "CharacterFunction.ChangeModelId({2}, {7}) end "
                 "FightFunction.PlayAction(1, '2', 'Anna01', 40, 30, -90, 0, 0, '', true, false, '', false, false, "
                 "true, '')");
         },
         {"1"}},
        {"with a bullet at somebody who gets another id",
         bullet,
         [&] {
             Bullet(5, {});
             strike(1, "2", true);
             Run("CharacterFunction.ChangeModelId({2}, {7})");
         },
         {"1"}},
        {"again after a blow on the way home",
         {},
         [&] {
             // The first flag is true here, which ends an action on the way home. 1 can therefore
             // be told to strike again before he has arrived, and his end is expected twice.
             Run("function Answers.FightCellOnHit(by) FightFunction.CallPlayHit(tostring(by) == '3' and 1 or 2, by, 0, "
                 "0) end function At(by, at) FightFunction.PlayAction(by, at, 'Anna01', 40, 30, -90, 0, 0, '', true, "
                 "false, '', true, false, false, '') end At(3, '1')");
             Frames(3);
             Run("At(1, '2')");
             Frames(17);
             strike(1, "2");
         },
         {"1", "1", "3"}},
        {"after a blow, with a long way home",
         {{"BackParam", "1"}},
         [&] {
             Run("function Answers.FightCellOnHit(by) FightFunction.CallPlayHit(tostring(by) == '3' and 1 or 2, by, 0, "
                 "0) end function At(by, x, at) FightFunction.PlayAction(by, at, 'Anna01', x, 30, -90, 0, 0, '', true, "
                 "false, '', false, false, false, '') end At(1, 40, '2') At(3, 30, '1')");
         },
         {"1", "3"}},
        {"with a bullet at somebody who begins an action before it arrives",
         bullet,
         [&] {
             // The bullet is slow enough to be in the air after 14 frames, or 0.56 s, when its
             // target begins to strike on its own.
             Bullet(5, {{"Speed", "1"}});
             strike(1, "2", true);
             Frames(14);
             strike(2, "3");
         },
         {"1", "2"}},
        {"together, with one who goes before his hit is answered",
         {},
         [&] {
             // The answer to the hit of 3 deletes 3 before the hit is played, so the group must
             // count without him.
             Run("function Answers.FightCellOnHit(by) if tostring(by) == '3' then CharacterFunction.DeleteObj(3, 0, 0) "
                 "end FightFunction.CallPlayHit(2, by, 0, 0) end "
                 "FightFunction.GroupPlayAction('1:3', '2:2', 'Anna01', 40, 30, -90, 0, 0, '', true, false, '', '', "
                 "false, false, true, '|', '-1')");
         },
         {"1"}},
        {"at somebody who goes after the camera has come back",
         {},
         [&] {
             // From here on the scripts leave hits unanswered, since no later case sets another
             // answer. The last case relies on that.
             Run("function Answers.FightCellOnHit() end");
             strike(1, "2", true);
             Frames(10);
             cameras->Play("Close", 0, "0;0", false, VirCamType::ONE);
             Frames(Length);
             cameras->PlayeDefaultVirtualCam();
             Frames(2);
             objects.RemoveObj(2);
         },
         {"1"}},
        {"flinching in a strike under its own camera",
         {{"CamStr", "Skill01;1:Back;2"}, {"Shield", "Skill01;1;0;0,0,0;Night"}},
         [&] {
             strike(1, "2", true);
             Frames(10);
             Run("CharacterFunction.AnimatorPlay(1, 1, 'hit')");
         },
         {"1"}},
        {"flinching before its own camera shows",
         {{"CamStr", "Skill01;1:Back;2"}},
         [&] {
             // The camera now comes after 0.8 s, or 20 frames, so the flinch in frame 10 meets a
             // request that is still waiting.
             Table::FightCameraEx.Parse("INT\nId\n1\tClose\t0.8\t\t0;0\t1\t0\n");
             strike(1, "2");
             Frames(10);
             Run("CharacterFunction.AnimatorPlay(1, 1, 'hit')");
         },
         {"1"}},
        {"with new data for the attacker",
         {},
         [&] {
             strike(1, "2");
             Frames(10);
             Call(1);
         },
         {"1"}},
        {"together, with new data for the attacker before his partner goes",
         {},
         [&] {
             Run("FightFunction.GroupPlayAction('1:3', '2', 'Anna01', 40, 30, -90, 0, 0, '', true, false, '', '', "
                 "false, false, false, '|', '-1')");
             Frames(10);
             // The group loses its members in two different ways: 1 is made anew and drops out,
             // and two frames later 3 is removed. One end must remain.
             Call(1);
             Frames(2);
             objects.RemoveObj(3);
         },
         {"1"}},
        {"together, with new data for the attacker before both are skipped",
         {},
         [&] {
             Run("FightFunction.GroupPlayAction('1:3', '2', 'Anna01', 40, 30, -90, 0, 0, '', true, false, '', '', "
                 "false, false, false, '|', '-1')");
             Frames(10);
             Call(1);
             // Skipping tells no end, so the list is empty although 1 had dropped out before.
             for (const char* id : {"1", "3"}) Run(std::string("FightFunction.ClearAllSkillEffect(") + id + ")");
         },
         {}},
        {"together, with an attacker who has become somebody else and a partner who acts anew",
         {},
         [&] {
             // In this shape 1 can not act, so the group rests on 3, who then leaves it for a
             // strike of his own. Two ends are due, and the shape is taken back for the cases that
             // follow.
             Run("CharacterFunction.Morph(1, 'Anna')");
             Run("FightFunction.GroupPlayAction('1:3', '2', 'Anna01', 40, 30, -90, 0, 0, '', true, false, '', '', "
                 "false, false, false, '|', '-1')");
             Frames(10);
             strike(3, "2");
             Frames(Length);
             Run("CharacterFunction.Morph(1)");
         },
         {"1", "3"}},
        {"at somebody who gets another id before the hit",
         {},
         [&] {
             strike(1, "2", true);
             Run("CharacterFunction.ChangeModelId({2}, {7})");
         },
         {"1"}},
        {"at the dead, whom the scripts do not hit",
         {},
         [&] {
             // 2 stays dead after this, which does no harm because it is the last case.
             Run("CharacterFunction.AnimatorPlay(1, 2, 'dead')");
             Frames(3);
             strike(1, "2", true);
         },
         {"1"}},
    };
    for (const auto& [name, cells, act, ends] : cases) {
        // The row has to be there before act begins, since some cases strike at once.
        Attack(cells);
        act();
        Frames(2 * Length);
        // Keeps the ids alone: "OnCastOver " has 11 characters, so "OnCastOver 3" gives "3". The
        // comparison ignores the order but counts repeated ids.
        std::vector<std::string> told;
        for (const std::string& call : Calls())
            if (call.starts_with("OnCastOver ")) told.push_back(call.substr(11));
        EXPECT_THAT(told, testing::UnorderedElementsAreArray(ends)) << name;
        EXPECT_TRUE(cameras->IsDefaultCam()) << name;
        // The guests and the renamed fighters go first, and then 2 and 3 are called again if they
        // are missing. What this tells and logs is dropped, so that the next case starts with
        // empty lists.
        for (const std::uint64_t id : {5, 7}) objects.RemoveObj(id);
        for (const std::uint64_t id : {2, 3})
            if (!objects.GetObj(id)) Call(id);
        Calls();
        log.Take();
    }
}

}  // namespace
