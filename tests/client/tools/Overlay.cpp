/*
 * Opens and closes the debug overlay from Lua as the game does, then uses its buttons and console
 * through simulated taps and typing. The overlay is made from a template the first time it is
 * needed, and afterwards only shown and hidden. What its actions change lives in static members
 * and in the window root, so closing it has to undo that. Tests add the template themselves, which
 * lets one of them try the call without it.
 */
#include "client/core/GameSetting.h"
#include "client/lua/LuaBinder.h"
#include "client/tools/Console.h"
#include "client/tools/DebugHelper.h"
#include "client/tools/GmDeBug.h"
#include "client/tools/Registration.h"
#include "engine/gui/Gui.h"
#include "engine/render/RenderPipeline.h"
#include "engine/widget/WidgetInput.h"
#include "engine/widget/WidgetLabel.h"
#include "tests/client/ui/Windows.h"
#include "tests/engine/gui/Tester.h"

using namespace client;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class Overlay : public WithWindows {
protected:
    Overlay() {
        // The template names its components as text and the scripts call EngineFunction, so types
        // and bindings must be there first.
        RegisterTools(engine::Types::All());
        LuaBinder::Bind(*manager->Lua());
        engine::NewNode("Settings")->Add<GameSetting>()->IsPrintTestLog = true;
        // Discards what the setup logged.
        log.Take();
    }
    void AddOverlay() {
        AddTemplate("UI2/DebugHelper",
                    R"({"name": "DebugHelper", "components": [{"DebugHelper": {}}, {"Halvik.Console": {}}]})");
    }
    // The mode is pasted into the Lua call, so an empty string makes a call without an argument.
    void OpenDebugMode(const std::string& mode) { Run("EngineFunction.OpenDebugMode(" + mode + ")"); }
    static std::string Shown() {
        const bool isOn = GameSetting::Instance->IsEnableDebugMode;
        const auto node = DebugHelper::helperInstance;
        // The node is looked at only if it exists; a setting that is on does not mean that there
        // is an overlay.
        return std::string(isOn ? "on " : "off ") + (!node ? "missing" : node->Active() ? "shown" : "hidden");
    }

    engine::RenderPipeline pipeline{device};
    engine::Gui gui{loop};
    GuiTester tester{loop};
};

TEST_F(Overlay, IsMadeOnceAndThenShownAndHidden) {
    OpenDebugMode("0");
    EXPECT_EQ(Shown(), "off missing");
    // The setting turns on even though the template cannot be found, and the log names the missing
    // path. A later call tries again.
    OpenDebugMode("1");
    EXPECT_EQ(Shown(), "on missing");
    EXPECT_THAT(log.Take(), testing::Contains(HasSubstr("UI2/DebugHelper")));

    AddOverlay();
    OpenDebugMode("1");
    EXPECT_EQ(Shown(), "on shown");
    const auto first = DebugHelper::helperInstance;
    // Of the modes tried only 1 shows the overlay; 0, 2 and a missing argument hide it.
    for (const auto& [mode, shown] : {std::pair("0", "off hidden"),
                                      {"1", "on shown"},
                                      {"1", "on shown"},
                                      {"2", "off hidden"},
                                      {"1", "on shown"},
                                      {"", "off hidden"}}) {
        OpenDebugMode(mode);
        EXPECT_EQ(Shown(), shown) << mode;
        EXPECT_EQ(DebugHelper::helperInstance, first);
    }
    // The template is held once, however often the overlay was opened.
    EXPECT_EQ(bundles->held["UI2/DebugHelper"], 1);
}

TEST_F(Overlay, KeepsWhatIsTypedIntoTheConsoleFromTheWindows) {
    const auto chat = engine::NewNode("Chat", root->list[0])->Add<engine::WidgetInput>();
    chat->label = chat->GetNode().Add<engine::WidgetLabel>();
    // The chat stays selected throughout, so only the open console can keep the typed text away
    // from it.
    chat->SetIsSelected(true);
    AddOverlay();
    OpenDebugMode("1");
    tester.Type("a");
    Console::Show();
    tester.Step(60);
    tester.Type("!!gold");
    EXPECT_EQ(Console::singleton->GMInputText(), "!!gold");
    EXPECT_EQ(chat->Value(), "a");
    // Show also closes the console. After that the keys reach the chat again, and its text goes on
    // from a to ab.
    Console::Show();
    tester.Step(60);
    tester.Type("b");
    EXPECT_EQ(chat->Value(), "ab");
}

TEST_F(Overlay, UnfoldsButtonsThatAct) {
    AddOverlay();
    OpenDebugMode("1");
    tester.Step(3);
    EXPECT_FALSE(tester.Shows("HideUI"));
    // The same button unfolds the others and folds them again.
    tester.Tap("door");
    EXPECT_TRUE(Console::gmShow);
    const engine::Rect place = tester.After("HideUI", 0).place;
    // The button is laid out as 300 x 80 on a plane of 2000 x 1000, and each axis is scaled by
    // itself to 1334 x 750. That gives about 200 x 60.
    EXPECT_NEAR(place.width, 300 * 1334 / 2000.0f, 0.5f);
    EXPECT_NEAR(place.height, 80 * 750 / 1000.0f, 0.5f);
    tester.Tap("HideUI");
    // The overlay is not below the window root, so its button can still be tapped to bring the
    // windows back.
    EXPECT_FALSE(root->GetNode().Active());
    tester.Tap("HideUI");
    EXPECT_TRUE(root->GetNode().Active());
    tester.Tap("door");
    EXPECT_FALSE(tester.Shows("HideUI") || Console::gmShow);
}

TEST_F(Overlay, TakesNoHiddenWindowsAlong) {
    AddOverlay();
    OpenDebugMode("1");
    GmDeBug::HideUI();
    GmDeBug::Batterysavetest();
    // Closing while the windows are hidden must show them again, or no button would be left to do
    // it.
    OpenDebugMode("0");
    EXPECT_TRUE(root->GetNode().Active());
    EXPECT_TRUE(GmDeBug::DisplayAll);
}

}  // namespace
