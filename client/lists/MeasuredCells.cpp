#include <algorithm>

#include "client/core/Logger.h"
#include "client/lists/UITarvoGridLua.h"
#include "client/ui/binding/LuaBindManager.h"
#include "client/widgets/UIScrollViewSimpleCellLua.h"
#include "engine/object/Node.h"

// Lists whose cells have heights of their own, such as chats. An entry is as high as its cell, once one has shown it.
namespace client {

void UITarvoGridLua::DataCountChange(int before) {
    const bool wasEmpty = mHeights.Total() == 0;
    const float length = totleLenth;
    mHeights.Resize(mDataCount);
    if (mDataCount < before) {
        SetTotleHeight(mHeights.Total());
        SetDiff(diff, true);
    }
    RefreshObj();
    if (wasEmpty) return DeOrderUpdate();
    if (IsCheckGridHeight()) return;
    if (IsAutoSeeBottom && (maxlenth >= length || length - maxlenth - diff < 20)) return StartAnimation3();
    if (IsCallFunc && mDataCount > before) mNewMessage.Call(NewMsgFuncName);
}

void UITarvoGridLua::ViewDown() {
    if (!mInitDone) return;
    if (mMotion.kind == Kind::Run) Halt();
    DeOrderUpdate();
    if (IsSeeNewFunc_CallFunc) mSeeNew.Call(SeeNewFuncName);
}

void UITarvoGridLua::DeOrderUpdate() {
    const int count = std::min(static_cast<int>(mCells.size()), mDataCount);
    const int first = FollowsEnd() ? mDataCount - count : 0;
    RefreshNowSee({first, first + count});
    SetDiff(FollowsEnd() ? End() : 0, false);
}

// What is in view.

void UITarvoGridLua::SeeHeights() {
    const int first = std::max(mHeights.Find(logicDiff), 0);
    // On the way back, the entry before the view is there already.
    mNowSeeIndex = moveUpOrDown || logicDiff >= End() ? first : std::max(first - 1, 0);
    const Range seen = GetCanSee();
    if (seen != mSeen)
        RefreshNowSee(seen);
    else
        ArrangeHeights();
}

RecyclingGrid::Range UITarvoGridLua::SeenHeights() {
    Range seen{std::min(mNowSeeIndex, mDataCount), std::min(mNowSeeIndex, mDataCount)};
    while (seen.end < mDataCount && MeasureEntry(seen.end, seen)) {
        ++seen.end;
        // Half of the first one more, so that the next one is bound before it shows.
        if (mHeights.Before(seen.end) - mHeights.At(seen.begin) / 2 - diff > maxlenth) break;
    }
    return seen;
}

void UITarvoGridLua::MoveTo(float newDiff) {
    SetDiff(isAutoLenth ? MeasureWay(newDiff) : newDiff, false);
}

float UITarvoGridLua::MeasureWay(float wanted) {
    // Entries that were never shown count as nothing: without this the view would jump over them.
    const float start = diff;
    const auto goal = [&] { return wanted + diff - start; };
    const int seen = std::max(mHeights.Find(logicDiff), 0);
    // Some may have no height at all: not every one of them is looked at in one step.
    auto measure = [this, tries = mCells.size()](int index) mutable {
        return mHeights.At(index) > 0 || (tries-- > 0 && MeasureEntry(index, {index - 1, index + 2}));
    };
    for (int index = seen; index > 0 && mHeights.Before(index) > goal() && measure(index - 1);) --index;
    for (int index = seen; index < mDataCount && mHeights.Before(index) < goal() + maxlenth && measure(index);) ++index;
    return goal();
}

// Measuring.

bool UITarvoGridLua::MeasureEntry(int index, Range needed) {
    if (mHeights.At(index) > 0) return true;
    GridCell* cell = CellOf(index);
    if (!cell) {
        cell = CellOf(-1);
        for (GridCell& other : mCells)
            if (!cell && !needed.Has(other.index)) cell = &other;
        if (!cell) {
            Logger::Info("GetFree is Error!");
            return false;
        }
        UpdataCellDataIndex(index, *cell);
        // It may have been taken from something in view.
        mSeen = {};
        // The scripts set its texts inside this call.
        LuaBindManager::Flush2Lua();
    }
    if (cell->index == index) Measure(*cell);
    return index < mDataCount;
}

void UITarvoGridLua::Measure(const GridCell& cell) {
    if (cell.index < 0 || !cell.size) return;
    const float height = std::max(ResolutionScale * (cell.size->GetHeight() + cell.size->GetAutoHeight()), 0.0f);
    const float known = mHeights.At(cell.index);
    if (height == known) return;
    if (known == 0 && moveUpOrDown && IsSeeNewFunc_CallFunc) ++mNewlySeen;
    // What changes above the view must not move what the player reads.
    if (cell.index < mHeights.Find(logicDiff)) {
        diff += height - known;
        logicDiff += height - known;
    }
    mHeights.Set(cell.index, height);
    mHeightsChanged = true;
}

void UITarvoGridLua::RefreshObjHeight() {
    if (!isAutoLenth) return;
    for (const GridCell& cell : mCells) Measure(cell);
    ArrangeHeights();
    for (; mNewlySeen > 0; --mNewlySeen) mSeeNew.Call(SeeNewFuncName);
}

void UITarvoGridLua::ResetNowSeeGrid() {
    if (!mInitDone || !isAutoLenth) return;
    mHeightsChanged = true;
    ArrangeHeights();
}

void UITarvoGridLua::ArrangeHeights() {
    const bool isNew = std::exchange(mHeightsChanged, false);
    if (isNew) {
        SetTotleHeight(mHeights.Total());
        GetNode().SetLocalPosition(beginPos + Along(diff));
    }
    if (isNew || ConduplicateLine) UpdateAllPositions();
}

float UITarvoGridLua::PlaceOfHeight(const GridCell& cell) const {
    const double top = mHeights.Before(cell.index);
    const int pivot = cell.size ? static_cast<int>(cell.size->GetPivotType()) : 4;
    if (pivot / 3 == 1) return float(-top - mHeights.At(cell.index) / 2);
    // Those that hang on an edge are all shifted alike, by half of the first one, or of a usual one in a list that is
    // laid out from its end.
    const bool isFromStart = IsOnlyPositiveOrder || IsCheckGridHeight();
    return float(-top - (isFromStart ? mHeights.At(0) : ResolutionScale * cellHeight) / 2);
}

}  // namespace client
