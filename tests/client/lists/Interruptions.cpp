/*
 * Plays one fixed course of touches and movement on a scrolling list and breaks into it at each
 * frame with something else: another finger, a new count, a reset, a closed window or an order
 * from a script. BreakInto wraps one kind of list in a Subject of closures, and BreakIn repeats
 * the course over it, checking the cells at the interruption and the place of rest at the end.
 * Orders from scripts wait in sAnswer until a Lua bind function or a cell that shows up calls
 * Answer. Separate tests cover taps and orders given from within other orders.
 */
#include <functional>

#include "client/lists/CustomerDragAndDrop.h"
#include "client/lists/GridForwarders.h"
#include "engine/physics/Collider.h"
#include "engine/widget/WidgetEventListener.h"
#include "tests/client/lists/Lists.h"

using namespace client;
using namespace engine;

namespace {

/// An order that the scripts give the next time that the list calls them.
std::function<void()> sAnswer;

void Answer() {
    // The answer leaves sAnswer before it runs. So it runs once, even if it makes the list call
    // the scripts again, and it may itself leave a new answer behind.
    if (const auto answer = std::exchange(sAnswer, nullptr)) answer();
}

/// A list in a window. A finger drags it there and back and throws it, and later it runs to its end. Something comes in
/// between, once in every frame of that course.
class Interruptions : public WithLists {
protected:
    // Except for Entries these count frames: the finger lifts in frame 9, the run to the end
    // starts in frame 40 and the course is over after 60. Interruptions thus fall on the drag, on
    // what follows the throw and on the run.
    static constexpr int Entries = 20, Release = 9, Run = 40, Length = 60;

    // The closures hide what differs between grids and pickers, so that BreakIn can play the same
    // course on both. They are called for one course after another, so begin has to work from
    // whatever state the last interruption left.
    struct Subject {
        Ref<RecyclingGrid> list;
        /// How far the finger goes in a frame.
        glm::vec2 way;
        /// Brings the list to where each course begins.
        std::function<void()> begin;
        // One of the interruptions, so it has to work in the middle of a movement too.
        std::function<void()> reset;
        // Leads to an entry: grids jump there with SeeIndex, pickers turn there with MoveSeeIndex.
        // It is also called from within the list's own calls to the scripts.
        std::function<void(int index)> see;
        /// Looks at the cells, in any frame.
        std::function<void()> check;
        /// Looks at the place where the list rests.
        std::function<void()> checkRest;
    };

    Interruptions() {
        AddTemplate("Window", R"({"name": "Window", "components": [{"WidgetPanel": {}}]})");
        ShowWindow();
        // The panel moves into the window, so that closing the window hides the list as well.
        panel->GetNode().SetParent(Window("Window"));
        const auto area = NewNode("Area", panel->GetNode())->Add<Widget>();
        area->SetSize(300, 300);
        touched = area->GetNode();
        touched->Add<BoxCollider>();
        area->ResizeCollider();

        lua_State* state = manager->Lua()->Current();
        // A function for Lua cannot capture anything, which is why the answer lives in a global.
        // Returning 0 tells Lua that there are no results.
        lua_pushcfunction(state, [](lua_State*) {
            Answer();
            return 0;
        });
        lua_setglobal(state, "Answer");
        // The qualifier is needed because the constant Run of this class hides the function. Both
        // bind functions lead to Answer, so an answer can come when a cell is bound as well as
        // when one is released.
        WithLists::Run("AddBinds2 = function() Answer() end RemoveBinds2 = AddBinds2");
    }
    // Both are static and may hold references to locals of a test, so they must not last into the
    // next one.
    ~Interruptions() override { sAnswer = TestCell::onShown = nullptr; }

    void ShowWindow() { root->ShowUiByType(0, "Window", 0, 0, 0, 0, 0, 0, 0); }
    // Places are relative to the point (667, 375), and the finger's number keeps the events of two
    // touches apart.
    void Push(int finger, InputEvent::Kind kind, glm::vec2 place) {
        Input::Current().Push({.kind = kind, .finger = finger, .position = place + glm::vec2(667, 375)});
    }
    // The lists are moved by static updates, one for each type, and not by the loop alone. All
    // five are called so that the same frame serves any subject; another type of list would need
    // its own call here.
    void Frame() {
        loop.Step(0.02f);
        UITarvoGridLua::DoUpdate();
        UITarvoRoundGridLua::DoUpdate();
        UITarvoRoundScaleGridLua::DoUpdate();
        UITarvoRoundSectorGridLua::DoUpdate();
        UITarvoIrregularityIndexGridLua::DoUpdate();
    }
    void Play(const Subject& subject, int frame) {
        using enum InputEvent::Kind;
        // In units of way the finger is at 1, 2, 3 in frames 1 to 3, back at 0 in frame 4 and at
        // -12 in frame 8. With a way of 12 that is 36 at the furthest and -144 at the end, so it
        // is still moving fast when it lifts.
        const auto finger = [&](int time) { return subject.way * (time < 4 ? float(time) : 12 - 3 * float(time)); };
        if (frame == 0) Push(1, TouchBegan, {0, 0});
        if (frame > 0 && frame < Release) Push(1, TouchMoved, finger(frame));
        // The finger lifts where the last move left it, frame 8, so the release adds no movement
        // of its own.
        if (frame == Release) Push(1, TouchEnded, finger(frame - 1));
        if (frame == Run) subject.list->StartAnimation3();
        Frame();
    }

    void BreakIn(const Subject& subject) {
        using enum InputEvent::Kind;
        RecyclingGrid& list = *subject.list;
        // The list is emptied before the answer is set, so that the emptying cannot use it up.
        // Filling the list again then gives the answer while the new cells are still being shown.
        const auto showAnew = [&](std::function<void()> answer) {
            list.SetDataCount(0);
            TestCell::onShown = Answer;
            sAnswer = std::move(answer);
            list.SetDataCount(Entries);
        };
        // "nothing" has to stay first: its first course is the one that later courses are compared
        // with. The closures refer to list and subject, which outlive them within this call.
        const std::pair<const char*, std::function<void()>> interruptions[] = {
            {"nothing", [] {}},
            {"another finger",
             [&] {
                 // The whole second touch falls into one frame, while the first finger may still
                 // be down.
                 Push(2, TouchBegan, {10, 10});
                 Push(2, TouchMoved, {10, 60});
                 Push(2, TouchEnded, {10, 60});
             }},
            {"fewer entries", [&] { list.SetDataCount(4); }},
            {"more entries", [&] { list.SetDataCount(2 * Entries); }},
            {"no entries", [&] { list.SetDataCount(0); }},
            {"a reset", subject.reset},
            {"a hidden window",
             [&] {
                 root->CloseUI("Window", 0, 0, 0, "");
                 // Closing has to stop the movement at once, before another frame runs.
                 EXPECT_FALSE(list.IsMoving());
                 for (int i = 0; i < 3; ++i) Frame();
                 ShowWindow();
             }},
            {"an answer that shortens it", [&] { sAnswer = [&] { list.SetDataCount(4); }; }},
            {"an answer to more entries that takes them away",
             [&] {
                 // Starting from 6 makes sure that going to 20 needs entries bound anew, and the
                 // answer cuts the list to 2 while that is still under way.
                 list.SetDataCount(6);
                 sAnswer = [&] { list.SetDataCount(2); };
                 list.SetDataCount(Entries);
             }},
            {"an answer that leads elsewhere", [&] { sAnswer = [&] { subject.see(2); }; }},
            {"an answer that leads to the end", [&] { sAnswer = [&] { list.StartAnimation3(); }; }},
            {"a new cell that shortens it", [&] { showAnew([&] { list.SetDataCount(4); }); }},
            {"a new cell that leads elsewhere", [&] { showAnew([&] { subject.see(2); }); }},
        };
        // Where the undisturbed list stands after each frame. It is filled in the very first
        // course and only read from then on.
        std::vector<float> course;
        int failures = Failures();
        for (const auto& [name, interrupt] : interruptions) {
            for (int moment = 0; moment < Length; ++moment) {
                SCOPED_TRACE(name + (" in frame " + std::to_string(moment)));
                subject.begin();
                for (int frame = 0; frame < Length; ++frame) {
                    // The interruption comes before the touches of its frame, so the list meets
                    // both in one update.
                    if (frame == moment) interrupt();
                    Play(subject, frame);
                    if (frame == moment) subject.check();
                    // Each course begins like the first, whatever came in between in the one before.
                    if (course.size() < Length) course.push_back(list.diff);
                    // Only frames before the interruption can be compared. A difference there
                    // means that begin did not undo what the previous course left.
                    if (frame < moment) {
                        EXPECT_EQ(list.diff, course[std::size_t(frame)]) << frame;
                    }
                }
                // At least five frames pass, in case a movement has yet to start. The limit of
                // 2000 turns a list that never rests into a failure below instead of a test that
                // hangs.
                for (int frame = 0; frame < 5 || (list.IsMoving() && frame < 2000); ++frame) Frame();
                EXPECT_FALSE(list.IsMoving());
                // An answer that nobody called for would otherwise go off in the next course's
                // begin.
                sAnswer = TestCell::onShown = nullptr;
                subject.check();
                subject.checkRest();
                // The first moment says enough about an interruption.
                if (std::exchange(failures, Failures()) != Failures()) break;
            }
        }
    }
    // A passed EXPECT adds no part to the result, so a count that has grown since the last look
    // means that something failed in between.
    static int Failures() {
        return testing::UnitTest::GetInstance()->current_test_info()->result()->total_part_count();
    }

    /// Cells fill the view without a gap, each in its place.
    static void ExpectFilled(const UITarvoGridLua& grid, float (*heightOf)(int index)) {
        const std::vector<int> bound = Bound(grid);
        const auto cells = grid.GetNode().Children();
        const auto shown = std::ranges::count_if(cells, [](const Ref<Node>& cell) { return cell->Active(); });
        // Children without an entry have to be inactive, or the view would show cells left over
        // from before.
        EXPECT_EQ(shown, static_cast<int>(bound.size()));
        ASSERT_EQ(bound.empty(), grid.GetDataCount() == 0);
        if (bound.empty()) return;
        // Bound lists entries in ascending order, so the span equals the size only if none is
        // missing: 3, 4, 6 spans 4 but has 3.
        EXPECT_EQ(bound.back() - bound.front() + 1, static_cast<int>(bound.size()));
        float place = 0;
        for (const int index : bound) {
            // Cells hang downwards from y = 0 and are placed by their centre: at y = -150 with a
            // height of 100 the top is at 100.
            const float top = -CellAt(grid, index).LocalPosition().y - heightOf(index) / 2;
            EXPECT_TRUE(CellAt(grid, index).ActiveInHierarchy());
            // The first cell has none before it and is compared with itself; the others must start
            // where the one above ends.
            EXPECT_NEAR(top, index == bound.front() ? top : place, 0.01) << index;
            // Entry 0 is exempt, because a list pulled beyond its beginning shows a gap above it.
            if (index == bound.front() && index > 0) {
                EXPECT_LE(top, grid.diff) << index;
            }
            place = top + heightOf(index);
        }
        // The same at the lower edge, 300 below diff, unless the last entry is already shown.
        if (bound.back() < grid.GetDataCount() - 1) {
            EXPECT_GE(place, grid.diff + 300);
        }
    }
    void BreakInto(const Ref<UITarvoGridLua>& grid, float (*heightOf)(int index)) {
        // A test may come here twice with the same touched node, so the component is reused and
        // pointed at the scroll view of the newest grid.
        touched->GetOrAdd<UITarvoDragScrollViewLua>()->mScroll = scrollView;
        BreakIn({.list = grid,
                 .way = {0, 12},
                 .begin =
                     [=] {
                         grid->SetDataCount(0);
                         grid->SetDataCount(Entries);
                         grid->SeeIndex(8);
                     },
                 .reset = [=] { grid->Reset(); },
                 .see = [=](int index) { grid->SeeIndex(index); },
                 .check = [=] { ExpectFilled(*grid, heightOf); },
                 .checkRest =
                     [=] {
                         EXPECT_GE(grid->diff, 0);
                         // Together with the line above this also demands that the grid's widget
                         // is at least 300 high, even when the list is short or empty.
                         EXPECT_LE(grid->diff, grid->GetNode().Get<Widget>()->Height() - 300);
                     }});
    }
    /// `prepare` sets what a template would.
    template <class Grid, class Forwarder>
    void BreakInto(float step, auto prepare) {
        const auto picker = NewList<Grid>([&](Grid& list) {
            list.cellWidth = list.cellHeight = 100;
            prepare(list);
        });
        const auto forwarder = touched->Add<Forwarder>();
        forwarder->mGrid = picker;
        BreakIn({.list = picker,
                 .way = {0, 12},
                 .begin =
                     [=] {
                         picker->SetDataCount(Entries);
                         picker->SeeIndex(8);
                     },
                 .reset = [=] { picker->Reset(); },
                 .see = [=](int index) { picker->MoveSeeIndex(index); },
                 .check = [] {},
                 .checkRest =
                     [=] {
                         if (picker->GetDataCount() == 0) return;
                         // A picker must rest exactly on an entry. With a step of 20, a diff of
                         // 160 gives entry 8, while 161 also gives 8 but fails the comparison
                         // below.
                         const int index = static_cast<int>(std::round(picker->diff / step));
                         EXPECT_EQ(picker->diff, step * float(index));
                         ASSERT_TRUE(picker->GetObjByIndex(index)) << index;
                         EXPECT_TRUE(CellAt(*picker, index).ActiveInHierarchy());
                     }});
        // The forwarder sits on the shared node and would pass the touches of the next picker to
        // this one as well.
        DestroyNow(forwarder);
        DestroyNow(picker->GetNode());
    }

    Ref<Node> touched;
};

// A tap on a running list only stops it, so the first tap counts no click and the second one does.
TEST_F(Interruptions, ByATapPressNothing) {
    using enum InputEvent::Kind;
    const auto grid = NewGrid();
    touched->Add<UITarvoDragScrollViewLua>()->mScroll = scrollView;
    int clicks = 0;
    WidgetEventListener::Get(*touched)->onClick.Add(this, [&] { ++clicks; });
    grid->SetDataCount(Entries);
    grid->StartAnimation3();
    for (const int heard : {0, 1}) {
        for (const auto kind : {TouchBegan, TouchEnded}) {
            Push(1, kind, {0, 0});
            Frame();
        }
        EXPECT_EQ(clicks, heard);
    }
}

TEST_F(Interruptions, OfLines) {
    for (const bool begins : {true, false})
        BreakInto(NewGrid([&](UITarvoGridLua& grid) { grid.AutoReset = begins; }), [](int) { return 100.0f; });
}

TEST_F(Interruptions, OfChats) {
    // As many cells as the view needs at least.
    BreakInto(NewGrid([](UITarvoGridLua& grid) {
                  grid.cellHeight = -60;
                  grid.AutoReset = false;
              }),
              [](int) { return 60.0f; });

    // It captures nothing and so converts to the function pointer that BreakInto takes. Heights
    // range from 40 to 129: entry 1 has 77, entry 2 has 114 and entry 3 has 61.
    const auto heightOf = [](int index) { return 40.0f + float(index * 37 % 90); };
    // Heights are needed for twice the entries, because one interruption doubles the count.
    for (int index = 0; index < 2 * Entries; ++index) TestCell::heights[index] = heightOf(index);
    BreakInto(NewGrid([](UITarvoGridLua& grid) { grid.cellHeight = -60; }), heightOf);
}

// Each order makes the list call the scripts, whose answer gives another order before the first
// has returned. The inner order is the later one and has to win.
TEST_F(Interruptions, TheLastOrderCounts) {
    const auto chat = NewGrid([](UITarvoGridLua& grid) { grid.cellHeight = -60; });
    const std::function<void()> orders[] = {
        [&] { chat->SetDataCount(Entries + 1); },
        [&] { chat->SetDataCount(0), chat->SetDataCount(Entries); },
        [&] { chat->SeeIndex(9); },
        [&] { chat->ViewDown(); },
        [&] { chat->GiveDiff(-290); },
    };
    for (const auto& order : orders) {
        chat->SetDataCount(0);
        chat->SetDataCount(Entries);
        sAnswer = [&] { chat->SeeIndex(7); };
        order();
        // If the order had not called the scripts, the answer would still be waiting and the
        // checks below would say nothing.
        EXPECT_FALSE(sAnswer) << &order - orders;
        // Cells are 60 high here, so taking away 30 gives the top of entry 7, which has to be at
        // the top of the view: 7 * 60 = 420.
        EXPECT_EQ(-CellAt(*chat, 7).LocalPosition().y - 30, chat->diff) << &order - orders;
        EXPECT_FALSE(chat->IsMoving()) << &order - orders;
    }

    // An answer that leads to the end, where measuring goes on after it and needs all cells.
    const auto small = NewGrid([](UITarvoGridLua& grid) {
        grid.cellHeight = -60;
        grid.AutoReset = false;
    });
    // The first order names std::function, which settles the type of the list; the second lambda
    // converts to it.
    for (const auto& order : {std::function([&] { small->GiveDiff(-290); }), {[&] { small->SeeIndex(3); }}}) {
        small->SetDataCount(0);
        small->SetDataCount(Entries);
        sAnswer = [&] { small->ViewDown(); };
        order();
        EXPECT_FALSE(sAnswer);
        ExpectFilled(*small, [](int) { return 60.0f; });
        EXPECT_EQ(Bound(*small).back(), Entries - 1);
    }

    // A picker hears it while it comes to rest.
    const auto drum = NewList<UITarvoRoundScaleGridLua>([](auto& list) { list.jiao = 30; });
    drum->SetDataCount(Entries);
    // Half a unit past entry 2, which stands at 2 * 30 = 60, so that letting go leaves a bit of
    // way to settle.
    drum->SetDiff(60.5f, false);
    sAnswer = [&] { drum->MoveSeeIndex(5); };
    drum->Press(true);
    drum->Press(false);
    for (int i = 0; i < 40; ++i) Frame();
    // Entry 5 of the answer, at 5 * 30, and not the 60 that was nearest on release.
    EXPECT_EQ(drum->diff, 150);
}

// The first argument is the diff from one entry to the next: the angle jiao for the drums and the
// sector, the cell height of 100 for the last list.
TEST_F(Interruptions, OfPickers) {
    const auto turns = [](auto& drum) {
        drum.radius = 300;
        drum.jiao = 20;
    };
    BreakInto<UITarvoRoundGridLua, UITarvoDragRoundGridLua>(20, turns);
    BreakInto<UITarvoRoundScaleGridLua, UITarvoDragRoundScaleGridLua>(20, turns);
    BreakInto<UITarvoRoundSectorGridLua, UITarvoDragRoundSectorGridLua>(20, turns);
    BreakInto<UITarvoIrregularityIndexGridLua, UITarvoDragIrregularityGridLua>(
        100, [](auto& list) { list.GetNode().template Get<Widget>()->SetSize(100, 300); });
}

}  // namespace
