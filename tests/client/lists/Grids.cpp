/*
 * Tests a scrolling list that shows many entries with a few cells used again and again. A test
 * sets up the grid in a function given to NewGrid, gives it a count, moves it by offset, finger,
 * bar or index, and then checks which entries are bound and where their cells stand. The expected
 * numbers rest on a view 300 high and, unless a test changes it, cells of 100. The chats take
 * their heights from the shared TestCell::heights; after a change there, a list has to be told by
 * RefreshObjHeight or meets the new height when the entry comes into view.
 */
#include "client/lists/GridForwarders.h"
#include "engine/physics/Collider.h"
#include "engine/widget/WidgetProgressBar.h"
#include "tests/client/lists/Lists.h"

using namespace client;
using namespace engine;
using testing::AllOf;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

class Grids : public WithLists {};

TEST_F(Grids, AFewCellsShowAllEntries) {
    const auto grid = NewGrid([](UITarvoGridLua& grid) { grid.AutoReset = false; });
    EXPECT_THAT(grid->GetNode().Children(), SizeIs(5));
    grid->SetDataCount(20);
    EXPECT_THAT(Bound(*grid), ElementsAre(0, 1, 2, 3, 4));
    EXPECT_THAT(Calls(), SizeIs(5));
    // Cells are placed by their middle, so entry 1 stands at -(100 + 50).
    EXPECT_EQ(CellAt(*grid, 1).LocalPosition(), glm::vec3(50, -150, 0));

    grid->SetDiff(250, false);
    EXPECT_THAT(Bound(*grid), ElementsAre(1, 2, 3, 4, 5));
    EXPECT_THAT(Binds(), ElementsAre("+ Bag/Items/5/Name", "- Bag/Items/0/Name"));
    grid->SetDiff(299, false);
    EXPECT_THAT(Calls(), IsEmpty());

    grid->SeeIndex(19);
    EXPECT_EQ(grid->diff, 1700);
    EXPECT_THAT(Bound(*grid), ElementsAre(16, 17, 18, 19));
    // Content that has become shorter than the view is not blank.
    grid->SetDataCount(10);
    EXPECT_EQ(grid->diff, 700);
    EXPECT_THAT(Bound(*grid), ElementsAre(6, 7, 8, 9));
    // A negative count acts like an empty list. The cells stay as inactive children.
    grid->SetDataCount(-3);
    EXPECT_THAT(Bound(*grid), IsEmpty());
    EXPECT_FALSE(grid->GetNode().Child(0)->Active());
}

TEST_F(Grids, CellsStandInLinesAndHoneycombs) {
    const auto grid = NewGrid([](UITarvoGridLua& grid) {
        grid.maxPerLine = 4;
        grid.cellHeight = 80;
        grid.ResolutionScale = 0.5f;
        NewNode("Heading", grid.GetNode());
    });
    EXPECT_EQ(grid->GetNode().Child(0)->LocalScale(), glm::vec3(0.5f));
    grid->SetDataCount(50);
    // Scaled by half, a cell is 50 by 40. Entry 5 is the second one in the second line of four, so
    // its middle is 50 + 25 across and 40 + 20 down. The 50 entries need 13 lines, the last one
    // half full.
    EXPECT_EQ(CellAt(*grid, 5).LocalPosition(), glm::vec3(75, -60, 0));
    EXPECT_EQ(grid->GetNode().Get<Widget>()->Height(), 13 * 40);

    const auto comb = NewGrid([](UITarvoGridLua& grid) {
        grid.maxPerLine = 4;
        grid.cellHeight = 80;
        grid.IsIrregularity = true;
    });
    comb->SetDataCount(70);
    // Lines take turns in holding three and four cells, the shorter ones shifted by half a cell.
    // Entry 2 therefore ends the first line and entry 3 begins the second. Two lines hold seven
    // entries, so 70 entries need 20 lines, where four in each would make it 18.
    EXPECT_EQ(CellAt(*comb, 2).LocalPosition(), glm::vec3(300, -40, 0));
    EXPECT_EQ(CellAt(*comb, 3).LocalPosition(), glm::vec3(50, -120, 0));
    // The last line can be reached.
    EXPECT_EQ(comb->GetGroupCount(), 20);
}

TEST_F(Grids, ContentFollowsTheFingerAndSpringsBack) {
    const auto grid = NewGrid();
    grid->SetDataCount(20);
    scrollView->Press(true);
    scrollView->Drag(0, -40);
    EXPECT_EQ(grid->diff, -40);
    scrollView->Drag(0, -40);
    // The content is already past its start, so the second pull of 40 counts by half.
    EXPECT_EQ(grid->diff, -60);
    EXPECT_EQ(grid->GetNode().LocalPosition().y, -60);
    Frames(5);
    scrollView->Press(false);
    Frames(19);
    EXPECT_NE(grid->diff, 0);
    Frames(1);
    EXPECT_EQ(grid->diff, 0);
    EXPECT_FALSE(grid->IsMoving());

    // A flick runs on; a touch stops it, and a tap does not start it again.
    scrollView->Press(true);
    scrollView->Drag(0, 50);
    scrollView->Press(false);
    Frames(2);
    // The flick starts with 0.4 of the last drag, which is 20, and loses a tenth before each step:
    // 18 and then 16.2, together 84.2.
    EXPECT_NEAR(grid->diff, 50 + 50 * 0.4 * (0.9 + 0.81), 0.01);
    scrollView->Press(true);
    scrollView->Press(false);
    EXPECT_FALSE(grid->IsMoving());
    // No step is longer than five lines.
    grid->GiveDiff(1e9f);
    EXPECT_NEAR(grid->diff, 500 + 84.2, 0.01);
    grid->GiveDiff(NAN);
    EXPECT_NEAR(grid->diff, 500 + 84.2, 0.01);

    // Content that becomes shorter in the player's hand still springs back.
    scrollView->Press(true);
    grid->SetDataCount(2);
    scrollView->Drag(0, 30);
    scrollView->Press(false);
    Frames(40);
    EXPECT_EQ(grid->diff, 0);
    scrollView->Press(true);
    scrollView->Drag(0, 30);
    // Two entries are 200 high and fit into the view, so a drag from rest does not move them.
    EXPECT_EQ(grid->diff, 0);
}

TEST_F(Grids, WhatComesBeforeTheCellsIsKept) {
    const auto grid = NewGrid([](UITarvoGridLua& grid) {
        // These calls come while the grid is still being set up. The later count wins, and the
        // wish to see entry 20 must be met by the next frame, at 20 * 100.
        grid.SetDataCount(5);
        grid.SetDataCount(50);
        grid.SeeIndex(20);
    });
    EXPECT_THAT(Bound(*grid), SizeIs(5));
    Frames(1);
    EXPECT_EQ(grid->diff, 2000);
    EXPECT_EQ(grid->GetDataCount(), 50);

    // A growing view gets more cells with one load and one release.
    grid->SetScrollViewHeight(2'000'000'000);  // is no height
    grid->SetScrollViewHeight(1005);
    EXPECT_THAT(grid->GetNode().Children(), SizeIs(16));
    // Waking the grid a second time must not load the template again, or the one release at its
    // end would leave it held.
    grid->AwakeLogic();
    DestroyNow(scrollView->GetNode());
    EXPECT_THAT(bundles->asked, SizeIs(1));
    EXPECT_EQ(bundles->held["UI2/Cell/Item"], 0);
}

/// Colours a bar.
struct TestColour : Component {
    // Counts the calls, so that the test can tell one from several.
    int told = 0;
    void CacheDefaultColor() { ++told; }

private:
    // Boost.Describe makes the method known by its name; nothing here calls it directly. A method
    // that is not listed cannot be found that way.
    BOOST_DESCRIBE_CLASS(TestColour, (Component), (CacheDefaultColor), (), ())
};

TEST_F(Grids, ABarShowsWhereTheListIsAndMovesIt) {
    Types::All().Add<TestColour>();
    const auto bar = NewNode("Bar", panel->GetNode())->Add<WidgetProgressBar>();
    const auto colour = NewNode("Thumb", bar->GetNode())->Add<TestColour>();
    const auto grid = NewGrid([&](UITarvoGridLua& grid) { grid.verticalScrollBar = bar; });
    Frames(1);
    EXPECT_EQ(colour->told, 1);
    grid->SetDataCount(13);
    grid->SetDiff(250, false);
    // The bar shows the share of the way, not of the content: 13 entries leave 1300 - 300 = 1000
    // to scroll, and 250 of that is a quarter. It works the other way round, too, so 0.5 leads to
    // 500. Two entries leave no way at all, and the bar is hidden.
    EXPECT_EQ(bar->Value(), 0.25f);
    bar->SetValue(0.5f);
    EXPECT_EQ(grid->diff, 500);
    grid->SetDataCount(2);
    EXPECT_FALSE(bar->GetNode().Active());
}

TEST_F(Grids, MoreEntriesComeWhileAFingerPullsAtTheEnd) {
    const auto grid = NewGrid([](UITarvoGridLua& list) { list.AutoReset = false; });
    grid->SetDataCount(10);
    grid->SeeIndex(9);
    scrollView->Press(true);
    grid->MovePos(0, 400);
    // Nothing moves under the finger, whether or not the new ones fill the gap.
    for (const int count : {10, 12, 20}) {
        grid->SetDataCount(count);
        // The ends for 10, 12 and 20 entries are at 700, 900 and 1700. The offset of 1100 lies
        // past the first two and within the last, but it may not change while the finger is down.
        EXPECT_EQ(grid->diff, 1100) << count;
    }
    EXPECT_THAT(Bound(*grid), ElementsAre(10, 11, 12, 13, 14));
}

TEST_F(Grids, AStepThatIsLostInTheLengthOfAListEndsAtItsGoal) {
    const auto grid = NewGrid();
    grid->SetDataCount(100'000);
    grid->SeeIndex(99'999);
    // The end is near 10,000,000, where neighbouring floats are 1 apart. A spring step below one
    // half would be rounded away, and without a rule for that the list would move for ever without
    // arriving.
    const float end = grid->diff;
    scrollView->Press(true);
    scrollView->Drag(0, 40);
    Frames(4);
    scrollView->Press(false);
    Frames(40);
    EXPECT_EQ(grid->diff, end);
    EXPECT_FALSE(grid->IsMoving());
}

TEST_F(Grids, BadTemplatesGiveOneLineAndNoCells) {
    AddTemplate("UI2/Cell/Bare", R"({"name": "Bare"})");
    // Takes the log before and after, so the result holds only what this grid wrote. The count and
    // the two frames would show a message that is repeated each time the grid tries to go on.
    const auto make = [&](const char* path, float height) {
        log.Take();
        const auto grid = NewGrid([&](UITarvoGridLua& grid) {
            grid.PrefabPath = path;
            grid.cellHeight = height;
        });
        grid->SetDataCount(3);
        Frames(2);
        EXPECT_EQ(grid->GetNode().ChildCount(), 0);
        return log.Take();
    };
    EXPECT_THAT(make("UI2/Cell/None", 100), ElementsAre(HasSubstr("Can not load resource UI2/Cell/None")));
    EXPECT_THAT(make("UI2/Cell/Bare", 100), ElementsAre(HasSubstr("not find LuaBindIndex path =UI2/Cell/Bare")));
    EXPECT_THAT(make("UI2/Cell/Item", 0), ElementsAre(HasSubstr("UI2/Cell/Item")));
}

TEST_F(Grids, CellsThatNoFingerFindsAreTold) {
    RegisterPhysicsTypes(Types::All());
    AddTemplate("UI2/Cell/Row", R"({"name": "Row", "components": [
        {"LuaBindIndex": {}}, {"BoxCollider": {}}, {"UITarvoDragScrollViewLua": {}}], "children": [
        {"name": "Model", "components": [{"BoxCollider": {}}]},
        {"name": "Sized", "components": [{"BoxCollider": {"size": [90, 20, 0]}}, {"WidgetButton": {}}]},
        {"name": "Fitted", "components": [{"Widget": {"autoResizeBoxCollider": true}}, {"BoxCollider": {}}, {"WidgetButton": {}}]}]})");
    log.Take();
    NewGrid([](UITarvoGridLua& grid) { grid.PrefabPath = "UI2/Cell/Row"; });
    // Only the collider of the row itself is reported: it has no size, but its node is to be
    // dragged. Model has no size either, but takes no touches; Sized has a size, and Fitted gets
    // one from its widget.
    EXPECT_THAT(log.Take(), ElementsAre(AllOf(HasSubstr("UI2/Cell/Row"), HasSubstr("BoxCollider of Row"))));
}

TEST_F(Grids, WhatIsDraggedMovesTheListAroundIt) {
    const auto first = NewGrid(), second = NewGrid();
    const Ref<UITarvoScrollViewLua> firstView = first->ScrollView, secondView = second->ScrollView;
    const auto piece = NewNode("Piece", first->GetNode());
    const auto forwarder = piece->Add<UITarvoDragScrollViewLua>();
    EXPECT_EQ(forwarder->mScroll, firstView);
    // Pieces of texts are used again in other lists.
    piece->SetParent(second->GetNode());
    piece->SendMessage("ResetDragScrollView");
    EXPECT_EQ(forwarder->mScroll, secondView);
    forwarder->mScroll = firstView;
    piece->SendMessage("ResetDragScrollView");
    // A view that was set by hand stays, even though the piece stands in the other list. Only one
    // that the forwarder found for itself is looked up again.
    EXPECT_EQ(forwarder->mScroll, firstView);
}

TEST_F(Grids, CellsFollowTheirDataRoot) {
    const auto grid = NewGrid();
    grid->SetDataCount(1);
    EXPECT_THAT(Binds(), ElementsAre("+ Bag/Items/0/Name"));
    // As when the list stands in a cell that shows another entry now.
    data->SetDadPath("Chest");
    // The count is the same as before, so the grid must also compare the path of its data to see
    // that the cell has to be bound anew.
    grid->SetDataCount(1);
    EXPECT_THAT(Binds(), ElementsAre("+ Chest/Items/0/Name", "- Bag/Items/0/Name"));
}

// Entries of different heights.

class Chats : public WithLists {
protected:
    Ref<UITarvoGridLua> NewChat(int count) {
        const auto chat = NewGrid([](UITarvoGridLua& grid) {
            // A negative height tells the grid that its entries differ in height. Cells without a
            // value in TestCell::heights are 60 high in these tests.
            grid.cellHeight = -60;
            grid.NewMsgFuncName = "HasNews";
            grid.SeeNewFuncName = "SeesNews";
        });
        Run("function HasNews() Note('news') end function SeesNews() end");
        chat->SetDataCount(count);
        Calls();
        return chat;
    }
};

TEST_F(Chats, FollowTheirEnd) {
    const auto chat = NewChat(20);
    EXPECT_THAT(Bound(*chat), ElementsAre(15, 16, 17, 18, 19));
    EXPECT_EQ(chat->diff, 600);
    EXPECT_EQ(chat->GetNode().Get<Widget>()->Height(), 900);

    chat->SetDataCount(21);
    Frames(11);
    // The list moves 5 units a frame to its new end, so the 60 of the added entry take 12 frames.
    // One more frame passes before it counts as at rest.
    EXPECT_EQ(chat->diff, 655);
    Frames(1);
    EXPECT_EQ(chat->diff, 660);
    Frames(1);
    EXPECT_FALSE(chat->IsMoving());

    // Readers of older messages are not disturbed.
    chat->GiveDiff(-100);
    Calls();
    chat->SetDataCount(22);
    Frames(3);
    EXPECT_EQ(chat->diff, 560);
    EXPECT_THAT(Calls(), testing::Contains("news").Times(1));
    // A chat that drops its oldest line for each new one keeps its count.
    chat->SetDataCount(22);
    EXPECT_THAT(Calls(), testing::Contains("news").Times(1));
    // A keyboard covers a part of the view, and goes again.
    const float last = CellAt(*chat, Bound(*chat).back()).LocalPosition().y;
    chat->SetScrollViewHeight(205);
    chat->SetScrollViewHeight(305);
    EXPECT_EQ(CellAt(*chat, Bound(*chat).back()).LocalPosition().y, last);
    EXPECT_THAT(Calls(), testing::Not(testing::Contains("news")));
}

TEST_F(Chats, CanBeReadFromTheEndToTheStartAndBack) {
    TestCell::heights = {{3, 20}, {7, 240}, {9, 0}, {12, 130}};
    const auto chat = NewChat(40);
    // Where an entry stands on the screen.
    const auto heightOf = [&](int index) { return CellAt(*chat, index).LocalPosition().y + chat->diff; };
    std::set<int> seen;
    for (const float step : {-25.0f, 25.0f}) {
        for (int i = 0; i < 200; ++i) {
            // Remembers where the bound entries stand on the screen before the step, so that those
            // still bound after it can be compared. Heights met for the first time may shift the
            // offset, but not what the player sees.
            const std::vector<int> before = Bound(*chat);
            std::map<int, float> places;
            for (const int index : before) places[index] = heightOf(index);
            const auto isOutside = [&] {
                return chat->diff < 0 || chat->diff > float(chat->GetNode().Get<Widget>()->Height()) - 300;
            };
            // The grid halves a step that begins outside the content, as under a finger.
            const float expected = isOutside() ? step / 2 : step;
            chat->GiveDiff(step);
            const std::vector<int> now = Bound(*chat);
            seen.insert(now.begin(), now.end());
            // Nothing jumps, and nothing is left out.
            for (const int index : now) {
                if (places.contains(index)) {
                    EXPECT_NEAR(heightOf(index), places[index] + expected, 0.1) << index;
                }
            }
            // The bound entries have to be a run without gaps; this includes entry 9, which has no
            // height.
            EXPECT_EQ(now.back() - now.front() + 1, static_cast<int>(now.size()));
            // Stops after the full step that crossed the edge. The way back begins outside with
            // halved steps, which must not end the loop at once.
            if (isOutside() && expected == step) break;
        }
        EXPECT_THAT(seen, SizeIs(40));
    }
}

TEST_F(Chats, StayAtTheirEnd) {
    TestCell::heights = {{39, 400}};
    const auto chat = NewChat(40);
    // The last entry becomes shorter.
    TestCell::heights[39] = 60;
    chat->RefreshObjHeight();
    const auto bottom = [&] {
        // Half of 60 below the middle is the lower edge of the last entry. At the end of the list
        // it lies on the lower edge of the view, at -300.
        return CellAt(*chat, 39).LocalPosition().y - 30 + chat->diff;  // from the upper edge of the view
    };
    EXPECT_EQ(bottom(), -300);
    chat->GiveDiff(-20);
    EXPECT_EQ(bottom(), -320);

    // The player asks for the end while a flick still leads elsewhere.
    scrollView->Press(true);
    scrollView->Drag(0, -80);
    scrollView->Press(false);
    Frames(2);
    chat->ViewDown();
    Frames(30);
    EXPECT_EQ(bottom(), -300);
}

TEST_F(Chats, KeepTheirLinesWhenOthersHaveChanged) {
    const auto chat = NewChat(20);
    for (const int index : {10, 15}) chat->SeeIndex(index);
    // These come back in one step.
    for (const int index : {12, 13, 14}) TestCell::heights[index] = 44;
    // How far the upper edge of entry 15 lies below the top of the view. A step of 98 brings back
    // entries 14 and 13 with 44 each and a part of 12, and the line must move by exactly 98,
    // although their heights were 60 before.
    const auto top = [&] { return -CellAt(*chat, 15).LocalPosition().y - 30 - chat->diff; };
    EXPECT_EQ(top(), 0);
    chat->GiveDiff(-98);
    EXPECT_EQ(top(), 98);

    // Lower ones come into view where entries were removed.
    for (int index = 0; index < 12; ++index) TestCell::heights[index] = 44;
    chat->SetDataCount(12);
    const std::vector<int> bound = Bound(*chat);
    EXPECT_EQ(bound.back(), 11);
    // The first bound entry, 44 high, must begin at or above the top of the view, or a blank strip
    // would show there.
    EXPECT_LE(-CellAt(*chat, bound.front()).LocalPosition().y - 22, chat->diff);
}

TEST_F(Chats, KeepTheirLinesWhenOneInViewGetsShorter) {
    const auto chat = NewChat(0);
    chat->IsAutoSeeBottom = false;
    chat->SetDataCount(20);
    chat->SeeIndex(5);
    // What comes up below was never shown.
    for (const int index : {6, 7}) TestCell::heights[index] = 10;
    chat->RefreshObjHeight();
    EXPECT_EQ(chat->diff, 300);
    // Entry 5 keeps its place at 300 and ends at 360. Two entries of 10 and two of 60 lead to 500,
    // and half of entry 10 to 530.
    EXPECT_EQ(CellAt(*chat, 10).LocalPosition().y, -530);
}

TEST_F(Chats, StayAtTheirEndWhenAChangedLineComesBack) {
    const auto chat = NewChat(20);
    // It has been seen before, and has changed since.
    for (const int index : {0, 12, 15}) chat->SeeIndex(index);
    TestCell::heights[14] = 110;
    TestCell::heights[17] = 10;
    chat->RefreshObjHeight();
    // Entry 17 loses 50, so entry 14 comes into view above with 110 instead of the 60 known from
    // before. The end must stay on the lower edge of the view all the same.
    EXPECT_EQ(CellAt(*chat, 19).LocalPosition().y - 30 + chat->diff, -300);
}

TEST_F(Chats, HaveAnyLength) {
    const auto chat = NewChat(1'000'000'000);
    // With 60 for each entry the offset would be near 60,000,000,000, where floats are 4096 apart.
    // It could not tell an entry from dozens of its neighbours, and walking through all of them
    // would take far too long.
    EXPECT_TRUE(chat->GetObjByIndex(999'999'999));
}

TEST_F(Chats, FillTheirViewWithFewCells) {
    const auto chat = NewGrid([](UITarvoGridLua& grid) {
        grid.cellHeight = -60;
        grid.AutoReset = false;
    });
    chat->SetDataCount(40);
    // On the second way back all heights are known.
    for (const float step : {-41.0f, 41.0f, -41.0f}) {
        for (int i = 0; i < 50; ++i) {
            chat->GiveDiff(step);
            std::set<int> lines;
            for (const int index : Bound(*chat))
                lines.insert(static_cast<int>(-CellAt(*chat, index).LocalPosition().y) / 60);
            // All entries are 60 high here, so the whole part of a position divided by 60 is its
            // line. Each line that touches the view needs a cell. Past the start the offset is
            // negative, hence the lower limit of 0.
            const int first = std::max(static_cast<int>(chat->diff / 60), 0);
            for (int line = first; float(line) * 60 < chat->diff + 300 && line < chat->GetGroupCount(); ++line)
                EXPECT_TRUE(lines.contains(line)) << chat->diff;
        }
    }
    // What shows of a tall one comes before those that are not in view yet.
    TestCell::heights[10] = 140;
    for (const int index : {10, 11}) chat->SeeIndex(index);
    // Together these go back by 1 from the top of entry 11, so only the last unit of entry 10 is
    // in view. It still needs its cell.
    for (const float step : {35.0f, -36.0f}) chat->GiveDiff(step);
    EXPECT_TRUE(chat->GetObjByIndex(10));
}

TEST_F(Chats, ShowTheEntryThatIsAskedFor) {
    const auto chat = NewChat(0);
    chat->SeeIndex(3);
    EXPECT_THAT(Binds(), IsEmpty());
    chat->IsAutoSeeBottom = false;
    chat->SetDataCount(100);
    for (const int index : {50, 98, 3}) {
        chat->SeeIndex(index);
        const float place = CellAt(*chat, index).LocalPosition().y + 30 + chat->diff;
        // The entry asked for comes to the top of the view. After 98 there are only 120 units
        // left, so the end stops it 300 - 120 = 180 lower.
        EXPECT_EQ(place, index == 98 ? -180 : 0) << index;
    }
    // No offset says exactly where this one begins.
    for (int index = 0; index < 100; ++index) TestCell::heights[index] = 60.13f;
    // Emptying the list first makes it start over with the new heights.
    for (const int count : {0, 100}) chat->SetDataCount(count);
    chat->SeeIndex(50);
    EXPECT_TRUE(chat->GetObjByIndex(50));
}

TEST_F(Chats, BendWithTheirPlaceInTheView) {
    const auto chat = NewChat(20);
    chat->ConduplicateLine = true;
    // The curve is switched on after the cells were placed, so a first move comes before the place
    // is measured.
    chat->GiveDiff(-30);
    const float before = CellAt(*chat, 16).LocalPosition().x;
    chat->GiveDiff(-10);
    // Down by 10 of 300 units, which is that part of the curve.
    EXPECT_NEAR(CellAt(*chat, 16).LocalPosition().x, before - 100 * 10 / 300.0f, 0.1);
}

TEST_F(Chats, CellsAreMeasuredFromTheirMiddle) {
    TestCell::heights = {{0, 50}, {1, 80}, {2, 70}};
    const auto chat = NewChat(3);
    std::vector<float> places;
    for (int i = 0; i < 3; ++i) places.push_back(CellAt(*chat, i).LocalPosition().y);
    // Heights of 50, 80 and 70 put the middles at 25, 50 + 40 and 130 + 35. Together they are
    // shorter than the view, so the chat begins at the top although it follows its end.
    EXPECT_THAT(places, ElementsAre(-25, -90, -165));
    // A text has grown.
    TestCell::heights[1] = 100;
    chat->RefreshObjHeight();
    // Entry 1 has grown by 20, and the middle of the one below it moves down by as much.
    EXPECT_EQ(CellAt(*chat, 2).LocalPosition().y, -185);
}

}  // namespace
