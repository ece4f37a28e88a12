/*
 * Drives the console's window with simulated keys, typing and taps and reads back what is drawn.
 * Input plays into the fixture's loop, the tester makes the steps and finds controls by their
 * text, and Height and Line give the state to compare. The slide takes time, so tests let 60 steps
 * pass before they rely on an open window. Input and gmShow outlive a test, so the fixture puts
 * them back.
 */
#include "client/tools/Registration.h"
#include "engine/gui/AnimatorPanel.h"
#include "engine/object/Template.h"
#include "engine/object/Types.h"
#include "engine/object/World.h"
#include "engine/run/Clock.h"
#include "tests/client/tools/WithConsole.h"
#include "tests/engine/gui/Tester.h"

using namespace client;
using engine::Key;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class ConsoleWindow : public WithConsole {
protected:
    ConsoleWindow() { engine::Input::Current().RunIn(loop); }
    ~ConsoleWindow() override {
        Console::gmShow = false;
        engine::Input::Current() = {};
    }

    void Open() {
        Console::Show();
        tester.Step(60);
    }
    /// Of the open part; 0 when there is no window.
    float Height() { return tester.Shows("") ? tester.After("", 0).place.height : 0; }
    std::string Line() { return console->GMInputText(); }

    GuiTester tester{loop};
};

TEST_F(ConsoleWindow, SlidesThroughAPausedGameAndTurnsRound) {
    engine::Time().scale = 0;
    tester.Press(Key('\\'));
    const float before = Height();
    loop.Step(0.1f);
    // Scaled time stands still, yet a tenth of a second moves the window by 50, that is 500 a
    // second up to the full height of 250.
    EXPECT_NEAR(Height() - before, 50, 0.01);
    Console::Show();
    loop.Step(0.02f);
    EXPECT_LT(Height(), before + 50);
    Console::Show();
    tester.Step(60);
    EXPECT_EQ(Height(), 250);

    tester.Type("abc");
    EXPECT_EQ(Line(), "abc");
    tester.Press(Key('\\'));
    tester.Step(60);
    EXPECT_EQ(Height(), 0);
    // Closing empties the line, and the key that closes must not leave its own character in it.
    EXPECT_EQ(Line(), "");
    tester.Type("abc");
    EXPECT_EQ(Line(), "");

    // With no key set, even a direct call of Show opens nothing.
    console->consoleKey = Key::None;
    Open();
    EXPECT_EQ(Height(), 0);
}

TEST_F(ConsoleWindow, TheNewestLineIsInSight) {
    Open();
    // The last length stays below the 18000 characters at which the log is cleared, as that would
    // change what is drawn.
    for (const std::size_t length : {100, 2000, 14000, 16500}) {
        Console::Clear();
        while (console->Text().size() < length) Console::LogWarning("one\ntwo");
        Console::LogError("newest");
        tester.Step(2);
        const auto& drawn = engine::gui::DrawnControls();
        const auto log =
            std::ranges::find_if(drawn, [](auto& one) { return one.text.find("newest") != one.text.npos; });
        ASSERT_NE(log, drawn.end());
        const auto lines = static_cast<float>(std::ranges::count(log->text, '\n'));
        // A top margin of 3 and 18 for a line put the end of the text at the lower edge: 20 lines
        // in a window of 250 begin at 250 - 3 - 360 = -113.
        EXPECT_EQ(log->place.y + 3 + 18 * lines, Height()) << length;
    }
}

TEST_F(ConsoleWindow, ArrowsBringBackOldLines) {
    for (int i = 1; i <= 12; ++i) console->PrintInput("line " + std::to_string(i));
    console->PrintInput("line 3");
    MakeConsole();
    Open();
    // The list runs from new to old, so Up starts at the newest line and Down goes on to older
    // ones.
    tester.Press(Key::Up);
    EXPECT_EQ(Line(), "line 3");
    tester.Press(Key::Down);
    EXPECT_EQ(Line(), "line 12");
    EXPECT_TRUE(
        tester.Shows("line 3\n<color=yellow>line 12</color>\nline 11\nline 10\nline 9\nline 8\nline 7\nline "
                     "6\nline 5\nline 4\n"));
    // There are more presses than lines: the choice stops at the oldest and does not begin again
    // at the top.
    for (int i = 0; i < 12; ++i) tester.Press(Key::Down);
    EXPECT_EQ(Line(), "line 4");
    // The cursor stands at the end.
    tester.Type("2");
    EXPECT_EQ(Line(), "line 42");
    tester.Press(Key::Return);
    EXPECT_EQ(Line(), "");
    EXPECT_EQ(console->History().front(), "line 42");
    EXPECT_THAT(console->Text(), HasSubstr("line 42"));
}

TEST_F(ConsoleWindow, TabCompletesWhatIsChosen) {
    Open();
    tester.Type("hv_sh");
    tester.Step();
    EXPECT_TRUE(tester.Shows("<color=yellow>HV_SHOW_DEBUGLOG</color>\nHV_SHOW_TIMESTAMP\n"));
    tester.Press(Key::Down);
    tester.Press(Key::Down);
    tester.Press(Key::Tab);
    EXPECT_EQ(Line(), "HV_SHOW_TIMESTAMP");

    // A slow frame may bring all of it.
    using Kind = engine::InputEvent::Kind;
    // Puts text and key into one frame and the release into the next, hence the two steps. The
    // text has to be taken in before the key acts.
    const auto playAtOnce = [&](const std::string& text, Key key) {
        engine::Input::Current().Play({{{.kind = Kind::Text, .text = text}, {.kind = Kind::KeyDown, .key = key}},
                                       {{.kind = Kind::KeyUp, .key = key}}});
        tester.Step(2);
    };
    playAtOnce(" x", Key::Return);
    EXPECT_EQ(console->History().front(), "HV_SHOW_TIMESTAMP x");
    tester.Type("h");
    playAtOnce("v_cl", Key::Tab);
    EXPECT_EQ(Line(), "HV_CLEAR");
    tester.Press(Key::Return);

    tester.Type("nobody");
    tester.Press(Key::Down);
    tester.Press(Key::Tab);
    EXPECT_EQ(Line(), "nobody");
    tester.Tap("发送");
    EXPECT_EQ(console->History().front(), "nobody");
    EXPECT_FALSE(tester.Shows("发送"));
}

TEST_F(ConsoleWindow, AnotherKeyOpensItByNameOrNumber) {
    const auto change = [&](const std::string& key) {
        Console::Clear();
        console->PrintInput("HV_CHANGE_KEY " + key);
        return console->Text().find("Change successful") != std::string::npos;
    };
    EXPECT_TRUE(change("f2"));
    EXPECT_EQ(console->consoleKey, Key(static_cast<int>(Key::F1) + 1));
    Console::Clear();
    console->PrintInput("HV_CHANGE_KEY?");
    EXPECT_THAT(console->Text(), HasSubstr("Command Info: \nSPECIAL KEYS 1: None[0],Backspace[1],Tab[2],"));
    EXPECT_THAT(console->Text(), HasSubstr("\n\nNUMERIC KEYS: Digit0["));
    EXPECT_THAT(console->Text(), testing::EndsWith("]\n</color>"));
    // A number is looked up as in the help text, so 1 means Backspace and not the digit key.
    EXPECT_TRUE(change("1"));
    EXPECT_EQ(console->consoleKey, Key::Backspace);
    for (const char* wrong : {"-1", "1000", "F99", ""}) EXPECT_FALSE(change(wrong)) << wrong;
    EXPECT_EQ(console->consoleKey, Key::Backspace);
}

TEST_F(ConsoleWindow, ATemplateChoosesItsKeyAndSkin) {
    RegisterTools(engine::Types::All());
    engine::RegisterGuiTypes(engine::Types::All());
    // A second console gives way to the first, so the one of the fixture has to go before the
    // template makes its own.
    engine::DestroyNow(console->GetNode());
    const auto source = engine::ReadTemplate(
        R"({"name": "DebugHelper", "components": [{"Halvik.Console": {
            "consoleKey": 96, "skin": {"GuiSkin": {"textArea": {"fontSize": 50}}}}}]})",
        "DebugHelper", {});
    // The fixture's pointer moves to the new console. Its key, 96, is the code of the backquote
    // pressed below.
    console = engine::Instantiate(source->Root())->Get<Console>();
    tester.Press(Key('`'));
    tester.Step(60);
    EXPECT_EQ(Height(), 250);
    tester.Type("hv_i");
    tester.Step();
    EXPECT_EQ(tester.After("<color=yellow>HV_INFO</color>\n", 0).place.height, 57);
}

TEST_F(ConsoleWindow, ShowsTheLogOfTheEngineAsOftenAsAskedFor) {
    const auto shown = [&] {
        Console::Clear();
        engine::LogWrite({engine::LogKind::Warning, "leak", "Ship"});
        tester.Step();
        return console->Text();
    };
    const std::string once = "<color=#FFEB04>> leak\n</color><color=#FFEB04>> Ship\n</color>";
    console->PrintInput("HV_SHOW_DEBUGLOG true");
    EXPECT_EQ(shown(), once);
    // Turning it on again shows a message twice, and it then takes two refusals to silence it.
    console->PrintInput("HV_SHOW_DEBUGLOG 1");
    EXPECT_EQ(shown().size(), 2 * once.size());
    console->PrintInput("HV_SHOW_DEBUGLOG no");
    EXPECT_EQ(shown(), once);
    console->PrintInput("HV_SHOW_DEBUGLOG no");
    EXPECT_EQ(shown(), "");
}

TEST_F(ConsoleWindow, GmCommandsAreButtonsWithAForm) {
    Open();
    Console::gmShow = true;
    tester.Type("nobody");
    tester.Step();
    tester.Tap("item");
    EXPECT_TRUE(tester.Shows("暂无说明"));
    tester.TypeAfter("id", "7");
    tester.TypeAfter("bag", "blue");
    // Return in the form must not send "nobody", which still stands in the console's line.
    tester.Press(Key::Return);
    EXPECT_THAT(console->History(), IsEmpty());
    // The line follows the widget panel; its candidates choose the same command again.
    console->SetGMInputText("!!item");
    tester.Step(2);
    log.Take();
    tester.Tap("执行");
    // The field between id and bag was left empty but keeps its comma, so the values stay in their
    // places.
    EXPECT_THAT(log.Take(), ElementsAre("plain !!item,7,,blue"));
    EXPECT_EQ(console->History().front(), "!!item,7,,blue");

    console->SetGMInputText("!!gold");
    tester.Step(2);
    EXPECT_TRUE(tester.Shows("gold,"));
    // The form of gold stays open when the line is emptied, and its single field takes the whole
    // list of values.
    console->SetGMInputText("");
    tester.TypeAfter("参数:", "5,6");
    tester.Tap("执行");
    EXPECT_EQ(console->History().front(), "!!gold,5,6");
    EXPECT_EQ(tester.After("参数:").text, "");

    Console::gmShow = false;
    tester.Step();
    EXPECT_FALSE(tester.Shows("item"));
    Console::gmShow = true;
    tester.Step();
    // Hiding the panel also drops the chosen command, so its form does not come back.
    EXPECT_FALSE(tester.Shows("执行"));
}

}  // namespace
