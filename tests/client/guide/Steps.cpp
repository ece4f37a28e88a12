/*
 * Checks the tutorial, which darkens the screen and leaves one control to press. GuideNodeManager
 * hides the control that a step names, puts a copy of it below GuideNodeParent and tells the
 * scripts when the copy is pressed; the control itself is pressed by a separate call, and closing
 * the step brings it back. The fixture opens a window with control 7, and its scripts note what
 * they are told, which the tests read with Calls. Most tests disturb this course by hiding, moving
 * or removing things halfway, and the last ones cover paged pictures and things that are dragged.
 */
#include "client/core/GameLayer.h"
#include "client/guide/GuideDrags.h"
#include "client/guide/GuideNodeManager.h"
#include "client/guide/ImageGuide.h"
#include "client/guide/Registration.h"
#include "client/lists/CustomerDragAndDrop.h"
#include "client/lists/Registration.h"
#include "client/lists/UITarvoRoundSectorGridLua.h"
#include "client/ui/binding/LuaBindIndex.h"
#include "client/ui/events/ButtonForwarders.h"
#include "client/ui/events/UiCommen.h"
#include "client/widgets/Registration.h"
#include "client/widgets/UIEffects.h"
#include "engine/physics/Collider.h"
#include "engine/widget/UIWidgetBlend.h"
#include "engine/widget/WidgetButton.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetSprite.h"
#include "engine/widget/WidgetTweens.h"
#include "tests/client/core/PlainGame.h"
#include "tests/client/ui/Windows.h"

using namespace client;
using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

/// A window with one button, 7, in the middle of the screen, and the tutorial above it.
class Steps : public WithWindows {
protected:
    Steps() {
        // The types are registered before a template is read, since the templates name their
        // components as text.
        RegisterWidgets(Types::All());
        RegisterLists(Types::All());
        RegisterGuide(Types::All());
        RegisterPhysicsTypes(Types::All());
        GAMELAYER::Register();
        StartScripts();
        Run(R"(function GuidOnClickNext(control, delay) Note('next', control, delay) end
               function GuidMarkFalse(flag) Note('mark', flag) end
               function Pressed() Note('pressed') end)");
        LuaCall::Init();
        NewNode("Game")->Add<PlainGame>();

        root->GuideRoot = NewNode("Guide", root->GetNode());
        root->GuideRoot->SetActive(false);
        // The tutorial has depth 50 and the place for the copy 60, so the copy is drawn over the
        // dark and gets the touches first.
        root->GuideRoot->Add<WidgetPanel>()->SetDepth(50);
        root->GuideNodeParent = NewNode("Above", root->GuideRoot);
        root->GuideNodeParent->Add<WidgetPanel>()->SetDepth(60);
        guide = root->GuideRoot->Add<GuideNodeManager>();
        guide->MaskCollider = NewNode("Mask", root->GuideRoot);
        guide->MaskCollider->SetLayer(GAMELAYER::Number(GAMELAYER::UI));
        // The mask is as large as the whole screen of 1334 by 750 and catches what falls beside
        // the copy.
        guide->MaskCollider->Add<BoxCollider>()->size = {1334, 750, 0};
        // Index and NextDelay come back as the 7 and the 1.5 in "next 7 1.5". The click itself
        // goes through ButtonClick to the script function Pressed.
        AddTemplate("Bag", R"({"name": "Bag", "components": [{"WidgetPanel": {}}], "children": [
            {"name": "Sell", "layer": "UI", "components": [
                {"GuideNode": {"Index": 7, "NextDelay": 1.5}}, {"Widget": {}}, {"BoxCollider": {"size": [100, 100, 0]}},
                {"Ui2LuaButton": {"FuncName": "Pressed"}},
                {"WidgetButton": {"onClick": [{"target": "Bag/Sell", "method": "ButtonClick"}]}}]}]})");
        root->ShowUiByType(0, "Bag", 0, 0, 0, 0, 0, 0, 0);
        sell = Window("Bag")->Child(0);
        // Opening the window may leave calls and lines behind; tests begin with none.
        Calls();
        log.Take();
    }

    void Tap(glm::vec2 place) {
        // Places are counted from the middle of the screen, which is at 667, 375. Each touch gets
        // a frame of its own, because press and release are handled one after the other.
        for (const auto kind : {InputEvent::Kind::TouchBegan, InputEvent::Kind::TouchEnded}) {
            Input::Current().Push({.kind = kind, .position = place + glm::vec2(667, 375)});
            loop.Step(0.1f);
        }
    }
    /// To the right, a little above the middle.
    void Drag(float from, float to) {
        // The finger passes the point halfway before it reaches the end, so that a drag has begun
        // by the time it is let go.
        const std::pair<InputEvent::Kind, float> touches[] = {{InputEvent::Kind::TouchBegan, from},
                                                              {InputEvent::Kind::TouchMoved, (from + to) / 2},
                                                              {InputEvent::Kind::TouchMoved, to},
                                                              {InputEvent::Kind::TouchEnded, to}};
        for (const auto& [kind, x] : touches) {
            Input::Current().Push({.kind = kind, .position = {667 + x, 375 + 20}});
            loop.Step(0.1f);
        }
    }
    /// Where Drag(…, 310) ends.
    Ref<Node> AddField(const char* name) const {
        const auto field = NewNode(name, root->list[0]);
        field->SetLayer(GAMELAYER::Number(GAMELAYER::UI));
        // The field reaches from 250 to 350. A drag that ends at 310, 20 hits it 10 to the right
        // of and 20 above its middle, which are the numbers the drag tests expect.
        field->SetLocalPosition({300, 0, 0});
        field->Add<BoxCollider>()->size = {100, 100, 0};
        return field;
    }
    /// Nothing is left of the tutorial.
    bool IsOver() const { return !root->GuideRoot->Active() && sell->Active() && !root->GuideNodeParent->ChildCount(); }

    Ref<GuideNodeManager> guide;
    // This is the control itself and not its copy, so its being active shows whether the tutorial
    // has given it back.
    Ref<Node> sell;
};

TEST_F(Steps, OnlyACopyOfTheControlCanBePressed) {
    Run("EngineFunction.ShowGuidNode(7, -1, 0, 0)");
    // The copy is made in the course of a frame, not within the call.
    loop.Step(0.1f);
    EXPECT_FALSE(sell->Active());
    // The button reaches only 50 to each side, so this tap lands on the mask.
    Tap({200, 0});
    EXPECT_THAT(Calls(), IsEmpty());
    Tap({20, 0});
    // A tap on the copy only reports the step. "pressed" is missing here, as the script decides
    // when the control is really pressed.
    EXPECT_THAT(Calls(), ElementsAre("next 7 1.5"));

    Run("EngineFunction.ExcuteGuidBtn()");
    EXPECT_THAT(Calls(), ElementsAre("pressed"));
    // The control is back after its click, but the dark stays until the script closes it, so the
    // next tap is still swallowed.
    EXPECT_TRUE(sell->Active() && root->GuideRoot->Active());
    Tap({0, 0});
    EXPECT_THAT(Calls(), IsEmpty());
    Run("EngineFunction.CloseGuidNode()");
    loop.Step(0.1f);
    EXPECT_TRUE(IsOver());
    Tap({0, 0});
    EXPECT_THAT(Calls(), ElementsAre("pressed"));
}

TEST_F(Steps, AControlThatItsClickHidesStaysHidden) {
    // The click hides its own control. Giving the control back afterwards must not undo that,
    // neither right after the click nor at the end of the tutorial.
    Run("function Pressed() EngineFunction.SetNodeActiveTrue(7, false) end");
    guide->ShowGuidNode(7, -1, 0, 0);
    loop.Step(0.1f);
    guide->ExcuteGuidBtn();
    EXPECT_FALSE(sell->Active());
    guide->ClearData();
    EXPECT_FALSE(sell->Active());
}

TEST_F(Steps, MayEndWhileTheyBegin) {
    // The control is hidden, then its copy wakes, and both are told to the scripts.
    for (const std::string event : {"OnDisable", "OnEnable"}) {
        // The name of the script function is made of luaName and the event, here the same word
        // twice.
        Run("function " + event + "_" + event + "() EngineFunction.CloseGuidNode() end");
        // The component sits on the control and is therefore copied with it, so the tutorial can
        // be closed from inside its own hiding or waking.
        const auto life = sell->Add<UiCommen>();
        life->luaName = event;
        life->flag = 0;
        guide->ShowGuidNode(7, -1, 0, 0);
        loop.Step(0.1f);
        loop.Step(0.1f);
        EXPECT_TRUE(IsOver()) << event;
        // Removed so that the second round has only the one listener it means to test.
        DestroyNow(life);
    }
}

TEST_F(Steps, AControlWithPanelsOfItsOwnStandsAboveTheDark) {
    // Panels of 20 and 22 lie far below the mask at 50. The copy has to be raised with all its
    // panels, keeping the distance of 2 between them.
    sell->Add<WidgetPanel>()->SetDepth(20);
    NewNode("Inner", sell)->Add<WidgetPanel>()->SetDepth(22);
    guide->ShowGuidNode(7, -1, 0, 0);
    loop.Step(0.1f);
    const Ref<Node> copy = root->GuideNodeParent->Child(0);
    EXPECT_EQ(copy->FindPath("Inner")->Get<WidgetPanel>()->Depth(), copy->Get<WidgetPanel>()->Depth() + 2);
    Tap({0, 0});
    EXPECT_THAT(Calls(), ElementsAre("next 7 1.5"));
}

TEST_F(Steps, TheFingerComesOverWhatIsDrawn) {
    const auto add = [&](const char* name, int depth, const char* text) {
        const auto label = NewNode(name, sell)->Add<WidgetLabel>();
        label->SetDepth(depth);
        label->SetText(text);
        return label;
    };
    // Count lies higher but has no text, and Badge lies higher still but is hidden. Name is the
    // topmost label of which something can be seen.
    add("Name", 3, "Sell");
    add("Count", 4, "");
    add("Badge", 5, "!")->GetNode().SetActive(false);
    guide->ShowGuidNode(7, -1, 0, 0);
    loop.Step(0.1f);
    const auto finger = root->GuideNodeParent->Child(0)->Get<UIEffectInstance>();
    EXPECT_EQ(finger->BackgroundWidget->GetNode().Name(), "Name");
}

TEST_F(Steps, TwoFingersAtOnceDoNotSkipAStep) {
    // The script opens the same step again from within the report, so a fresh copy lies under the
    // second finger.
    Run(R"(local note = Note
           function Note(...) note(...) EngineFunction.ShowGuidNode(7, -1, 0, 0) end)");
    guide->ShowGuidNode(7, -1, 0, 0);
    loop.Step(0.1f);
    // Both touches arrive in the same frame. If the second reached the new copy, the step would be
    // reported twice.
    for (const int finger : {0, 1})
        Input::Current().Push({.kind = InputEvent::Kind::TouchBegan, .finger = finger, .position = {667, 375}});
    loop.Step(0.1f);
    EXPECT_THAT(Calls(), ElementsAre("next 7 1.5"));
}

TEST_F(Steps, WhoeverAsksForAControlThatIsNotThereIsTold) {
    Run("EngineFunction.ShowGuidNode(99, -1, 0, 0)");
    loop.Step(0.1f);
    EXPECT_TRUE(IsOver());
    // The scripts are told by GuidMarkFalse that the step did not come about, and the dark is
    // taken away.
    EXPECT_THAT(Calls(), ElementsAre("mark false"));
    EXPECT_THAT(log.Take(), ElementsAre(testing::EndsWith("ControlId = 99")));
    // A control that goes while the tutorial waits for it counts as missing, too.
    sell->Get<GuideNode>()->Delay = 5;
    Run("EngineFunction.ShowGuidNode(7, -1, 0, 0)");
    loop.Step(0.1f);
    // With a 1 as the third argument the window goes for good. With 0 it is only hidden and the
    // tutorial keeps waiting, as in WaitUntilAHiddenWindowIsOpenAgain.
    root->CloseUI("Bag", 0, 1, 0, "");
    for (int i = 0; i < 2; ++i) loop.Step(0.1f);
    EXPECT_FALSE(root->GuideRoot->Active());
    EXPECT_THAT(Calls(), ElementsAre("mark false"));
}

TEST_F(Steps, WaitUntilTheControlIsThereAndStands) {
    const auto control = sell->Get<GuideNode>();
    control->Delay = 0.5f;
    control->NeedShow = true;
    const auto flight = Window("Bag")->Add<WidgetTweenPosition>();
    flight->duration = 0.3f;
    // The flight is switched on only later, together with the window, so that opening it starts a
    // movement.
    flight->SetEnabled(false);
    Window("Bag")->SetActive(false);
    guide->ShowGuidNode(7, -1, 0, 0);
    // Lets the given number of frames of 0.1 seconds pass and tells whether a copy stands there.
    const auto isShown = [&](int frames) {
        for (int i = 0; i < frames; ++i) loop.Step(0.1f);
        return root->GuideNodeParent->ChildCount() == 1;
    };
    // After 0.8 seconds the delay of 0.5 is long over, but a hidden window keeps the copy back.
    EXPECT_FALSE(isShown(8));
    flight->SetEnabled(true);
    Window("Bag")->SetActive(true);
    // The window is open but still in flight for 0.3 seconds. A copy made now would stand in the
    // wrong place.
    EXPECT_FALSE(isShown(3));
    EXPECT_TRUE(isShown(3));
    guide->ClearData();

    // The player is not kept in the dark.
    Window("Bag")->SetActive(false);
    guide->ShowGuidNode(7, -1, 0, 0);
    // The dark holds after 5 seconds and is gone after 11, so the wait for a control has a limit
    // between the two.
    EXPECT_FALSE(isShown(50));
    EXPECT_TRUE(root->GuideRoot->Active());
    EXPECT_FALSE(isShown(60));
    EXPECT_FALSE(root->GuideRoot->Active());
    // Pictures may be looked at meanwhile.
    guide->ImageGuide = NewNode("Pages", root->GuideRoot);
    guide->ShowImageGuide();
    EXPECT_FALSE(isShown(2));
    EXPECT_TRUE(guide->ImageGuide->ActiveInHierarchy());
    Window("Bag")->SetActive(true);
    // The dark had gone, but the step was not forgotten: as soon as the window opens, the copy
    // comes and the dark with it.
    EXPECT_TRUE(isShown(2));
    EXPECT_TRUE(root->GuideRoot->Active());
}

TEST_F(Steps, WaitUntilAHiddenWindowIsOpenAgain) {
    root->CloseUI("Bag", 0, 0, 0, "");
    guide->ShowGuidNode(7, -1, 0, 0);
    for (int i = 0; i < 3; ++i) loop.Step(0.1f);
    EXPECT_EQ(root->GuideNodeParent->ChildCount(), 0);
    root->ShowUiByType(0, "Bag", 0, 0, 0, 0, 0, 0, 0);
    loop.Step(0.1f);
    // Opening the window again may tell the scripts something, which is not what this test asks
    // about.
    Calls();
    Tap({0, 0});
    EXPECT_THAT(Calls(), ElementsAre("next 7 1.5"));
}

TEST_F(Steps, TheCopyFollowsAControlAtTheEdgeOfAScreenThatBecomesWider) {
    const auto side = Window("Bag")->Add<Widget>();
    // The window hangs on the right edge of the screen, so the control moves when the screen grows
    // from 1334 to 1600.
    side->rightAnchor = {.target = root->list[0], .relative = 1, .absolute = -100};
    side->ResetAndUpdateAnchors();
    guide->ShowGuidNode(7, -1, 0, 0);
    loop.Step(0.1f);
    const float before = sell->Position().x;
    device.Resize(1600, 750);
    for (int i = 0; i < 3; ++i) loop.Step(0.1f);
    EXPECT_GT(sell->Position().x, before);
    // It is not enough that the copy was placed well once: it has to be put where the control
    // stands now.
    EXPECT_EQ(root->GuideNodeParent->Child(0)->Position(), sell->Position());
}

TEST_F(Steps, TheCopyFollowsAControlThatMoves) {
    guide->ShowGuidNode(7, -1, 0, 0);
    loop.Step(0.1f);
    // The window moves in each of these frames, and the copy stays where it was made until the
    // control has come to rest.
    for (const float x : {100, 200, 300}) {
        Window("Bag")->SetLocalPosition({x, 0, 0});
        loop.Step(0.1f);
        EXPECT_EQ(root->GuideNodeParent->Child(0)->Position().x, 0) << "it still moves";
    }
    for (int i = 0; i < 2; ++i) loop.Step(0.1f);
    // The copy has moved from here to 300, so the old place belongs to the mask.
    Tap({0, 0});
    EXPECT_THAT(Calls(), IsEmpty());
    Tap({300, 0});
    EXPECT_THAT(Calls(), ElementsAre("next 7 1.5"));
    EXPECT_FALSE(sell->Active());
    // Once the step is closed, nothing is shown anew.
    Run("EngineFunction.CloseGuidCell()");
    Window("Bag")->SetLocalPosition({0, 0, 0});
    for (int i = 0; i < 4; ++i) loop.Step(0.1f);
    // A copy made anew would hide the control again, so its being active proves that the movement
    // was ignored.
    EXPECT_TRUE(sell->Active());
}

TEST_F(Steps, TheCopyCanBePressedWhileItsWindowIsHidden) {
    guide->ShowGuidNode(7, -1, 0, 0);
    loop.Step(0.1f);
    // The copy hangs below GuideNodeParent and not in the window, so it stays when the window
    // goes.
    root->CloseUI("Bag", 0, 0, 0, "");
    for (int i = 0; i < 4; ++i) loop.Step(0.1f);
    Tap({0, 0});
    EXPECT_THAT(Calls(), ElementsAre("next 7 1.5"));
    // The window comes back at another place, and the copy has to follow it there.
    root->ShowUiByType(0, "Bag", 200, 0, 0, 0, 0, 0, 0);
    for (int i = 0; i < 4; ++i) loop.Step(0.1f);
    EXPECT_EQ(root->GuideNodeParent->Child(0)->Position(), sell->Position());
}

TEST_F(Steps, ControlsOfAStackMakeRoomForEachOther) {
    const auto stack = Window("Bag")->Add<StackLayout>();
    stack->LayoutType = StackLayout::eLayoutType::LeftRight;
    const Ref<Node> buy = NewNode("Buy", Window("Bag"));
    buy->Add<Widget>();
    loop.Step(0.1f);
    // The place of Buy with Sell beside it. Any new layout without Sell moves it away from here.
    const float place = buy->LocalPosition().x;
    const auto isBeside = [&] {
        loop.Step(0.1f);
        return buy->LocalPosition().x == place;
    };
    const auto end = [&] { guide->ClearData(); };
    const auto close = [&] { guide->CloseGuidNode(); };
    // Both ways of ending a step have to lay out the stack again, so each gets its own round.
    for (const std::function<void()>& showAgain : std::initializer_list<std::function<void()>>{end, close}) {
        guide->ShowGuidNode(7, -1, 0, 0);
        EXPECT_TRUE(isBeside()) << "nothing moves under the copy";
        // Hiding the control for its copy does not touch the layout, but a layout asked for
        // meanwhile counts without the hidden control and closes the gap.
        stack->ResetLayout();
        EXPECT_FALSE(isBeside());
        showAgain();
        EXPECT_TRUE(isBeside());
    }
    // When a script hides a control, the others do move up, unlike under a copy.
    guide->SetNodeActiveTrue(7, false);
    EXPECT_FALSE(isBeside());
    guide->SetNodeActiveTrue(7, true);
    EXPECT_TRUE(isBeside());
}

TEST_F(Steps, ACellOfAListIsShownWhereItIsWarped) {
    const Ref<Node> list = NewNode("List", Window("Bag"));
    list->Add<Widget>()->SetSize(300, 200);
    list->SetLocalPosition({40, 0, 0});
    const auto warp = list->Add<UIWidgetBlend>();
    warp->leftTopOffest = {10, 5};
    // With a grid the step means a cell below that node, and the cell is found by its index as the
    // name of a node.
    sell->Get<GuideNode>()->grid = list;
    guide->ShowGuidNode(7, 3, 0, 1);
    loop.Step(0.1f);
    // There is no node named 3 yet, so the step waits for it instead of failing.
    EXPECT_EQ(root->GuideNodeParent->ChildCount(), 0);
    const Ref<Node> cell = NewNode("3", list);
    cell->SetLocalPosition({0, 60, 0});
    for (int i = 0; i < 2; ++i) loop.Step(0.1f);
    ASSERT_EQ(root->GuideNodeParent->ChildCount(), 1);
    EXPECT_FALSE(cell->Active());
    EXPECT_EQ(root->GuideNodeParent->Child(0)->Position(), cell->Position());
    // The parent of the copy takes over the warp and the width of the list. Without both, the copy
    // would be bent differently from the cell it covers.
    EXPECT_EQ(root->GuideNodeParent->Get<UIWidgetBlend>()->leftTopOffest, glm::vec2(10, 5));
    EXPECT_EQ(root->GuideNodeParent->Get<Widget>()->Width(), 300);
    // The cells may as well stand below the control.
    const Ref<Node> inner = NewNode("4", sell);
    guide->ShowGuidNode(7, 4, 0, 1);
    loop.Step(0.1f);
    EXPECT_FALSE(inner->Active());
    // The next control stands straight again.
    sell->Get<GuideNode>()->grid = nullptr;
    guide->ShowGuidNode(7, -1, 0, 1);
    loop.Step(0.1f);
    // The component stays on the parent after the cell and is only switched off, or it would bend
    // a control outside of lists.
    EXPECT_FALSE(root->GuideNodeParent->Get<UIWidgetBlend>()->Enabled());
}

TEST_F(Steps, ACellThatItsListTakesBackStaysHidden) {
    AddTemplate("Cell", R"({"name": "Cell", "components": [{"LuaBindIndex": {}}, {"Widget": {}}]})");
    AddTemplate("List",
                R"({"name": "List", "components": [{"WidgetPanel": {}}], "children": [{"name": "Wheel", "components": [
        {"GuideNode": {"Index": 9, "grid": "List/Wheel"}}, {"UITarvoRoundSectorGridLua": {"PrefabPath": "Cell", "jiao": 30}}]}]})");
    root->ShowUiByType(0, "List", 0, 0, 0, 0, 0, 0, 0);
    const auto wheel = Window("List")->Child(0)->Get<UITarvoRoundSectorGridLua>();
    wheel->SetDataCount(3);
    // The last of three cells, which the list no longer needs once it has two.
    const Ref<Node> cell = wheel->GetObjByIndex(2)->GetNode();
    guide->ShowGuidNode(9, 2, 0, 0);
    loop.Step(0.1f);
    EXPECT_FALSE(cell->Active());
    // The list hides the cell itself while the tutorial has it. Showing it again at the end would
    // leave a cell without data on the screen.
    wheel->SetDataCount(2);
    guide->ClearData();
    EXPECT_FALSE(cell->Active());
}

TEST_F(Steps, ANewOneEndsTheOneBefore) {
    const Ref<Node> buy = NewNode("CallBtn", Window("Bag"));
    buy->Add<GuideNode>()->Index = 8;
    // The control was added after its window had opened, so the manager has to be told of it
    // before a step can name it.
    guide->CreateList(*buy);
    sell->Get<GuideNode>()->Delay = 0.3f;
    guide->ShowGuidNode(7, -1, 0, 0);
    loop.Step(0.1f);
    // The first step is still waiting for its delay of 0.3 here. The frames below last 0.5
    // seconds, long enough for it to show up if it had not been ended.
    guide->ShowGuidNode(8, -1, 0, 0);
    for (int i = 0; i < 5; ++i) loop.Step(0.1f);
    EXPECT_TRUE(sell->Active());
    EXPECT_EQ(root->GuideNodeParent->ChildCount(), 1);
    guide->ClearData();
    // This control, named CallBtn, stays hidden after ClearData, whereas Sell comes back in the
    // other tests.
    EXPECT_FALSE(buy->Active());
}

TEST_F(Steps, ScriptsSayWhichControlsShow) {
    // The first call for a control leaves it as it is, and the second one hides it.
    Run("EngineFunction.SetNodeDic(7, false)");
    EXPECT_TRUE(sell->Active());
    Run("EngineFunction.SetNodeDic(7, false)");
    EXPECT_FALSE(sell->Active());
    // A second window has the same control, and closes.
    const Ref<Node> other = Instantiate(*Window("Bag"));
    guide->CreateList(*other);
    EXPECT_FALSE(other->Child(0)->Active());
    // Once the first window is taken off the list, number 7 means the control of the other window
    // alone, and the hidden one is not touched.
    guide->DelList(*Window("Bag"));
    Run("EngineFunction.SetNodeActiveTrue(7, true)");
    EXPECT_TRUE(other->Child(0)->Active());
    EXPECT_FALSE(sell->Active());
}

TEST_F(Steps, PicturesArePagedFromEndToEnd) {
    const auto strip = NewNode("Strip");
    for (int page = 0; page < 3; ++page) {
        const auto picture = NewNode("Page", strip);
        // The pages stand at 0, 1 and 2, one unit apart, and their index is the number that
        // GetSelectIndex returns.
        picture->SetLocalPosition({page, 0, 0});
        picture->Add<LuaBindIndex>()->SetIndex(page);
    }
    const auto pages = strip->Add<CustomerDragAndDrop>();
    pages->centerTarget = NewNode("Middle");
    const auto buttons = NewNode("Buttons")->Add<ImageGuide>();
    buttons->pages = pages;
    // Presses one of the two buttons and gives the strip two seconds to come to rest before it
    // reads the page.
    const auto shown = [&](void (ImageGuide::*press)() const) {
        ((*buttons).*press)();
        for (int i = 0; i < 20; ++i) loop.Step(0.1f);
        return pages->GetSelectIndex();
    };
    loop.Step(0.1f);
    // The first page has none to its left, so the press changes nothing. The second press of Right
    // on page 2 does the same at the other end.
    EXPECT_EQ(shown(&ImageGuide::Left), 0);
    EXPECT_EQ(shown(&ImageGuide::Right), 1);
    EXPECT_EQ(shown(&ImageGuide::Right), 2);
    EXPECT_EQ(shown(&ImageGuide::Right), 2);
    EXPECT_EQ(shown(&ImageGuide::Left), 1);
}

TEST_F(Steps, AFighterIsDraggedOutOfItsListAsACopy) {
    // This index of the window is the first number that the script gets, the 2 in "fell 2 10 20".
    Window("Bag")->Add<LuaBindIndex>()->SetIndex(2);
    sell->Add<GuidFightCellDragDropItem>()->DragEndFunc = "Fell";
    // The places come from sums of floating point numbers and are rounded, so that the text can be
    // compared.
    Run("function Fell(index, x, y) Note('fell', index, math.floor(x + 0.5), math.floor(y + 0.5)) end");
    const auto field = AddField("Field");
    // The place is told relative to this target: 310 - 300 = 10 and 20 - 0 = 20.
    field->Add<Ui2LuaButtonPos>()->target = field;
    // The other tests pass 0 or 1 for the step. With this one the copy is made to be dragged, and
    // the scripts hear of the fall and not of a next step.
    constexpr int DragStep = 565;
    guide->ShowGuidNode(7, -1, DragStep, 0);
    loop.Step(0.1f);
    Drag(10, 310);
    EXPECT_THAT(Calls(), ElementsAre("fell 2 10 20"));
}

TEST_F(Steps, ADraggedThingTellsWhereItFell) {
    // No tutorial runs in this test; the thing itself is dragged and not a copy.
    const auto item = NewNode("Fighter", root->list[0]);
    item->SetLayer(GAMELAYER::Number(GAMELAYER::UI));
    item->Add<Widget>()->SetDepth(9);
    item->Add<BoxCollider>()->size = {50, 50, 0};
    const auto drag = item->Add<GuidFubenCellDropItem>();
    drag->Index = 4;
    drag->DragEndHitFunc = "Fell";
    Run("function Fell(index, x, y) Note('fell', index, math.floor(x + 0.5), math.floor(y + 0.5)) end");
    AddField("CellContainer");
    Drag(10, 310);
    EXPECT_THAT(Calls(), ElementsAre("fell 4 10 20"));
    // After the fall the thing is back where it was taken from, and it is up to the script to do
    // something with what it was told.
    EXPECT_EQ(item->LocalPosition(), glm::vec3(0));
}

TEST_F(Steps, ACardForTheTowerChangesItsPictureAndTellsTheCell) {
    const auto picture = sell->Add<WidgetSprite>();
    // The R in the name turns into an N by the end of the drag, while the rest of the name stays.
    picture->SetSpriteName("Hero_R_1");
    const auto drag = sell->Add<TowerCellDragDropItem>();
    drag->Index = 4;
    drag->DragEndFunc = "Fell";
    Run("function Fell(...) Note('fell', ...) end");
    const auto field = AddField("Floor");
    // The cell carries its index beside it, and the script gets it as the second number, after the
    // 4 of the dragged card.
    field->Add<LuaBindIndex>()->SetIndex(2);
    field->Add<Ui2LuaButtonBindCellIndex>()->bindIndex = field->Get<LuaBindIndex>();
    Drag(10, 310);
    EXPECT_THAT(Calls(), ElementsAre("fell 4 2 -1"));
    EXPECT_EQ(picture->SpriteName(), "Hero_N_1");
}

}  // namespace
