/*
 * Keeps a small set of cells and binds them again and again to the entries that come into view.
 * MakeCells loads the template and Fill builds the cells still lacking; from then on RefreshNowSee
 * hands cells of entries that left to entries that arrived. Movement runs beside this: Begin
 * enters the list in its pump, UpdateAnimation takes one step by the kind of motion, and MoveTo
 * leads to the SetDiff of the derived list. Scripts may run inside a binding and move the list, so
 * state is stored before such calls and checked after them.
 */
#include "client/lists/RecyclingGrid.h"

#include <cmath>

#include "client/core/Logger.h"
#include "client/lists/GridPump.h"
#include "client/ui/UIRootLua.h"
#include "client/ui/binding/LuaBindIndex.h"
#include "client/ui/binding/LuaBindManager.h"
#include "client/ui/binding/LuaBindRoot.h"
#include "engine/base/Numbers.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"
#include "engine/run/Clock.h"

namespace client {

using engine::Node;
using engine::Ref;

namespace {

/// How a fling slows down: in each frame it keeps a part of its speed, and moves the list by a part of what is left.
struct Slowing {
    float kept, moved;
};
constexpr Slowing BetweenEnds = {0.9f, 0.4f}, BeyondEnd = {0.7f, 0.2f};
/// A fling beyond an end that is slower than this turns back.
constexpr float TurningSpeed = 10;
constexpr GridMotion::Way BackFromBeyond = {.share = 0.2f, .end = 5};
/// A finger that rests for more frames lets go without a flick.
constexpr std::uint64_t FramesOfFlick = 3;

}  // namespace

int StepsIn(float offset, float step) {
    // The thousandth makes up for rounding: 299.98 at a step of 100 gives 2.9998, which becomes
    // 3.0008 and counts as 3 steps.
    return engine::ToInt32(double(offset) / step + 0.001);
}

// Cells.

bool RecyclingGrid::IsPitch(float pitch) const {
    if (pitch > 0 && std::isfinite(pitch)) return true;
    Logger::Error("The cells of a list need a size above 0: {0}", PrefabPath);
    return false;
}

void RecyclingGrid::MakeCells(int count, float scale) {
    // The count only grows, so a smaller request removes no cells.
    mMaxSeeCountNode = std::max(mMaxSeeCountNode, count);
    mCellScale = scale;
    if (mTemplate) return Fill();
    if (mLoad) return;  // on its way, or missing
    mLoad = LoadTicket::Now(PrefabPath, [this](const std::shared_ptr<engine::Asset>& asset) {
        mTemplate = std::dynamic_pointer_cast<engine::Template>(asset);
        if (!mTemplate) return Logger::Error("Can not load resource {0}", PrefabPath);
        TellUntouchable(mTemplate->Root(), PrefabPath);
        Fill();
    });
}

void RecyclingGrid::Fill() {
    if (!mTemplate->Root().Get<LuaBindIndex>()) return Logger::Error("not find LuaBindIndex path ={0}", PrefabPath);
    SetEnabled(true);
    while (static_cast<int>(mCells.size()) < mMaxSeeCountNode) {
        const Ref<Node> node = engine::Instantiate(mTemplate->Root(), GetNode());
        UIRootLua::InitDictionaryLable(*node);
        node->SetLocalScale(glm::vec3(mCellScale));
        OnCellMade(*node);
        mCells.emplace_back(node);
        UpdataCellDataIndex(-1, mCells.back());
    }
    // The flag is set before the call, as OnCellsReady may use RefreshObj, which does nothing
    // without it. Cells added later skip the call.
    if (!std::exchange(mInitDone, true)) OnCellsReady();
}

Ref<LuaBindIndex> RecyclingGrid::GetObjByIndex(int index) const {
    for (const GridCell& cell : mCells)
        if (cell.index == index && index >= 0) return cell.binding;
    return nullptr;
}

GridCell* RecyclingGrid::CellOf(int index) {
    for (GridCell& cell : mCells)
        if (cell.index == index) return &cell;
    return nullptr;
}

GridCell* RecyclingGrid::GetFree() {
    return CellOf(-1);
}

void RecyclingGrid::ResetParentRootBind(Ref<LuaBindIndex> cell) {
    if (cell) BindUnderRootsAbove(GetNode(), cell->GetNode());
}

void RecyclingGrid::AddChild(Ref<Node> child, int) {
    if (child) child->SetParent(GetNode());
}

void RecyclingGrid::UnLoadBundle() {
    if (!mLoad) return;
    mLoad = {};
    PrefabPath.clear();
}

void RecyclingGrid::OnDestroy() {
    Halt();
    UnLoadBundle();
}

// The view.

void RecyclingGrid::FollowDataRoot() {
    if (!DataRoot || DataRoot->GetThisPath() == mDataPath) return;
    mDataPath = DataRoot->GetThisPath();
    for (GridCell& cell : mCells)
        if (cell.index >= 0 && cell.binding->SetDadPath(DataRoot->GetThisPath()))
            cell.binding->SetIndex(cell.index, mDataCount);
}

// With cells for entries 0 to 4 and a view of 2 to 6, the cells of 0 and 1 leave and take entries
// 5 and 6. Spare cells serve only when no leaving one remains.
void RecyclingGrid::RefreshNowSee(Range canSee) {
    FollowDataRoot();
    mSeen = canSee;
    // A cell that shows up may call the scripts, and they may move the list: then all is done when they return.
    const auto isOver = [this, look = ++mLooks] { return look != mLooks; };
    std::vector<bool> isShown(static_cast<std::size_t>(std::max(canSee.end - canSee.begin, 0)));
    std::vector<GridCell*> leaving;
    for (GridCell& cell : mCells) {
        if (cell.index < 0) continue;
        if (cell.index >= mDataCount || !canSee.Has(PlaceOf(cell.index))) {
            leaving.push_back(&cell);
            continue;
        }
        isShown[static_cast<std::size_t>(PlaceOf(cell.index) - canSee.begin)] = true;
        if (MovesCells()) UpdatePosition(cell.index, cell);
        // A nested call has bound the cells already, and going on would undo that with an outdated
        // range.
        if (isOver()) return;
    }
    std::size_t reused = 0;
    for (int place = canSee.begin; place < canSee.end; ++place) {
        if (isShown[static_cast<std::size_t>(place - canSee.begin)]) continue;
        GridCell* cell = reused < leaving.size() ? leaving[reused++] : GetFree();
        if (!cell) break;
        UpdataCellDataIndex(IndexAt(place), *cell);
        if (isOver()) return;
    }
    // Leaving cells that no place needed become spare. Until here they kept their old index, so
    // GetFree could not hand one out a second time.
    for (; reused < leaving.size(); ++reused) UpdataCellDataIndex(-1, *leaving[reused]);
    LuaBindManager::Flush2Lua();
}

void RecyclingGrid::UpdateAllPositions() {
    for (GridCell& cell : mCells)
        if (cell.index >= 0) UpdatePosition(cell.index, cell);
}

void RecyclingGrid::UpdataCellDataIndex(int index, GridCell& cell) {
    // The index is stored before the cell is activated: scripts that run then may bind the cell
    // elsewhere, and the comparison after it notices that.
    cell.index = index;
    if (index < 0) {
        cell.node->SetActive(false);
        cell.node->SetName(SpareCell);
        return cell.binding->SetIndex(-1, mDataCount);
    }
    cell.node->SetActive(true);
    if (cell.index != index) return;  // the scripts have bound it elsewhere
    UpdatePosition(index, cell);
    if (DataRoot) {
        cell.BindGroup(DataRoot->OutType, DataRoot->GetThisPath());
        cell.binding->SetDadPath(DataRoot->GetThisPath());
    }
    cell.binding->SetIndex(index, mDataCount);
    cell.node->SetName(std::to_string(index));
}

// Movement.

void RecyclingGrid::Begin(Kind kind) {
    mMotion.kind = kind;
    // Each start and halt raises the order, so a caller that got 7 from TakeOver knows that its
    // hold is over once Order gives 8.
    ++mMotion.order;
    Pump().Add(*this);
}

void RecyclingGrid::Halt() {
    mMotion.kind = Kind::None;
    ++mMotion.order;
    Pump().Remove(*this);
}

std::uint32_t RecyclingGrid::TakeOver() {
    Halt();
    return mMotion.order;
}

void RecyclingGrid::StopAt(float place) {
    // Halting first means that a movement found after MoveTo was begun during it, and must not be
    // stopped.
    Halt();
    MoveTo(place);
    if (!IsMoving()) StopAnimation();
}

void RecyclingGrid::Finish() {
    // A list that waits for its window, or that creeps, stays on its way.
    for (int frame = 0; IsMoving() && frame < 1000; ++frame) UpdateAnimation();
}

bool RecyclingGrid::IsStill() const {
    // After a move in frame 100, frame 103 does not count as still yet, but 104 does.
    return engine::Time().frame - mMotion.frameCount > FramesOfFlick;
}

void RecyclingGrid::GiveDiff(float d) {
    if (!std::isfinite(d)) return;
    // Beyond an end the list gives way by half, and mDt keeps the halved step: a pull of 10 moves
    // it by 5.
    if (IsBeyondEnd()) d /= 2;
    mMotion.mDt = d;
    MoveTo(diff + d);
}

bool RecyclingGrid::IsBeyondEnd() const {
    return std::abs(diff - logicDiff) > 0.01f;
}

float RecyclingGrid::Goal() const {
    if (mMotion.kind == Kind::Run) return RunTarget();
    return mMotion.kind == Kind::Spring ? logicDiff : SnapTarget();
}

void RecyclingGrid::UpdateFling() {
    float& speed = mMotion.animationDiff;
    if (IsBeyondEnd()) {
        if (std::abs(speed) < TurningSpeed) return Begin(Kind::Spring);
        // A speed of 20 becomes 14 here and asks for 2.8, which GiveDiff halves to 1.4; between
        // the ends it would become 18 and move the list by 7.2.
        speed *= BeyondEnd.kept;
        return GiveDiff(speed * BeyondEnd.moved);
    }
    if (std::abs(speed) <= SlowestFling()) return EndFling();
    speed *= BetweenEnds.kept;
    GiveDiff(speed * BetweenEnds.moved);
}

void RecyclingGrid::UpdateAnimation() {
    // Only a snap uses this way as it is: a spring and a run replace it, and a fling returns early
    // because it slows down without a goal.
    GridMotion::Way way = SnapWay();
    switch (mMotion.kind) {
        case Kind::None:
            return;
        case Kind::Fling:
            return UpdateFling();
        case Kind::Snap:
            break;
        case Kind::Spring:
            way = BackFromBeyond;
            break;
        case Kind::Run:
            // From beyond the end it comes back in one step.
            way = {.share = 0, .end = diff < RunTarget() ? RunSpeed() : INFINITY, .least = RunSpeed()};
            break;
    }
    MoveTo(way.Next(diff, Goal()));
    // Entries that come into view may have moved the goal, and scripts that hear of them may have set another one.
    if (diff == Goal()) StopAnimation();
}

}  // namespace client
