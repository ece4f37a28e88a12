/*
 * Drives the tools for tracks, mouths, collider outlines and marked nodes as a user would, through
 * their public fields, key presses and taps. The loop is stepped by hand with fixed frame times,
 * so positions and state changes can be compared with exact moments. Results are read from the
 * saved files, the log, the animator or the pixels of a drawn picture. Input and the registered
 * types are shared by the whole program, so the key test resets the input first and lifts its
 * cover at the end.
 */
#include <gmock/gmock.h>

#include <nlohmann/json.hpp>

#include "client/inspector/RuntimeHierarchy.h"
#include "client/tools/checks/DrewBoxColliderEditor.h"
#include "client/tools/checks/LineTool.h"
#include "client/tools/checks/MouthEditor.h"
#include "client/tools/checks/Visual.h"
#include "client/ui/UIRootLua.h"
#include "engine/animate/Animator.h"
#include "engine/audio/AudioSource.h"
#include "engine/gui/Gui.h"
#include "engine/input/Input.h"
#include "engine/object/Template.h"
#include "engine/physics/Collider.h"
#include "tests/client/core/FolderOfTest.h"
#include "tests/client/core/LogCapture.h"
#include "tests/client/resources/TestBundles.h"
#include "tests/engine/gui/Tester.h"
#include "tests/engine/render/Stage.h"

using namespace client;
using engine::NewNode;
using engine::Ref;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

TEST(LineTools, KeepASpeedUnderItsName) {
    engine::SetLogToConsole(false);
    engine::Loop loop;
    const FolderOfTest folder;
    LogCapture log;
    const auto tool = NewNode("Tool")->Add<LineTool>();
    tool->target = NewNode("Target");
    tool->target->SetPosition({10, 0, 0});
    tool->speed = 0.5f;
    tool->Save();
    // An empty name is refused with this one line.
    EXPECT_THAT(log.lines, ElementsAre("error 名字不能为空  saveName = null"));
    tool->saveName = "Arrow";
    tool->Save();
    EXPECT_EQ(folder.Read("TarvoEngine/ThirdParty/TrackSys/TrackData/Line_Arrow.txt"), "{\"speed\":0.5}\n");
    EXPECT_THAT(log.lines, Contains("plain ----Save----"));
    // The path starts with a slash but is still taken below the folder of the test, not from the
    // root of the disk.
    tool->trackDataPath = "/Tracks/";
    tool->Save();
    EXPECT_EQ(folder.Read("Tracks/Line_Arrow.txt"), "{\"speed\":0.5}\n");

    tool->Run();
    // Speed is the share of the way flown in a second: 50 frames of 0.02 make one second, and 0.5
    // of the 10 units puts the cube at 5.
    for (int i = 0; i < 50; ++i) loop.Step(0.02f);
    EXPECT_NEAR(TrackManager::Instance->GetNode().FindChild("Cube")->Position().x, 5, 0.2f);
}

class Mouths : public testing::Test {
protected:
    Mouths() {
        engine::SetLogToConsole(false);
        editor->ani = editor->GetNode().Add<engine::Animator>();
        editor->curAudioSource = editor->GetNode().Add<engine::AudioSource>();
        // Three idle layers push the mouth to index 3, the layer that the checks below ask for.
        const std::string still = R"({"name": "Still", "states": {"Still": {}}}, )";
        // The mouth layer starts at weight 0, so that a later weight of 1 must come from Init. Its
        // states have no transitions, so a change of mouthtype alone does not move the state and
        // the two ways of changing shape can be told apart.
        editor->ani->SetController(engine::AnimatorController::Read(
            engine::Json::parse(
                R"({"parameters": {"mouthtype": 0}, "layers": [)" + still + still + still +
                R"({"name": "mouth", "weight": 0, "states": {"mouthidle": {}, "a": {}, "i": {}, "u": {}}}]})"),
            "Mouth.controller", [](const auto&, auto) { return nullptr; }));
    }
    /// The state of the mouth, and the parameter, each time one of them changes; with the time in milliseconds.
    std::vector<std::string> Watch(int milliseconds) {
        // An entry carries the time at which its frame began. A change that happens 100 ms in is
        // thus listed as 90, after the step from 90 to 100. The first frame is always listed,
        // because last starts empty.
        std::vector<std::string> seen;
        std::string last;
        for (int time = 0; time < milliseconds; time += 10) {
            loop.Step(0.01f);
            std::string now =
                editor->ani->CurrentState(3).name + " " + std::to_string(editor->ani->Integer("mouthtype"));
            if (now != last) seen.push_back(std::to_string(time) + ": " + now);
            last = now;
        }
        return seen;
    }

    engine::Loop loop;
    Ref<MouthEditor> editor = NewNode("Mouth")->Add<MouthEditor>();
};

TEST_F(Mouths, FadeToLongShapesAndSwitchToShortOnes) {
    // The entry without a comma is dropped, which leaves three shapes. After 100 ms the shape of
    // 250 ms arrives as the state a with the parameter untouched. At 350 ms the one of 80 ms
    // arrives only as parameter 103, and at 430 ms the end sets the parameter to 100.
    editor->playData = "100,100|x|250,101|80,103";
    editor->Init();
    EXPECT_EQ(editor->Data.size(), 3u);
    EXPECT_EQ(editor->ani->LayerWeight(3), 1);
    EXPECT_THAT(Watch(500), ElementsAre("0: mouthidle 0", "90: a 0", "340: a 103", "420: a 100"));
    // An index of -1 means that the sequence has run out.
    EXPECT_EQ(editor->CurIndex, -1);

    // The state a and the parameter 100 are left over from the first sequence. A time that is no
    // number counts as zero, so the last entry is kept as a shape instead of being dropped like
    // the x above.
    editor->playData = "120,101|120,101|oops,102";
    editor->Init();
    EXPECT_THAT(Watch(300), ElementsAre("0: a 100", "110: a 101", "230: a 102"));
    // A shape of no time stays.
    EXPECT_EQ(editor->CurIndex, 3);
    LogCapture log;
    editor->playData = "";
    editor->Init();
    EXPECT_THAT(log.lines, ElementsAre("plain 填时间参数"));
    // Empty data is reported and leaves the shapes read before in place.
    EXPECT_EQ(editor->Data.size(), 3u);
}

TEST_F(Mouths, FollowTheKeys) {
    // Empties the shared input first, so that keys from earlier tests are not seen here, and then
    // keeps a reference to it.
    engine::Input& input = engine::Input::Current() = {};
    const auto press = [&](char key) {
        // Down and up get a frame each, so that a second press of the same key counts as a new
        // one.
        for (const auto kind : {engine::InputEvent::Kind::KeyDown, engine::InputEvent::Kind::KeyUp}) {
            input.Push({.kind = kind, .key = engine::Key(key)});
            input.NextFrame();
            loop.Step(0.01f);
        }
    };
    editor->playData = "300,102";
    press('a');
    EXPECT_EQ(editor->ani->CurrentState(3).name, "i");
    press('b');
    // Two presses of b take the speed from 1 to 0.25, and one of c brings it back to 0.5, a factor
    // of two for each press.
    press('b');
    EXPECT_EQ(editor->ani->speed, 0.25f);
    press('c');
    EXPECT_EQ(editor->ani->speed, 0.5f);
    // The cover claims the keys, so c must not reach the editor while it is set.
    input.SetCover({.takesKeys = true});
    press('c');
    EXPECT_EQ(editor->ani->speed, 0.5f) << "typed into something over the game";
    input.SetCover({});
}

TEST_F(Stage, OutlinesTheCollidersOfOpenWindows) {
    engine::SetLogToConsole(false);
    // The templates below name BoxCollider in their text, which needs the type to be registered
    // before they are read.
    engine::RegisterPhysicsTypes(engine::Types::All());
    const auto bundles = NewNode("Bundles")->Add<TestBundles>();
    const auto root = NewNode("UIRootLua")->Add<UIRootLua>();
    root->list = {NewNode("Layer", root->GetNode())};
    bundles->assets["Bag"] = engine::ReadTemplate(R"({"name": "Bag", "children": [
        {"name": "Button", "position": [100, 50, 0], "components": [
            {"BoxCollider": {"size": [80, 40, 0], "center": [10, 0, 0]}}]},
        {"name": "Hidden", "active": false, "components": [{"BoxCollider": {"size": [20, 20, 0]}}]}]})",
                                                  "Bag", {});
    // The same template under a second name gives a second window, shown 100 higher and then made
    // inactive.
    bundles->assets["Low"] = bundles->assets["Bag"];
    root->ShowUiByType(0, "Bag", 0, 0, 0, 0, 0, 0, 1);
    root->ShowUiByType(0, "Low", 0, 100, 0, 0, 0, 0, 1);
    root->GetUIFrame("Low")->UI->SetActive(false);

    const auto editor = camera->GetNode().Add<DrewBoxColliderEditor>();
    // From the left to the right edge, and from the lower to the upper one.
    const std::vector<std::pair<glm::ivec2, bool>> places{{{70, 50}, true},  {{150, 50}, true},  {{110, 30}, true},
                                                          {{110, 70}, true}, {{110, 50}, false}, {{100, 10}, false},
                                                          {{90, 50}, false}, {{110, 130}, false}};
    const auto isGreen = [](const engine::Picture& picture, glm::ivec2 place) {
        // A line on the border between two pixels may take either.
        for (const int x : {-1, 0, 1})
            for (const int y : {-1, 0, 1})
                if (picture.At(place.x + x, place.y + y) == engine::ByteColor(0, 255, 0)) return true;
        return false;
    };
    const engine::Picture shown = Draw();
    // One of four colliders is left: the Hidden one is inactive in both windows, and the button of
    // Low goes with its window.
    EXPECT_EQ(editor->colliders.size(), 1u);
    for (const auto& [place, expected] : places)
        EXPECT_EQ(isGreen(shown, place), expected) << place.x << " " << place.y;
    editor->SetEnabled(false);
    EXPECT_FALSE(isGreen(Draw(), places[0].first));
}

TEST(Visuals, MarkTheNodeThatIsSelectedInTheInspector) {
    engine::Loop loop;
    engine::Display display(loop, {engine::DeviceKind::Headless, 1280, 720, "Test"});
    const engine::Gui gui(loop);
    GuiTester tester(loop);
    engine::Input::Current().RunIn(loop);
    const auto camera = NewNode("camera")->Add<engine::Camera>();
    camera->GetNode().SetPosition({0, 0, -20});
    camera->clear = engine::Camera::Clear::Color;
    camera->background = {0, 0, 0, 1};
    camera->orthographic = true;
    // Half the height is 36 units, and 720 pixels give 360 to that half, hence ten pixels to a
    // unit.
    camera->orthographicSize = 36;
    for (const float x : {0, 40}) {
        // The cast to int gives the name "mark 0", which is tapped below; a float would be written
        // with six decimals.
        const auto mark = NewNode("mark " + std::to_string(int(x)))->Add<Visual>();
        mark->DontChangeThis = 10;
        mark->GetNode().SetPosition({x, 0, 0});
        mark->GetNode().SetLocalScale(glm::vec3(3));
    }
    const auto inspector = NewNode("inspector")->Add<RuntimeHierarchy>();
    tester.Step();
    inspector->ShowWindows();
    tester.Step(2);
    tester.Tap("►  Scene : Untitled");
    tester.Tap("mark 0");
    // The selection has to outlast this tap, since the picture is taken only afterwards.
    tester.Tap("Hide");
    tester.Step();

    // Ten pixels to a unit, around the middle.
    const engine::Picture picture = display.LastFrame();
    const auto isLight = [&](int x, int y) { return std::abs(picture.At(640 + x, 360 + y).r - 128) < 3; };
    // The mark ends between 72 and 78 pixels to the side and between 47 and 53 up and down. At 400
    // pixels lies the middle of the mark at x 40, which stays dark because it is not selected.
    for (const auto& [x, y, expected] : {std::tuple(0, 0, true),
                                         {72, 0, true},
                                         {0, 47, true},
                                         {-72, -47, true},
                                         {78, 0, false},
                                         {0, 53, false},
                                         {400, 0, false}})
        EXPECT_EQ(isLight(x, y), expected) << x << " " << y;
}

}  // namespace
