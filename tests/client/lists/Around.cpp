/*
 * Exercises list controls, and the carousel that turns a grid's pages, on a loop stepped by hand,
 * so that results depend on counted frames and not on the clock. Scripts report through Note, and
 * Calls hands over what was noted and empties the record, which is why tests drain it before the
 * part they check. Binds does the same for data bindings. The carousel tests build a scroll view,
 * then a grid with the carousel on its node, and mostly compare the grid's diff, which falls by
 * the width of a page, 300 by default here, as a page is turned forward.
 */
#include "client/lists/CellSizes.h"
#include "client/lists/CellWidgets.h"
#include "client/lists/CustomerDragAndDrop.h"
#include "client/lists/GridForwarders.h"
#include "client/lists/ListUtilities.h"
#include "client/lists/ScrollViewResolution.h"
#include "client/lists/StoreShelveLogic.h"
#include "client/lists/StrongIconMove.h"
#include "client/lists/UIEllipse.h"
#include "client/lists/Ui2LuaBindList.h"
#include "client/ui/binding/TargetBindingProperty.h"
#include "engine/widget/UIWidgetBlend.h"
#include "engine/widget/WidgetEventListener.h"
#include "engine/widget/WidgetGrid.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetSprite.h"
#include "tests/client/lists/Lists.h"

using namespace client;
using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;
using Pages = CustomerDragAndDrop::EventManager;

namespace {

/// Controls in and around lists.
class AroundLists : public WithLists {};

TEST_F(AroundLists, ShortListsKeepTheirCells) {
    const auto list = NewList<Ui2LuaBindList>([](auto&) {});
    list->setCount(5);
    EXPECT_THAT(Binds(), ElementsAre("+ Bag/Items/1/Name", "+ Bag/Items/2/Name", "+ Bag/Items/3/Name",
                                     "+ Bag/Items/4/Name", "+ Bag/Items/5/Name"));
    list->setCount(3);
    // Cells that are no longer needed are switched off and kept, so growing again binds cells 4
    // and 5 alone.
    EXPECT_FALSE(list->GetNode().Child(3)->Active());
    // Drops the bindings noted while the list shrank.
    Binds();
    list->setCount(5);
    EXPECT_THAT(Binds(), ElementsAre("+ Bag/Items/4/Name", "+ Bag/Items/5/Name"));
    // Neither a negative count nor an absurdly large one may change the list: the five cells stay,
    // and none are created.
    list->setCount(-1);
    list->setCount(2'000'000'000);  // is no length
    EXPECT_THAT(list->GetNode().Children(), SizeIs(5));
    // The template was asked for once, however often the count changed.
    EXPECT_THAT(bundles->asked, SizeIs(1));
}

TEST_F(AroundLists, CellsMayHoldLists) {
    // The outer index fills the {0} of luaValuePath, and the list inside finds that path through
    // the name Chest, which is OutType for the cell and DataRoot for the list. The first inner
    // cell is thus Bag/Chests/0/Items/1/Name: the grid counts from 0, the inner list from 1.
    AddTemplate("UI2/Cell/Chest", R"({"name": "Chest", "components": [
        {"LuaBindIndex": {"InType": "Window", "PropertyName": "BindRoot", "luaValuePath": "Chests/{0}"}},
        {"LuaBindRoot": {"OutType": "Chest"}}, {"Widget": {}},
        {"Ui2LuaBindList": {"PrefabPath": "UI2/Cell/Item", "DataRoot": "Chest"}}]})");
    const auto grid = NewGrid([](UITarvoGridLua& grid) { grid.PrefabPath = "UI2/Cell/Chest"; });
    grid->SetDataCount(20);
    const auto inner = CellAt(*grid, 0).Get<Ui2LuaBindList>();
    inner->setCount(1);
    EXPECT_THAT(Binds(), ElementsAre("+ Bag/Chests/0/Items/1/Name"));
    // The cell shows another chest now, with as much in it.
    grid->SetDiff(250, false);
    // The count is 1 as before, yet the inner cell must be bound anew: after scrolling by 250, the
    // node that showed chest 0 shows chest 5.
    inner->setCount(1);
    EXPECT_THAT(Binds(), ElementsAre("+ Bag/Chests/5/Items/1/Name", "- Bag/Chests/0/Items/1/Name"));
}

TEST_F(AroundLists, CellsKnowTheirHeights) {
    const auto newLabel = [&](int height, const char* text) {
        const auto label = NewNode("Label", panel->GetNode())->Add<WidgetLabel>();
        label->SetText(text);
        label->SetHeight(height);
        return label;
    };
    const auto cell = NewNode("Cell", panel->GetNode())->Add<AutoHeightCell>();
    // The tallest active widget decides, here 70 over 40, and with none active the height is 0.
    cell->NodeList = {newLabel(40, "a"), newLabel(70, "b")};
    EXPECT_EQ(cell->GetHeight(), 70);
    for (const auto& widget : cell->NodeList) widget->GetNode().SetActive(false);
    EXPECT_EQ(cell->GetHeight(), 0);

    const auto entry = NewNode("Entry", panel->GetNode())->Add<MultilevelListView>();
    entry->PrimaryBG = newLabel(50, "");
    entry->SecondaryBG = newLabel(30, "");
    entry->SecondaryText = newLabel(10, "");
    entry->ThirdaryText = newLabel(31, "");
    // Without a second text the height is that of PrimaryBG and 5 more, 50 + 5. With one it comes
    // from SecondaryBG, 30 + 5.
    EXPECT_EQ(entry->GetHeight(), 55);
    entry->SecondaryText->SetText("Ropes");
    EXPECT_EQ(entry->GetHeight(), 35);
    entry->SetContent("Hemp");
    // Set again after SetContent, so that the test works with 31 whatever the new text did to the
    // label.
    entry->ThirdaryText->SetHeight(31);
    EXPECT_EQ(entry->GetHeight(), 20);
}

TEST_F(AroundLists, ShelvesAreEndless) {
    const auto grid = NewGrid();
    grid->SetDataCount(100);
    const auto shelves = NewNode("Shelves", panel->GetNode())->Add<StoreShelveLogic>();
    shelves->targetGrid = grid;
    shelves->targetPanel = panel;
    panel->SetBaseClipRegion({0, 0, 300, 300});
    NewNode("oneShelevs", shelves->GetNode())->Add<Widget>();
    shelves->InitShowPos();
    const auto places = [&] {
        std::vector<float> places;
        for (const auto& shelf : shelves->GetNode().Children()) places.push_back(shelf->LocalPosition().y);
        return places;
    };
    // Three lines of 100 fill the view of 300, and two more shelves are there to cover the edges
    // while the list moves.
    EXPECT_THAT(places(), ElementsAre(50, -50, -150, -250, -350));
    // However far the list jumps, no line is without one.
    for (const float offset : {1000.0f, 1030.0f, 60.0f, 4990.0f, 0.0f, -60.0f}) {
        grid->SetDiff(offset, false);
        loop.Step(0.02f);
        // Walks down from the first line, which an offset lifts from 50, and checks the lines
        // between -200 and 200: the view ends 150 from its middle, and a shelf reaches 50 beyond
        // its own. For an offset of 1030 these are 180, 80, -20 and -120.
        for (float line = 50 + offset; line > -200; line -= 100) {
            if (line >= 200) continue;
            EXPECT_THAT(places(), testing::Contains(testing::FloatNear(line, 0.01f))) << offset;
        }
    }
    // Lines that have hardly any height need none.
    grid->cellHeight = 0.01f;
    // A view of 300 with lines of 0.01 would ask for 30000 shelves; the five from before must do.
    shelves->InitShowPos();
    EXPECT_THAT(shelves->GetNode().Children(), SizeIs(5));
}

TEST_F(AroundLists, CellsAreBentByTheirPlace) {
    const auto newBlend = [&] {
        const auto node = NewNode("Blend", panel->GetNode());
        node->Add<Widget>();
        return node->Add<UIWidgetBlend>();
    };
    const auto grid = NewGrid([&](UITarvoGridLua& grid) {
        grid.isOpenBlend = true;
        grid.leftBlend = newBlend();
        grid.rightBlend = newBlend();
        // Cells 0 and 1 are bent by the left blend, 3 and 4 by the right one, and 2 by neither.
        grid.leftcell = {0, 1};
        grid.rightcell = {3, 4};
    });
    grid->SetDataCount(5);
    const auto isBent = [&](int index) {
        return !CellAt(*grid, index).Child(0)->Get<Widget>()->onGeometryApplyTransform.IsEmpty();
    };
    EXPECT_TRUE(isBent(1));
    EXPECT_FALSE(isBent(2));
    EXPECT_TRUE(isBent(4));
    // Taken before the count drops to 0, after which the index leads to no cell. The node lives on
    // and must have lost its hook, or it would stay bent wherever it is used next.
    const Ref<Node> cell = CellAt(*grid, 4);
    grid->SetDataCount(0);
    EXPECT_TRUE(cell->Child(0)->Get<Widget>()->onGeometryApplyTransform.IsEmpty());
}

TEST_F(AroundLists, ColumnsSpreadAndLinesBend) {
    const auto grid = NewGrid([](UITarvoGridLua& grid) { grid.ConduplicateLine = true; });
    grid->SetDataCount(20);
    EXPECT_NEAR(CellAt(*grid, 1).LocalPosition().x, 50 - 100 * 150.0 / 304, 0.01);
    grid->SetDiff(50, false);
    EXPECT_NEAR(CellAt(*grid, 1).LocalPosition().x, 50 - 100 * 100.0 / 304, 0.01);

    // Authors see what a plain list would look like.
    grid->ConduplicateLine = false;
    // The places are those of a list that isn't scrolled, although this one was moved by 50 above.
    const std::pair<const char*, glm::vec2> previews[] = {
        {"ExecuteInEditor", {50, -150}},
        {"ExecuteConduplicateLine", {50 - 100 * 150.0f / 304, -150}},
        {"ExecuteInEditorIrregularity", {50, -350}},
    };
    for (const auto& [operation, place] : previews) {
        EXPECT_TRUE(grid->GetNode().SendMessage(operation));
        EXPECT_NEAR(glm::distance(glm::vec2(CellAt(*grid, 1).LocalPosition()), place), 0, 0.01) << operation;
    }
}

TEST_F(AroundLists, TablesLoseOnlyTheirOwnChildren) {
    const auto table = NewNode("Table", panel->GetNode())->Add<WidgetTable>();
    const auto child = NewNode("Child"), other = NewNode("Other");
    UITableExtension::AddChild(*table, *child);
    // A child that is switched off still counts as one of the table's.
    child->SetActive(false);
    EXPECT_THAT(UITableExtension::GetChildListEx(*table), ElementsAre(child));
    EXPECT_FALSE(UITableExtension::RemoveChild(*table, *other));
    EXPECT_TRUE(UITableExtension::RemoveChild(*table, *child));
    // The removed child is gone after a frame, which turns its Ref false, while the node that was
    // no child of the table lives on.
    loop.Step(0.02f);
    EXPECT_FALSE(child);
    EXPECT_TRUE(other);
}

TEST_F(AroundLists, StarsAndLargeNumbers) {
    const auto stars = NewNode("Stars", panel->GetNode())->Add<StarArrange>();
    for (int i = 0; i < 5; ++i) stars->StarList.push_back(NewNode("Star", stars->GetNode())->Add<WidgetSprite>());
    const auto shown = [&] {
        std::string text;
        for (const auto& star : stars->StarList) text += star->GetNode().Active() ? '*' : '.';
        return text;
    };
    // Without IsShowDark the lit stars alone are visible, 1 of 3. With it the unlit ones up to
    // MaxCount show as well, once SetLightCount has run again.
    stars->SetMaxCount(3);
    stars->SetLightCount(1);
    EXPECT_EQ(shown(), "*....");
    stars->IsShowDark = true;
    stars->SetLightCount(1);
    EXPECT_EQ(shown(), "***..");
    EXPECT_TRUE((TargetBindingProperty{stars, "LightCount"}.Set("2")));
    EXPECT_TRUE((TargetBindingProperty{stars, "MaxCount"}.Set("9")));
    EXPECT_EQ(stars->LightCount(), 2);
    // The 9 is cut to the 5 stars there are.
    EXPECT_EQ(stars->MaxCount(), 5);

    const auto number = NewNode("Number", panel->GetNode())->Add<BigValueLogic>();
    number->Label = number->GetNode().Add<WidgetLabel>();
    // Limits, rates and IDs belong together by index. 20000 is past the limit 10000, whose rate is
    // 0, and 11 is past the limit 10, which has no rate or ID at all. Both must be written in
    // full, with no division by 0 and no read past the end of the lists.
    number->ViewLimit = {100000000, 10000, 1000, 10};
    number->Rate = {100000000, 0, 1000};
    number->DicId = {1, 2, 3};
    for (const auto& [value, text] : {std::pair(9, "9"), {20000, "20000"}, {11, "11"}}) {
        EXPECT_TRUE((TargetBindingProperty{number, "Count"}.Set(std::to_string(value))));
        EXPECT_EQ(number->Label->Text(), text);
    }
}

TEST_F(AroundLists, IconsFlyOneAfterTheOther) {
    const auto icons = NewNode("Icons", panel->GetNode())->Add<StrongIconMove>();
    icons->moveCell = NewNode("Icon", icons->GetNode());
    icons->moveCell->Add<WidgetSprite>();
    icons->target = NewNode("Slot", icons->GetNode());
    icons->target->SetLocalPosition({300, 0, 0});
    const auto flights = [&] {
        int flying = 0;
        for (const auto& child : icons->GetNode().Children())
            flying += child->Name() == "OneMoveCell" && child->Active();
        return flying;
    };
    // Three are asked for at once but leave one by one: the first is still alone after 0.02 s, a
    // second is under way after 0.12 s, and after 0.92 s the flights are over.
    for (int i = 0; i < 3; ++i) icons->AddOrRefreshOneCellMove(false);
    EXPECT_EQ(flights(), 1);
    loop.Step(0.02f);
    EXPECT_EQ(flights(), 1);
    for (int i = 0; i < 5; ++i) loop.Step(0.02f);
    EXPECT_EQ(flights(), 2);
    for (int i = 0; i < 40; ++i) loop.Step(0.02f);
    EXPECT_EQ(flights(), 0);
    // The cell to copy and the target are two of the children, which leaves at most three copies.
    EXPECT_THAT(icons->GetNode().Children(), SizeIs(testing::Le(5)));
}

TEST_F(AroundLists, AListTakesAsManyColumnsAsFit) {
    Run("function Columns(count) Note('columns', count) end");
    const auto target = NewNode("Target", root->list[0])->Add<Widget>();
    target->SetSize(500, 400);
    scrollView = NewNode("Scroll", root->list[0])->Add<UITarvoScrollViewLua>();
    scrollView->movement = TarvoMovement::Vertical;
    const auto clip = scrollView->GetNode().Add<WidgetPanel>();
    clip->SetClipping(WidgetPanel::Clipping::SoftClip);
    clip->SetBaseClipRegion({0, 0, 300, 300});
    const auto fit = scrollView->GetNode().Add<ScrollViewResolution>();
    fit->ScrollView = scrollView;
    fit->TargetWidget = target;
    const auto grid = NewList<UITarvoGridLua>([](UITarvoGridLua& grid) {
        grid.cellWidth = 120;
        grid.cellHeight = 100;
        grid.NotifyGridCountFun = "Columns";
        grid.GetNode().Get<Widget>()->SetSize(300, 300);
        grid.SetDataCount(50);
        grid.SeeIndex(5);
    });
    loop.Step(0.02f);
    EXPECT_EQ(grid->maxPerLine, 4);
    EXPECT_NEAR(grid->ResolutionScale, 1.0417, 0.0001);
    EXPECT_EQ(Calls().front(), "columns 4");
    EXPECT_NEAR(grid->diff, 5 * 104.17, 0.1);
    EXPECT_NEAR(CellAt(*grid, 20).LocalScale().x, 1.0417, 0.0001);

    // A larger screen needs more cells, and moves those that stay.
    grid->SeeIndex(0);
    const std::size_t cells = grid->GetNode().Children().size();
    target->SetSize(900, 700);
    fit->ScreenSizeChanged();
    loop.Step(0.02f);
    // 900 / 120 gives 7 columns. The grid begins at the top left corner of a 900 by 700 area
    // around the middle, and the middle of cell 1 lies one and a half columns from its left edge.
    EXPECT_EQ(grid->maxPerLine, 7);
    EXPECT_GT(grid->GetNode().Children().size(), cells);
    EXPECT_EQ(grid->GetNode().LocalPosition(), glm::vec3(-450, 350, 0));
    const float pitch = 900.0f / 7;
    EXPECT_NEAR(CellAt(*grid, 1).LocalPosition().x, 1.5f * pitch, 0.1);
}

// Pages.

class Carousels : public WithLists {
protected:
    /// Pages as wide as the view, which are turned by `prepare`'s wishes.
    Ref<CustomerDragAndDrop> NewCarousel(int count, auto prepare) {
        scrollView = NewNode("Scroll", panel->GetNode())->Add<UITarvoScrollViewLua>();
        scrollView->disableDragIfFits = false;
        grid = NewList<UITarvoGridLua>([&](UITarvoGridLua& grid) {
            grid.cellWidth = 300;
            grid.cellHeight = 100;
            // Half a view to the left, so that page 0, whose middle is 150 from the grid's edge,
            // stands at the panel's 0.
            grid.GetNode().SetLocalPosition({-150, 0, 0});
            const auto carousel = grid.GetNode().Add<CustomerDragAndDrop>();
            carousel->centerTarget = panel->GetNode();
            carousel->notifyLuaFun = "Page";
            // Runs after the settings above, so a test can override them, and before the count is
            // set below. The grid here is the lambda's parameter; the member of that name is
            // assigned when NewList returns.
            prepare(*carousel, grid);
        });
        Run("function Page(index) Note('page', index) end");
        grid->SetDataCount(count);
        Frames(2);
        // Drops what was noted during the start, so that tests see their own calls alone.
        Calls();
        return grid->GetNode().Get<CustomerDragAndDrop>();
    }
    // Empties the whole record, including the calls it leaves out of its result.
    std::vector<std::string> PagesTold() {
        auto told = Calls();
        std::erase_if(told, [](const std::string& call) { return !call.starts_with("page"); });
        return told;
    }

    // The selected page must have its middle at x 0 in the world, where centerTarget stands,
    // whatever diff that takes. It needs a cell for that page.
    void ExpectRest(CustomerDragAndDrop& carousel) {
        EXPECT_NEAR(CellAt(*grid, carousel.GetSelectIndex()).Position().x, 0, 0.0001) << grid->diff;
    }

    Ref<UITarvoGridLua> grid;
};

TEST_F(Carousels, TurnTheirPagesThereAndBack) {
    const auto carousel = NewCarousel(4, [](auto& carousel, auto&) {
        carousel.isAutoSwitch = true;
        carousel.autoSwitchTime = 1;
    });
    std::vector<int> seen;
    // Puts the samples, which are 50 frames apart, between two turns instead of on them.
    Frames(25);
    for (int i = 0; i < 9; ++i) {
        Frames(50);
        seen.push_back(carousel->GetSelectIndex());
    }
    // At either end one turn passes without a new page while the direction changes, so 3 and 0 are
    // seen twice. The script hears of changes alone, so there no index follows itself.
    EXPECT_THAT(seen, ElementsAre(1, 2, 3, 3, 2, 1, 0, 0, 1));
    EXPECT_THAT(PagesTold(), ElementsAre("page 1", "page 2", "page 3", "page 2", "page 1", "page 0", "page 1"));
}

TEST_F(Carousels, ComeToRestOnAPage) {
    const auto carousel = NewCarousel(4, [](auto&, auto&) {});
    Node& page = CellAt(*grid, 0);
    // The scroll view and the listeners on the page both have to hear of the finger.
    const auto touch = [&](bool pressed) {
        scrollView->Press(pressed);
        for (const auto& events : page.GetAll<WidgetEventListener>()) events->OnPress(pressed);
    };
    // The drags build on one another. -100 is less than half a page and goes back to 0; -200 is
    // more and goes on to -300; from there 200 leads to -100, which is nearest to 0.
    for (const auto& [drag, rest] : {std::pair(-100.0f, 0.0f), {-200, -300}, {200, 0}}) {
        touch(true);
        scrollView->Drag(drag, 0);
        Frames(5);
        touch(false);
        Frames(60);
        EXPECT_NEAR(grid->diff, rest, 0.01) << drag;
    }
    // A button for the next page may come while one is on its way.
    carousel->SetIndexAndMove(1);
    Frames(5);
    // The list is between pages 0 and 1, so the next page is 1 and not 2, and it is reached at
    // once, without another frame.
    grid->SetNext(1);
    EXPECT_NEAR(grid->diff, -300, 0.01);
    grid->SetNext(-1);
    // A page that rests a rounding error beyond the end follows the finger all the way.
    grid->SetDiff(0.0001f, false);
    grid->GiveDiff(-10);
    EXPECT_NEAR(grid->diff, -10, 0.01);
    // A stroke without length and time has no speed.
    carousel->inertiaEnable = true;
    Pages::FireEvent(Pages::Events::OnPointerDown, 0, 0);
    Pages::FireEvent(Pages::Events::OnDrag, 5, 5);
    Pages::FireEvent(Pages::Events::OnDrag, 5, 5);
    Pages::FireEvent(Pages::Events::OnPointerUp, 5, 5);
    // No frame passed between these events, so length divided by time would be 0 / 0. That is not
    // a number, and once in diff it would fail the check below.
    Frames(5);
    EXPECT_NEAR(grid->diff, 0, 0.01);
}

TEST_F(Carousels, BeginWithThePageThatScriptsAskFor) {
    // The count may come first, or once there are cells.
    for (const auto& [isAutoSwitch, isCounted] :
         {std::pair(false, false), {false, true}, {true, false}, {true, true}}) {
        const auto carousel = NewCarousel(4, [&](auto& carousel, auto& grid) {
            carousel.isAutoSwitch = isAutoSwitch;
            if (isCounted) grid.SetDataCount(4);
            // There may be no cells yet, so the wish has to be kept until the count arrives.
            grid.SeeIndex(2);
        });
        Frames(60);
        EXPECT_EQ(carousel->GetSelectIndex(), 2) << isAutoSwitch << isCounted;
        ExpectRest(*carousel);
        // NewCarousel replaces the fixture's references without removing what they led to, so the
        // old view is destroyed before the next round.
        DestroyNow(scrollView->GetNode());
    }
}

TEST_F(Carousels, AreWhereTheyBelongWhenTheirWindowComesBack) {
    AddTemplate("Window", R"({"name": "Window", "components": [{"WidgetPanel": {}}]})");
    const auto show = [&] { root->ShowUiByType(0, "Window", 0, 0, 0, 0, 0, 0, 0); };
    show();
    panel->GetNode().SetParent(Window("Window"));
    const auto carousel = NewCarousel(4, [](auto&, auto&) {});
    // The first round closes the window in the middle of a glide to page 2; the second leaves it
    // open but moves it aside by 700 during a glide to page 1. Shown again, the list must stand at
    // its goal, -600 or -300.
    for (const bool isHidden : {true, false}) {
        carousel->SetIndexAndMove(isHidden ? 2 : 1);
        Frames(5);
        if (isHidden)
            root->CloseUI("Window", 0, 0, 0, "");
        else
            Window("Window")->SetLocalPosition({700, 0, 0});
        Frames(60);
        show();
        EXPECT_NEAR(grid->diff, isHidden ? -600 : -300, 0.01);
        // The node began at -150, and its place must agree with diff, or the cells would be drawn
        // elsewhere than the grid believes.
        EXPECT_NEAR(grid->GetNode().LocalPosition().x, grid->diff - 150, 0.01);
    }
}

TEST_F(Carousels, FollowTheirListToAnotherPlace) {
    const auto carousel = NewCarousel(4, [](auto&, auto& grid) { grid.AutoReset = false; });
    // As ScrollViewResolution does on another screen, which may come while a page is on its way.
    carousel->SetIndexAndMove(2);
    Frames(8);
    // A page is 300 * 1.2 = 360 wide from here on, so a goal worked out before is no longer the
    // middle of a page.
    grid->ResolutionScale = 1.2f;
    grid->GetNode().SetLocalPosition({-100, 0, 0});
    grid->AwakeLogic();
    grid->ExecuteInEditor();
    Frames(60);
    ExpectRest(*carousel);
    carousel->SetIndexAndMove(1);
    Frames(60);
    EXPECT_EQ(carousel->GetSelectIndex(), 1);
    ExpectRest(*carousel);
}

TEST_F(Carousels, RestOnAPageWhenOthersComeAndGo) {
    for (const bool begins : {false, true}) {
        const auto carousel = NewCarousel(4, [&](auto&, auto& grid) {
            // At 0 instead of -150 page 0 begins off the middle, so the way to a resting place is
            // no whole number of pages.
            grid.GetNode().SetLocalPosition(glm::vec3(0));
            grid.AutoReset = begins;
        });
        carousel->SetIndexAndMove(2);
        Frames(8);
        // With 1 page the selected page 2 is gone and another has to take its place; with 6 there
        // are more than at the start.
        for (const int count : {1, 6}) {
            grid->SetDataCount(count);
            Frames(60);
            ExpectRest(*carousel);
        }
        DestroyNow(scrollView->GetNode());
    }
}

TEST_F(Carousels, GoWhereTheirListIsSent) {
    // Looks the grid up when it is called, since each round builds a new one.
    const std::function<void()> glide = [&] { grid->GetNode().Get<CustomerDragAndDrop>()->SetIndexAndMove(2); };
    const std::function<void()> throwIt = [&] {
        Pages::FireEvent(Pages::Events::OnPointerDown, 500, 0);
        Pages::FireEvent(Pages::Events::OnDrag, 500, 0);
        // Gives the stroke a duration, so that its 200 pixels to the left have a speed and inertia
        // carries the list on.
        Frames(1);
        Pages::FireEvent(Pages::Events::OnDrag, 300, 0);
        Pages::FireEvent(Pages::Events::OnPointerUp, 300, 0);
    };
    const std::pair<std::function<void()>, float> orders[] = {
        {[&] { grid->SeeIndex(1); }, -300},
        {[&] { scrollView->ReturnToOriginalPos(-300); }, -300},
        {[&] { grid->Reset(); }, 0},
    };
    for (const auto& move : {glide, throwIt}) {
        for (const auto& [order, place] : orders) {
            NewCarousel(6, [](auto& carousel, auto&) { carousel.inertiaEnable = true; });
            move();
            Frames(5);
            // Makes sure that the list is under way when the order comes.
            EXPECT_LT(grid->diff, -100);
            order();
            Frames(5);
            // An order ends the movement: neither the glide nor the throw may carry the list on
            // from where it was sent.
            EXPECT_NEAR(grid->diff, place, 0.01);
            DestroyNow(scrollView->GetNode());
        }
    }
}

TEST_F(Carousels, GlideToPagesThatHaveNoCellYet) {
    const auto carousel = NewCarousel(6, [](auto&, auto&) {});
    // Page 5 is 5 * 300 = 1500 away, far outside the view, so the goal has to come from its index
    // and not from a cell. The cell exists by the time the page rests, as ExpectRest needs.
    carousel->SetIndexAndMove(5);
    Frames(90);
    EXPECT_EQ(carousel->GetSelectIndex(), 5);
    ExpectRest(*carousel);
}

TEST_F(Carousels, PagesMayBeNarrowerThanTheView) {
    const auto carousel = NewCarousel(8, [](auto&, auto& grid) {
        // The middle of page 0 is at 35 - 150 = -115 now, so centring it takes a diff of 115, and
        // page 3 takes 115 - 3 * 70 = -95.
        grid.cellWidth = 70;
        grid.SeeIndex(3);
    });
    EXPECT_EQ(carousel->GetSelectIndex(), 3);
    ExpectRest(*carousel);
    for (const int index : {5, 0, 7, 1}) {
        grid->SeeIndex(index);
        EXPECT_EQ(carousel->GetSelectIndex(), index);
        ExpectRest(*carousel);
    }
    grid->Reset();
    ExpectRest(*carousel);
    grid->ViewDown();
    EXPECT_EQ(carousel->GetSelectIndex(), 0);
    ExpectRest(*carousel);
    // Steps back from page 0 stay on it and are not saved up: the next step forward leads to 1.
    for (const auto& [step, index] : {std::pair(-1, 0), {-1, 0}, {1, 1}, {1, 2}}) {
        grid->SetNext(step);
        EXPECT_EQ(carousel->GetSelectIndex(), index);
        ExpectRest(*carousel);
    }
}

TEST_F(Carousels, AnEndlessOneGoesRound) {
    const auto carousel =
        NewCarousel(3, [](auto& carousel, auto& grid) { carousel.MainBanner = grid.MainBanner = true; });
    // 30 pixels are far less than half a page, and a plain carousel goes back even after 100. With
    // MainBanner they turn a page.
    const auto flick = [&](int step) {
        scrollView->Press(true);
        scrollView->Drag(step > 0 ? -30 : 30, 0);
        scrollView->Press(false);
        Frames(40);
    };
    std::vector<int> seen;
    for (const int step : {1, 1, 1, 1, -1, -1, -1, -1, -1}) {
        flick(step);
        seen.push_back(carousel->GetSelectIndex());
    }
    // Going forward, the third step shows index 0 again. Four steps back undo the four forward,
    // and the fifth finds the list at its beginning and stays on 0.
    EXPECT_THAT(seen, ElementsAre(1, 2, 0, 1, 0, 2, 1, 0, 0));
    // Two pages are enough to go on and on.
    grid->SetDataCount(2);
    std::vector<float> places;
    for (const int step : {1, 1, 1, -1}) {
        flick(step);
        places.push_back(std::round(grid->diff));
    }
    // The two pages end at -600, but diff runs on past them, and a step back takes 300 off again.
    EXPECT_THAT(places, ElementsAre(-300, -600, -900, -600));
    // Without pages there is no count to go round by, and no cell may stay bound.
    grid->SetDataCount(0);
    EXPECT_THAT(Bound(*grid), IsEmpty());
}

TEST_F(AroundLists, ARingIsSeenAtAnAngle) {
    const auto ring = NewNode("Ring")->Add<UIEllipse>();
    for (int i = 0; i < 4; ++i) ring->transforms.push_back(NewNode("One", ring->GetNode()));
    ring->radius = {200, 50};
    ring->rotateOverFunc = "Turned";
    Run("function Turned(degrees) Note('turned', degrees) end");
    Calls();
    loop.Step(0.02f);
    // With an angle a that grows by 90 degrees per child, x is 200 * sin(a), y is -50 * cos(a) and
    // the size is 0.9 + 0.1 * cos(a): the child at the bottom is largest, and the one at the top
    // smallest.
    const glm::vec2 places[] = {{0, -50}, {200, 0}, {0, 50}, {-200, 0}};
    const float sizes[] = {1, 0.9f, 0.8f, 0.9f};
    for (std::size_t i = 0; i < 4; ++i) {
        EXPECT_NEAR(distance(glm::vec2(ring->transforms[i]->LocalPosition()), places[i]), 0, 0.01) << i;
        EXPECT_NEAR(ring->transforms[i]->LocalScale().x, sizes[i], 0.001) << i;
    }
    const auto rest = [&] {
        // 90 steps of 0.02 are 1.8 seconds, enough for the turns tried here to end.
        for (int i = 0; i < 90; ++i) loop.Step(0.02f);
        return Calls();
    };
    // It stays where its template lets it start.
    ring->startDegrees = 90;
    EXPECT_THAT(rest(), IsEmpty());
    EXPECT_EQ(ring->startDegrees, 90);
    // A slow release ends at the nearest, a flick at the next one.
    for (const auto& [from, step, isHeld, to] : {std::tuple(100.0f, 0.0f, true, "turned 90"),
                                                 {140, 0, true, "turned 180"},
                                                 {97, 3, false, "turned 180"},
                                                 {98, 2, false, "turned 90"},
                                                 {350, 0, true, "turned 0"}}) {
        // Four children let the ring rest at multiples of 90: 100 goes back to 90, 140 on to 180,
        // and 350 on to 360, which is told as 0. Waiting 4 frames before letting go takes the
        // speed away; without the wait a step of 3 is a flick and one of 2 is not.
        ring->SetstartDegrees(from);
        ring->Press(true);
        ring->MovePos(step, 0);
        if (isHeld) Frames(4);
        ring->Press(false);
        EXPECT_THAT(rest(), ElementsAre(to)) << from;
    }
    // Scripts turn it from an angle to another one, in either order.
    for (const bool isAngleFirst : {true, false}) {
        if (isAngleFirst) ring->SetstartDegrees(10);
        ring->SetTargetRotation(350);
        if (!isAngleFirst) ring->SetstartDegrees(10);
        EXPECT_THAT(rest(), ElementsAre("turned 350"));
    }
    // Setting the angle with no target and no finger neither turns the ring on to a multiple of 90
    // nor calls the script.
    ring->SetstartDegrees(45);
    EXPECT_THAT(rest(), IsEmpty());
    EXPECT_EQ(ring->startDegrees, 45);
}

}  // namespace
