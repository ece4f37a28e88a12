#pragma once

#include <boost/describe/class.hpp>
#include <deque>
#include <memory>
#include <string>

#include "client/lists/GridCell.h"
#include "client/lists/GridMotion.h"
#include "client/resources/LoadTicket.h"
#include "engine/widget/WidgetGrid.h"

namespace engine {
class Template;
class WidgetPanel;
}  // namespace engine

namespace client {

class GridPump;
class LuaBindRoot;

/// Shows any number of entries, which the scripts hold, with as many cells as can be seen at once. A cell that leaves
/// the view is bound to an entry that comes into it. What a frame costs depends on the view, never on the count.
class RecyclingGrid : public engine::WidgetContainer {
public:
    /// Entries that follow one another.
    struct Range {
        int begin = 0, end = 0;

        bool Has(int index) const { return begin <= index && index < end; }
        bool operator==(const Range&) const = default;
    };

    /// The short path of the cell template. Its root has a LuaBindIndex.
    std::string PrefabPath;
    /// The cells are bound under its path.
    engine::Ref<LuaBindRoot> DataRoot;
    /// How far the list is scrolled. It may run past the ends while a finger holds it.
    float diff = 0;
    /// A new count leads back to the start.
    bool AutoReset = true;

    virtual void SetDataCount(int value) = 0;
    int GetDataCount() const { return mDataCount; }
    /// Binds what is in view now.
    void RefreshObj() {
        if (mInitDone) RefreshNowSee(GetCanSee());
    }
    /// The cell that shows an entry.
    engine::Ref<LuaBindIndex> GetObjByIndex(int index) const;
    void ResetParentRootBind(engine::Ref<LuaBindIndex> cell);
    /// The second argument has no effect.
    void AddChild(engine::Ref<engine::Node> child, int sort);
    void UnLoadBundle();

    virtual void Press(bool pressed) = 0;
    /// Moves the list with a finger, by units of the UI; drums that turn take pixels.
    virtual void MovePos(float dx, float dy) = 0;
    /// Moves the list by an offset, or by half of it beyond an end.
    virtual void GiveDiff(float d);
    /// Moves the list to an offset; `byLogic` keeps that between the ends.
    virtual void SetDiff(float newDiff, bool byLogic) = 0;

    /// Runs one frame of the list's own movement.
    virtual void UpdateAnimation();
    bool IsMoving() const { return mMotion.kind != GridMotion::Kind::None; }
    /// Stops the list for somebody else who moves it, and answers with the order under which they do that. It is over
    /// with the next one.
    std::uint32_t TakeOver();
    std::uint32_t Order() const { return mMotion.order; }
    /// Does the rest of its own movement at once.
    void Finish();
    /// Runs to the end of the list.
    void StartAnimation3() { Begin(GridMotion::Kind::Run); }

protected:
    using Kind = GridMotion::Kind;

    void OnDestroy() override;

    /// Asks for so many cells, now or when the template is there. Some may exist already; the others get the scale.
    void MakeCells(int count, float scale);
    /// Whether a list can be made of such steps; else one error names its template.
    bool IsPitch(float pitch) const;
    /// A new cell that shows nothing yet.
    virtual void OnCellMade(engine::Node&) {}
    /// The first cells exist.
    virtual void OnCellsReady() = 0;

    /// The places in view. Only endless lists have more places than entries.
    virtual Range GetCanSee() = 0;
    virtual int IndexAt(int place) const { return place; }
    /// The place of an entry that is nearest to the view.
    virtual int PlaceOf(int index) const { return index; }
    /// Binds cells to the entries of these places, and lets go of all others.
    virtual void RefreshNowSee(Range canSee);
    /// Whether cells that stay in the view move there.
    virtual bool MovesCells() const { return true; }
    void UpdateAllPositions();
    virtual void UpdatePosition(int index, GridCell& cell) = 0;
    /// Binds a cell to an entry; to none with -1.
    virtual void UpdataCellDataIndex(int index, GridCell& cell);
    /// A cell for an entry that comes into view; null when there are not enough.
    virtual GridCell* GetFree();
    GridCell* CellOf(int index);
    void SetCount(int value) { mDataCount = value > 0 ? value : 0; }

    // Movement.

    virtual GridPump& Pump() const = 0;
    void Begin(Kind kind);
    /// Stops the list without telling the scripts.
    void Halt();
    virtual void StopAnimation() { Halt(); }
    /// Moves there and stops, unless that makes the scripts send it elsewhere.
    void StopAt(float place);
    /// A step that a finger or the list itself makes.
    virtual void MoveTo(float newDiff) { SetDiff(newDiff, false); }
    /// Where the present movement ends.
    float Goal() const;
    /// Differences from rounding don't count.
    bool IsBeyondEnd() const;
    /// True when nothing has moved or pressed the list in the last three frames.
    bool IsStill() const;
    /// Called for a fling that is no faster than `SlowestFling`.
    virtual void EndFling() = 0;
    virtual float SlowestFling() const = 0;
    virtual float SnapTarget() const = 0;
    virtual GridMotion::Way SnapWay() const = 0;
    virtual float RunTarget() const = 0;
    virtual float RunSpeed() const { return 3; }

    /// `diff` between the ends.
    float logicDiff = 0;
    int mDataCount = 0;
    /// The cells exist.
    bool mInitDone = false;
    /// The range that was bound last.
    Range mSeen;
    GridMotion mMotion;
    engine::Ref<engine::WidgetPanel> mPanel;
    /// A deque, since callers hold cells while others are added.
    std::deque<GridCell> mCells;

private:
    void UpdateFling();
    void Fill();
    /// Binds the cells anew under another path than before.
    void FollowDataRoot();

    std::string mDataPath;
    /// Counts how often the cells were bound anew.
    std::uint32_t mLooks = 0;
    LoadTicket mLoad;
    std::shared_ptr<engine::Template> mTemplate;
    int mMaxSeeCountNode = 0;
    float mCellScale = 1;

    BOOST_DESCRIBE_CLASS(RecyclingGrid, (WidgetContainer),
                         (PrefabPath, DataRoot, diff, AutoReset, GetDataCount, RefreshObj, GetObjByIndex,
                          ResetParentRootBind, AddChild, UnLoadBundle, StartAnimation3),
                         (), ())
};

/// The whole steps in an offset. One that stands exactly on a step counts it, whatever the division makes of it.
int StepsIn(float offset, float step);

}  // namespace client
