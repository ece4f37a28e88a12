/*
 * Checks the components that pass clicks, drags, typed text, slider values and a window's life on
 * to Lua functions known by name. The fixture puts one button on the screen and defines Lua
 * functions that note their name and arguments; Calls hands over these notes and starts afresh.
 * Some tests call a forwarder directly, others push touches into Input and step the loop, so that
 * the whole way from collider to script is covered.
 */
#include "client/ui/binding/LuaBindIndex.h"
#include "client/ui/binding/LuaInputBinding.h"
#include "client/ui/events/DragForwarders.h"
#include "client/ui/events/Notifiers.h"
#include "client/ui/events/TouchForwarders.h"
#include "client/ui/events/UiCommen.h"
#include "engine/physics/Collider.h"
#include "engine/widget/Widget.h"
#include "engine/widget/WidgetEventListener.h"
#include "engine/widget/WidgetInput.h"
#include "engine/widget/WidgetProgressBar.h"
#include "tests/client/ui/Windows.h"

using namespace client;
using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// A widget of 100 by 100 units in the middle of the screen.
class Events : public WithWindows {
protected:
    // Numbers are noted with four significant digits, so 25 / 375 can be compared as "0.06667".
    Events() {
        Run(R"(
            function Told(name)
                return function(...)
                    local texts = {name}
                    for i, value in ipairs {...} do
                        texts[i + 1] = type(value) == "number" and string.format("%.4g", value) or tostring(value)
                    end
                    Note(unpack(texts))
                end
            end
            for _, name in ipairs {"Tap", "Long", "Drag", "Free"} do _G[name] = Told(name) end)");
        // The widget is told of its new parent by hand, and the collider, which touches have to
        // hit, is fitted to the widget's size. Depth 3 is what the drag tests expect to find
        // again.
        node->SetParent(root->list[0], Keep::LocalPose);
        WidgetRect::ParentHasChanged(*node);
        widget->SetDepth(3);
        node->Add<BoxCollider>();
        widget->ResizeCollider();
    }

    template <class T>
    Ref<T> Add() {
        const Ref<T> forwarder = node->Add<T>();
        forwarder->FuncName = "Tap";
        return forwarder;
    }
    /// In UI units from the middle of the screen.
    void Touch(InputEvent::Kind kind, glm::vec2 place, float seconds) {
        // Input counts from the lower left corner of a screen of 1334 by 750, so its middle is
        // added. The time passes after the event, which makes it the length of a hold when the
        // release comes next.
        Input::Current().Push({.kind = kind, .position = place + glm::vec2(667, 375)});
        loop.Step(seconds);
    }

    const Ref<Node> node = NewNode("Button");
    const Ref<Widget> widget = node->Add<Widget>();
};

TEST_F(Events, ClicksTellWhatTheirForwarderKnows) {
    const auto cell = NewNode("Cell")->Add<LuaBindIndex>();
    cell->SetIndex(4);
    // Drops whatever setting the index has logged, as the log has to be empty at the end.
    log.Take();
    node->SetLocalPosition({75, 150, 0});

    Add<Ui2LuaButton>()->ButtonClick();
    const auto index = Add<Ui2LuaButtonIndexString>();
    index->Index = 2;
    index->Exdata = "extra";
    index->ButtonClick();
    const auto inCell = Add<Ui2LuaButtonBindCellIndex>();
    inCell->ButtonClick();
    inCell->bindIndex = cell;
    inCell->ButtonClick();
    // The second index is told only once it is set: "Tap 4" before, "Tap 4 6" now.
    inCell->Index2 = 6;
    inCell->ButtonClick();
    EXPECT_THAT(Calls(), ElementsAre("Tap", "Tap 2 extra", "Tap -1", "Tap 4", "Tap 4 6"));

    // A world unit is 375 UI units, so (75, 150) is told as 0.2 0.4. Rectangles are told as left,
    // top, right and bottom: 100 by 100 around that place gives 25 200 125 100. Before them comes
    // the forwarder's own index, -1 here, and before that the index of the cell if there is one.
    Add<Ui2LuaButtonWorldPos>()->ButtonClick();
    const auto local = Add<Ui2LuaButtonLocalPos>();
    local->TargetTrans = root->list[0];
    local->ButtonClick();
    Add<Ui2LuaButtonWidgetWorldRect>()->ButtonClick();
    const auto rect = Add<Ui2LuaButtonWidgetLocalRect>();
    rect->ButtonClick();
    rect->bindIndex = cell;
    rect->ButtonClick();
    EXPECT_THAT(Calls(), ElementsAre("Tap 0.2 0.4 0", "Tap 75 150 0", "Tap -1 0.06667 0.5333 0.3333 0.2667",
                                     "Tap -1 25 200 125 100", "Tap 4 -1 25 200 125 100"));

    // This forwarder has no cell assigned and finds the index on its parent.
    node->SetParent(cell->GetNode());
    Add<Ui2LuaButtonCellIndex>()->ButtonClick();
    EXPECT_THAT(Calls(), ElementsAre("Tap 4"));
    EXPECT_THAT(log.Take(), IsEmpty());
}

TEST_F(Events, ATapALongPressAndADragAreToldApart) {
    const auto press = Add<Ui2LuaButtonIndexPress>();
    press->Index = 5;
    press->FuncPressName = "Long";
    press->FuncDragName = "Drag";
    press->FuncReleaseName = "Free";
    const auto trigger = node->Add<WidgetEventTrigger>();
    // Ties an event of the trigger to a method of the node's components by the method's name.
    const auto bind = [&](const char* operation) {
        WidgetEventDelegate::List list(1);
        list[0].target = node;
        list[0].method = operation;
        return list;
    };
    trigger->onPress = bind("ButtonPress");
    trigger->onRelease = bind("ButtonRelease");
    trigger->onDrag = bind("ButtonDrag");

    using enum InputEvent::Kind;
    const auto press_ = [&](float seconds = 0.1f) { Touch(TouchBegan, {10, 10}, seconds); };
    // The limit for a tap lies at 0.3 seconds. The 0.4 seconds after the release do not count, so
    // this is a tap, while the next hold of 0.301 seconds tells only its release.
    press_(0.299f);
    Touch(TouchEnded, {10, 10}, 0.4f);
    EXPECT_THAT(Calls(), ElementsAre("Tap 5"));
    press_(0.301f);
    Touch(TouchEnded, {10, 10}, 0.1f);
    EXPECT_THAT(Calls(), ElementsAre("Free 5 10 10"));

    // Held for 0.9 seconds in all; the long press is told while the touch is still down, and once
    // only.
    press_();
    for (int i = 0; i < 8; ++i) loop.Step(0.1f);
    EXPECT_THAT(Calls(), ElementsAre("Long 5"));
    Touch(TouchEnded, {10, 10}, 0.1f);
    Calls();

    press_();
    Touch(TouchMoved, {200, 30}, 0.1f);
    // A dragged widget is lifted by 1000 above the others, from 3 to 1003, and the release has to
    // undo that.
    EXPECT_EQ(widget->Depth(), 1003);
    Touch(TouchMoved, {210, 30}, 0.05f);
    Touch(TouchEnded, {210, 30}, 0.05f);
    EXPECT_EQ(widget->Depth(), 3);
    // The drag took 0.25 seconds, under the limit for a tap, so its release tells both the tap and
    // the end.
    EXPECT_THAT(Calls(), ElementsAre("Drag 5 200 30", "Drag 5 210 30", "Tap 5", "Free 5 210 30"));

    // A widget that goes while it is held is not heard of again.
    press_();
    DestroyNow(node);
    for (int i = 0; i < 8; ++i) loop.Step(0.1f);
    EXPECT_THAT(Calls(), IsEmpty());
}

TEST_F(Events, ACellThatVanishesWhileItIsDraggedSinksBack) {
    // This forwarder adds the kind of event to its FuncName, so "Tap" leads to TapMove.
    Run("TapDown, TapUp, TapMove = Told 'down', Told 'up', Told 'move'");
    const auto drag = Add<Ui2LuaDragBindCellIndex>();
    drag->bindIndex = node->Add<LuaBindIndex>();
    node->Add<WidgetEventListener>()->onDrag.Add(this, [&](glm::vec2) { drag->ButtonMove(); });
    Touch(InputEvent::Kind::TouchBegan, {0, 0}, 0.1f);
    Touch(InputEvent::Kind::TouchMoved, {375, 0}, 0.1f);
    // The cell has no index, hence -1; then come the place in world units, 375 / 375 = 1, and in
    // UI units.
    EXPECT_THAT(Calls(), ElementsAre("move -1 1 0 375 0"));
    EXPECT_EQ(widget->Depth(), 1003);
    // No release arrives for a hidden widget, so hiding it has to take back the lift.
    node->SetActive(false);
    node->SetActive(true);
    EXPECT_EQ(widget->Depth(), 3);

    Touch(InputEvent::Kind::TouchMoved, {300, 0}, 0.1f);
    // A depth set by someone else during the drag has to stay; hiding neither restores 3 nor takes
    // off 1000.
    widget->SetDepth(7);
    node->SetActive(false);
    EXPECT_EQ(widget->Depth(), 7);
}

TEST_F(Events, AWindowsLifeIsToldToScriptsThatWantIt) {
    // The metatable notes each global that is looked up and missing, which shows how often a
    // function is searched for.
    Run(R"(
        asked = {}
        setmetatable(_G, {__index = function(_, name) asked[#asked + 1] = name end})
        function Shop_Start() Note "start" end
        function Shop_OnDisable() error "closed" end)");
    const auto life = node->Add<UiCommen>();
    life->luaName = "Shop";
    node->SetActive(false);
    node->SetActive(true);
    for (int i = 0; i < 3; ++i) loop.Step();
    EXPECT_THAT(Calls(), ElementsAre("start"));
    node->SetActive(false);
    node->SetActive(true);
    node->SetActive(false);
    // OnDisable fails whenever it is called, but repeated hiding leaves a single entry in the log.
    EXPECT_EQ(log.Take().size(), 1u);
    // Calls reads the global calls, so the noted names are put in its place. Three steps asked for
    // the missing Shop_Update once, so its absence is remembered.
    Run("calls = asked");
    EXPECT_THAT(Calls(), testing::Contains("Shop_Update").Times(1));
}

TEST_F(Events, ScriptsHearWhatIsTyped) {
    const auto input = node->Add<WidgetInput>();
    input->SetValue("abc");
    // Inactive while the bindings are added, so their function names are set when they wake and
    // tell the present text with true.
    node->SetActive(false);
    const auto single = node->Add<LuaInputBinding>();
    single->funcName = "Tap";
    const auto inCell = node->Add<LuaInputBindingCellIndex>();
    inCell->funcName = "Drag";
    inCell->endEditorFuncName = "Free";
    // Only the log of testers has the first text, and never a password.
    Logger::LogLevel = Logger::LogLevelType::Debug;
    node->SetActive(true);
    EXPECT_THAT(log.Take(), testing::Contains(testing::EndsWith("abc")));
    input->inputType = WidgetInput::InputType::Password;
    node->Add<LuaInputBinding>();
    EXPECT_THAT(log.Take(), IsEmpty());
    Logger::LogLevel = Logger::LogLevelType::Warning;
    EXPECT_THAT(Calls(), ElementsAre("Tap abc true", "Drag -1 abc true"));
    input->Submit();
    // The cell's forwarder passes on only text that has changed: "abc" is passed over and "abcd"
    // is told.
    for (const char* text : {"abc", "abcd"}) {
        single->ChangeStr(text);
        inCell->ChangeStr(text);
    }
    single->EndEditor("abcd");
    inCell->EndEditor("x");
    EXPECT_THAT(Calls(), ElementsAre("Tap abc false", "Drag -1 abcd false", "Free -1 x false"));

    // Without the table of limits no character is held back. Once it is there, it is asked with
    // the character's code, 95 for the underscore.
    EXPECT_FALSE(input->CheckNameBox('_'));
    Run("UI_FontLimit = {NameBoxLimit = function(code) return code == 95 end}");
    EXPECT_TRUE(input->CheckNameBox('_'));
    EXPECT_FALSE(input->CheckNameBox('-'));
}

TEST_F(Events, ValuesAndPlacesAreTold) {
    const auto slider = node->Add<WidgetSlider>();
    const auto forwarder = node->Add<Ui2LuaSlider>();
    forwarder->OnValueChangeLuaName = "Tap";
    // This first call tells nothing; only the change to 0.25 below is expected.
    forwarder->OnSliderValueChange();
    slider->onChange.push_back(std::function<void()>([&] { forwarder->OnSliderValueChange(); }));
    slider->SetValue(0.25f);
    EXPECT_THAT(Calls(), ElementsAre("Tap 0.25"));

    node->SetLocalPosition({7, 8, 0});
    const auto notify = Add<UINotifyLocalPos>();
    notify->nIndex = 3;
    loop.Step();
    EXPECT_THAT(Calls(), ElementsAre("Tap 3 7 8"));
}

/// Whoever misspells one would wait for it in vain.
TEST_F(Events, FunctionsThatTheScriptsLackAreNamed) {
    const auto input = node->Add<WidgetInput>();
    const auto typed = node->Add<LuaInputBinding>();
    typed->funcName = "Typd";
    typed->Limitwords();
    node->Add<LuaInputBindingCellIndex>()->funcName = "TypdInCell";
    node->Get<LuaInputBindingCellIndex>()->ChangeStr("a");
    input->CheckNameBox('_');
    // Looks the forwarder up when the slider changes, as it is added only afterwards.
    node->Add<WidgetSlider>()->onChange.push_back(
        std::function<void()>([this] { node->Get<Ui2LuaSlider>()->OnSliderValueChange(); }));
    node->Add<Ui2LuaSlider>()->OnValueChangeLuaName = "Slidd";
    node->Get<WidgetSlider>()->SetValue(0.25f);
    const auto missing = [](const std::string& name) {
        return testing::HasSubstr("The scripts have no function " + name);
    };
    EXPECT_THAT(log.Take(), ElementsAre(missing("Typd, which " + node->Path() + " calls"), missing("TypdInCell"),
                                        missing("UI_FontLimit.NameBoxLimit"), missing("Slidd")));
}

}  // namespace
