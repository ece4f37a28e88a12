/*
 * Tries the controls the way a player meets them: where they are laid out, what touches and keys
 * do to them, how they scroll and what they draw. A Shown component calls the global show whenever
 * the gui is drawn; a test puts its controls there, moves the frames on through the tester and
 * checks places or its own variables. The controls are called anew for each drawing, so what has
 * to last, such as a text, a scroll position or the place of a window, lives in the test and is
 * passed in again.
 */
#include "engine/gui/Controls.h"

#include <gmock/gmock.h>

#include "engine/gui/Gui.h"
#include "engine/object/Node.h"
#include "engine/render/Display.h"
#include "tests/engine/gui/Tester.h"
#include "tests/engine/input/ScreenKeyboard.h"

using namespace engine;
using testing::ElementsAre;

namespace {

// Must be set before the first frame, as calling an empty std::function throws.
std::function<void(const Component&)> show;

class Shown : public Component {
protected:
    void OnGui() override { show(*this); }

private:
    BOOST_DESCRIBE_CLASS(Shown, (Component), (), (), ())
};

class Controls : public testing::Test {
protected:
    // The loop is declared first because display, gui and tester are built on it. The tests count
    // on the size of 400 by 300.
    Controls() : display(loop, {DeviceKind::Headless, 400, 300, "Test"}), gui(loop), tester(loop) {
        input.RunIn(loop);
        NewNode("shown")->Add<Shown>();
    }
    // The lambda in show may refer to local variables of the test body, which has returned by now,
    // so it is dropped before the gui and the loop are destroyed.
    ~Controls() override { show = nullptr; }
    /// Draws a window over the whole screen from now on.
    void Window(std::function<void()> content) {
        show = [content = std::move(content)](const Component&) {
            gui::Window(1, {0, 0, 400, 300}, "", gui::Skin().window, false, content);
        };
        // These frames let a test read places and touch controls right after the call.
        tester.Step(3);
    }
    // Zero controls after the one with this text is that control itself.
    Rect PlaceOf(const std::string& text) const { return tester.After(text, 0).place; }

    Loop loop;
    Display display;
    Input& input = Input::Current();
    Gui gui;
    GuiTester tester;
};

TEST_F(Controls, ShareWhatTheirRowLeaves) {
    Window([] {
        {
            // A row lasts as long as its object, so the braces decide where it ends. The last row
            // and its column have no braces and end with the lambda, the column first.
            const gui::Row row;
            gui::Label("label", {.width = 84});
            gui::Button("a", {.minWidth = 50});
            gui::Button("b", {.minWidth = 100});
        }
        {
            const gui::Row row;
            // Takes all the width that is left and so pushes the button against the right margin.
            gui::FlexibleSpace();
            gui::Button("c", {.width = 60});
        }
        const gui::Row row;
        gui::Label("list", {.width = 80});
        const gui::Column column;
        gui::Choices(0, {"d", "e"}, gui::Skin().toggle);
    });
    // The window has 384 between its margins, and 4 lie between two controls: 142 are shared.
    EXPECT_EQ(PlaceOf("a").x, 8 + 84 + 4);
    // The label has a fixed width and takes no part in the sharing: 384 - 2 * 4 - 84 - 50 - 100 =
    // 142, or 71 for each button on top of its minimum.
    EXPECT_EQ(PlaceOf("a").width, 50 + 71);
    EXPECT_EQ(PlaceOf("b").width, 100 + 71);
    EXPECT_EQ(PlaceOf("c").x + 60, 400 - 8);
    EXPECT_EQ(PlaceOf("c").y, PlaceOf("a").y + PlaceOf("a").height + 4);
    EXPECT_EQ(PlaceOf("e").width, 384 - 80 - 4);
}

TEST_F(Controls, GiveWayInANarrowRow) {
    Window([] {
        const gui::Row row;
        // Both long texts would like more than the row has. They have to shrink, though not down
        // to their minimum, until the label at the end still fits inside the margin at 392.
        gui::Label(std::string(60, 'x'), {.minWidth = 200});
        gui::Button(std::string(60, 'y'), {.minWidth = 100});
        gui::Label("end");
    });
    const Rect end = PlaceOf("end");
    EXPECT_NEAR(end.x + end.width, 400 - 8, 0.1f);
    EXPECT_GT(PlaceOf(std::string(60, 'x')).width, 200);
    EXPECT_GT(PlaceOf(std::string(60, 'y')).width, 100);
}

TEST_F(Controls, AreTouchedEachByItself) {
    std::vector<int> pressed;
    bool isOn = false;
    Window([&] {
        // Three buttons with the same text must stay distinct, so a press may only reach the one
        // under the finger.
        for (int i = 0; i < 3; ++i)
            if (gui::Button("Destroy")) pressed.push_back(i);
        isOn = gui::Toggle(isOn, "switch");
    });
    tester.TapAfter("Destroy", 1);
    EXPECT_THAT(pressed, ElementsAre(1));
    tester.Tap("switch");
    EXPECT_TRUE(isOn);
    tester.Tap("switch");
    EXPECT_FALSE(isOn);
    // Fingers stay for a while.
    const Rect place = tester.After("Destroy", 0).place;
    tester.Hold({place.x, place.y});
    // However many frames the finger rests on the button, the whole touch counts as one press.
    tester.Step(5);
    tester.Release({place.x, place.y});
    EXPECT_THAT(pressed, ElementsAre(1, 0));
}

TEST_F(Controls, APadFollowsOnlyTheFingerThatWentDownThere) {
    std::optional<glm::vec2> left, right;
    Window([&] {
        left = gui::Pad({100, 50, 40, 20});
        right = gui::Pad({150, 50, 40, 20});
    });
    tester.Hold({110, 55});
    EXPECT_EQ(left, glm::vec2(10, 5));
    tester.Step(5);
    // The position counts from the corner of the pad where the finger went down: 170 - 100 and 40
    // - 50. It goes on outside that pad, even with negative values, until the finger is lifted.
    tester.Move({170, 40});
    EXPECT_EQ(left, glm::vec2(70, -10));
    EXPECT_FALSE(right);
    tester.Release({170, 40});
    EXPECT_FALSE(left);
}

TEST_F(Controls, AFieldShowsWhatItsOwnerKeeps) {
    std::string text = "12", last;
    Window([&] {
        gui::Label("number");
        last = gui::TextField(text);
        // The owner refuses any text with an x by keeping its old one. The field has to take that
        // back in the next frame, so the 5 typed later gives 345 and not 34x5.
        if (last.find('x') == last.npos) text = last;
    });
    tester.TypeAfter("number", "34");
    EXPECT_EQ(text, "34");
    tester.Type("x");
    EXPECT_EQ(text, "34");
    tester.Step();
    EXPECT_EQ(last, "34");
    tester.Type("5");
    EXPECT_EQ(text, "345");
    tester.Press(Key::Escape);
    EXPECT_EQ(text, "345");
}

TEST_F(Controls, GiveAFieldTheKeyboardOnRequest) {
    std::string text;
    bool wants = false;
    Window([&] {
        // The request has to come before the field it is meant for, while the cursor is set after
        // it. As the owner replaces the text while the field is being edited, the cursor is put at
        // the end again in each frame, and so b lands behind "longer ".
        if (wants) gui::FocusNextField();
        text = gui::TextField(text);
        if (wants) gui::SetCursor(static_cast<int>(text.size()));
    });
    tester.Type("lost");
    EXPECT_EQ(text, "");
    wants = true;
    tester.Step();
    tester.Type("a");
    text = "longer ";
    tester.Step();
    tester.Type("b");
    EXPECT_EQ(text, "longer b");
}

TEST_F(Controls, ATapBringsBackTheKeyboardThatThePlayerHasPutAway) {
    std::string text = "text";
    Window([&] {
        text = gui::TextField(text);
        gui::Button("button");
    });
    for (int i = 0; i < 2; ++i) {
        tester.Tap("text");
        // Setting the flag back plays the player who puts the keyboard away. The second tap meets
        // a field that was tapped before and still has to bring the keyboard up.
        EXPECT_TRUE(std::exchange(isKeyboardShown, false));
    }
    tester.Hold({200, PlaceOf("button").y + 5});
    EXPECT_FALSE(isKeyboardShown);
    tester.Release({200, 250});
}

TEST_F(Controls, TabGoesToTheNextField) {
    std::string first = "a", second = "b", third = "c";
    Window([&] {
        // Pointers, because a list of the strings themselves would hold copies and lose what was
        // typed.
        for (std::string* text : {&first, &second, &third}) *text = gui::TextField(*text);
    });
    tester.Tap("a");
    tester.Press(Key::Tab);
    tester.Step(2);
    tester.Type("x");
    tester.Step();
    // The x has replaced the whole b, so Tab also selects the text of the field it goes to.
    EXPECT_EQ(first + second + third, "axc");
}

TEST_F(Controls, ATouchThatTheSystemBreaksOffPressesNothing) {
    int pressed = 0;
    Window([&] { pressed += gui::Button("Destroy"); });
    // Input events count from the bottom of the screen and places from the top, hence 300 - y. The
    // 5 on each axis moves the point inside the button.
    const glm::vec2 finger(PlaceOf("Destroy").x + 5, 300 - PlaceOf("Destroy").y - 5);
    using Kind = InputEvent::Kind;
    input.Play(
        {{{.kind = Kind::TouchBegan, .position = finger}}, {}, {{.kind = Kind::TouchCancelled, .position = finger}}});
    tester.Step(4);
    EXPECT_EQ(pressed, 0);
}

TEST_F(Controls, AFieldThatIsOnlyTouchedKeepsRareCharacters) {
    // The length of 3 is needed, since a string made from the literal alone would end at the zero.
    // Each round replaces the lambda of the round before, which refers to a text that no longer
    // exists, before another frame runs.
    for (const std::string& rare : {std::string("a😀"), std::string("a\0b", 3)}) {
        std::string text = rare;
        Window([&] {
            gui::Label("name");
            text = gui::TextField(text);
        });
        tester.TapAfter("name");
        tester.Step(2);
        EXPECT_EQ(text, rare);
        tester.Press(Key::End);
        tester.Type("x");
        // Once something is typed, only the ends are checked: the rare character in the middle
        // need not survive an edit.
        EXPECT_TRUE(text.starts_with("a") && text.ends_with("x")) << text;
    }
}

TEST_F(Controls, ScrollToWhereTheCallerWants) {
    glm::vec2 position(0);
    int drawn = 0;
    Window([&] {
        const gui::ScrollView view(position, {.height = 100});
        gui::Lines lines(20);
        // The content can run more than once, so each run counts from zero.
        drawn = 0;
        for (int i = 0; i < 1000; ++i) {
            if (lines.Skips()) continue;
            gui::Label(std::to_string(i), {.height = 20});
            ++drawn;
        }
    });
    EXPECT_LT(drawn, 10);
    EXPECT_TRUE(tester.Shows("0"));
    position.y = 1e30f;
    tester.Step(2);
    EXPECT_TRUE(tester.Shows("999"));
    // The far too large position is cut to the end of the content: 1000 lines of 20 with 4 between
    // them, without a gap after the last, less the 100 that are visible, which is 23896.
    EXPECT_FLOAT_EQ(position.y, 1000 * 24 - 4 - 100);
}

TEST_F(Controls, ScrollUnderAFinger) {
    glm::vec2 position(0);
    Rect place{0, 0, 300, 200};
    std::string pressed, typed = "text";
    show = [&](const Component&) {
        place = gui::Window(7, place, "", gui::Skin().window, true, [&] {
            const gui::ScrollView view(position, {.height = 100});
            typed = gui::TextField(typed, {.width = 500, .height = 20});
            for (int i = 0; i < 50; ++i)
                if (gui::Button(std::to_string(i), {.height = 20})) pressed += std::to_string(i);
        });
    };
    tester.Step(2);
    for (const glm::vec2 start : {glm::vec2(50, 70), {50, 15}}) {
        position.y = 0;
        tester.Step(2);
        // Upwards, whatever it began on, and a little back.
        tester.Hold(start);
        // The first move is mostly upwards and settles the direction. The finger ends 90 to the
        // left and 50 up, but only the 50 count, even though the wide field leaves room to scroll
        // sideways.
        tester.Move(start - glm::vec2(5, 60));
        tester.Move(start - glm::vec2(90, 50));
        tester.Release(start - glm::vec2(90, 50));
        EXPECT_EQ(position, glm::vec2(0, 50));
    }
    // Sideways this time: 40 across count and the 5 down do not. The window could be dragged too,
    // but the scroll view takes the movement and place.x stays 0.
    tester.Drag({90, 50}, {50, 55});
    EXPECT_EQ(position, glm::vec2(40, 50));
    EXPECT_EQ(pressed, "");
    EXPECT_EQ(place.x, 0);
    // So short a movement is still a tap. It hits what the scrolled view shows there, button 2.
    tester.Drag({50, 42}, {52, 45});
    EXPECT_EQ(pressed, "2") << "a tap";
}

TEST_F(Controls, WindowsMoveWhereTheyAreDragged) {
    Rect place{50, 60, 200, 100};
    bool isPressed = false;
    show = [&](const Component&) {
        place = gui::Window(7, place, "title", gui::Skin().window, true, [&] {
            isPressed |= gui::Button("press", {.at = Rect{10, 40, 50, 20}});
        });
    };
    tester.Step(2);
    // The drag begins on an empty spot and shifts the window by (30, -20). The button, at (10, 40)
    // inside it, moves along to (90, 80).
    tester.Drag({200, 130}, {230, 110});
    EXPECT_EQ(place, Rect(80, 40, 200, 100));
    EXPECT_EQ(PlaceOf("press"), Rect(90, 80, 50, 20));
    // This drag begins on the button, so the window stays, and the finger leaves the button before
    // it is lifted, so nothing is pressed.
    tester.Drag({100, 90}, {160, 90});
    EXPECT_EQ(place.x, 80);
    EXPECT_FALSE(isPressed);
    tester.Tap("press");
    EXPECT_TRUE(isPressed);
}

TEST_F(Controls, OnTheGroundLeaveTheRestToTheGame) {
    int pressed = 0;
    show = [&](const Component& owner) {
        const gui::Ground ground(owner);
        gui::Label("text", {.at = Rect{0, 0, 100, 30}});
        pressed += gui::Button("press", {.at = Rect{0, 200, 100, 30}});
    };
    tester.Step(2);
    tester.Hold({50, 10});
    // A label on the ground leaves its touch to the game, while a button further down keeps it.
    EXPECT_FALSE(input.Touches().empty());
    tester.Release({50, 10});
    tester.Hold({50, 210});
    EXPECT_TRUE(input.Touches().empty());
    tester.Release({50, 210});
    EXPECT_EQ(pressed, 1);
}

TEST_F(Controls, OnTheGroundAreReachedThroughItsScrollViews) {
    int pressed = 0;
    glm::vec2 position{0};
    show = [&](const Component& owner) {
        const gui::Ground ground(owner);
        pressed += gui::Button("below", {.at = Rect{10, 10, 50, 20}});
        // The view is drawn after the button and covers its place, but has nothing of its own
        // there that takes a tap.
        const gui::ScrollView view(position, {.at = Rect{0, 0, 400, 100}});
        gui::Label("log");
    };
    tester.Step(2);
    tester.Tap("below");
    EXPECT_EQ(pressed, 1);
}

TEST_F(Controls, ShowTheColoursOfTheirTags) {
    GuiStyle rich = gui::Skin().label;
    rich.isRich = true;
    // Full blocks, each as wide and high as the font allows.
    Window([&] { gui::Label("█<color=#FF0000>█\n█</color>█ <b>", {.at = Rect{0, 0, 200, 100}}, rich); });
    const Picture picture = display.LastFrame();
    const float width = ImGui::GetIO().Fonts->Fonts[0]->GetCharAdvance(0x2588);
    const auto at = [&](float column, int line) {
        return picture.At(static_cast<int>(3 + (column + 0.5f) * width), 299 - (3 + 18 * line + 9));
    };
    EXPECT_EQ(at(0, 0), ByteColor(255, 255, 255));
    EXPECT_EQ(at(1, 0), ByteColor(255, 0, 0));
    EXPECT_EQ(at(0, 1), ByteColor(255, 0, 0));
    EXPECT_EQ(at(1, 1), ByteColor(255, 255, 255));
}

TEST_F(Controls, EndInOrderWhateverIsThrown) {
    Window([&] {
        gui::Label("before");
        try {
            const gui::Row row;
            // The exception destroys the column and then the row, which closes both in the right
            // order. The space of 100 still counts, so the next label stands below it and at the
            // old left edge.
            const gui::Column column({}, &gui::Skin().box);
            gui::Space(100);
            throw std::runtime_error("broken");
        } catch (const std::runtime_error&) {
        }
        gui::Label("after");
    });
    EXPECT_EQ(PlaceOf("after").x, PlaceOf("before").x);
    EXPECT_GT(PlaceOf("after").y, 100);
}

}  // namespace
