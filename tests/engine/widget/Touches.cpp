/*
 * Plays touches on small scenes of widgets and checks who hears them and in which order. Most
 * tests put down pads, whose listeners append what they hear to one shared list, then press, move
 * and release through the fixture and compare the list. Each of those touches steps the loop once,
 * so its effects are there when the call returns. Buttons, toggles, sliders, popup lists, dragged
 * items and sounds are added to the node of a pad and driven by the same touches.
 */
#include "engine/widget/WidgetButton.h"
#include "engine/widget/WidgetDragDropItem.h"
#include "engine/widget/WidgetEventListener.h"
#include "engine/widget/WidgetHooks.h"
#include "engine/widget/WidgetPlaySound.h"
#include "engine/widget/WidgetPopupList.h"
#include "engine/widget/WidgetProgressBar.h"
#include "engine/widget/WidgetToggle.h"
#include "tests/engine/widget/Ui.h"

using namespace engine;
using testing::ElementsAre;

namespace {

class Touches : public Ui {
protected:
    /// A place to touch that writes down what it hears.
    Ref<Widget> AddPad(const std::string& name, int depth = 0, glm::vec3 position = {}) {
        const auto pad = AddWidget<Widget>(name, depth, position);
        MakeTouchable(pad);
        const auto listener = WidgetEventListener::Get(pad->GetNode());
        // The first argument names the owner of the callback. Tests add further callbacks under
        // another owner and can remove those without silencing this one.
        listener->onPress.Add(
            this, [this, name](bool pressed) { heard.push_back(name + (pressed ? " press" : " release")); });
        listener->onClick.Add(this, [this, name] { heard.push_back(name + " click"); });
        listener->onDrag.Add(
            this, [this, name](glm::vec2 delta) { heard.push_back(name + " drag " + std::to_string(int(delta.x))); });
        listener->onDragOut.Add(this, [this, name] { heard.push_back(name + " out"); });
        return pad;
    }
    std::vector<std::string> heard;
};

TEST_F(Touches, TheFrontMostVisibleOneHearsThem) {
    AddPad("back");
    const auto front = AddPad("front", 1);
    Tap({0, 0});
    EXPECT_THAT(heard, ElementsAre("front press", "front release", "front click"));

    heard.clear();
    panel->SetClipping(WidgetPanel::Clipping::SoftClip);
    // Clips the panel to x from 10 to 50. The pads still lie under (0, 0), but what is clipped
    // away there hears nothing.
    panel->SetBaseClipRegion({30, 0, 40, 40});
    Tap({0, 0});
    EXPECT_THAT(heard, ElementsAre());
    const auto over = Make("over", rootNode)->Add<WidgetPanel>();
    // The depth of the panel counts before that of the widget: the front pad has the higher depth
    // of its own, yet it loses to the back pad once its panel lies lower.
    over->SetDepth(-1);
    front->GetNode().SetParent(over->GetNode());
    front->ParentHasChanged();
    Tap({40, 0});
    EXPECT_THAT(heard, ElementsAre("back press", "back release", "back click"));
}

TEST_F(Touches, OfTwoPanelsOfOneDepthTheOneThatIsDrawnOverTheOtherHearsThem) {
    AddPad("old", 5);
    const auto over = Make("over", rootNode)->Add<WidgetPanel>();
    // Its depth of 0 is below the 5 of the old pad, so only the order of the panels can make it
    // win.
    const auto pad = AddPad("new", 0);
    pad->GetNode().SetParent(over->GetNode());
    pad->ParentHasChanged();
    loop.Step();
    Tap({0, 0});
    EXPECT_EQ(heard.front(), "new press");
}

TEST_F(Touches, TheReleaseGoesToWhoeverWasPressed) {
    const auto pad = AddPad("pad");
    AddPad("other", 0, {200, 0, 0});
    Press({0, 0});
    Move({30, 0});
    // From 30 to 200 is a drag of 170. The finger is over the other pad now, but that one hears
    // neither this nor the release.
    Move({200, 0});
    Release({200, 0});
    EXPECT_THAT(heard, ElementsAre("pad press", "pad drag 30", "pad drag 170", "pad out", "pad release"));

    heard.clear();
    Press({0, 0});
    // A pad that is hidden while pressed still gets its release, so it isn't left pressed, but it
    // gets no click.
    pad->GetNode().SetActive(false);
    Release({0, 0});
    EXPECT_THAT(heard, ElementsAre("pad press", "pad release"));
}

TEST_F(Touches, WhatOpensUnderAFingerDoesNotHearItsFurtherTaps) {
    const auto places = AddPad("places");
    const auto window = Make("window", rootNode)->Add<WidgetPanel>();
    window->SetDepth(5);
    const auto back = AddPad("back", 0, {10, 0, 0});
    back->GetNode().SetParent(window->GetNode());
    back->ParentHasChanged();
    window->GetNode().SetActive(false);
    // Owned by the window variable, so this is added beside the callback of AddPad and doesn't
    // replace it.
    WidgetEventListener::Get(places->GetNode())->onClick.Add(&window, [&] { window->GetNode().SetActive(true); });
    WidgetEventListener::Get(back->GetNode())->onClick.Add(&window, [&] { window->GetNode().SetActive(false); });
    for (const bool isOpen : {true, false}) {
        heard.clear();
        Tap({0, 0});
        // These come shortly after the first tap and close to it, while another pad now lies under
        // the finger. They would switch the window back if they were heard.
        for (int i = 0; i < 2; ++i) Tap({5, 0});
        // The press, release and click of the first tap are all there is.
        EXPECT_EQ(heard.size(), 3u) << heard.front();
        EXPECT_EQ(window->GetNode().Active(), isOpen);
        // The pause ends the run of taps, so that the first tap of the next round counts again.
        loop.Step(0.3f);
    }
    // Another place is no double tap.
    Tap({0, 0});
    // It comes just as quickly as the taps above but 40 units away, so the pad in the window hears
    // it and closes the window.
    Tap({40, 0});
    EXPECT_FALSE(window->GetNode().Active());
}

TEST_F(Touches, OnlyTheFirstFingerIsHeardWhileOthersDoNotCount) {
    AddPad("pad");
    Input& input = Input::Current();
    for (const bool others : {false, true}) {
        input.SetMultiTouch(others);
        const glm::vec2 middle = glm::vec2(ScreenSize()) / 2.0f;
        for (const auto kind : {InputEvent::Kind::TouchBegan, InputEvent::Kind::TouchEnded}) {
            // Both fingers arrive in the same frame. Positions are in pixels of the screen here,
            // not in units from the middle as for Touch.
            for (const int finger : {1, 2}) input.Push({.kind = kind, .finger = finger, .position = middle});
            loop.Step();
        }
        EXPECT_EQ(std::ranges::count(heard, "pad press"), others ? 2 : 1);
        heard.clear();
    }
}

TEST_F(Touches, ClicksOfButtonsWaitForTheEndOfTheFrame) {
    const auto pad = AddPad("pad");
    const auto button = pad->GetNode().Add<WidgetButton>();
    button->onClick.emplace_back([this] {
        // Comes after "pad click" in the list: the listener is called at once, the callbacks of
        // the button only later.
        heard.push_back("button");
        // Calls that a click puts off in turn are dropped.
        WidgetEventDelegate::ClickList.push_back({{[this] { heard.push_back("never"); }}});
    });
    // The flag makes the callback go after its first call, so the second tap ends with "button".
    button->onClick.emplace_back([this] { heard.push_back("once"); }, true);
    Tap({0, 0});
    EXPECT_THAT(heard, ElementsAre("pad press", "pad release", "pad click", "button", "once"));
    Tap({0, 0});
    EXPECT_EQ(heard.back(), "button");
    button->SetIsEnabled(false);
    EXPECT_EQ(pad->GetColor(), button->disabledColor);
    Tap({0, 0});
    // The listener of the pad goes on hearing while the button is disabled; only the callbacks of
    // the button are silent.
    EXPECT_EQ(heard.back(), "pad click");
    button->SetIsEnabled(true);
    EXPECT_EQ(pad->GetColor(), Color());

    // Changes by others while it is pressed or disabled stay.
    button->SetIsEnabled(false);
    pad->SetColor({0.2f, 0.5f, 0.5f, 1});
    button->SetIsEnabled(true);
    // Each channel is judged by itself: the red of 0.2 was written by somebody else and stays,
    // while the green and blue of 0.5 go back to 1.
    EXPECT_EQ(pad->GetColor(), (Color{0.2f, 1, 1, 1}));
}

TEST_F(Touches, OfAGroupOfTogglesOneIsOn) {
    std::vector<Ref<WidgetToggle>> toggles;
    std::vector<std::string> told;
    for (int i = 0; i < 2; ++i) {
        const auto pad = AddPad("toggle", 0, {i * 200, 0, 0});
        const auto toggle = pad->GetNode().Add<WidgetToggle>();
        toggle->group = 1;
        toggle->startsActive = i == 0;
        toggle->activeSprite = Make("mark", pad->GetNode())->Add<WidgetTexture>();
        toggle->onChange.emplace_back([&told] {
            // The pads stand at 0 and 200, so the position tells which toggle speaks. The current
            // toggle is read inside the callback.
            told.push_back(std::to_string(int(WidgetToggle::current->GetNode().LocalPosition().x)) +
                           (WidgetToggle::current->Value() ? " on" : " off"));
        });
        toggles.push_back(toggle);
    }
    loop.Step();
    // Drops what the toggles tell as they start.
    told.clear();
    Tap({200, 0});
    // The one that goes off is told before the one that comes on.
    EXPECT_THAT(told, ElementsAre("0 off", "200 on"));
    // A tap on the one that is on leaves it on, or the group would have none.
    Tap({200, 0});
    EXPECT_TRUE(toggles[1]->Value());

    told.clear();
    toggles[0]->SetValueEx(true);
    EXPECT_THAT(told, ElementsAre("200 off", "0 on"));
    EXPECT_EQ(toggles[0]->activeSprite->Alpha(), 1);
    toggles[0]->validator = [](bool) { return false; };
    // With this the toggle could go off, so what keeps it on is the validator alone.
    toggles[0]->optionCanBeNone = true;
    toggles[0]->SetValueEx(false);
    EXPECT_TRUE(toggles[0]->Value());
    // It has to go before the end of the test, where this toggle must be able to turn off.
    toggles[0]->validator = nullptr;

    // One that is hidden while its mark appears.
    toggles[1]->Set(true);
    toggles[1]->GetNode().SetActive(false);
    toggles[1]->Set(false);
    toggles[1]->GetNode().SetActive(true);
    for (int i = 0; i < 3; ++i) loop.Step(0.1f);
    EXPECT_EQ(toggles[1]->activeSprite->Alpha(), 0);

    // Scripts choose one on a hidden page.
    panel->GetNode().SetActive(false);
    toggles[1]->SetValueEx(true);
    panel->GetNode().SetActive(true);
    // The choice made while the page was hidden holds once it shows: the group still has only one
    // that is on.
    EXPECT_FALSE(toggles[0]->Value());
}

TEST_F(Touches, ASliderFollowsTheFinger) {
    const auto pad = AddPad("slider");
    pad->SetSize(200, 20);
    // AddPad fitted the collider to the size before this one, so it has to be fitted again.
    MakeTouchable(pad);
    const auto slider = pad->GetNode().Add<WidgetSlider>();
    slider->thumb = Make("thumb", pad->GetNode());
    int changes = 0;
    slider->onChange.emplace_back([&] { changes += WidgetProgressBar::current.Find() == slider.Find(); });
    EXPECT_EQ(slider->Value(), 1);
    Press({-50, 0});
    // The slider spans x from -100 to 100, so -50 gives (-50 + 100) / 200 = 0.25.
    EXPECT_NEAR(slider->Value(), 0.25f, 0.001f);
    EXPECT_EQ(slider->thumb->LocalPosition().x, -50);
    Move({300, 0});
    EXPECT_EQ(slider->Value(), 1);
    // Setting the value it already has tells nobody. The two changes are those to 0.25 and to 1,
    // where the finger beyond the end was clamped.
    slider->SetValue(1);
    EXPECT_EQ(changes, 2);

    slider->IsOpenOffset = true;
    slider->thumb->SetLocalPosition({0, 0, 0});
    slider->ForceUpdate();
    // At a value of 1 the thumb would otherwise stand at the right end, 100. Here it lies the full
    // width of 200 away from where it was put.
    EXPECT_NEAR(slider->thumb->LocalPosition().x, 200, 0.01);
}

TEST_F(Touches, APopupListGivesWhatIsChosen) {
    const auto pad = AddPad("list");
    pad->SetSize(200, 40);
    const auto list = pad->GetNode().Add<WidgetPopupList>();
    list->items = {"one", "two"};
    std::string chosen;
    list->onChange.emplace_back([&] { chosen = WidgetPopupList::current->Value().value_or(""); });
    Tap({0, 0});
    ASSERT_TRUE(list->IsOpen());
    // From the middle of the field: 20 down to its lower edge, 40 past the first entry and 20 to
    // the middle of the second.
    Tap({0, -20 - 40 - 20});
    EXPECT_EQ(chosen, "two");
    EXPECT_FALSE(list->IsOpen());
}

TEST_F(Touches, ADraggedItemFindsWhatIsBelowItAndGoesBack) {
    // Static because a local class can't use the automatic variables of the function around it.
    static Ref<Node> surface;
    class Item : public WidgetDragDropItem {
    protected:
        void OnDragDropRelease(Ref<Node> below) override {
            // Noted before the base class gets its turn, which puts the item back.
            surface = below;
            WidgetDragDropItem::OnDragDropRelease(below);
        }
    };
    const auto target = AddPad("target", 0, {200, 0, 0});
    const auto item = AddPad("item", 1);
    item->GetNode().Add<Item>();
    Press({0, 0});
    Move({200, 10});
    EXPECT_EQ(glm::round(item->GetNode().LocalPosition()), glm::vec3(200, 10, 0));
    Release({200, 10});
    // The dragged item lies under the finger too, but what is reported is the pad below it.
    EXPECT_EQ(surface, target->GetNode());
    EXPECT_EQ(item->GetNode().LocalPosition(), glm::vec3(0));
    heard.clear();
    Tap({0, 0});
    // After the drop the item can be touched again.
    EXPECT_EQ(heard.back(), "item click");
}

TEST_F(Touches, WhatLetsGoOfAFingerHearsNothingMore) {
    const auto pad = AddPad("pad"), other = AddPad("other", 0, {300, 0, 0});
    const auto letGo = [&](const Widget& widget) { WidgetCamera::LetGo(widget.GetNode()); };
    Press({0, 0});
    // Letting go of a node that holds no finger leaves the press on the other pad alone.
    letGo(*other);
    letGo(*pad);
    Move({40, 0});
    Release({0, 0});
    // The finger comes up over the pad, which would be a click if the pad had not been let go. The
    // release is heard once, and the drag not at all.
    EXPECT_THAT(heard, ElementsAre("pad press", "pad release"));

    // A window may be hidden by any of these calls.
    heard.clear();
    const auto first = pad->GetNode().Get<WidgetEventListener>();
    // Runs in the middle of the press, so the camera has to cope with losing the pressed node
    // while it is still calling its listeners.
    first->onPress.Add(&pad, [&](bool) { letGo(*pad); });
    first->onClick.Add(&pad, [&] { letGo(*pad); });
    Tap({0, 0});
    EXPECT_THAT(heard, ElementsAre("pad press", "pad release"));
    EXPECT_FALSE(WidgetCamera::SelectedObject()) << "one would type into a hidden window";
    first->onPress.Remove(&pad);
    heard.clear();
    Tap({0, 0});
    EXPECT_THAT(heard, ElementsAre("pad press", "pad release", "pad click"));
}

TEST_F(Touches, APressThatHasDoneItsWorkIsNoClick) {
    const auto pad = AddPad("pad");
    const auto listener = pad->GetNode().Get<WidgetEventListener>();
    listener->onPress.Add(&pad, [](bool pressed) {
        // The same callback hears the release as well, so the click is taken only on the way down.
        if (pressed) WidgetCamera::TakeClick();
    });
    Tap({0, 0});
    listener->onPress.Remove(&pad);
    Tap({0, 0});
    EXPECT_THAT(heard, ElementsAre("pad press", "pad release", "pad press", "pad release", "pad click"));
}

TEST_F(Touches, SoundsArePlayedOnTheirTrigger) {
    const auto pad = AddPad("pad");
    const auto sound = pad->GetNode().Add<WidgetPlaySound>();
    sound->SoundId = 7;
    std::vector<int> played;
    WidgetHooks::Current().playSound = [&](int id) { played.push_back(id); };
    Press({0, 0});
    // The sound waits for the click, so the press alone is silent.
    EXPECT_THAT(played, ElementsAre());
    Release({0, 0});
    EXPECT_THAT(played, ElementsAre(7));
    // The hook refers to a local variable and the hooks outlive the test, so it has to be taken
    // out here.
    WidgetHooks::Current() = {};
}

}  // namespace
