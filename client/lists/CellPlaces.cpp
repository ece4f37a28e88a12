/*
 * Computes where the cells of a list stand, from an entry's index and the list's settings. PlaceOf
 * gets the line from LineOf and the column from FirstOf, takes the middle of the cell, and picks a
 * formula by layout, direction and flags. Only a reference to the list is held, so the list must
 * outlive this object, and curved or spread places change with its scrolling.
 */
#include "client/lists/CellPlaces.h"

#include <cmath>

#include "client/lists/UITarvoGridLua.h"
#include "engine/widget/WidgetPanel.h"

namespace client {

int CellPlaces::LineOf(int index) const {
    if (!mList.IsIrregularity) return index / mList.PerLineCount;
    // Of two lines, the first is the short one.
    const int shortLine = mList.PerLineCount - 1, pair = mList.PerLineCount + shortLine;
    return index / pair * 2 + (index % pair < shortLine ? 0 : 1);
}

int CellPlaces::FirstOf(int line) const {
    return line * mList.PerLineCount - (mList.IsIrregularity ? (line + 1) / 2 : 0);
}

std::optional<glm::vec3> CellPlaces::PlaceOf(int index) const {
    const bool isTop = mList.ScrollView->layout == TarvoLayout::Top, isFromTop = mList.IsVertical() && isTop;
    const float width = mList.ResolutionScale * mList.cellWidth, height = mList.ResolutionScale * mList.cellHeight;
    // The middle of the cell, counted in cells from the start of the list.
    const int line = LineOf(index);
    const float along = float(line) + 0.5f, across = float(index - FirstOf(line)) + 0.5f;

    if (mList.IsIrregularity) {
        if (!isFromTop) return {};
        // Half a cell puts the short lines over the gaps of the full ones: at width 100 their
        // middles are 100, 200, 300 against 50, 150, 250, 350.
        const float indent = line % 2 == 0 ? width / 2 : 0;
        return Bent({across * width + indent, -along * height, 0});
    }
    if (isFromTop && mList.isChangeInterval) return glm::vec3(Spread(across, along), -along * height, 0);
    if (isFromTop) return Bent({across * width, -along * height, 0});
    if (mList.IsVertical()) return glm::vec3(across * width, along * height, 0);
    if (mList.ConduplicateLine) {
        // Bent rows are as high as their cells are wide.
        const float start = mList.cellWidth * float(index);
        const float place = isTop ? std::abs(start + mList.diff) : start + mList.cellWidth / 2 - mList.diff;
        return glm::vec3(along * width, -across * width - Curve(place / mList.mPanel->FinalClipRegion().z), 0);
    }
    if (isTop) return glm::vec3(along * width, -across * height, 0);
    return {};
}

glm::vec3 CellPlaces::Bent(glm::vec3 place) const {
    // The curve is read by the scrolled place: y -500, diff 300 and a clip region of 400 give 0.5.
    if (mList.ConduplicateLine) place.x -= Curve((-place.y - mList.diff) / mList.mPanel->FinalClipRegion().w);
    return place;
}

float CellPlaces::Curve(float placeInView) const {
    return mList.animationCurve.At(placeInView) * float(mList.offset);
}

float CellPlaces::Spread(float across, float along) const {
    // Columns move apart from the middle of their line.
    const float middle = float(mList.maxPerLine) / 2;
    const float spread = mList.IntervalCurve.At((along * mList.cellHeight - mList.diff) / mList.mPanel->ViewSize().y);
    // With maxPerLine 4, a spread of 1.2 moves the first column from 0.5 to 2 - 1.5 * 1.2 = 0.2
    // cells.
    return (middle + (across - middle) * spread) * mList.cellWidth;
}

}  // namespace client
