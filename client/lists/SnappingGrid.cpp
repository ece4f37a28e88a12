#include "client/lists/SnappingGrid.h"

#include <algorithm>
#include <cmath>

#include "client/lua/TarvoLua.h"
#include "engine/object/Node.h"
#include "engine/run/Clock.h"
#include "engine/widget/WidgetCamera.h"

namespace client {

// Entries.

void SnappingGrid::SetDataCount(int value) {
    const int before = mDataCount;
    SetCount(value);
    if (!mInitDone) return;
    if (AutoReset) return Reset();
    if (mDataCount < before) {
        // What glides to an entry that has gone rests at the last one.
        const float last = std::max(End(), 0.0f);
        targetDiff = std::clamp(targetDiff, -last, last);
    }
    // No offset was right for an empty list.
    if (mDataCount < before || before == 0) {
        SetDiff(diff, true);
    } else {
        logicDiff = GetLogicDiff();
        RefreshObj();
    }
    // What sprang back to its end is in the middle of a longer list now.
    if (mMotion.kind == Kind::Spring && !IsBeyondEnd()) Snap(0);
}

void SnappingGrid::Reset() {
    Halt();
    diff = logicDiff = 0;
    mNowSeeIndex = 0;
    // The next choice is told in any case: the entries may be others now.
    lastNotifyIndex = -1;
    RefreshObj();
}

void SnappingGrid::OnCellMade(engine::Node& cell) {
    BindUnderRootsAbove(GetNode(), cell);
}

void SnappingGrid::OnCellsReady() {
    // Scripts may have sent the list beyond its last entry before there was one.
    if (mDataCount > 0 && (diff < 0 || diff > End())) SetDiff(diff, true);
    RefreshObj();
    setInitDone();
}

void SnappingGrid::setInitDone() {
    if (mInitDone && recordSeeIndex >= 0) MoveSeeIndex(recordSeeIndex);
}

void SnappingGrid::MoveSeeIndex(int index) {
    if (!mInitDone) {
        recordSeeIndex = std::max(index, 0);
        diff = logicDiff = Step() * float(recordSeeIndex);
        return;
    }
    mNowSeeIndex = std::clamp(index, 0, std::max(mDataCount - 1, 0));
    targetDiff = Step() * float(mNowSeeIndex);
    // A list on its way elsewhere turns round.
    if (IsMoving() || std::abs(targetDiff - diff) > 1)
        Begin(Kind::Snap);
    else
        lastNotifyIndex = mNowSeeIndex;
    RefreshObj();
}

void SnappingGrid::SeeIndex(int index) {
    const float place = Step() * float(index);
    Halt();
    if (mInitDone)
        SetDiff(place, true);
    else
        diff = logicDiff = place;
}

void SnappingGrid::IndexChange(int index) {
    if (std::exchange(lastNotifyIndex, index) == index || LuaFunctionName.empty()) return;
    TarvoLua::instance().CallLua(LuaFunctionName, mNowSeeIndex);
}

void SnappingGrid::TellPassing() {
    const int index = static_cast<int>(std::floor(diff / Step() + 0.5f));
    if (index < 0 || index == oldNameIndex || !CellOf(index)) return;
    oldNameIndex = index;
    if (!LuaFunctionChangName.empty()) TarvoLua::instance().CallLua(LuaFunctionChangName, index);
}

// The view.

RecyclingGrid::Range SnappingGrid::GetCanSee() {
    const auto [before, behind] = Reach();
    const double step = Step(), place = logicDiff;
    const double first = std::floor((place - before) / step) + 1, end = std::ceil((place + behind) / step);
    const auto clamped = [this](double index) { return static_cast<int>(std::clamp(index, 0.0, double(mDataCount))); };
    return {clamped(first), clamped(end)};
}

void SnappingGrid::RefreshNowSee(Range canSee) {
    RecyclingGrid::RefreshNowSee(canSee);
    TellPassing();
}

float SnappingGrid::GetLogicDiff() const {
    return std::min(std::max(diff, 0.0f), End());
}

void SnappingGrid::SetDiff(float newDiff, bool byLogic) {
    if (!mInitDone || !std::isfinite(newDiff)) return;
    diff = newDiff;
    logicDiff = GetLogicDiff();
    if (byLogic) diff = logicDiff;
    mMotion.frameCount = engine::Time().frame;
    mNowSeeIndex = StepsIn(std::abs(logicDiff), Step());
    const Range seen = GetCanSee();
    if (seen != mSeen) return RefreshNowSee(seen);
    UpdateAllPositions();
    TellPassing();
}

void SnappingGrid::ExecuteInEditor() {
    int index = 0;
    for (const auto& child : GetNode().Children()) {
        GridCell cell(child);
        UpdatePosition(index++, cell);
    }
}

// Movement.

void SnappingGrid::Press(bool pressed) {
    if (!mInitDone) return;
    if (pressed) {
        mMotion.mDt = 0;
        mMotion.frameCount = engine::Time().frame;
        if (!IsMoving()) return;
        engine::WidgetCamera::TakeClick();
        return StopAnimation();
    }
    mMotion.animationDiff = ReleaseSpeed();
    if (!IsStill() && std::abs(mMotion.animationDiff) >= 1) return Begin(Kind::Fling);
    Snap(0);
}

void SnappingGrid::Snap(float speed) {
    const bool isAtEnd = logicDiff <= 0 || logicDiff >= End();
    targetDiff = logicDiff <= 0 ? 0 : isAtEnd ? End() : RestFor(speed);
    if (isAtEnd || std::abs(logicDiff - targetDiff) >= SnapTolerance()) return Begin(Kind::Snap);
    // Go the last bit: just short of an entry, the one before it would be told.
    StopAt(targetDiff);
}

float SnappingGrid::RestFor(float) const {
    return Step() * std::floor(logicDiff / Step() + 0.5f);
}

void SnappingGrid::StopAnimation() {
    Halt();
    IndexChange(mNowSeeIndex);
}

void SnappingGrid::SetActionType(int type) {
    if (IsMoving() && type >= 1 && type <= 4) mMotion.kind = static_cast<Kind>(type);
}

}  // namespace client
