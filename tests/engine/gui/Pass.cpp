/*
 * Checks how the gui takes its place in a frame: ImGui draws over the finished picture, hears the
 * input, and keeps touches on its windows from the game. Step sets what is drawn, runs one frame
 * and returns its picture; input.Play scripts events frame by frame, and Push adds a single one. A
 * second fixture adds a simulated plugin that asks questions and the PlatformBox that shows them,
 * and follows a question from the request to the answer. Input events count from the bottom of the
 * screen and ImGui from the top, so points are turned over by the height of 180.
 */
#include <gmock/gmock.h>
#include <imgui_internal.h>

#include <set>

#include "engine/gui/Gui.h"
#include "engine/gui/PlatformBox.h"
#include "engine/input/Input.h"
#include "engine/object/Node.h"
#include "engine/platform/SimulatedPlugin.h"
#include "engine/render/Display.h"
#include "engine/render/Picture.h"
#include "engine/render/Texture.h"
#include "engine/run/Loop.h"

using namespace engine;
using testing::ElementsAre;

namespace {

std::function<void()> show;

class Shown : public Component {
protected:
    void OnGui() override { show(); }

private:
    BOOST_DESCRIBE_CLASS(Shown, (Component), (), (), ())
};

class GuiPass : public testing::Test {
protected:
    GuiPass() : display(loop, {DeviceKind::Headless, 320, 180, "Test"}), gui(loop) {
        input.RunIn(loop);
        NewNode("shown")->Add<Shown>();
    }
    Picture Step(std::function<void()> action) {
        show = std::move(action);
        loop.Step();
        return display.LastFrame();
    }
    // Green above 100 tells white text and shapes from the black ground, and a count of pixels
    // does not depend on where they are.
    static int Lit(const Picture& picture) {
        return static_cast<int>(
            std::count_if(picture.pixels.begin(), picture.pixels.end(), [](ByteColor c) { return c.g > 100; }));
    }
    Loop loop;
    Display display;
    Input& input = Input::Current();
    Gui gui;
};

TEST_F(GuiPass, DrawsOverThePictureFromTheTopLeft) {
    const Picture picture = Step([&] {
        ImDrawList& list = *ImGui::GetForegroundDrawList();
        list.AddRectFilled({10, 20}, {50, 40}, IM_COL32(255, 128, 0, 255));
        // An alpha of 51 is a fifth, so four fifths of the orange stay: 204 and 102, with 51 of
        // blue. The far edges of a rectangle are not part of it, which is why (29, 40) is still
        // black.
        list.AddRectFilled({30, 20}, {50, 40}, IM_COL32(0, 0, 255, 51));
        list.PushClipRect({100, 0}, {110, 10});
        list.AddRectFilled({90, 0}, {200, 100}, IM_COL32_WHITE);
        list.PopClipRect();
        // The texture has no owner but this call, so gui.Image has to keep it until the frame is
        // drawn.
        list.AddImage(gui.Image(std::make_shared<Texture>(Picture(1, 1, {1, 2, 3}))), {200, 0}, {210, 10});
    });
    const auto at = [&](int x, int fromTop) { return picture.At(x, 179 - fromTop); };
    EXPECT_EQ(at(10, 20), ByteColor(255, 128, 0));
    EXPECT_EQ(at(29, 39), ByteColor(255, 128, 0));
    EXPECT_EQ(at(30, 39), ByteColor(204, 102, 51));
    EXPECT_EQ(at(9, 20), ByteColor(0, 0, 0));
    EXPECT_EQ(at(29, 40), ByteColor(0, 0, 0));
    EXPECT_EQ(at(100, 9), ByteColor(255, 255, 255));
    EXPECT_EQ(at(110, 9), ByteColor(0, 0, 0));
    EXPECT_EQ(at(100, 10), ByteColor(0, 0, 0));
    EXPECT_EQ(at(205, 5), ByteColor(1, 2, 3));
}

TEST_F(GuiPass, ShowsNewCharactersFromTheSecondFrameOn) {
    const auto write = [&](const std::string& text) {
        return [this, text] { ImGui::GetForegroundDrawList()->AddText({5, 5}, IM_COL32_WHITE, gui.Text(text)); };
    };
    // The same text is drawn twice. The first frame can only show a poor substitute; in the second
    // the real character lights more than twice as many pixels.
    const int unknown = Lit(Step(write("龍")));
    const int dragon = Lit(Step(write("龍")));
    EXPECT_GT(dragon, 2 * unknown);
    const ImFont& font = *ImGui::GetIO().Fonts->Fonts[0];
    // This lookup gives null for a character the font lacks instead of a substitute, so it proves
    // that the glyph is really there.
    for (const ImWchar character : {u'▼', u'►', u'✓', u'龍', u'A'})
        EXPECT_TRUE(font.FindGlyphNoFallback(character)) << character;
}

TEST_F(GuiPass, HearsThePointerAndTheKeys) {
    std::string typed(20, '\0');
    std::vector<std::string> heard;
    const auto window = [&] {
        ImGui::SetNextWindowPos({0, 0});
        ImGui::SetNextWindowSize({320, 180});
        ImGui::Begin("window", nullptr, ImGuiWindowFlags_NoDecoration);
        ImGui::SetCursorPos({100, 50});
        if (ImGui::Button("press", {50, 20})) heard.push_back("press");
        ImGui::SetCursorPos({100, 100});
        // The flag makes the field report only when Return is pressed. The buffer has 20
        // characters, mostly zeros, so c_str() cuts the text at its end.
        if (ImGui::InputText("text", typed.data(), 20, ImGuiInputTextFlags_EnterReturnsTrue))
            heard.push_back(typed.c_str());
        ImGui::End();
    };
    using Kind = InputEvent::Kind;
    const auto tap = [](float x, float fromTop) {
        const glm::vec2 point(x, 180 - fromTop);
        return std::vector<InputEvent>{{.kind = Kind::Hover, .position = point},
                                       {.kind = Kind::TouchBegan, .position = point},
                                       {.kind = Kind::TouchEnded, .position = point}};
    };
    // ImGui finds what is under the pointer among the windows it already knows, so the window is
    // drawn once before the first tap.
    Step(window);
    input.Play({tap(110, 60),
                {},
                tap(110, 110),
                {},
                {{.kind = Kind::Text, .text = "好a"}},
                {{.kind = Kind::KeyDown, .key = Key::Return}, {.kind = Kind::KeyUp, .key = Key::Return}}});
    // A whole tap arrives in one frame, and ImGui must still see the press and the release. Ten
    // frames leave some to spare after the six that are played.
    for (int i = 0; i < 10; ++i) Step(window);
    EXPECT_THAT(heard, ElementsAre("press", "好a"));
}

TEST_F(GuiPass, CoversTheGameWhereItsWindowsAre) {
    const auto window = [&] {
        ImGui::SetNextWindowPos({0, 0});
        ImGui::SetNextWindowSize({100, 50});
        ImGui::Begin("window");
        ImGui::End();
    };
    Step(window);
    using Kind = InputEvent::Kind;
    // Finger 1 is 10 below the top and on the window, finger 2 is 80 below it and clear of it.
    // All() knows both; the game gets only the second.
    input.Play({{{.kind = Kind::TouchBegan, .finger = 1, .position = {50, 170}},
                 {.kind = Kind::TouchBegan, .finger = 2, .position = {50, 100}}}});
    Step(window);
    EXPECT_EQ(input.All().Touches().size(), 2u);
    ASSERT_EQ(input.Touches().size(), 1u);
    EXPECT_EQ(input.Touches()[0].finger, 2);
    input.Play({{{.kind = Kind::TouchEnded, .finger = 1}, {.kind = Kind::TouchEnded, .finger = 2}}});
    Step([] {});
}

class PlatformBoxes : public GuiPass {
protected:
    using Kind = InputEvent::Kind;
    PlatformBoxes() : GuiPass() {
        auto own = std::make_unique<SimulatedPlugin>(R"({
            "functions": {"exit": {"title": "离开 Leave?", "choices": {"Yes": {}, "No": {}}}},
            "permissions": {"CAMERA": "ask", "MICROPHONE": "ask"}})");
        // The pointer is taken before the move, which leaves own empty. It stays good until the
        // destructor puts another plugin in place.
        plugin = own.get();
        Plugin::SetCurrent(std::move(own));
        NewNode("box")->Add<PlatformBox>();
    }
    ~PlatformBoxes() override { Plugin::SetCurrent(std::make_unique<SimulatedPlugin>()); }

    void Play(std::vector<InputEvent> events) {
        input.Play({std::move(events)});
        // The events belong to the first of these frames; the others give the box time to open or
        // close.
        for (int i = 0; i < 4; ++i) Step([] {});
    }
    void Tap(glm::vec2 point) {
        Play({{.kind = Kind::Hover, .position = point},
              {.kind = Kind::TouchBegan, .position = point},
              {.kind = Kind::TouchEnded, .position = point}});
    }
    /// The place of the box, from the bottom left of the screen.
    static Rect Place() {
        // Null until the box has been opened once, so Place may only be called after a question
        // was shown. For a box 60 from the top and 40 high the lower edge is 180 - 60 - 40 = 80.
        const ImGuiWindow* box = ImGui::FindWindowByName("Platform");
        return {box->Pos.x, 180 - box->Pos.y - box->Size.y, box->Size.x, box->Size.y};
    }
    SimulatedPlugin* plugin;
};

TEST_F(PlatformBoxes, KeepTheGameFromHearingTheAnswer) {
    std::vector<InputEvent> heard;
    show = [&] { heard.insert(heard.end(), input.Events().begin(), input.Events().end()); };
    plugin->RequestPermission("CAMERA");
    for (int i = 0; i < 4; ++i) loop.Step();
    Play({{.kind = Kind::KeyDown, .key = Key('a')}, {.kind = Kind::Text, .text = "a"}});
    Tap({5, 5});
    EXPECT_TRUE(plugin->IsAsking());
    const Rect box = Place();
    // Half the width and 12 above the lower edge is on the lowest answer. The tap at (5, 5) before
    // it missed the box and left the question open.
    Tap({box.x + box.width / 2, box.y + 12});
    EXPECT_FALSE(plugin->IsAsking());
    EXPECT_FALSE(plugin->HasPermission("CAMERA")) << "the last answer is the lowest";
    EXPECT_THAT(heard, testing::Each(testing::Field(&InputEvent::kind, Kind::Hover)));
    Tap({5, 5});
    EXPECT_EQ(input.All().Touches().size(), input.Touches().size());
}

TEST_F(PlatformBoxes, GoWithWhateverHasAsked) {
    plugin->RequestPermission("CAMERA");
    for (int i = 0; i < 4; ++i) Step([] {});
    plugin->CloseQuestions();
    for (int i = 0; i < 2; ++i) Step([] {});
    // Only the beginning of a touch, so the finger is still down when the touches are counted, in
    // the middle of the screen. The Tap below lifts it again.
    input.Push({.kind = Kind::TouchBegan, .position = {160, 90}});
    Step([] {});
    EXPECT_EQ(input.Touches().size(), 1u);
    Tap({160, 90});
}

TEST_F(PlatformBoxes, LeaveTheFingerThatAskedAlone) {
    for (const float height : {60.0f, 90.0f, 120.0f}) {
        Tap({160, height});
        plugin->Call(PluginCall::DoSdk, "exit");
        for (int i = 0; i < 4; ++i) Step([] {});
        // The box must not open under the point that was touched last, or a second tap there would
        // answer a question nobody has read. The heights put that point below, on and above the
        // middle.
        EXPECT_FALSE(Place().Contains({160, height})) << height;
        Tap({160, height});
        EXPECT_TRUE(plugin->IsAsking()) << height;
        // Answers the question, so that the next round asks a new one.
        plugin->Decide(0);
        Step([] {});
    }
}

TEST_F(PlatformBoxes, OpenWhereTheyStay) {
    std::set<float> places;
    plugin->RequestPermission("CAMERA");
    for (int i = 0; i < 6; ++i) {
        Step([] {});
        const ImGuiWindow* box = ImGui::FindWindowByName("Platform");
        // ImGui keeps a new window hidden while it measures it, and those frames do not count. One
        // single height means that the box did appear and never jumped.
        if (box && !box->Hidden) places.insert(box->Pos.y);
    }
    EXPECT_EQ(places.size(), 1u);
    plugin->Decide(0);
}

TEST_F(PlatformBoxes, HearTheBackKey) {
    const auto press = [&] {
        Play({{.kind = Kind::KeyDown, .key = Key::Escape}, {.kind = Kind::KeyUp, .key = Key::Escape}});
    };
    press();
    // Asserted, because front() on an empty list of questions is undefined.
    ASSERT_TRUE(plugin->IsAsking());
    EXPECT_EQ(plugin->Questions().front().title, "离开 Leave?");
    press();
    EXPECT_FALSE(plugin->IsAsking());
    // In the game, too, it first ends what is typed.
    input.SetTextInput(true);
    for (int i = 0; i < 2; ++i) Step([] {});
    input.SetTextInput(false);
    press();
    EXPECT_FALSE(plugin->IsAsking());
    // It belongs to whatever has the keyboard.
    std::string typed(20, '\0');
    const auto field = [&] {
        ImGui::SetKeyboardFocusHere();
        ImGui::InputText("text", typed.data(), 20);
    };
    // The field needs a few frames to get the keyboard. Only then does Escape belong to it and
    // open no question.
    for (int i = 0; i < 3; ++i) Step(field);
    input.Push({.kind = Kind::KeyDown, .key = Key::Escape});
    Step(field);
    EXPECT_FALSE(plugin->IsAsking());
}

TEST_F(GuiPass, GoesOnAfterAComponentThatThrewInsideAWindow) {
    Step([] {
        ImGui::Begin("broken");
        // Neither the child nor the window is ended, so the gui has to close both after the
        // exception. The next frame then shows the full 10 by 10 square, 100 pixels.
        ImGui::BeginChild("inner");
        throw std::runtime_error("broken");
    });
    EXPECT_GT(Lit(Step([] { ImGui::GetForegroundDrawList()->AddRectFilled({0, 0}, {10, 10}, IM_COL32_WHITE); })), 99);
}

}  // namespace
