/*
 * Tests lists that come to rest on an entry: drums, a fan and a ring, and a list whose cells grow
 * and shrink with their place. Helpers build each picker with ten entries and fixed angles, so
 * that expected places follow from the index times the step. Scripts hear of stops through Rests
 * and of entries passed on the way through Passes; Told hands out and clears those notes, so the
 * order of calls to it matters. Movement happens only in Frames, which steps the loop and then
 * pumps the pickers. The last test looks at the pointer and the discs of rings.
 */
#include "client/lists/CircleDecorations.h"
#include "client/lists/GridForwarders.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/widget/WidgetLabel.h"
#include "tests/client/lists/Lists.h"

using namespace client;
using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

class Pickers : public WithLists {
protected:
    Pickers() {
        // Both only note their argument, so that Told can give back what a picker said, in order.
        Run("function Rests(index) Note('rests', index) end function Passes(index) Note('passes', index) end");
    }

    // The usual settings come first, so prepare can override them. What the list says while it is
    // filled is dropped, and tests start with no notes.
    template <class T>
    Ref<T> NewPicker(int count, auto prepare) {
        const auto picker = NewList<T>([&](T& list) {
            list.cellWidth = list.cellHeight = 100;
            list.LuaFunctionName = "Rests";
            prepare(list);
        });
        picker->SetDataCount(count);
        Calls();
        return picker;
    }
    // With a jiao of 20, entry n is in front when diff is 20 * n, and ten entries end at 180.
    Ref<UITarvoRoundGridLua> NewDrum(int count = 10) {
        return NewPicker<UITarvoRoundGridLua>(count, [](auto& drum) {
            drum.radius = 300;
            drum.jiao = 20;
        });
    }
    Ref<UITarvoRoundScaleGridLua> NewScaledDrum() {
        return NewPicker<UITarvoRoundScaleGridLua>(10, [](auto& drum) {
            drum.radius = 300;
            drum.jiao = 20;
            drum.posXRef = 1.5f;
            drum.minScale = 0.5f;
            // Only this picker also reports the entries that it passes on its way.
            drum.LuaFunctionChangName = "Passes";
        });
    }
    Ref<UITarvoRoundSectorGridLua> NewSector(auto prepare) {
        return NewPicker<UITarvoRoundSectorGridLua>(10, [&](auto& sector) {
            sector.radius = 400;
            sector.jiao = 30;
            prepare(sector);
        });
    }
    Ref<UITarvoIrregularityIndexGridLua> NewScaledList() {
        return NewPicker<UITarvoIrregularityIndexGridLua>(
            10, [](auto& list) { list.GetNode().template Get<Widget>()->SetSize(100, 300); });
    }

    /// Entries that the scripts were told.
    std::vector<std::string> Told() {
        std::vector<std::string> told = Calls();
        // Bindings are recorded in the same list and start with a sign; what is left comes from
        // Rests and Passes.
        std::erase_if(told, [](const std::string& call) { return call[0] == '+' || call[0] == '-'; });
        return told;
    }
    // Hides the function of the base class, which pumps only the plain grid and would leave these
    // pickers standing.
    void Frames(int count) {
        for (int i = 0; i < count; ++i) {
            loop.Step(0.02f);
            UITarvoRoundGridLua::DoUpdate();
            UITarvoRoundScaleGridLua::DoUpdate();
            UITarvoRoundSectorGridLua::DoUpdate();
            UITarvoIrregularityIndexGridLua::DoUpdate();
        }
    }
    static void ExpectNear(glm::vec3 a, glm::vec3 b) { EXPECT_NEAR(distance(a, b), 0, 0.01) << a.x << " " << a.y; }
};

TEST_F(Pickers, ADrumShowsTheEntriesInFront) {
    const auto drum = NewDrum();
    EXPECT_THAT(drum->GetNode().Children(), SizeIs(11));
    EXPECT_THAT(Bound(*drum), ElementsAre(0, 1, 2, 3, 4));
    drum->SeeIndex(3);
    EXPECT_THAT(Told(), ElementsAre("rests 3"));
    // At entry 3 the drum stands at 60. Entry 7, at 140, is 80 degrees from the front and still
    // shown; entry 8 would be 100 away, behind the side.
    EXPECT_THAT(Bound(*drum), ElementsAre(0, 1, 2, 3, 4, 5, 6, 7));
    ExpectNear(CellAt(*drum, 3).LocalPosition(), {50, 0, 0});
    CellAt(*drum, 7).Add<WidgetLabel>();
    // The drum already stands at 60. Setting it again lays out the cells once more, so that the
    // label added just now gets its alpha.
    drum->SetDiff(60, false);
    EXPECT_NEAR(CellAt(*drum, 7).Get<WidgetLabel>()->Alpha(), 0.5, 0.001);
}

TEST_F(Pickers, ADrumComesToRestAndSaysWhere) {
    const auto drum = NewDrum();
    struct Case {
        float drag;
        bool isHeld;
        float rest;
    };
    // The cases run on one drum, so each starts where the last came to rest. Held, it settles on
    // an entry nearby: 29 ends at 20, and 11 more from there at 40. Let go at once, 5 more from 40
    // is carried on to 60, while -0.5 is too slow to leave 60.
    for (const auto& [drag, isHeld, rest] : {Case{29, true, 20}, {11, true, 40}, {5, false, 60}, {-0.5f, false, 60}}) {
        drum->Press(true);
        drum->MovePos(0, drag);
        // Frames without movement between the drag and the release let the speed of the drag die
        // down.
        if (isHeld) Frames(4);
        drum->Press(false);
        Frames(60);
        EXPECT_EQ(drum->diff, rest) << drag;
        EXPECT_THAT(Told(), ElementsAre("rests " + std::to_string(int(rest / 20)))) << drag;
    }
    // A tap does not move it with the speed of an earlier drag.
    drum->Press(true);
    drum->Press(false);
    EXPECT_FALSE(drum->IsMoving());
    // No entry follows the last one.
    drum->SetDiff(178.5f, false);
    drum->Press(true);
    // That makes 179.99, just short of the last entry at 9 * 20 = 180, and still moving forwards
    // on release.
    drum->MovePos(0, 1.49f);
    drum->Press(false);
    Frames(60);
    EXPECT_EQ(drum->diff, 180);
}

// Most of these steps have no exact float, so index * step / step can come out slightly below the
// index. Cutting off the fraction would then name the entry before it.
TEST_F(Pickers, TheEntryIsRightForEveryStep) {
    for (const float step : {7.2f, 0.7f, 11.1f, 33.3f}) {
        const auto list = NewPicker<UITarvoRoundGridLua>(100, [&](auto& drum) { drum.jiao = step; });
        for (int index = 0; index < 100; ++index) {
            list->SeeIndex(index);
            // Drops what SeeIndex said, so that the note checked below comes from the press and
            // release.
            Told();
            list->Press(true);
            list->Press(false);
            Frames(1);
            EXPECT_THAT(Told(), testing::Contains("rests " + std::to_string(index))) << step;
        }
    }
}

TEST_F(Pickers, AScaledDrumSinksAndSlides) {
    const auto drum = NewScaledDrum();
    EXPECT_THAT(Told(), IsEmpty());
    const Node& cell = CellAt(*drum, 1);
    // The height is 300 * sin 20 degrees, as entry 1 is one step away from the front.
    ExpectNear(cell.LocalPosition(), {20, -102.606f, 0});
    // Half of the size is lost over 90 degrees, so 20 degrees leave 1 - 0.5 * 20 / 90.
    EXPECT_NEAR(cell.LocalScale().x, 0.8889, 0.001);
    // A hundred for each of the 70 degrees that are left to the side at 90, plus the 7 of the
    // template. Cells nearer to the front thus cover the others.
    EXPECT_EQ(cell.Get<Widget>()->Depth(), 7007);

    drum->MoveSeeIndex(2);
    // The move takes twelve frames of 0.02 seconds: after eleven it is still on its way, after the
    // twelfth it is exactly there.
    Frames(11);
    EXPECT_NE(drum->diff, 40);
    Frames(1);
    EXPECT_EQ(drum->diff, 40);
    EXPECT_THAT(Told(), ElementsAre("passes 1", "passes 2", "rests 2"));
    // The drum already rests on entry 2, so this order must not make it report the stop again.
    drum->MoveSeeIndex(2);
    Frames(2);
    EXPECT_THAT(Told(), IsEmpty());
    // One call turns this drum by no more than 10 here, from 40 to 50, however far the finger
    // went.
    drum->MovePos(0, 100);
    EXPECT_EQ(drum->diff, 50);
}

TEST_F(Pickers, AFanAndARing) {
    const auto ring = NewSector([](auto& sector) { sector.IsCircel = true; });
    // On the ring entry 1 is 15 degrees from the top: 400 * sin 15 and 400 * cos 15. The rotation
    // of 345 is the same angle the other way round, and the depth is 75 * 100 + 7.
    ExpectNear(CellAt(*ring, 1).LocalPosition(), {103.53f, 386.37f, 0});
    EXPECT_NEAR(CellAt(*ring, 1).LocalEuler().z, 345, 0.01);
    EXPECT_EQ(CellAt(*ring, 1).Get<Widget>()->Depth(), 7507);
    ring->MoveSeeIndex(3);
    // Read without a frame in between: a ring is at its new place at once.
    EXPECT_EQ(ring->diff, 120);
    ring->SetCircelDiff(9);
    ExpectNear(CellAt(*ring, 9).LocalPosition(), {0, 400, 0});

    const auto fan = NewSector([](auto& sector) {
        sector.movement = TarvoMovement::Horizontal;
        sector.layout = TarvoLayout::Bottom;
    });
    // Entries are 30 degrees apart, so entry 3 is just at the side, at 90, and entry 4, at 120, is
    // behind it.
    EXPECT_THAT(Bound(*fan), ElementsAre(0, 1, 2, 3));
    fan->SetDiff(25, false);  // entry 1 at -5 degrees
    EXPECT_EQ(CellAt(*fan, 1).Get<Widget>()->Depth(), 8607);
    // One that comes from behind the side keeps the order of its widgets.
    EXPECT_EQ(CellAt(*fan, 4).Get<Widget>()->Depth(), -493);
    // Entry 4 goes from 94 degrees, still behind the side, to 76 in front of it. Its depth is then
    // 14 * 100 + 7.
    fan->SetDiff(26, false);
    fan->SetDiff(44, false);
    EXPECT_EQ(CellAt(*fan, 4).Get<Widget>()->Depth(), 1407);
    fan->Press(true);
    Frames(4);
    fan->Press(false);
    Frames(40);
    // Held at 44 and let go, the fan settles on entry 1 at 30, which is nearer than entry 2 at 60.
    EXPECT_EQ(fan->diff, 30);
    EXPECT_THAT(Told(), ElementsAre("rests 1"));
}

TEST_F(Pickers, CellsOfAScaledListTakeRoomByTheirSize) {
    const auto list = NewScaledList();
    // Each cell starts where the scaled one above it ends. Sizes are 16.67, 50 and 83.33, so the
    // centre of entry 1 is at 16.67 + 25 = 41.67 and that of entry 2 at 66.67 + 41.67 = 108.33.
    for (const auto& [index, scale, y] :
         {std::tuple(0, 0.1667f, -8.333f), {1, 0.5f, -41.667f}, {2, 0.8333f, -108.333f}}) {
        EXPECT_NEAR(CellAt(*list, index).LocalScale().x, scale, 0.001) << index;
        EXPECT_NEAR(CellAt(*list, index).LocalPosition().y, y, 0.01) << index;
    }
    list->MoveSeeIndex(3);
    Frames(40);
    EXPECT_THAT(Told(), ElementsAre("rests 3"));
    list->MoveSeeIndex(3);
    Frames(2);
    EXPECT_THAT(Told(), IsEmpty());
    // A snap waits for the window.
    list->MoveSeeIndex(100);
    // While the data root is inactive the list keeps its place at entry 3. Once it is back the
    // move goes on to 900, the last of ten entries, because 100 lies beyond the end.
    data->GetNode().SetActive(false);
    Frames(3);
    EXPECT_EQ(list->diff, 300);
    data->GetNode().SetActive(true);
    Frames(60);
    EXPECT_EQ(list->diff, 900);
}

TEST_F(Pickers, ScriptsCountFromOneButInPlainDrums) {
    // Binds a property of the list to a value and changes that value as the scripts would. The
    // frames afterwards give pickers that turn slowly time to arrive.
    const auto push = [this](const RecyclingGrid& list, const char* property, double value) {
        const auto cell = list.GetNode().Add<LuaBindCell>();
        cell->PropertyName = property;
        cell->CreateBind("W");
        LuaBindManager::SetChanges({{cell->GetBindId(), value}});
        Frames(30);
    };
    const auto drum = NewDrum();
    // The plain drum takes the number as an index from zero: 1 is the second entry, at 20.
    push(*drum, "RoundGridSeeIndex", 1);
    EXPECT_EQ(drum->diff, 20);
    const auto scaled = NewScaledDrum();
    // Moves the drum away first, so that the 0 expected below shows that the script's 1 led to the
    // first entry.
    scaled->SetDiff(60, false);
    push(*scaled, "RoundScaleGridSeeIndex", 1);
    EXPECT_EQ(scaled->diff, 0);
    push(*scaled, "RoundScaleGridCount", 3);
    EXPECT_EQ(scaled->GetDataCount(), 3);
    const auto list = NewScaledList();
    push(*list, "IrregularitySeeIndex", 4);
    EXPECT_EQ(list->diff, 300);
    const auto fan = NewSector([](auto&) {});
    // The fourth entry has index 3, and 3 * 30 is 90.
    push(*fan, "RoundSectorGridSeeIndex", 4);
    EXPECT_EQ(fan->diff, 90);
}

TEST_F(Pickers, AnAnswerToAStopMayMoveTheListAgain) {
    const auto drum = NewScaledDrum();
    Run("function Rests(index) Note('rests', index) end");
    drum->MoveSeeIndex(1);
    Frames(20);
    drum->MoveSeeIndex(2);
    drum->Press(true);  // a stop and a start between two pumps
    drum->MovePos(0, 100);
    drum->Press(false);
    EXPECT_TRUE(drum->IsMoving());
    Frames(60);
    EXPECT_FALSE(drum->IsMoving());
    // The list goes away before the next pump, which must cope with one that it had been moving.
    DestroyNow(drum->GetNode());
    Frames(1);
}

TEST_F(Pickers, AnAnswerMayTurnADrumElsewhere) {
    const auto drum = NewDrum();
    const auto cell = drum->GetNode().Add<LuaBindCell>();
    cell->PropertyName = "RoundGridSeeIndex";
    cell->CreateBind("W");
    // The answer asks for entry 5 while the drum is still reporting 8. The condition ends the
    // chain, since the stop at 5 gives no further order.
    Run("function Rests(index) if index > 5 then EngineFunction.SetChanges({[" + std::to_string(cell->GetBindId()) +
        "] = 5}) end end");
    drum->SeeIndex(8);
    // Already true when SeeIndex returns: 5 * 20, with no frame in between.
    EXPECT_EQ(drum->diff, 100);
}

TEST_F(Pickers, TheEntryAskedForLastIsShown) {
    const auto drum = NewScaledDrum();
    // Both orders come before a frame. The second leads to where the drum already stands, and
    // still has to cancel the first.
    drum->MoveSeeIndex(2);
    drum->MoveSeeIndex(0);
    Frames(30);
    EXPECT_EQ(drum->diff, 0);
    drum->MoveSeeIndex(5);
    Frames(2);
    // A jump has to end the turn to entry 5 that began two frames earlier, or the drum would run
    // on past it.
    drum->SeeIndex(1);
    Frames(30);
    EXPECT_EQ(drum->diff, 20);
    // Two lists with the same place are independent.
    for (int list = 0; list < 2; ++list) {
        // In the second round the drum already rests on entry 3. A new count makes it a new list,
        // so the stop has to be told again.
        drum->SetDataCount(10);
        Told();
        drum->MoveSeeIndex(3);
        Frames(30);
        EXPECT_THAT(Told(), testing::Contains("rests 3"));
    }
    // Beyond the last one, before there are cells.
    const auto early = NewList<UITarvoRoundGridLua>([](auto& list) {
        list.jiao = 20;
        // The node is still inactive here, so count and index have to be kept until there are
        // cells. 50 is then cut to the last entry, 2 * 20 = 40.
        list.SetDataCount(3);
        list.SeeIndex(50);
    });
    EXPECT_EQ(early->diff, 40);
    EXPECT_THAT(Bound(*early), ElementsAre(0, 1, 2));
    // The first one, before there are entries.
    early->AutoReset = false;
    early->SetDataCount(0);
    // The drum stood at 40 and no longer resets itself, so the 0 below has to come from this
    // order, given while the list was empty.
    early->SeeIndex(0);
    early->SetDataCount(3);
    EXPECT_EQ(early->diff, 0);
    // One that goes while the drum turns to it: a month has fewer days.
    early->SetDataCount(31);
    early->MoveSeeIndex(30);
    Frames(2);
    // Entry 30 disappears on the way to it, so the drum has to rest on the new last one, index 27.
    early->SetDataCount(28);
    Frames(60);
    EXPECT_EQ(early->diff, 27 * 20);
}

TEST_F(Pickers, RestOnAnEntryWhenOthersComeMeanwhile) {
    const auto drum = NewDrum();
    drum->AutoReset = false;
    // A flick beyond the end slows down there and springs back.
    for (int frames = 0; frames < 12; ++frames) {
        // Two entries end at 20, so the drag and flick lead beyond the end. Each round waits a
        // frame longer before more entries come, which catches the slowing down and the way back
        // at different points.
        drum->SetDataCount(2);
        drum->Press(true);
        drum->MovePos(0, 50);
        drum->Press(false);
        Frames(frames);
        drum->SetDataCount(10);
        Frames(60);
        EXPECT_EQ(std::fmod(drum->diff, 20.0f), 0) << frames;
    }
}

TEST_F(Pickers, AScaledListFillsItsView) {
    const auto list = NewList<UITarvoIrregularityIndexGridLua>([](auto& small) {
        small.GetNode().template Get<Widget>()->SetSize(100, 300);
        small.cellWidth = small.cellHeight = 30;
        small.SetDataCount(100);
    });
    // At full size five cells of 30 fill the half of the view below the middle. Cells shrink away
    // from the middle, so entries further on, up to 59, need one too.
    list->SeeIndex(50);
    EXPECT_THAT(Bound(*list), testing::IsSupersetOf({50, 55, 59}));
}

TEST_F(Pickers, RingsHavePointersAndDiscs) {
    const auto pointer = NewNode("Pointer", panel->GetNode())->Add<CirclePoint>();
    NewSector([&](auto& sector) {
        sector.IsCircel = true;
        sector.CirclePoint = pointer;
    });
    pointer->SetPointIndex(2);
    // The pointer turns in the loop, not in the setter. 330 is one step of 30 degrees short of a
    // full turn.
    loop.Step(0.1f);
    EXPECT_NEAR(pointer->GetNode().LocalEuler().z, 330, 0.01);

    // Adds up the triangles as seen along y. One that faced the other way would count as negative,
    // so each is checked for its side; the small tolerance allows for triangles without area.
    const auto area = [](const Mesh& mesh) {
        const MeshData& data = mesh.Data();
        float sum = 0;
        for (std::size_t i = 0; i + 2 < data.indices.size(); i += 3) {
            const glm::vec3 a = data.positions[data.indices[i]];
            const glm::vec3 side =
                cross(data.positions[data.indices[i + 1]] - a, data.positions[data.indices[i + 2]] - a);
            EXPECT_GE(side.y, -0.0001f);  // seen from above
            sum += side.y / 2;
        }
        return sum;
    };
    for (const bool isInverted : {false, true}) {
        const auto node = NewNode("Disc");
        const auto renderer = node->Add<MeshRenderer>();
        const auto disc = node->Add<CircleMaker>();
        disc->IsInvert = isInverted;
        // A disc has no mesh data before its first fill amount.
        EXPECT_THAT(renderer->mesh->Data().positions, IsEmpty());
        // The disc is a square of side 2 that is cut by angle. 0.05 is 18 degrees and gives tan 18
        // / 2 = 0.1624; 0.6 is 216 degrees, half the square plus tan 36 / 2, which makes 2.363.
        // Inverting it must not change the area or the side it faces.
        for (const auto& [amount, size] : {std::pair(0.6f, 2.363f), {0.05f, 0.1624f}, {1, 4}, {0, 0}}) {
            disc->SetFillAmount(amount);
            EXPECT_NEAR(area(*renderer->mesh), size, 0.001) << amount;
        }
    }
}

}  // namespace
