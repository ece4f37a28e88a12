#include "client/lists/MeasuredCells.h"

#include <algorithm>

#include "client/core/Logger.h"
#include "client/lists/UITarvoGridLua.h"
#include "client/ui/binding/LuaBindManager.h"
#include "client/widgets/UIScrollViewSimpleCellLua.h"
#include "engine/object/Node.h"

namespace client {

using Range = RecyclingGrid::Range;

/// Who reads no further than this from the end, in units, is taken along to new entries.
constexpr float NearEnd = 20;

MeasuredCells::MeasuredCells(UITarvoGridLua& list) : mList(list) {
    mHeights.Resize(list.mDataCount);
}

bool MeasuredCells::DataCountChange(int before) {
    const bool wasEmpty = mHeights.Total() == 0, wasAtEnd = mList.End() - mList.diff < NearEnd;
    const auto order = mList.mMotion.order;
    mHeights.Resize(mList.mDataCount);
    if (mList.mDataCount < before) ResetNowSeeGrid();
    mList.RefreshObj();
    See();
    if (order != mList.mMotion.order) return false;
    if (wasEmpty) DeOrderUpdate();
    if (wasEmpty || mList.IsCheckGridHeight()) return false;
    if (!mList.IsAutoSeeBottom || !wasAtEnd) return true;
    mList.StartAnimation3();
    return false;
}

void MeasuredCells::DeOrderUpdate() {
    const int count = std::min(static_cast<int>(mList.mCells.size()), mList.mDataCount);
    const int first = mList.IsAutoSeeBottom ? mList.mDataCount - count : 0;
    const auto order = mList.mMotion.order;
    mList.RefreshNowSee({first, first + count});
    if (order == mList.mMotion.order) mList.SetDiff(mList.IsAutoSeeBottom ? mList.End() : 0, false);
}

// The view.

void MeasuredCells::See() {
    Arrange();
    // Cells that are bound again may have other heights than before, and then others are in view.
    for (Range seen = GetCanSee(); seen != mList.mSeen; seen = GetCanSee()) mList.RefreshNowSee(seen);
    if (mList.ConduplicateLine) mList.UpdateAllPositions();
}

int MeasuredCells::First() const {
    // Offsets are rounded. Just short of an entry, those before it may never have been measured, and would come up.
    return std::max(mHeights.Find(mList.logicDiff + 0.01), 0);
}

Range MeasuredCells::GetCanSee() {
    const int first = First();
    Range seen{first, first};
    const int cells = static_cast<int>(mList.mCells.size());
    const auto isFull = [&] {
        // Half of the first one more, so that the next one is bound before it shows, if a cell is left for it.
        return seen.end - first == cells ||
               mHeights.Before(seen.end) - mHeights.At(first) / 2 - mList.diff > mList.maxlenth;
    };
    for (; seen.end < mList.mDataCount && !isFull(); ++seen.end) {
        if (mHeights.At(seen.end) > 0 || mList.CellOf(seen.end)) continue;
        if (!MeasureEntry(seen.end, seen)) break;
        // The scripts may have sent the list elsewhere in their answer.
        return GetCanSee();
    }
    // On the way back, so is the entry before the view.
    const bool isBack = !mList.moveUpOrDown && mList.logicDiff < mList.End();
    if (isBack && first > 0 && seen.end - first < cells) --seen.begin;
    return seen;
}

double MeasuredCells::StartOf(int index) {
    if (mList.mDataCount == 0) return 0;
    RefreshObjHeight();
    index = std::clamp(index, 0, mList.mDataCount - 1);
    MeasureView(index, 0, true);
    Arrange();
    return mHeights.Before(index);
}

void MeasuredCells::MeasureView(int first, double hidden, bool isAnew) {
    Range seen{first, first};
    // One more, since the length of the content is cut to whole units: an end before the entry would show others.
    const double wanted = hidden + mList.maxlenth + 1;
    const auto isFull = [&] { return mHeights.Before(seen.end) - mHeights.Before(seen.begin) >= wanted; };
    const auto measure = [&](int index) { return (!isAnew && mHeights.At(index) > 0) || MeasureEntry(index, seen); };
    while (seen.end < mList.mDataCount && !isFull() && measure(seen.end)) ++seen.end;
    // Near the end, entries before it fill the view. Those may have changed while they were away, and would push the
    // others once they show.
    const auto measureAnew = [&](int index) { return MeasureEntry(index, seen) || mHeights.At(index) > 0; };
    while (seen.begin > 0 && !isFull() && measureAnew(seen.begin - 1)) --seen.begin;
}

float MeasuredCells::MeasureWay(float wanted) {
    // Entries that were never shown count as nothing: without this the view would jump over them.
    const float start = mList.diff;
    const auto goal = [&] { return wanted + (mList.diff - start); };
    // Those above the view are measured anew. They may have changed, and would push the others when they come back.
    const int cells = static_cast<int>(mList.mCells.size());
    int tries = cells;
    for (int index = First(); index > 0 && mHeights.Before(index) > goal(); --index) {
        const bool isMeasured = tries-- > 0 && MeasureEntry(index - 1, {index - 1, index + cells - 2});
        if (!isMeasured && mHeights.At(index - 1) == 0) break;
    }
    // Some may have no height at all: not every one of them is looked at in one step.
    tries = cells;
    for (int index = First(); mHeights.Before(index) < goal() + mList.maxlenth; ++index)
        if (mHeights.At(index) == 0 && (tries-- == 0 || !MeasureEntry(index, {index - cells + 1, index}))) break;
    const float place = goal();
    Arrange();
    return place;
}

// Heights.

bool MeasuredCells::MeasureEntry(int index, Range needed) {
    if (index >= mList.mDataCount) return false;
    GridCell* cell = mList.CellOf(index);
    if (!cell) {
        cell = mList.CellOf(-1);
        for (GridCell& other : mList.mCells)
            if (!cell && !needed.Has(other.index)) cell = &other;
        if (!cell) {
            Logger::Info("GetFree is Error!");
            return false;
        }
        mList.UpdataCellDataIndex(index, *cell);
        // The cell may have been taken from an entry in view.
        mList.mSeen = {};
        LuaBindManager::Flush2Lua();
    }
    if (cell->index == index) Measure(*cell);
    return true;
}

void MeasuredCells::Measure(const GridCell& cell) {
    if (cell.index < 0 || !cell.size) return;
    const float height = std::max(mList.ResolutionScale * (cell.size->GetHeight() + cell.size->GetAutoHeight()), 0.0f);
    const float known = mHeights.At(cell.index);
    if (height == known) return;
    if (known == 0 && mList.moveUpOrDown && mList.IsSeeNewFunc_CallFunc) ++mNewlySeen;
    // A change above the view must not move the entries that the player reads.
    if (cell.index < First()) {
        mList.diff += height - known;
        mList.logicDiff += height - known;
    }
    mHeights.Set(cell.index, height);
    mHeightsChanged = true;
}

void MeasuredCells::RefreshObjHeight() {
    for (const GridCell& cell : mList.mCells) Measure(cell);
    Arrange();
    for (int untold = std::exchange(mNewlySeen, 0); untold > 0; --untold)
        mList.mSeeNew.CallOrTell(&mList.GetNode(), mList.SeeNewFuncName);
}

void MeasuredCells::ResetNowSeeGrid() {
    mHeightsChanged = true;
    Arrange();
}

void MeasuredCells::Arrange() {
    if (!mHeightsChanged) return;
    // Others come into view where an entry has become shorter or has gone. What was never shown counts as nothing: the
    // list would seem to end there.
    const int first = First();
    MeasureView(first, mList.logicDiff - mHeights.Before(first), false);
    mHeightsChanged = false;
    mList.SetTotleHeight(mHeights.Total());
    mList.UpdateAllPositions();
}

float MeasuredCells::PlaceOf(const GridCell& cell) const {
    const double top = mHeights.Before(cell.index);
    const bool hangsOnEdge = cell.size && engine::OffsetOf(cell.size->GetPivotType()).y != 0.5f;
    if (!hangsOnEdge) return float(-top - mHeights.At(cell.index) / 2);
    // Cells that hang on an edge are all shifted alike, by half of the first one, or of a usual one in a list that is
    // laid out from its end.
    const bool isFromStart = mList.IsOnlyPositiveOrder || mList.IsCheckGridHeight();
    return float(-top - (isFromStart ? mHeights.At(0) : mList.ResolutionScale * mList.cellHeight) / 2);
}

}  // namespace client
