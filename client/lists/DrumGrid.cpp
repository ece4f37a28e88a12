/*
 * Lays out entries by angle on a drum, or by cell size on a plain line. `diff` is in degrees on
 * the drum and in units, 0 or below, on the line. `lastPos` keeps `diff` from the press, and the
 * turn since then decides in `RestFor` where a fling ends.
 */
#include "client/lists/DrumGrid.h"

#include <algorithm>
#include <cmath>

#include "engine/object/Node.h"

namespace client {

void DrumGrid::Init() {
    // With `jiao` 30 that is 180 / 30 + 2 = 8 cells, two more than the steps in the half circle.
    if (IsPitch(jiao)) MakeCells(static_cast<int>(180 / jiao) + 2, 1);
}

float DrumGrid::GetLogicDiff() const {
    if (IsDrum()) return SnappingGrid::GetLogicDiff();
    return std::max(std::min(diff, 0.0f), -End());
}

float DrumGrid::RestOf(int index) const {
    // Entry 3 rests at 90 with `jiao` 30, but at -300 on a line with cells of 100.
    if (IsDrum()) return jiao * float(index);
    return -(movement == TarvoMovement::Vertical ? cellHeight : cellWidth) * float(index);
}

void DrumGrid::SeeIndex(int index) {
    Halt();
    if (mInitDone)
        SetDiff(RestOf(index), true);
    else
        diff = logicDiff = jiao * float(index);
}

void DrumGrid::Press(bool pressed) {
    SnappingGrid::Press(pressed);
    // The scripts may have turned it just now.
    if (pressed) lastPos = diff;
}

void DrumGrid::SetDiff(float newDiff, bool byLogic) {
    SnappingGrid::SetDiff(newDiff, byLogic);
    // Leaves no turn since the press, so `RestFor` gets speed 0 and falls back to the base.
    if (movement == TarvoMovement::Horizontal) lastPos = diff;
}

float DrumGrid::RestFor(float speed) const {
    if (speed == 0) return SnappingGrid::RestFor(speed);
    return std::min(jiao * float(StepsIn(logicDiff, jiao) + (speed > 0)), End());
}

void DrumGrid::UpdatePosition(int index, GridCell& cell) {
    const float degrees = OffsetOf(index);
    // At 90 degrees an entry is seen edge-on, so it is hidden and not placed.
    const bool isShown = std::abs(degrees) < 90;
    cell.node->SetActive(isShown);
    if (!isShown) return;
    if (IsDrum())
        Turn(cell, degrees);
    else if (movement == TarvoMovement::Vertical)
        cell.node->SetLocalPosition({cellWidth / 2, (float(index) + 0.5f) * cellHeight, 0});
    else if (layout == TarvoLayout::Top)
        cell.node->SetLocalPosition({(float(index) + 0.5f) * cellWidth, -cellHeight / 2, 0});
}

}  // namespace client
