/*
 * Plays finger events against the fight screen and checks two results: where a unit ends up and
 * which script calls were recorded. The fixture lays a grid of cells on a ground box, and its
 * helpers add units and turn points of the world into points of the screen, so a test can press on
 * a unit, on a cell or beside both. Calls() hands over what was recorded and starts the list
 * afresh, so a bare call to it drops what came before the step under test. The open stage, Prepare
 * or Fight, decides which calls a drag makes.
 */
#include "client/field/FightCellShadow.h"
#include "client/field/RoundFightCamera_N.h"
#include "client/ui/events/DragForwarders.h"
#include "tests/client/input/Touching.h"

using namespace client;
using testing::ElementsAre;
using testing::IsEmpty;
using Kind = engine::InputEvent::Kind;

namespace {

/// Six rows and four columns of cells around the middle, 2 by 2 units each, without a gap.
class FightTouches : public Touching {
protected:
    FightTouches() {
        // The grid is one shared instance, so each test sets it up anew. With these numbers row 3
        // has its middle at x = -6 + 3 * 2 + 1 = 1 and column 2 at z = -4 + 2 * 2 + 1 = 1, which
        // is why a unit at (1, 0, 1) is reported as "3 2".
        FightCellSelectMgr& grid = FightCellSelectMgr::Instance();
        grid.RWidth = grid.CWidth = 2;
        grid.LTBeginPosX = -6;
        grid.LTBeginPosZ = -4;
        grid.MiddleCellWidth = 0;
        for (int row = 0; row < 6; ++row)
            for (int column = 0; column < 4; ++column)
                Box(GAMELAYER::FightCell, grid.GetCellPostion(row, column), {2, 0.01f, 2});
        // The ground reaches 20 units each way while the cells end at x = 6, so a finger at x = 9
        // is beside the cells but still on the ground.
        Box(GAMELAYER::Terrain, {0, -0.5f, 0}, {40, 1, 40});
    }

    /// A thin plate at a height of 2 is all that a finger can grab of it.
    ObjBaseEx& AddUnit(std::uint64_t id, glm::vec3 place) {
        ObjBaseEx& unit = Make(id, OBJ::RETINUE);
        // The colliders that the unit came with would catch the finger too, and the positions
        // expected below rest on the plate alone.
        for (const auto& own : unit.ObjTransform()->GetAllBelow<engine::Collider>()) engine::DestroyNow(own);
        unit.SetPosition(place);
        // As a child of the unit, the plate travels along in a drag, so the unit can be grabbed
        // again at its new place.
        Box(GAMELAYER::ObjPlayer, place + glm::vec3(0, 2, 0), {1, 0, 1}, unit.ObjTransform());
        return unit;
    }
    /// Where a point of the world is on the screen, from its middle.
    glm::vec2 On(glm::vec3 place) const { return glm::vec2(eye->WorldToScreen(place)) - glm::vec2(667, 375); }
};

TEST_F(FightTouches, AGrabbedPointStaysUnderTheFinger) {
    OpenFight(eFightStage::Fight);
    ObjBaseEx& unit = AddUnit(7, {0, 0, 1});
    // In the Fight stage a unit follows the finger only if its id is listed here. The Prepare
    // stage needs no such entry.
    FightCellSelectMgr::Instance().InFightCanDragIds = {7};
    Press(On({0, 2, 1}));
    Calls();
    Move({0, 0});
    // The unit is held 2 above its foot. A line that falls at 45 degrees to the origin is at
    // height 2 where z is -2, so the unit goes there, and 0.3 is its lift during a drag.
    EXPECT_NEAR(glm::distance(unit.GetPosition(), {0, 0.3f, -2}), 0, 1e-3);
    EXPECT_THAT(Calls(), ElementsAre("FightDragModel 0 0.3 -2 7"));
}

TEST_F(FightTouches, WhatIsTouchedDecidesWhoHearsIt) {
    AddUnit(7, {1, 0, 1});
    AddWidget({300, 200}, {100, 100});
    const auto marked = AddWidget({-300, 200}, {100, 100});
    marked->Add<IgnoreClickFightUI>();
    const auto tap = [this](glm::vec2 place) {
        Press(place);
        Release(place);
        return Calls();
    };
    const glm::vec2 unit = On({1, 2, 1}), cell = On({3, 0, -1}), widget(300, 200), ignored(-300, 200);
    EXPECT_THAT(tap(unit), IsEmpty());

    OpenFight(eFightStage::Prepare);
    // The press already picks the unit up, so the release puts it down in its own cell, row 3 and
    // column 2, and the scripts are told although nothing moved.
    EXPECT_THAT(tap(unit), ElementsAre("FightClickBlank 0 0", "SelectTargetInFight 7 1 1", "PrepareChangePos 7 3 2"));
    // No unit is hit, so the id is 0, followed by the x and z of the cell.
    EXPECT_THAT(tap(cell), ElementsAre("FightClickBlank 0 0", "SelectTargetInFight 0 3 -1"));
    EXPECT_THAT(tap(widget), ElementsAre("ClickUIInFight"));
    TarvoSceneManager::Instance().SetFightStage(eFightStage::Fight);
    // The line through the plate at height 2 meets the cells further back, around (1, 0, 3), so
    // that cell is asked about and not the unit's own.
    EXPECT_THAT(tap(unit), ElementsAre("FightClickBlank 0 0", "CheckIsPosHaveObj 1 0 3", "SelectTargetInFight 7 1 1"));
    EXPECT_THAT(tap(widget), ElementsAre("ClickUIInFight"));
    EXPECT_THAT(tap(ignored), IsEmpty());

    // Another camera shows something else.
    cameras->AddCamera("Scene", engine::NewNode("Other")->Add<engine::Camera>(), true);
    EXPECT_THAT(tap(widget), IsEmpty());
}

TEST_F(FightTouches, AUnitThatNobodyPutsDownGoesBackWithTheLastFinger) {
    ObjBaseEx& unit = AddUnit(7, {-1, 0, 1});
    FightCellSelectMgr::Instance().InFightCanDragIds = {7};
    const glm::vec2 aside(300, 300);
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"two fingers leave together",
         [&] {
             // Push only queues the end of finger 0. The frame comes with the next Touch, so both
             // ends arrive in one frame.
             Touch(Kind::TouchBegan, aside, 1);
             Push(Kind::TouchEnded, {0, 0}, 0);
             Touch(Kind::TouchEnded, aside, 1);
         }},
        {"the system takes the second one",
         [&] {
             Touch(Kind::TouchBegan, aside, 1);
             Release({0, 0});
             Touch(Kind::TouchCancelled, aside, 1);
         }},
        {"another camera shows",
         [&] {
             cameras->AddCamera("Skill", engine::NewNode("Other")->Add<engine::Camera>(), true);
             Release({0, 0});
         }},
    };
    for (const auto& [how, end] : ends) {
        OpenFight(eFightStage::Fight);
        Press(On({-1, 2, 1}));
        Move({0, 0});
        // Without this check a unit that never left its place would pass as one that came back.
        EXPECT_NE(unit.GetPosition(), glm::vec3(-1, 0, 1)) << how;
        Calls();
        end();
        EXPECT_EQ(unit.GetPosition(), glm::vec3(-1, 0, 1)) << how;
        EXPECT_THAT(Calls(), testing::Contains("DragCellEnd -1 -1 -1 7")) << how;
    }
}

TEST_F(FightTouches, BeforeAFightUnitsMoveFromCellToCell) {
    OpenFight(eFightStage::Prepare);
    ObjBaseEx& unit = AddUnit(7, {-1, 0, 1});
    Press(On({-1, 2, 1}));
    Calls();
    Move(On({3, 2, -1}));
    EXPECT_NEAR(glm::distance(unit.GetPosition(), {3, 0.3f, -1}), 0, 0.01);
    // The scripts get the point on the cell, not the lifted unit: a cell is 0.01 thick around
    // height 0, so its top is at 0.005.
    EXPECT_THAT(Calls(), ElementsAre("PrepareDragModel 3 0.005 -1 7"));
    Release(On({3, 2, -1}));
    EXPECT_THAT(Calls(), ElementsAre("PrepareChangePos 7 4 1"));

    // Beside the cells it is sent away.
    Press(On(unit.GetPosition() + glm::vec3(0, 2, 0)));
    Move(On({9, 2, 0}));
    Calls();
    Release(On({9, 2, 0}));
    EXPECT_THAT(Calls(), ElementsAre("FightObjOut 7"));
    unit.SetPosition({1, 0, 1});

    // Beside the ground it goes back, and the finger has lost it.
    Press(On({1, 2, 1}));
    Calls();
    // Tilted upwards, the camera has no ground under the finger. The first move sends the unit
    // home and tells it once; the second shows that the finger holds nothing, since another call
    // would appear in the list.
    eye->GetNode().SetRotation(engine::FromEuler({-45, 0, 0}));
    Move({0, 0});
    Move({0, 9});
    EXPECT_EQ(unit.GetPosition(), glm::vec3(1, 0, 1));
    EXPECT_THAT(Calls(), ElementsAre("PrepareChangePos 7 3 2"));
    eye->GetNode().SetRotation(engine::FromEuler({45, 0, 0}));
    Release({0, 9});

    // This list works the opposite way to InFightCanDragIds: it names the units that must stay.
    FightCellSelectMgr::Instance().PrepareFightCanotDragIds = {7};
    Press(On({1, 2, 1}));
    Calls();
    Move({0, 0});
    EXPECT_THAT(Calls(), IsEmpty());
}

TEST_F(FightTouches, ASecondFingerTakesNoUnitOverFromTheFirst) {
    OpenFight(eFightStage::Prepare);
    ObjBaseEx& unit = AddUnit(7, {-1, 0, 1});
    Press(On({-1, 2, 1}));
    Move(On({3, 2, -1}));
    const glm::vec3 place = unit.GetPosition();
    Touch(Kind::TouchBegan, On({9, 2, 0}), 1);
    // The second finger is still down, so the unit waits at x = 3. It is put down when the last
    // finger ends, in the cell below it, row 4 and column 1, and not where that finger is.
    Release(On({3, 2, -1}));
    Calls();
    Touch(Kind::TouchMoved, On({9, 2, 1}), 1);
    EXPECT_EQ(unit.GetPosition(), place);
    Touch(Kind::TouchEnded, On({9, 2, 1}), 1);
    EXPECT_THAT(Calls(), ElementsAre("PrepareChangePos 7 4 1"));
}

TEST_F(FightTouches, AUnitGoesBackWhenTheSystemBreaksTheTouchOff) {
    const glm::vec3 home(-1, 0, 1);
    ObjBaseEx& unit = AddUnit(7, home);
    FightCellSelectMgr::Instance().InFightCanDragIds = {7};
    // Only the beginning is compared, which leaves the row and column open.
    const std::pair<eFightStage, std::string> cases[] = {{eFightStage::Prepare, "PrepareChangePos 7 "},
                                                         {eFightStage::Fight, "DragCellEnd -1 -1 -1 7"}};
    for (const auto& [stage, told] : cases) {
        OpenFight(stage);
        Press(On({-1, 2, 1}));
        Move(On({3, 2, -1}));
        EXPECT_NE(unit.GetPosition(), home);
        Calls();
        Touch(Kind::TouchCancelled, On({3, 2, -1}));
        EXPECT_EQ(unit.GetPosition(), home);
        EXPECT_THAT(Calls(), ElementsAre(testing::StartsWith(told)));
        // A new touch beside the unit must not take up the drag that was broken off.
        Press(On({9, 2, 0}));
        Move(On({9, 2, 1}));
        EXPECT_EQ(unit.GetPosition(), home);
        Release(On({9, 2, 1}));
    }
}

TEST_F(FightTouches, InAFightOnlyWhatTheScriptsAllowMoves) {
    OpenFight(eFightStage::Fight);
    ObjBaseEx& unit = AddUnit(7, {-1, 0, 1});
    AddUnit(8, {1, 0, 1});
    const auto drag = [this](glm::vec3 from, glm::vec3 to) {
        Press(On(from));
        Calls();
        Move(On(to));
        Release(On(to));
        return Calls();
    };
    EXPECT_THAT(drag({-1, 2, 1}, {3, 2, -1}), IsEmpty());
    FightCellSelectMgr::Instance().InFightCanDragIds = {7, 8};
    // Past the last cell, -1 stands for no cell. Unlike a drag that is broken off, this one leaves
    // the unit where it was let go.
    EXPECT_THAT(drag({-1, 2, 1}, {9, 2, -1}), ElementsAre("FightDragModel 9 0.3 -1 7", "DragCellEnd -1 -1 -1 7"));
    EXPECT_NEAR(unit.GetPosition().x, 9, 1e-3);
    unit.SetPosition({-1, 0, 1});

    // Scripts may remove it in any call.
    Run("also = {FightDragModel = function() CharacterFunction.DeleteObj(7, 0, 0) end}");
    // The script deletes unit 7 inside the very call that the drag makes, so no DragCellEnd may
    // follow. The reference to the unit must not be used after this.
    EXPECT_THAT(drag({-1, 2, 1}, {3, 2, -1}), ElementsAre("FightDragModel 3 0.3 -1 7"));
    EXPECT_FALSE(objects.GetObj(7));

    // Scripts may also put a unit into the player's hand.
    touches->UpdateInFightDragModel(9);
    touches->UpdateInFightDragModel(8);
    Move(On({3, 0, -1}));
    EXPECT_THAT(Calls(), IsEmpty());
}

TEST_F(FightTouches, ScriptsFindTheUnitNearestToTheFinger) {
    OpenFight(eFightStage::Fight);
    // The two plates overlap from x = -0.5 to 0.5, so the finger at x = 0.3 is over both and the
    // distance has to decide.
    for (const float x : {-1.0f, 1.0f}) Box(GAMELAYER::FightCellEx, {x, 0, 1}, {3, 0.01f, 3});
    AddUnit(7, {-1, 0, 1});
    AddUnit(8, {1, 0, 1});
    FightCellSelectMgr::Instance().InFightCanDragIds = {7, 8};
    Press(On({0.3f, 0, 0.5f}));
    // From (0.3, 0.5) it is about 1.39 to unit 7 and 0.86 to unit 8, so 8 is taken.
    touches->UpdateInFightDragModel(0);
    Calls();
    Release(On({0.3f, 0, 0.5f}));
    EXPECT_THAT(Calls(), ElementsAre("DragCellEnd 1 0 1 8"));
}

TEST_F(FightTouches, ACardOfTheWindowBringsAUnit) {
    OpenFight(eFightStage::Prepare);
    AddWidget({0, -300}, {100, 100})->Add<Ui2LuaDragBindCellIndex>();
    Press({0, -300});
    Calls();
    Move(On({1, 0, -1}));
    Release(On({1, 0, -1}));
    // The id is 0 while the card is dragged, as there is no unit yet. The release then names row 3
    // and column 1.
    EXPECT_THAT(Calls(), ElementsAre("PrepareDragModel 1 0 -1 0", "PerpareUIClickUp 3 1"));
    Press({0, -300});
    Calls();
    Release(On({9, 0, 0}));
    EXPECT_THAT(Calls(), ElementsAre("PerpareUIClickUp -1 -1"));
}

TEST_F(FightTouches, AFingerBesideUnitsSwingsTheCamera) {
    OpenFight(eFightStage::Fight);
    const auto fight = engine::NewNode("Fight");
    fight->Add<RoundFightCamera>();
    const auto zones = fight->Add<RoundFightCamera_N>();
    zones->cam = eye;
    AddUnit(7, {1, 0, 1});
    AddWidget({300, 200}, {100, 100});
    const auto isTold = [this](glm::vec2 place) {
        Press(place);
        Move(place + glm::vec2(9, 0));
        Release(place + glm::vec2(9, 0));
        const auto calls = Calls();
        return !calls.empty() && calls.back().starts_with("TellLuaFightCameraParam");
    };
    EXPECT_TRUE(isTold(On({-3, 0, -1})));
    EXPECT_FALSE(isTold(On({1, 2, 1})));
    // At height 2 this line of sight is still near z = -1, in front of the plate, which begins at
    // 0.5. The finger thus hits the occupied cell, and that alone keeps the camera still.
    EXPECT_FALSE(isTold(On({1, 0, 1})));
    EXPECT_FALSE(isTold({300, 200}));
    zones->isNoDrag = true;
    EXPECT_FALSE(isTold(On({-3, 0, -1})));
}

}  // namespace
