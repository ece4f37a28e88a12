#pragma once

#include "client/lists/EntryHeights.h"
#include "client/lists/RecyclingGrid.h"

namespace client {

class UITarvoGridLua;

/// The entries of a list whose cells have heights of their own, such as a chat. An entry is as high as its cell, once
/// one has shown it; until then it counts as nothing. Measuring binds a cell, and the scripts set its texts inside that
/// call: they may also send the list elsewhere then, or change its length, so whatever was known before is asked anew.
class MeasuredCells {
public:
    explicit MeasuredCells(UITarvoGridLua& list);

    /// Shows the present entries, where there were `before`, and runs after an end that was in view. True when the end
    /// stays out of view.
    bool DataCountChange(int before);
    /// Shows the end of a list that follows it, else the start.
    void DeOrderUpdate();
    /// Binds and places the cells at the present offset.
    void See();
    /// The entries in view, all of them measured.
    RecyclingGrid::Range GetCanSee();
    /// Measures what a view that begins with an entry shows, and answers where that entry begins.
    double StartOf(int index);
    /// Measures what lies on the way to an offset, and answers where that offset is then.
    float MeasureWay(float wanted);
    /// Measures all bound cells: their texts may have changed.
    void RefreshObjHeight();
    void ResetNowSeeGrid();
    float PlaceOf(const GridCell& cell) const;
    const EntryHeights& Heights() const { return mHeights; }

private:
    /// The entry at the upper edge of the view.
    int First() const;
    /// Measures an entry as it is now. One that has no cell gets one that is not `needed`; false without one.
    bool MeasureEntry(int index, RecyclingGrid::Range needed);
    void Measure(const GridCell& cell);
    /// Measures what a view shows that begins with an entry, of which so much is hidden above it; `isAnew` also what
    /// has been measured before.
    void MeasureView(int first, double hidden, bool isAnew);
    void Arrange();

    UITarvoGridLua& mList;
    EntryHeights mHeights;
    /// A height has changed since the cells were placed.
    bool mHeightsChanged = false;
    /// Entries that the scripts must be told of once the cells stand.
    int mNewlySeen = 0;
};

}  // namespace client
