/*
 * Drives the world map controls in a simulated scene and checks both what the nodes do and what
 * the scripts are told. A base fixture sets up a camera and Lua functions that note their calls;
 * further fixtures put a globe, a bent flat map or a sea with routes on top of it. Touches are
 * pushed as input events, and a frame of the loop carries them to the controls. Calls() and
 * Lines() hand out what has gathered and empty it, so a test discards old entries before the step
 * it wants to judge.
 */
#include <gmock/gmock.h>

#include "client/boards/FollowConstraint.h"
#include "client/camera/CameraManager.h"
#include "client/scenes/GameLogic.h"
#include "client/ui/binding/LuaBindData.h"
#include "client/ui/binding/LuaBindManager.h"
#include "client/world/BendControllerRadial.h"
#include "client/world/Boat.h"
#include "client/world/MapCamera.h"
#include "client/world/Registration.h"
#include "client/world/SailLogic.h"
#include "client/world/SceneBehaviours.h"
#include "client/world/ScriptFunctions.h"
#include "client/world/WordMapLogic.h"
#include "client/world/WorldMapCellClick.h"
#include "client/world/WorldMapInit.h"
#include "client/world/WorldMapSphereControl.h"
#include "engine/input/Input.h"
#include "engine/math/Space.h"
#include "engine/render/Renderer.h"
#include "engine/text/SceneText.h"
#include "engine/widget/WidgetEventDelegate.h"
#include "engine/widget/WidgetTweens.h"
#include "tests/client/objects/Stage.h"

using namespace client;
using engine::NewNode;
using engine::Node;
using engine::Ref;
using testing::ElementsAre;
using testing::IsEmpty;
using Kind = engine::InputEvent::Kind;

namespace {

// Distance from the middle of the earth to its surface. With the camera 4.6 units from the middle,
// the nearest ground is 4.6 - 4.3046 = 0.2954 away.
constexpr float Radius = 4.3046f;

/// A camera before the globe, and scripts that note what they hear.
class Maps : public Stage {
protected:
    // Runs the widget clicks in the late pass of a frame, at the place of the panels, so that
    // tests need no call of their own for them.
    struct Clicks : engine::Component {
        static constexpr engine::LatePlace LateOrder = engine::LatePlace::Panels;
        void OnLate() override { engine::WidgetEventDelegate::RunClicks(); }
    };

    Maps() {
        RegisterWorldMap(engine::Types::All());
        Register(*manager->Lua(), WorldMapFunctions);
        // Note keeps a name and its arguments as one entry of Calls(). Tap rounds its coordinates
        // to whole tenths, 0.26 to 3, so that tiny float errors do not change the expected text.
        Run(R"(MainStory, Voyage = {}, {}
               for _, name in ipairs {"PosDataInit", "ChapterMainData", "PointBindInit"} do
                   MainStory[name] = function(text) Note(name, text) end
               end
               function Voyage.Tap(index, x, y) Note("tap", index, math.floor(x * 10 + 0.5), math.floor(y * 10 + 0.5)) end)");
        NewNode("Clicks")->Add<Clicks>();
        cameras->AddCamera("Scene", eye, true);
        // The ground is less than 0.3 units before the camera and the shown icons are half as far,
        // so the near plane has to be closer than both.
        eye->nearPlane = 0.05f;
        eye->GetNode().SetPosition({0, 0, -4.6f});
        logic->Add<GameLogic>();
        GameLogic::Instance = logic->Get<GameLogic>();
        // Setting up may leave log lines and script calls; both are dropped so that a test counts
        // only its own.
        log.Take();
        Calls();
    }
    // The pointer is static and would outlast the fixture, so the next test could meet a camera of
    // this one.
    ~Maps() override { CameraManager::UICamera = nullptr; }

    // The place is relative to the parent, so whatever hangs on the earth turns with it.
    static Ref<Node> Child(Ref<Node> parent, const std::string& name, glm::vec3 place) {
        const auto node = NewNode(name, parent);
        node->SetLocalPosition(place);
        return node;
    }
    // The collider gives a ray something to hit. The index comes back as the first argument of
    // Voyage.Tap and tells which cell was meant.
    static void AddCell(Ref<Node> node, std::string_view layer, int index, glm::vec3 size) {
        node->SetLayer(GAMELAYER::Number(layer));
        node->Add<engine::BoxCollider>()->size = size;
        const auto cell = node->Add<WorldMapCellClick>();
        cell->Index = index;
        cell->FuncName = "Voyage.Tap";
    }
    /// From the middle of the screen.
    void Touch(Kind kind, glm::vec2 place) {
        // Tests count pixels from the middle, while events count from a corner, half of 1334 by
        // 750 away. The frame that follows lets the controls see each event before the next one is
        // pushed.
        engine::Input::Current().Push({.kind = kind, .position = place + glm::vec2(667, 375)});
        loop.Step(0.05f);
    }
    void Tap(glm::vec2 place) {
        Touch(Kind::TouchBegan, place);
        Touch(Kind::TouchEnded, place);
    }
    // Stands for a window: a flat collider on the UI layer is all that is needed to catch a touch.
    void AddWidget(glm::vec2 size) const {
        const auto widget = NewNode("Widget", root->list[0]);
        widget->SetLayer(GAMELAYER::Number(GAMELAYER::UI));
        widget->Add<engine::BoxCollider>()->size = {size, 0};
    }

    Ref<CameraManager> cameras = NewNode("Cameras")->Add<CameraManager>();
    Ref<engine::Camera> eye = NewNode("Eye")->Add<engine::Camera>();
    Ref<Node> logic = NewNode("GameLogic");
};

class Globe : public Maps {
protected:
    // The node is inactive while the control gets its fields and is switched on last, so the
    // control starts with earth, points and icons in place.
    Globe() {
        earth->SetLayer(GAMELAYER::Number(GAMELAYER::Default));
        earth->Add<engine::SphereCollider>()->radius = Radius;
        // The cell lies where the earth faces the camera and is only 0.02 wide, so a tap in the
        // middle hits it and one 300 pixels beside it does not.
        AddCell(Child(earth, "Near", {0, 0, -Radius}), GAMELAYER::Terrain, 1, glm::vec3(0.02f));
        const auto node = NewNode("Globe");
        node->SetActive(false);
        globe = node->Add<WorldMapSphereControl>();
        globe->earth = earth;
        globe->tempRoot = NewNode("Turn");
        globe->btnPoints = NewNode("Points", earth);
        // Three kinds of names for the number reader: one that ends in a whole number, one whose
        // 1.5 is refused, and one without digits.
        Child(globe->btnPoints, "ButtonPt7", {1, 2.5f, -3});
        Child(globe->btnPoints, "Pt1.5", {0, 0, 0});
        Child(globe->btnPoints, "NextPt", {0, 0, 0});
        // The real icon hangs on the earth and turns with it. The shown one has the same name but
        // stands outside, so the control has to put it in place.
        globe->realIconPos = NewNode("Icons", earth);
        Child(globe->realIconPos, "Icon", {0, 0, -Radius});
        globe->FakeIconPos = NewNode("Shown");
        Child(globe->FakeIconPos, "Icon", {0, 0, 0});
        node->SetActive(true);
    }
    // Gives the ground under a pixel in the earth's own coordinates, which stay the same for the
    // same spot however the earth is turned. A miss gives (0, 0, 0), which is no point of the
    // surface.
    glm::vec3 UnderFinger(glm::vec2 place) const {
        const auto point = WorldMapCellClick::PointAt(place + glm::vec2(667, 375), GAMELAYER::Default);
        return point ? earth->ToLocal(*point) : glm::vec3(0);
    }

    Ref<Node> earth = NewNode("Earth");
    Ref<WorldMapSphereControl> globe;
};

TEST_F(Globe, TellsTheScriptsWhereItsPointsAre) {
    Step();
    // An entry is a number, x, y and z, closed by a bar. The three children yield two entries and
    // a single log line.
    EXPECT_THAT(Calls(), ElementsAre("PosDataInit 7,1,2.5,-3|0,0,0,0|"));
    EXPECT_THAT(Lines(), ElementsAre(testing::HasSubstr("getnum Error str:1.5")));
    // Half the way to the camera, on the line of sight.
    EXPECT_NEAR(globe->FakeIconPos->Child(0)->Position().z, -4.6f + (4.6f - Radius) / 2, 0.001f);
}

TEST_F(Globe, StaysUnderTheFinger) {
    Step(4);
    Touch(Kind::TouchBegan, {0, 0});
    const glm::vec3 held = UnderFinger({0, 0});
    for (const float x : {40.0f, 120.0f, 200.0f}) Touch(Kind::TouchMoved, {x, 0});
    EXPECT_LT(glm::distance(UnderFinger({200, 0}), held), 0.01f);
    // Two misses would both read (0, 0, 0) and pass for the same spot, so the turn itself is
    // checked as well.
    EXPECT_GT(engine::AngleBetween(earth->Rotation(), glm::quat(1, 0, 0, 0)), 1);

    // Scripts that want to turn it meanwhile wait for the release.
    for (int i = 0; i < 3; ++i) {
        globe->SetDirection({-3.5f, 0, -2.5f});
        Step();
    }
    EXPECT_LT(glm::distance(UnderFinger({200, 0}), held), 0.01f);

    // Beside the globe there is nothing to hold.
    const glm::quat before = earth->Rotation();
    // From 40 units away the globe is small on the screen and (600, 300) lies beside it. The
    // finger is still down, yet this move must leave the rotation alone.
    eye->GetNode().SetPosition({0, 0, -40});
    Touch(Kind::TouchMoved, {600, 300});
    EXPECT_LT(engine::AngleBetween(earth->Rotation(), before), 0.1f);
}

TEST_F(Globe, HasItsIconsBeforeTheirPlacesInEveryFrame) {
    // Pixels between the real icon and the shown one. Depth is left out, because the shown one
    // lies nearer to the camera on the same line of sight.
    const auto lag = [&] {
        const auto onScreen = [&](const Ref<Node>& icons) {
            return glm::vec2(eye->WorldToScreen(icons->Child(0)->Position()));
        };
        return glm::distance(onScreen(globe->realIconPos), onScreen(globe->FakeIconPos));
    };
    Step(4);
    Touch(Kind::TouchBegan, {0, 0});
    for (const float x : {40.0f, 120.0f, 200.0f}) {
        Touch(Kind::TouchMoved, {x, 0});
        EXPECT_LT(lag(), 0.1f) << x;
    }
    Touch(Kind::TouchEnded, {200, 0});
    // The finger is up and now the camera moves instead. Icons placed before the camera has taken
    // its step would trail it by a frame, which is why every frame is measured.
    cameras->SetCurCameraPosition({0.3f, 0, -6}, "Scene", 0.2f);
    for (int i = 0; i < 5; ++i) {
        Step();
        EXPECT_LT(lag(), 0.1f) << i;
    }
}

TEST_F(Globe, HearsNothingThatBeginsOnAWindow) {
    AddWidget({100, 100});
    Step(4);
    Calls();
    // Where a touch begins decides. The finger leaves the window on its way to x = 200, and still
    // it neither turns the globe nor counts as a tap.
    Touch(Kind::TouchBegan, {0, 0});
    Touch(Kind::TouchMoved, {200, 0});
    Touch(Kind::TouchEnded, {200, 0});
    EXPECT_EQ(earth->Rotation(), glm::quat(1, 0, 0, 0));
    EXPECT_THAT(Calls(), IsEmpty());
}

TEST_F(Globe, IsHeldByNoFingerWhileItIsHidden) {
    Step(4);
    Touch(Kind::TouchBegan, {0, 0});
    Touch(Kind::TouchMoved, {100, 0});
    const float held = engine::ToEuler(earth->Rotation()).y;
    // The release and a new touch both come while the control is hidden. If it kept its old hold
    // at x = 100, the move to -299 would drag the globe along by 399 pixels.
    globe->GetNode().SetActive(false);
    Touch(Kind::TouchEnded, {100, 0});
    Touch(Kind::TouchBegan, {-300, 0});
    globe->GetNode().SetActive(true);
    Touch(Kind::TouchMoved, {-299, 0});
    EXPECT_NEAR(engine::ToEuler(earth->Rotation()).y, held, 0.01f);

    // A direction set while the control is hidden is still carried out: atan(0.5 / 4.27) = 6.68
    // degrees.
    globe->GetNode().SetActive(false);
    globe->SetDirection({0.5f, 0, -4.27f});
    Step(10);
    EXPECT_NEAR(engine::ToEuler(earth->Rotation()).y, 6.68f, 0.05f);
}

TEST_F(Globe, TellsOfTheCellUnderATap) {
    Step(4);
    Calls();
    Tap({0, 0});
    EXPECT_THAT(Calls(), ElementsAre("tap 1 0 0"));
    Tap({300, 0});
    EXPECT_THAT(Calls(), IsEmpty());
    // On the other side of the world.
    AddCell(Child(earth, "Far", {0, 0, Radius}), GAMELAYER::Terrain, 2, {9, 9, 0.1f});
    // The far cell is 9 units wide, so it is not its size that keeps the tap from it: the globe
    // stands in between.
    Tap({300, 0});
    EXPECT_THAT(Calls(), IsEmpty());
    Touch(Kind::TouchBegan, {0, 0});
    Touch(Kind::TouchCancelled, {0, 0});
    EXPECT_THAT(Calls(), IsEmpty()) << "a cancelled touch is no tap";
    // The switch for moving shuts off taps too, even on the cell that answered before.
    globe->isOpenMove = false;
    Tap({0, 0});
    EXPECT_THAT(Calls(), IsEmpty());
}

TEST_F(Globe, TurnsToAPlaceAsFarAsItMay) {
    Step();
    // The turn about y is the angle of the place from the front, held within 15 degrees to each
    // side. An x of 0.5 gives atan(0.5 / 4.27) = 6.68 and its mirror 360 - 6.68 = 353.32. The
    // place (3.5, 0, -2.5) would need 54 degrees and stops at 15, as does the one right behind.
    const struct {
        glm::vec3 place;
        float y;
    } cases[] = {{{0.5f, 0, -4.27f}, 6.68f},
                 {{-0.5f, 0, -4.27f}, 353.32f},
                 {{3.5f, 0, -2.5f}, 15},
                 {{-3.5f, 0, -2.5f}, 345},
                 {{0, 0, 4}, 15}};
    for (const auto& test : cases) {
        // The globe is not set back between the cases, so the results also show that angles count
        // from the rest position and not from the last turn.
        globe->SetDirection(test.place);
        Step(10);
        EXPECT_NEAR(engine::ToEuler(earth->Rotation()).y, test.y, 0.05f) << test.place.x;
        EXPECT_NEAR(engine::ToEuler(earth->Rotation()).x, 358.94f, 0.05f) << test.place.x;
    }
}

TEST_F(Globe, TurnsToWhatScriptsBind) {
    const auto cell = NewNode("Look")->Add<LuaBindCell>();
    cell->PropertyName = "WorldMapPos";
    cell->luaValuePath = "Look";
    cell->CreateBind("Voyage");
    Step();
    Lines();
    // Ten frames let the turn come to its end before the angle is read.
    const auto look = [&](const std::string& place) {
        LuaBindManager::SetChanges({{cell->GetBindId(), place}});
        Step(10);
        return engine::ToEuler(earth->Rotation()).y;
    };
    EXPECT_NEAR(look("0.5,0,-4.27"), 6.68f, 0.05f);
    // An empty text and the origin name no direction; both are passed over without a log line.
    EXPECT_NEAR(look(""), 6.68f, 0.05f);
    EXPECT_NEAR(look("0,0,0"), 6.68f, 0.05f);
    EXPECT_THAT(Lines(), IsEmpty());
    // With two fields instead of three the whole text is refused and logged. Had its -0.5 been
    // used, the angle would now be 353.32.
    EXPECT_NEAR(look("-0.5,0"), 6.68f, 0.05f);
    EXPECT_THAT(Lines(), testing::Contains(testing::HasSubstr("has no field 3")));
}

TEST_F(Maps, TellTheScriptsHowTheirPartsAreBound) {
    const auto map = NewNode("Map");
    const auto bind = [](Ref<Node> parent, const std::string& name, const std::string& path) {
        NewNode(name, parent)->Add<LuaBindCell>()->luaValuePath = path;
    };
    const auto paths = NewNode("Path1", map), points = NewNode("Point", map);
    bind(paths, "Chapter1", "DB_ShowPath/1");
    // This node has no LuaBindCell and so no path; it gets no entry in the text for the scripts.
    NewNode("Loose", paths);
    bind(points, "ButtonPt4", "DB_ShowPoint/4");
    NewNode("Init")->Add<WorldMapInit>()->worldObj = map;
    Step();
    // The value after the comma matches the end of the bound path, 1 for DB_ShowPath/1. A path is
    // listed under its whole node name, a point only under its number.
    EXPECT_THAT(Calls(), ElementsAre("ChapterMainData Chapter1,1|", "PointBindInit 4,4|"));
    EXPECT_EQ(Lines().size(), 1u);
}

TEST_F(Maps, ALabelFindsTheFirstFigureOfTheScene) {
    const auto label = NewNode("Label", root->list[0]);
    const auto constraint = label->Add<FollowConstraint>();
    label->Add<MainSceneModelTalk>();
    Step();
    // The camera is set at once, but there is nothing to follow yet. The label keeps looking, so a
    // figure that comes later is found in the next frame.
    EXPECT_FALSE(constraint->target);
    EXPECT_EQ(constraint->uiCamera, root->GetUICamara());
    const auto place = NewNode("CP", Make(1000).ObjTransform());
    Step();
    EXPECT_EQ(constraint->target, place);
}

/// A flat map that is bent from 10 units on.
class Chart : public Maps {
protected:
    Chart() {
        const auto node = NewNode("Map");
        node->SetActive(false);
        bend = node->Add<BendControllerRadial>();
        bend->m_flatMargin = 10;
        map = node->Add<MapCamera>();
        map->bendController = bend;
        map->btnPoints = NewNode("BTNPoints");
        map->TargetTrans = NewNode("Target");
        // On the ground the button is sqrt(30 * 30 + 40 * 40) = 50 units away, 40 of them beyond
        // the flat margin. The heights expected in the tests rest on this.
        button = Child(map->btnPoints, "ButtonPt3", {30, 5, 40});
        renderer = button->Add<engine::MeshRenderer>();
        NewNode("Text", NewNode("Board", button))->Add<engine::SceneText>();
        node->SetActive(true);
    }
    Ref<BendControllerRadial> bend;
    Ref<MapCamera> map;
    Ref<Node> button;
    Ref<engine::MeshRenderer> renderer;
};

TEST_F(Chart, ButtonsSinkFadeAndShrinkWithTheGround) {
    Step();
    // The scripts hear 2.5, half of the button's height, and the sinking below starts from there
    // too.
    EXPECT_THAT(Calls(), ElementsAre("PosDataInit 3,30,2.5,40|"));
    // The drop is 40 * 40 * curvature / 100000, here 16, and 2.5 - 16 = -13.5. That deep, the
    // button has faded out and its board is switched off.
    bend->m_curvature = 1000;
    map->PlaceBTN();
    EXPECT_LT(glm::distance(button->Position(), glm::vec3(30, -13.5f, 40)), 0.001f);
    EXPECT_EQ(renderer->Block().GetFloat("_Alpha"), 0);
    EXPECT_FALSE(button->FindChild("Board")->Active());

    // The drop is now 1600 * 296.875 / 100000 = 4.75, which leads to 2.5 - 4.75 = -2.25. It counts
    // from the resting height and not from the last call, so placing may be repeated freely.
    bend->m_curvature = 296.875f;
    map->PlaceBTN();
    EXPECT_NEAR(button->Position().y, -2.25f, 0.001f);
    EXPECT_NEAR(renderer->Block().GetFloat("_Alpha"), 0.5f, 0.001f);
    EXPECT_FLOAT_EQ(button->LocalScale().x, 0.8f);
    EXPECT_TRUE(button->FindChild("Board")->Active());

    // A scale of nought leaves the button at the height it had.
    bend->m_scale = {0, 0, 0};
    map->PlaceBTN();
    EXPECT_NEAR(button->Position().y, -2.25f, 0.001f);
}

TEST_F(Chart, FollowsItsTargetAndHearsOneTap) {
    const auto flat = NewNode("Logic")->Add<WordMapLogic>();
    flat->TargetTrans = map->TargetTrans;
    const auto tween = map->TargetTrans->Add<engine::WidgetTweenPosition>();
    tween->duration = 0.3f;
    // The tween waits switched off; it is SetDirection that has to start it.
    tween->SetEnabled(false);
    AddCell(Child(nullptr, "Port", {0, 0, 1}), GAMELAYER::Default, 5, glm::vec3(1));
    Step();
    Calls();
    flat->SetDirection({2, 0, 3});
    EXPECT_TRUE(map->isSetBtn);
    Step(6);
    EXPECT_EQ(map->TargetTrans->LocalPosition(), glm::vec3(2, 0, 3));
    Tap({0, 0});
    // The map camera and the flat logic are both in the scene, and still the cell is called just
    // once.
    EXPECT_THAT(Calls(), ElementsAre("tap 5 0 0"));
    Run("EngineFunction.SendWorlDMapMove(false)");
    EXPECT_FALSE(map->isOpenMove);
}

/// Two cities that lie 0.6 apart, and a route of half that length.
class Sailing : public Maps {
protected:
    Sailing() {
        // Commands count the cities from 1. The second and third share a place, so the ways from
        // the first to either are equally long.
        for (const char* name : {"There", "Also"})
            bundles->AddText("Table/BezierData/" + std::string(name) + ".txt", R"({"realPoints": [{"z": -1},
                {"x": 0.1, "z": -1}, {"x": 0.2, "z": -1}, {"x": 0.3, "z": -1}]})");
        // This route ends where it begins, so there is no span to lay between two cities.
        bundles->AddText("Table/BezierData/Round.txt", R"({"realPoints": [{"z": -1}, {"x": 1}, {"x": 2}, {"z": -1}]})");
        AddTemplate("UI2/Sail/Line.prefab", R"({"name": "Dot"})");
        const auto earth = NewNode("Earth");
        sea = NewNode("Sea")->Add<SailLogic>();
        sea->Line = NewNode("Line", earth);
        sea->DottedLine = NewNode("Markers", earth);
        sea->Citytrans = NewNode("Cities", earth);
        for (const float x : {0.0f, 0.6f, 0.6f}) Child(sea->Citytrans, "City", {x, 0, -4});
        sea->Boat = NewNode("Boats", earth);
        boat = NewNode("Boat", sea->Boat)->Add<Boat>();
        Step();
        Lines();
    }
    // The command is put between single quotes in Lua code and must hold none itself.
    void Send(const std::string& function, const std::string& command) {
        Run("EngineFunction." + function + "('" + command + "')");
    }
    int Markers() const { return sea->DottedLine->ChildCount(); }
    std::vector<glm::vec3> Places() const {
        std::vector<glm::vec3> places;
        for (const auto& marker : sea->DottedLine->Children()) places.push_back(marker->Position());
        return places;
    }

    Ref<SailLogic> sea;
    Ref<Boat> boat;
};

TEST_F(Sailing, MarkersCreepToTheNextOnesPlaceInASecond) {
    Send("SendSailLine", "1,2,There");
    // The lines below read the first and the last marker, so a wrong count has to end the test
    // here.
    ASSERT_EQ(Markers(), 29);
    const std::vector<glm::vec3> before = Places();
    for (const glm::vec3& place : before) EXPECT_NEAR(glm::length(place), Radius, 0.001f);
    Step(10);
    const std::vector<glm::vec3> after = Places();
    // Each marker has come to where the next one stood, and the last has gone back to the first
    // place. The set of places stays the same, so the line seems to flow without end.
    for (std::size_t i = 0; i + 1 < after.size(); ++i) EXPECT_LT(glm::distance(after[i], before[i + 1]), 0.001f) << i;
    EXPECT_LT(glm::distance(after.back(), before[0]), 0.001f);

    // Hidden, they rest until the next command.
    sea->GetNode().SetActive(false);
    sea->GetNode().SetActive(true);
    Step(5);
    EXPECT_EQ(Places(), after);
    // The same command goes on; without routes all markers are gone.
    Send("SendSailLine", "1,2,There");
    EXPECT_LT(glm::distance(Places()[0], after[0]), 0.01f);
    Send("SendSailLine", "1,2,There|1,3,Also");
    // Both routes have the same points and equally distant cities, hence twice 29.
    EXPECT_EQ(Markers(), 58);
    Send("SendSailLine", "");
    // Counted before and after a frame: markers of the emptied line must not be among the new
    // ones, nor may any vanish late.
    Send("SendSailLine", "1,2,There");
    EXPECT_EQ(Markers(), 29);
    Step();
    EXPECT_EQ(Markers(), 29);
    EXPECT_THAT(Lines(), IsEmpty());
}

TEST_F(Sailing, BoatsGoWhereACommandSaysAndNoFurther) {
    // The fourth field is the progress along the route. A value below 0 is held at the start,
    // which is the first city.
    Send("SendBoat", "1|2|There|-1|0");
    Step();
    EXPECT_LT(glm::distance(boat->GetNode().Position(), glm::vec3(0, 0, -4)), 0.001f) << "before the start";
    Send("SendBoat", "1|2|There|0.5|0");
    Step();
    // Halfway along the curve x is (0 + 3 * 0.1 + 3 * 0.2 + 0.3) / 8 = 0.15. The boat stays 4
    // units from the middle of the earth, as the first city does, so the direction (0.15, 0, -1)
    // is stretched to that length.
    const glm::vec3 middle = glm::normalize(glm::vec3(0.15f, 0, -1)) * 4.0f;
    EXPECT_LT(glm::distance(boat->GetNode().Position(), middle), 0.001f);

    // Nothing of a command counts when a part of it is wrong; a route whose ends meet leads nowhere.
    for (const char* wrong : {"1|2|There|x|0", "1|9|There|1|0", "1|2|There|1|7", "Move|x", "SetMove|0|1",
                              "1|2|Round|1|0", "2|3|Missing|1|0"}) {
        Send("SendBoat", wrong);
        Step();
        EXPECT_LT(glm::distance(boat->GetNode().Position(), middle), 0.001f) << wrong;
        // The log was last emptied in the fixture, so the first round also shows that the two good
        // commands above wrote nothing.
        EXPECT_EQ(Lines().size(), 1u) << wrong;
    }
    Send("SendSailLine", "1,2,Round");
    EXPECT_EQ(Markers(), 0);
}

TEST_F(Sailing, AVoyageFromACityToItselfSpoilsNoOther) {
    // Both voyages use the same route. From a city to itself the distance is nought, and nothing
    // derived from it may stay with the route for the next voyage.
    Send("SendBoat", "1|1|There|0.5|0");
    EXPECT_EQ(Lines().size(), 1u);
    Send("SendBoat", "1|2|There|0.5|0");
    Step();
    EXPECT_LT(glm::distance(boat->GetNode().Position(), glm::normalize(glm::vec3(0.15f, 0, -1)) * 4.0f), 0.001f);
    Send("SendSailLine", "1,2,There");
    EXPECT_EQ(Markers(), 29);

    // On another route it lies elsewhere, with the same progress.
    bundles->AddText("Table/BezierData/High.txt", R"({"realPoints": [{"z": -1}, {"x": 0.1, "y": 1, "z": -1},
        {"x": 0.2, "y": 1, "z": -1}, {"x": 0.3, "z": -1}]})");
    // Only the route differs, so an unchanged progress must not keep the boat where it is. The
    // middle (0.15, 0.75, -1), stretched to 4 units, has a height of about 2.4.
    Send("SendBoat", "1|2|High|0.5|0");
    Step();
    EXPECT_GT(boat->GetNode().Position().y, 1);
    Send("SendSailLine", "1,2,High");
    // The route sets off along (0.1, 1), some 84 degrees upwards; looking back adds 180, which
    // makes 264.
    EXPECT_NEAR(engine::ToEuler(sea->DottedLine->Child(0)->Rotation()).z, 265, 5) << "it looks back, down the slope";
    EXPECT_THAT(Lines(), IsEmpty());
}

// Angles run from the first direction to the second, so a quarter turn down is 270 and not 90. A
// zero vector has no direction and yields 360.
TEST(SailingAngle, CountsAgainstTheClock) {
    for (const auto& [to, angle] : std::vector<std::pair<glm::vec3, float>>{
             {{-1, 0, 0}, 180}, {{0, 1, 0}, 90}, {{0, -1, 0}, 270}, {{0, 0, 0}, 360}})
        EXPECT_FLOAT_EQ(SailLogic::GetAngle({1, 0, 0}, to), angle);
}

}  // namespace
