/*
 * Checks how objects are added, shown, renamed, morphed and removed, and what scripts, head boards
 * and fight players see of it. A test adds data directly or runs a script, lets Step drive the
 * ticks, then compares the recorded calls, log lines and nodes with what it expects. Much work
 * only takes effect on a later step, so where Step stands between two expectations is part of what
 * is tested. Two fixtures derived from Stage put their own board or player into a static factory,
 * and take it out again when they end.
 */
#include "client/objects/StateHooks.h"

#include <set>
#include <sstream>

#include "client/tables/Table.h"
#include "client/tables/TableHelper.h"
#include "client/text/ExpressionHelper.h"
#include "tests/client/objects/Stage.h"

using namespace client;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Objects = Stage;

// Adding makes the object findable at once, but it becomes active and reports itself only on the
// next step. Removal likewise hides it from GetObj at once, while the Held count is checked only
// two steps later.
TEST_F(Objects, LoadShowAndTellTheScripts) {
    objects.AddObj(Data(7));
    ObjBaseEx& anna = *objects.GetObj(7);
    EXPECT_EQ(anna.ObjTransform()->Name(), "[Anna](Anna)_7");
    EXPECT_FALSE(anna.IsActive());  // until the next fixed step
    EXPECT_THAT(Calls(), IsEmpty());
    Step();
    EXPECT_TRUE(anna.IsActive());
    EXPECT_THAT(Calls(), ElementsAre("7 stands"));
    EXPECT_TRUE(anna.Animator()->bInit());
    EXPECT_EQ(Part(anna, "Model")->Layer(), GAMELAYER::Number(GAMELAYER::Monster));

    objects.RemoveObj(7);
    EXPECT_EQ(objects.GetObj(7), nullptr);
    Step(2);
    EXPECT_EQ(Held(), 0);
}

// Removes an object at three stages of loading: fully loaded but not yet stepped, waiting for its
// controller, and waiting for its model. None of them may report itself, keep anything held or
// leave a cloned model in the world.
TEST_F(Objects, ThatGoBeforeTheyShowAreNotToldOf) {
    objects.AddObj(Data(1));  // its model is there
    objects.RemoveObj(1);
    // From here on a request stays open until Arrive answers it, which lets the test stop between
    // the controller and the model.
    bundles->isSlow = true;
    objects.AddObj(Data(2));  // waits for its controller
    objects.RemoveObj(2);
    objects.AddObj(Data(3));
    // Two controller requests are open, one from object 2, already removed, and one from object 3,
    // so Arrive is called twice. Only then does object 3 wait for its model.
    bundles->Arrive("Model/Anna.controller");
    bundles->Arrive("Model/Anna.controller");
    objects.RemoveObj(3);  // waits for its model
    bundles->Arrive("Model/Anna.prefab");
    Step(3);
    EXPECT_THAT(Calls(), IsEmpty());
    EXPECT_EQ(Held(), 0);
    EXPECT_EQ(engine::World::Current().Find("Anna(Clone)"), nullptr);
}

// A failed load costs one error line but must not stop the object from standing, or whoever waits
// for that report would wait in vain.
TEST_F(Objects, StandWithoutWhatCannotBeLoaded) {
    auto noController = Data(1), noModel = Data(2);
    // The two paths are completed differently, as the expected lines show: ACPath "Model/Nobody"
    // only gains ".controller", while ResPath "Nobody" becomes "Model/Nobody.prefab".
    noController->ACPath = "Model/Nobody";
    noModel->ResPath = "Nobody";
    objects.AddObj(noController);
    objects.AddObj(noModel);
    Step();
    EXPECT_THAT(Calls(), ElementsAre("1 stands", "2 stands"));
    EXPECT_THAT(Lines(),
                ElementsAre("error MBundleManager.Instace.LoadAsync res == null Model/Nobody.controller, for " +
                                objects.GetObj(1)->ObjTransform()->Name(),
                            "error [Error] OnLoadModel Faild! Path=Model/Nobody.prefab, for " +
                                objects.GetObj(2)->ObjTransform()->Name()));
    EXPECT_EQ(Part(*objects.GetObj(1), "Model")->ChildCount(), 0);
}

TEST_F(Objects, ChangeTheirIds) {
    for (int id : {1, 2, 3, 9}) Make(static_cast<std::uint64_t>(id));
    ObjBaseEx *first = objects.GetObj(1), *third = objects.GetObj(3);
    // The three ids go round in a ring, so the change has to work as one step. Done one by one, 1
    // to 2 would collide with the object that still has 2. The name of the node and the lookup by
    // node must follow the new id.
    objects.ChangeObjId({1, 2, 3}, {2, 3, 1});
    EXPECT_EQ(objects.GetObj(2), first);
    EXPECT_EQ(objects.GetObj(1), third);
    EXPECT_EQ(first->ObjTransform()->Name(), "[Anna](Anna)_2");
    EXPECT_EQ(objects.GetObj(first->ObjTransform()), first);

    const auto node = first->ObjTransform();
    // Object 2 wants the taken id 9 and is destroyed, which empties its node handle without a
    // step. Object 3 has no partner in the shorter list and stays as it is.
    objects.ChangeObjId({2, 3}, {9});  // one has the id and keeps it, and one new id is missing
    EXPECT_FALSE(node);
    EXPECT_EQ(objects.GetObj(2), nullptr);
    EXPECT_EQ(objects.GetObj(9)->GetObjId(), 9);
    EXPECT_NE(objects.GetObj(3), nullptr);
    objects.ChangeObjId({3}, {});
    EXPECT_NE(objects.GetObj(3), nullptr);

    const auto lost = objects.GetObj(3)->ObjTransform();
    ObjBaseEx* const last = objects.GetObj(9);
    // Both ask for 4. The later pair wins, so the object that had 9 gets it and the one that had 3
    // is destroyed.
    objects.ChangeObjId({3, 9}, {4, 4});  // the later one has it
    EXPECT_EQ(objects.GetObj(4), last);
    EXPECT_FALSE(lost);
}

/// A board that makes trouble in the late tick, or runs something.
struct Board : HeadBoard {
    // Boards write into the fixture's list by reference, so their entries can still be read after
    // a board has been removed.
    explicit Board(std::vector<std::string>& calls) : calls(calls) {}
    void InitByBase(float height, engine::Color color) override {
        calls.push_back("made " + engine::ToText(height) + " " + engine::ToText(color.r));
    }
    void RemoveSelf() override { calls.push_back("gone"); }
    void OnMorphed() override { calls.push_back("morphed"); }
    // The single equals sign stores the state that Visible() returns and picks the word to record
    // in one go.
    void SetVisible(bool visible) override { calls.push_back(std::string((isVisible = visible) ? "shown" : "hidden")); }
    bool Visible() const override { return isVisible; }
    float GetHeadHeight() const override { return 1.7f; }
    void ResetHpBar(std::uint64_t now, std::uint64_t max) override { Note("hp", now, max); }
    void ResetSpBar(std::uint64_t now, std::uint64_t max) override { Note("sp", now, max); }
    void ResetEpBar(int now, int max) override { Note("ep", now, max); }
    void ResetBuffList(BuffLists& buffs) override { Note("buffs", buffs.buffList.size(), 0); }
    void SetObjMustType(int type) override { Note("must", type, 0); }
    void SetSkillName(const std::string& name, int ms) override { calls.push_back(name + std::to_string(ms)); }
    void SetBuffEffectIcon(int icon, int ms) override { Note("icon", icon, ms); }
    void SetMissionDesc(const std::string& text, int ms) override { calls.push_back(text + std::to_string(ms)); }
    void ResetRestraintIcon(int type) override { Note("restraint", type, 0); }
    void SetObjTypeIconState(int state) override { Note("role", state, 0); }
    void SetPreDamageValue(int kind, float) override { Note("damage", kind, 0); }
    // Writes entries of the form "hp 30/100". Callers with only one number pass 0 as the second,
    // so two buffs read "buffs 2/0". The auto parameters let it take int, size_t and 64-bit values
    // alike.
    void Note(const char* what, auto a, auto b) {
        calls.push_back(std::string(what) + " " + std::to_string(a) + "/" + std::to_string(b));
    }

    std::vector<std::string>& calls;
    bool isVisible = false;
};

class Boards : public Stage {
protected:
    Boards() {
        // The factory is static and captures this fixture, so it has to be cleared in the
        // destructor. Otherwise a later test would call into a fixture that no longer exists.
        HeadBoard::Make = [this](ObjBaseEx&) { return std::make_shared<Board>(calls); };
    }
    ~Boards() override { HeadBoard::Make = {}; }
    // Empties the list while reading it, so each expectation covers just what happened since the
    // previous one.
    std::vector<std::string> Told() { return std::exchange(calls, {}); }
    std::vector<std::string> calls;
};

TEST_F(Boards, HearOfEachChange) {
    Make(1, OBJ::RETINUE);
    EXPECT_THAT(Told(), ElementsAre("made 0 1"));
    // The board hears of each change within the script call, with no step between. In the last
    // call only entry 1 counts: 2 has a bare number instead of a pair, and no object has id 3, yet
    // neither stops the script.
    Run(R"(CharacterFunction.ChangeSpNowMax(1, 50, 40)
           CharacterFunction.RefreshObjEnergyCount(1, 2, 4)
           CharacterFunction.ChangeBuffList(1, {5, 6}, {1, 1}, {1, 1})
           CharacterFunction.SetSkillName(1, "Slash", 900)
           CharacterFunction.ChangeHpNowMax("None", {[1] = {30, 100}, [2] = 7, [3] = {1, 2}}))");
    EXPECT_THAT(Told(), ElementsAre("sp 50/40", "ep 2/4", "buffs 2/0", "Slash900", "hp 30/100"));
    EXPECT_EQ(objects.GetObj(1)->GetNowHp(), 30);

    Make(4, OBJ::SCENEMODEL);
    EXPECT_THAT(Told(), IsEmpty());  // no board
    objects.RemoveObj(1);
    EXPECT_THAT(Told(), ElementsAre("gone"));
}

/// Runs something in each tick.
struct Player : FightPlayer {
    void Update() override {
        // Takes the work out before running it, so it runs once even if it throws. The local copy
        // also keeps the closure alive when the work deletes the very object this player belongs
        // to.
        if (const auto work = std::exchange(next, {})) work();
    }
    void RemoveSelf() override {}
    void OnAniPlay(const std::string&) override {}
    void HearClipEvents(engine::Node&) override {}
    const std::string& SkipStateName() const override { return skipped; }
    glm::vec3 GetTargetPointPositionDefault(int) const override { return {}; }

    std::function<void()> next;
    std::string skipped;
};

// Gives every object a Player, so that a test can run code in the middle of a tick, where adding,
// removing and renaming are hardest.
class Ticks : public Stage {
protected:
    Ticks() {
        FightPlayer::Make = [](ObjBaseEx&, const std::string&) { return std::make_shared<Player>(); };
    }
    ~Ticks() override { FightPlayer::Make = {}; }
    // The object must already be built, since its action is used without a check. The cast holds
    // because the factory above makes nothing but Player.
    void InTick(std::uint64_t id, std::function<void()> work) {
        static_cast<Player*>(objects.GetObj(id)->Action())->next = std::move(work);
    }
};

// Object 1 deletes itself and its neighbour, creates 5 to 7, deletes 6 and moves 7 before either
// is built, then throws. The tick must survive all of this: object 3 still gets its turn, and the
// exception ends up as a log line.
TEST_F(Ticks, MayMakeAndRemoveObjects) {
    for (std::uint64_t id : {1, 2, 3}) Make(id);
    InTick(1, [this] {
        Run(R"(CharacterFunction.DeleteObj(1, 0, 0)
               CharacterFunction.DeleteObj(2, 0, 0)
               for id = 5, 7 do CharacterFunction.CreateObjAsync(1, "Ben", id, "Anna", 1, "Model/Anna", "", "", "", "", "",
                   "", "", "", "", 1, 2, 0, 0, 0, 0, 0, 1, 1, false, 0, 0, 0, 0, 0, {}, {}, {}, 1, 0, 0) end
               CharacterFunction.DeleteObj(6, 0, 0)
               CharacterFunction.SetPosition(7, 3, 4))");
        EXPECT_EQ(objects.GetObj(5), nullptr);  // comes at the end of the tick
        throw std::runtime_error("a mistake");
    });
    bool hasTicked = false;
    InTick(3, [&] { hasTicked = true; });
    Step();
    EXPECT_TRUE(hasTicked);
    EXPECT_EQ(objects.GetObj(1), nullptr);
    EXPECT_EQ(objects.GetObj(2), nullptr);
    EXPECT_NE(objects.GetObj(5), nullptr);
    EXPECT_EQ(objects.GetObj(6), nullptr);
    // The position was set while 7 was still waiting to be built, and must not be lost. The
    // script's 3 and 4 are x and z; the height stays 0.
    EXPECT_EQ(objects.GetObj(7)->GetPosition(), glm::vec3(3, 0, 4));
    EXPECT_THAT(Lines(), ElementsAre("exception a mistake"));
}

// Ids can clash with objects that are still waiting to be built. First, 1 takes the id of the
// waiting 5 and must remain the object found under it.
TEST_F(Ticks, LeaveNobodyBehindWhoHasNoId) {
    const auto node = Make(1).ObjTransform();
    InTick(1, [this] {
        objects.AddObj(Data(5));
        objects.ChangeObjId({1}, {5});
    });
    Step();
    EXPECT_EQ(objects.GetObj(5), objects.GetObj(node));
    InTick(5, [this] {
        for (const std::uint64_t id : {6, 7}) objects.AddObj(Data(id));
        // Waiting objects are renamed as a chain: 6 becomes 7 while 7 becomes 8. Both must be
        // built under their new ids, with nothing left under 6.
        objects.ChangeObjId({6, 7}, {7, 8});  // before they are built
    });
    Step();
    EXPECT_EQ(objects.GetObj(6), nullptr);
    EXPECT_TRUE(objects.GetObj(7) && objects.GetObj(8));
}

TEST_F(Ticks, ASkippedStateEndsWithoutRest) {
    // The table text has a row of types, a row of names, then the data. InitDictionary comes after
    // Parse so that it works on the new row. "Slash" is thus a known state, and "Jump" below is
    // not.
    Table::FightAniState.Parse("INT\tSTRING\nId\tName\n1\tSlash\n");
    TableHelper::InitDictionary();
    ObjBaseEx& anna = Make(1);
    engine::Animator& animator = *Part(anna, "Model")->Get<engine::Animator>();
    static_cast<Player*>(anna.Action())->skipped = "Slash";
    // Leaving the state that the player names as skipped must not lead to a rest call.
    OnPlayIdel().OnStateExit(animator, {"Slash"}, 0);
    Step();
    EXPECT_THAT(Calls(), IsEmpty());
    // A state that no action knows is not the skipped one either.
    for (const char* skipped : {"Other", ""}) {
        static_cast<Player*>(anna.Action())->skipped = skipped;
        OnPlayIdel().OnStateExit(animator, {"Jump"}, 0);
        Step();
        // Expecting a single entry in both rounds relies on Calls() emptying the record when it is
        // read.
        EXPECT_THAT(Calls(), ElementsAre("1 rests 1"));
    }
}

TEST_F(Objects, FaceAndMove) {
    ObjBaseEx& anna = Make(1);
    EXPECT_NEAR(anna.Direction().x, 1, 1e-5);  // who faces nowhere looks along x
    anna.MoveToPosition({4, 0, 0}, 1, 0.4f);
    EXPECT_EQ(anna.GetPosition(), glm::vec3(4, 0, 0));  // as soon as it jumps
    // A step is a tenth of a second, so two steps are half of the 0.4 second jump, near its top.
    Step(2);
    EXPECT_GT(anna.ObjTransform()->LocalPosition().y, 0.5f);
    anna.SetPosition({2, 0, 0});
    // Setting a position must end the jump. Five steps would be enough for a jump still running to
    // land at x 4.
    Step(5);
    EXPECT_EQ(anna.ObjTransform()->LocalPosition(), glm::vec3(2, 0, 0));
    anna.MoveToPosition({8, 0, 0}, 1, 1);
    anna.MoveToPosition({2, 0, 0}, 1, 0.2f);  // instead
    // Twelve steps are 1.2 seconds, longer than the replaced one-second jump, so it would show at
    // x 8 if it were still running.
    Step(12);
    EXPECT_EQ(anna.ObjTransform()->LocalPosition(), glm::vec3(2, 0, 0));
    // A position that is not a number is ignored and the last one stays.
    anna.SetPosition({NAN, 0, 0});
    EXPECT_EQ(anna.GetPosition(), glm::vec3(2, 0, 0));

    MoveDataEx move;
    // Directions are flat: height is dropped, so straight up leaves nothing and the direction
    // stays zero.
    move.SetDirection({0, 5, 0});
    EXPECT_EQ(move.Direction(), glm::vec3(0));
    move.SetDirection({3, 9, 4});
    // The call before drops the 9 and scales (3, 0, 4) to (0.6, 0, 0.8). This one would give x of
    // about 0.6006, far outside the tolerance, so the check shows that so small a turn is ignored.
    move.SetDirection({0.601f, 0, 0.8f});
    EXPECT_NEAR(move.Direction().x, 0.6f, 1e-6);
    move.IsNoChangeFace = true;
    move.FaceTo({0, 0, 0}, {0, 0, 5});
    EXPECT_NEAR(move.Direction().x, 0.6f, 1e-6);
}

// Adding data under an id in use updates the same object: it reports itself again without a step,
// keeps its model node, takes the new place with height 0 and is no longer frozen.
TEST_F(Objects, TakeNewDataAndKeepTheirModel) {
    ObjBaseEx& anna = Make(1);
    anna.SetFreezeState(true);
    anna.SetPosition({0, 2, 0});
    const auto model = Part(anna, "Model");
    auto data = Data(1);
    data->X = 5, data->Y = 3;
    objects.AddObj(data);
    EXPECT_THAT(Calls(), ElementsAre("1 stands"));
    EXPECT_EQ(Part(anna, "Model"), model);
    EXPECT_EQ(anna.GetPosition(), glm::vec3(5, 0, 0));
    EXPECT_EQ(model->Get<engine::Animator>()->speed, 1);
}

TEST_F(Objects, HideAndComeBackToTheirLayers) {
    ObjBaseEx& anna = Make(1);
    anna.SetObjVisible(false);
    // Hiding twice must not make the hidden layer the one to come back to.
    anna.SetObjVisible(false);
    const auto expectHidden = [&] {
        for (const char* name : {"Model", "Spark"})
            EXPECT_EQ(Part(anna, name)->Layer(), GAMELAYER::Number(GAMELAYER::InvisibleObj));
    };
    expectHidden();
    // A model that arrives while the object is hidden has to be put on the hidden layer too.
    anna.MorphModel("Anna");
    expectHidden();
    anna.SetObjVisible(true);
    // The parts return to different layers, so one layer remembered for the whole object would not
    // do.
    EXPECT_EQ(Part(anna, "Spark")->Layer(), GAMELAYER::EffectMidLayer);
    EXPECT_EQ(Part(anna, "Model")->Layer(), GAMELAYER::Number(GAMELAYER::Monster));
}

TEST_F(Objects, TurnIntoOthersAndBack) {
    AddModel("Ben");
    ObjBaseEx& anna = Make(1);
    anna.SetScale(2, 0);
    Run(R"(CharacterFunction.Morph(1, "Ben"))");
    Step();
    EXPECT_TRUE(anna.ModelData()->IsMorpModel());
    // The morphed model has no controller to take the value. It is kept and reaches the animator
    // once the object has its own model back, as does the scale set before the morph.
    anna.AniPlay("skillid", 8);  // waits
    EXPECT_EQ(Part(anna, "Model")->Get<engine::Animator>()->Controller(), nullptr);
    Run("CharacterFunction.Morph(1, nil)");
    Step();
    const auto model = Part(anna, "Model");
    EXPECT_EQ(model->Get<engine::Animator>()->Integer("skillid"), 8);
    EXPECT_EQ(model->LocalScale().x, 2);
    EXPECT_THAT(Calls(), ElementsAre("1 stands"));
    objects.RemoveObj(1);
    Step(2);
    EXPECT_EQ(Held(), 0);
}

// Morphs twice to the same model while loading is slow, then goes back twice. However many
// requests overlap, there is one report, for its own model, and the freeze set at the start still
// holds.
TEST_F(Objects, StayAsTheyWereHoweverTheyTurn) {
    AddModel("Ben");
    ObjBaseEx& anna = Make(1);
    anna.SetFreezeState(true);
    bundles->isSlow = true;
    Run("CharacterFunction.Morph(1, 'Ben') CharacterFunction.Morph(1, 'Ben')");
    bundles->Arrive("Model/Ben.prefab");
    bundles->Arrive("Model/Ben.prefab");
    Step();
    EXPECT_THAT(Calls(), IsEmpty());  // only its own model is told of
    bundles->isSlow = false;
    Run("CharacterFunction.Morph(1, '') CharacterFunction.Morph(1)");
    Step();
    EXPECT_THAT(Calls(), ElementsAre("1 stands"));
    EXPECT_EQ(Part(anna, "Model")->Get<engine::Animator>()->speed, 0);
}

TEST_F(Objects, GrowInTime) {
    ObjBaseEx& anna = Make(1);
    const auto scale = [&] { return Part(anna, "Model")->LocalScale().x; };
    anna.SetScale(2, 1);
    // Five steps are half of the one-second change from 1 to 2, hence 1.5.
    Step(5);
    EXPECT_NEAR(scale(), 1.5f, 1e-4);
    // An immediate scale does not cancel the running change; it still ends at its target of 2 when
    // its time is up.
    anna.SetScale(1.2f, 0);  // the change goes on from there
    EXPECT_NEAR(scale(), 1.2f, 1e-4);
    Step(6);
    EXPECT_EQ(scale(), 2);
}

// Objects shown in windows live apart from those of the replay: clearing the latter, even before
// anything shows, drops object 1 but leaves preview 100 to stand.
TEST_F(Objects, OfWindowsOutliveTheReplay) {
    const auto window = engine::NewNode("Window");
    // Reserves an id for the window. The script can then fill 100, while 101 has no window and
    // yields no object.
    const std::uint64_t id = objects.CreatePlayerForUI(window);
    EXPECT_EQ(id, 100);
    Run(R"(for id = 100, 101 do CharacterFunction.CreatePlayerForUI("Anna", id, "Anna", 1, "Model/Anna", "", "", "", "", "",
               "", "", "", "", 3, 2, false) end)");
    EXPECT_EQ(objects.GetObjForUI(101), nullptr);  // no window has it
    objects.AddObj(Data(1));
    objects.RemovefAllObj();  // before either shows
    Step();
    EXPECT_THAT(Calls(), ElementsAre("100 stands"));
    const ObjBaseEx& preview = *objects.GetObjForUI(id);
    EXPECT_EQ(preview.ObjTransform()->Parent(), window);
    EXPECT_EQ(objects.GetObj(preview.ObjTransform()), &preview);
    // The script passes 3 before 2, and the preview stands at x 2 and y 3.
    EXPECT_EQ(preview.ObjTransform()->LocalPosition(), glm::vec3(2, 3, 0));
    EXPECT_EQ(preview.GetLayer(), GAMELAYER::Number(GAMELAYER::UI));
    EXPECT_FALSE(Part(preview, "Model")->Get<engine::Collider>()->Enabled());
    objects.GetObjForUI(id)->OnPlayIdle();
    Step();
    // The trailing 0 sets a preview apart; objects of the replay report their rest with 1.
    EXPECT_THAT(Calls(), ElementsAre("100 rests 0"));
}

// The rest call waits for the next step and takes the id valid then, so 1 reports as 9. An object
// removed in the meantime still reports, under its last id.
TEST_F(Objects, RestUnderTheIdThatTheyHaveThen) {
    for (const std::uint64_t id : {1, 2}) Make(id);
    for (const std::uint64_t id : {1, 2}) objects.GetObj(id)->OnPlayIdle();
    objects.ChangeObjId({1}, {9});
    objects.RemoveObj(2);
    Step();
    EXPECT_THAT(Calls(), ElementsAre("9 rests 1", "2 rests 1"));
}

/// A shadow of its own is only for whom the scripts do not create in a tick, or again.
TEST_F(Ticks, ThrowNoShadowOfTheirOwn) {
    const auto create = [this](int id) {
        Run("CharacterFunction.CreateObjAsync(8, 'Anna', " + std::to_string(id) +
            ", 'Anna', 1, 'Model/Anna', '', '', '', '', '', '', '', '', '', 0, 0, 0, 0, 0, 0, 0, true)");
    };
    // The script asks for a shadow with the same true each time. It is granted only to an object
    // created outside a tick under a new id; creation within a tick and creation over an existing
    // object both turn it off.
    create(1);
    EXPECT_TRUE(objects.GetObj(1)->InitData().IsAddShadowBox);
    InTick(1, [&] { create(2); });
    Step();
    EXPECT_FALSE(objects.GetObj(2)->InitData().IsAddShadowBox);
    create(1);
    EXPECT_FALSE(objects.GetObj(1)->InitData().IsAddShadowBox);
}

TEST_F(Objects, AnswerTheScripts) {
    Make(1).SetPosition({3, 5, 4});
    // A found object answers true, then x and z without the height. An unknown id answers false,
    // and a call with a second argument returns no values at all, which select counts as 0.
    Run("Note(CharacterFunction.GetPosition(1)) Note(CharacterFunction.GetPosition(2)) "
        "Note(select('#', CharacterFunction.GetPosition(1, 1)))");
    EXPECT_THAT(Calls(), ElementsAre(testing::StartsWith("true 3 4 1"), "false", "0"));
    // Only the turn about the vertical axis is taken: the 10 does not tilt the object. A turn that
    // is not a number, 0/0 below, changes nothing.
    Run("CharacterFunction.SetRotation(1, 90, 10)");
    EXPECT_NEAR(objects.GetObj(1)->ObjTransform()->LocalEuler().y, 90, 1e-3);
    EXPECT_NEAR(objects.GetObj(1)->ObjTransform()->LocalEuler().x, 0, 1e-3);
    Run("CharacterFunction.SetRotation(1, 0/0)");
    EXPECT_NEAR(objects.GetObj(1)->ObjTransform()->LocalEuler().y, 90, 1e-3);
    Run("CharacterFunction.SaveCharName('Kai')");
    EXPECT_EQ(ExpressionHelper::MyName, "Kai");
}

/// Scripts call them so, misspelt or not.
TEST(CharacterFunctions, AreAllThere) {
    std::set<std::string> given;
    // Only missing names fail here; functions registered beyond the list are fine. Renaming one of
    // those listed breaks the scripts that call it.
    for (const HostFunction& function : CharacterFunction.functions) given.insert(function.name);
    std::istringstream names(
        "SetShadowBox CreateObjAsync CreatePlayerForUI ChangeModelId DeleteObj CallChangeMaterail "
        "ChangeObjMaterial AnimatorPlay SetObjFreezeState PlayAniByPer AnimatorPlayUI PlayUIAniByPer GetPosition "
        "SetPosition SetRotation PauseObjAsyncActon GetPelvisPostion MoveToPosition SetDirection FacetoPos "
        "DoRelive SetScale SetColor SetUIColor RevertShader ChangeHpNowMax ChangeSpNowMax ChangeBuffList "
        "ResetRestraintIcon SetSkillName SetBuffEffectIcon RefreshObjTypeIconState RefreshObjEnergyCount "
        "SetNpcDialog SetPreDamageValue SetNameBoardShowState GetPosUIPos GetBindGuidName SetObjVisible "
        "SetHeadAction Morph SaveCharName LookAtCamera PlayMouth PlayMouthUI PlayFace PlayFaceUI "
        "SetShow3DModelShdow SetUIRoleLight SetUIRoleShadow ");
    for (std::string name; names >> name;) EXPECT_TRUE(given.contains(name)) << name;
}

}  // namespace
