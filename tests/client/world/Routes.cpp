/*
 * Tests how routes are edited, saved and played, and how small scene behaviours react to the loop.
 * Splines holds a BezierSpline in a running loop with its log captured, and Tools adds a folder on
 * disk for the tests that save and load. The route tests change control points, call gen and
 * compare realPoints or places along the way. The scene tests build nodes by hand, step the loop
 * by fixed times and read back positions or calls.
 */
#include <gmock/gmock.h>

#include "client/tracks/BezierData.h"
#include "client/world/BezierSpline.h"
#include "client/world/RoutePanel.h"
#include "client/world/SceneBehaviours.h"
#include "client/world/TrackTools.h"
#include "engine/object/World.h"
#include "engine/render/Camera.h"
#include "engine/render/Display.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/run/Loop.h"
#include "tests/client/core/FolderOfTest.h"
#include "tests/client/core/LogCapture.h"

using namespace client;
using engine::NewNode;
using engine::Node;
using engine::Ref;
using testing::ElementsAre;

namespace {

class Splines : public testing::Test {
protected:
    Splines() { engine::SetLogToConsole(false); }
    // The ASSERT leaves only this helper, so the loop never reads past a shorter list, while the
    // calling test goes on.
    static void ExpectNear(const BezierSpline::Points& a, const BezierSpline::Points& b) {
        ASSERT_EQ(a.size(), b.size());
        for (std::size_t i = 0; i < a.size(); ++i) EXPECT_LT(glm::distance(a[i], b[i]), 1e-4f) << i;
    }

    // Members are made in this order and destroyed in reverse, so the loop exists before the
    // spline's node is made.
    engine::Loop loop;
    LogCapture log;
    Ref<BezierSpline> spline = NewNode("Arc")->Add<BezierSpline>();
};

TEST_F(Splines, AreScaledForTheGame) {
    spline->gen();
    // The default route ends at 20 along z and comes out divided by 20, so its handle at 1 becomes
    // 0.05. The route along x below keeps its numbers.
    ExpectNear(spline->realPoints, {{0, 0, 0}, {0, 0, 0.05f}, {0, 0, 0.95f}, {0, 0, 1}});
    spline->points = {{0, 0, 0}, {1, 0, 0}, {2, 0, 0}, {3, 0, 0}};
    spline->gen();
    ExpectNear(spline->realPoints, spline->points);
}

TEST_F(Splines, KeepTheirShapeWhenTheyAreSplitAndMerged) {
    const BezierSpline::Points arc = {{0, 0, 0}, {2, 3, 4}, {5, 1, 8}, {6, 0, 20}};
    for (const float share : {0.25f, 0.0f, 0.6f}) {
        spline->points = arc;
        spline->modes.assign(2, BezierControlPointMode::Free);
        const glm::vec3 middle = spline->getProgressPoint(0.5f);
        spline->SetPushPoint(share);
        spline->AddCurve(0);
        ASSERT_EQ(spline->ControlPointCount(), 7);
        EXPECT_EQ(spline->modes.size(), 3u);
        // After the cut each part takes half of the progress, so the old middle moves. For a share
        // of 0.25 it lies a third into the second part, at 0.5 + 0.333 / 2 = 0.667; for 0.6 it
        // lies in the first part, at 0.25 / 0.6 = 0.417.
        const float local = (0.5f - share) / (1 - share);
        EXPECT_LT(glm::distance(spline->getProgressPoint(share < 0.5f ? 0.5f + local / 2 : 0.25f / share), middle),
                  1e-4f);
        // Point 3 is the knot that the cut made; taking it out must give back the four points of
        // the arc.
        spline->DelCurve(3);
        ExpectNear(spline->points, arc);
        EXPECT_EQ(spline->modes.size(), 2u);
    }
}

TEST_F(Splines, HandlesHangTogetherAsTheirKnotSays) {
    spline->SetPushPoint(0.5f);
    spline->AddCurve(0);
    spline->SetControlPoint(2, {1, 0, 9});
    // The knot lies at (0, 0, 10), so the handle behind it must land opposite, at (-1, 0, 11).
    EXPECT_EQ(spline->GetControlPoint(4), 2.0f * spline->GetControlPoint(3) - glm::vec3(1, 0, 9));
    spline->SetControlPointMode(3, BezierControlPointMode::Aligned);
    // Aligned handles stay on one line but keep their own lengths, so the length of the far one is
    // taken before the near one moves.
    const float length = glm::distance(spline->GetControlPoint(3), spline->GetControlPoint(4));
    spline->SetControlPoint(2, spline->GetControlPoint(3) + glm::vec3(5, 0, 0));
    EXPECT_LT(glm::distance(spline->GetControlPoint(4), spline->GetControlPoint(3) - glm::vec3(length, 0, 0)), 1e-4f);

    // The ends of a closed route are one knot.
    spline->SetLoop(true);
    EXPECT_EQ(spline->GetControlPoint(6), spline->GetControlPoint(0));
    spline->SetControlPoint(6, {0, 7, 0});
    EXPECT_EQ(spline->GetControlPoint(0), glm::vec3(0, 7, 0));
    // Points 1 and 5 are the handles on both sides of the shared knot; mirrored, they add up to
    // twice the knot, 2 * 7 = 14.
    EXPECT_LT(glm::distance(spline->GetControlPoint(1) + spline->GetControlPoint(5), glm::vec3(0, 14, 0)), 1e-4f);
}

TEST_F(Splines, PartsCanBeCutFiner) {
    spline->SetPushPoint(0.5f);
    spline->AddCurve(0);
    spline->AddPointTime(-1);
    spline->gen();
    EXPECT_EQ(spline->realPoints.size(), 7u);  // a single part cuts nothing
    spline->AddPointTime(0);
    spline->SetPointTime(2, "1", 0);
    spline->SetPointTime(1, "1", 1);
    for (const int part : {0, 1}) spline->SetPointTime(3, "50", part);
    spline->SetPointTime(2, "many", 1);
    spline->SetPointNum("x");
    // GetRealPoint answers in scaled points, so the place on the route is divided by 20 before the
    // two are compared.
    const glm::vec3 before = spline->getProgressPoint(0.5f) / 20.0f;
    spline->gen();
    // Ten cubic parts that share their ends give 3 * 10 + 1 points, in spite of the two texts
    // above that are no numbers.
    EXPECT_EQ(spline->realPoints.size(), 31u);
    EXPECT_LT(glm::distance(spline->GetRealPoint(0.5f), before), 1e-4f);
    spline->SetPointNum("2000000000");
    spline->gen();
    // Two billion is held down to 2000 parts, which give 3 * 2000 + 1 points.
    EXPECT_EQ(spline->realPoints.size(), 6001u);
}

/// Files of authors go into a folder of the test.
class Tools : public Splines {
protected:
    FolderOfTest folder;
};

TEST_F(Tools, SaveWhatTheGameReads) {
    EXPECT_TRUE(spline->Save());
    const auto saved = BezierDataSave::Read(folder.Read("Res/Table/BezierData/Arc.txt"), "");
    EXPECT_EQ(saved.name, "Arc");
    EXPECT_EQ(saved.realPoints, spline->realPoints);
    // A coordinate that is not a number makes the save fail, and the file of the last good save
    // must stay as it was.
    spline->points[1].x = NAN;
    EXPECT_FALSE(spline->Save());
    EXPECT_EQ(BezierDataSave::Read(folder.Read("Res/Table/BezierData/Arc.txt"), "").realPoints, saved.realPoints);

    const auto tool = NewNode("Tool")->Add<RotateTool>();
    tool->target = NewNode("Target");
    tool->target->SetPosition({0, 0, 10});
    // Empties the log, so that the message found next can only come from the save without a name.
    log.Take();
    tool->Save();
    EXPECT_THAT(log.Take(), testing::Contains(testing::HasSubstr("名字不能为空  saveName = null")));
    EXPECT_FALSE(std::filesystem::exists(folder.root / "TarvoEngine"));
    tool->saveName = "Coil";
    tool->speed = 0.5f;
    tool->radius = 2;
    tool->Save();
    EXPECT_EQ(folder.Read("TarvoEngine/ThirdParty/TrackSys/TrackData/Rotate_Coil.txt"),
              "{\"speed\":0.5,\"flyDis\":0.0,\"radius\":2.0,\"speedRotate\":0.0}\n");

    int landed = 0;
    TrackManager::Instance->PlayWithTrackPath({0, 0, 10}, {0, 0, 0}, "", "Rotate_Coil", [&] { ++landed; });
    EXPECT_ANY_THROW(TrackManager::Instance->PlayWithTrackPath({}, {}, "", "Rotate_None", {}));
    // At speed 0.5 the way takes 2 seconds; 21 steps make 2.1, which leaves room for rounding.
    for (int i = 0; i < 21; ++i) loop.Step(0.1f);
    EXPECT_EQ(landed, 1);
}

TEST_F(Tools, ShowAFanAlongTheRouteAsItIs) {
    const auto tool = NewNode("Tool")->Add<BezierViewToolHandle>();
    tool->target = NewNode("Target");
    tool->target->SetPosition({0, 0, 20});
    tool->tSpline = spline;
    tool->num = 3;
    tool->angleRange = 60;
    spline->gen();
    tool->Run();
    loop.Step(0.1f);
    int cubes = 0;
    for (const auto& way : TrackManager::Instance->GetNode().Children()) cubes += way->FindChild("Cube") != nullptr;
    EXPECT_EQ(cubes, 3);
}

TEST_F(Tools, BeginANewRouteOnTheSideThatTheAuthorSees) {
    const auto eye = NewNode("Eye")->Add<engine::Camera>();
    eye->GetNode().SetPosition({30, 0, -40});
    const auto node = NewNode("Panel");
    // The node sleeps until the panel has all its fields, since the panel works with them once it
    // is active.
    node->SetActive(false);
    const auto panel = node->Add<RoutePanel>();
    panel->spline = spline;
    panel->tool = NewNode("Tool")->Add<BezierViewToolHandle>();
    panel->tool->target = NewNode("Target");
    panel->tool->speed = 1;
    panel->routes = {"New"};
    panel->radius = 10;
    node->SetActive(true);
    loop.Step(0.1f);
    ASSERT_EQ(spline->ControlPointCount(), 4);
    for (const glm::vec3& point : spline->points) {
        EXPECT_NEAR(glm::length(point), 10, 0.001f);
        // The camera lies in the direction (30, 0, -40) / 50 = (0.6, 0, -0.8). At radius 10 a
        // product above 9 keeps each point within about 26 degrees of it.
        EXPECT_GT(glm::dot(point, glm::vec3(0.6f, 0, -0.8f)), 9);
    }
}

TEST(SceneBehaviours, AnObjectTellsWhenItIsSeen) {
    engine::Loop loop;
    engine::Display display(loop, {engine::DeviceKind::Null, 64, 36, "Test"});
    NewNode("Camera")->Add<engine::Camera>();
    const auto crate = NewNode("Crate");
    crate->SetLocalPosition({0, 0, 5});
    crate->Add<engine::MeshRenderer>()->mesh = engine::Mesh::Cube();
    crate->Get<engine::MeshRenderer>()->SetSharedMaterial(
        std::make_shared<engine::Material>(engine::Shader::BuiltIn("Unlit")));
    std::vector<bool> told;
    crate->Add<CheckObjIsInCamera>()->callBack = [&](bool isSeen) { told.push_back(isSeen); };
    loop.Step(0.1f);
    EXPECT_THAT(told, ElementsAre(false));
    loop.Step(0.1f);
    // Game time stands still from here on, yet the crate's move behind the camera must still be
    // told. Steps without a change add no call.
    engine::Time().scale = 0;
    for (int i = 0; i < 5; ++i) loop.Step(0.1f);
    EXPECT_THAT(told, ElementsAre(false, true));
    crate->SetLocalPosition({0, 0, -5});
    for (int i = 0; i < 3; ++i) loop.Step(0.1f);
    EXPECT_THAT(told, ElementsAre(false, true, false));
}

TEST(SceneBehaviours, TurnAndMoveTheirNodes) {
    engine::Loop loop;
    const auto ship = NewNode("Ship"), rock = NewNode("Rock");
    ship->SetLocalPosition({2, 0, 0});
    const auto around = NewNode("Around")->Add<RotateAroundTools>();
    around->Target = ship;
    around->Center = rock;
    around->Rotate = 90;
    const auto sign = NewNode("Sign")->Add<MainSceneLookAt>();
    sign->target = ship;
    loop.Step(0.5f);
    // One step turns the ship by the full 90 degrees about the rock, although it lasts only half a
    // second.
    EXPECT_LT(glm::distance(ship->Position(), glm::vec3(0, 0, -2)), 0.001f);
    ship->SetLocalPosition({0, 9, -2});
    around->SetEnabled(false);
    loop.Step(0.1f);
    // The ship is 9 units up, but the sign keeps level and turns only towards its x and z.
    EXPECT_LT(glm::distance(sign->GetNode().Forward(), glm::vec3(0, 0, -1)), 0.001f);

    const auto fix = NewNode("Fix")->Add<PostionFixTargetTool>();
    fix->ParentRoot = ship;
    fix->ChildNode = NewNode("Bow", ship);
    fix->ChildNode->SetLocalPosition({0, 0, 1});
    fix->TargetNode = rock;
    fix->OffsetPostion = {0, 1, 0};
    fix->Fix();
    // The bow, not the ship, must end at the rock's place plus the offset.
    EXPECT_LT(glm::distance(fix->ChildNode->Position(), glm::vec3(0, 1, 0)), 0.001f);
}

}  // namespace
