#pragma once

#include "client/lists/GridPump.h"
#include "client/lists/RecyclingGrid.h"
#include "client/lists/UITarvoScrollViewLua.h"

namespace client {

/// Base of all pickers: lists that come to rest with one entry in a fixed place, and tell the scripts which.
class SnappingGrid : public RecyclingGrid {
public:
    TarvoMovement movement = TarvoMovement::Vertical;
    TarvoLayout layout = TarvoLayout::Top;
    float cellWidth = 0, cellHeight = 0;
    /// A script function that is told the entry at rest.
    std::string LuaFunctionName;
    /// The script function that is told each entry that comes by.
    std::string LuaFunctionChangName;

    void SetDataCount(int value) override;
    void Reset();
    /// Glides to an entry. Before the cells exist, the list begins there.
    virtual void MoveSeeIndex(int index);
    /// Jumps to an entry.
    virtual void SeeIndex(int index);
    /// Tells the scripts of the entry at rest, if the index is another one than before.
    virtual void IndexChange(int index);
    /// Changes what a list that moves by itself does: 1 glides, 2 snaps, 3 springs back, 4 runs to the end.
    void SetActionType(int type);
    /// Goes once more to the entry that was asked for before there were cells.
    void setInitDone();
    /// Does nothing; templates may name it.
    void ResetPosition() {}
    /// Places the children as entries, for authors.
    void ExecuteInEditor();

    void Press(bool pressed) override;
    void SetDiff(float newDiff, bool byLogic) override;

protected:
    void OnCreate() override { Init(); }
    virtual void Init() = 0;
    void OnCellMade(engine::Node& cell) override;
    void OnCellsReady() override;

    /// The distance from one entry to the next.
    virtual float Step() const = 0;
    /// How far from the place of rest an entry before and one behind it are still bound.
    virtual std::pair<float, float> Reach() const = 0;
    virtual float GetLogicDiff() const;
    /// How far the list is scrolled beyond an entry.
    float OffsetOf(int index) const { return diff - Step() * float(index); }
    float End() const { return Step() * float(mDataCount - 1); }

    Range GetCanSee() override;
    void RefreshNowSee(Range canSee) override;
    /// The speed with which a release lets go.
    virtual float ReleaseSpeed() const { return mMotion.mDt; }
    /// Where to rest after a fling at that speed; 0 for a list that hardly moves. Asked only between the ends.
    virtual float RestFor(float speed) const;
    /// The distance from which on the list counts as arrived.
    virtual float SnapTolerance() const { return 1; }
    void EndFling() override { Snap(mMotion.animationDiff); }
    void StopAnimation() override;
    float SlowestFling() const override { return 5; }
    float SnapTarget() const override { return targetDiff; }
    GridMotion::Way SnapWay() const override { return {.share = 0.25f, .end = 1.25f, .least = 1.25f}; }
    float RunTarget() const override { return End(); }

    /// The entry at rest, and where a snap leads.
    int mNowSeeIndex = 0;
    float targetDiff = 0;
    /// The index that the scripts were told last.
    int lastNotifyIndex = -1;

private:
    void Snap(float speed);
    void TellPassing();

    int oldNameIndex = -1;
    /// The entry that was asked for before there were cells; -1 for none.
    int recordSeeIndex = -1;

    BOOST_DESCRIBE_CLASS(SnappingGrid, (RecyclingGrid),
                         (movement, layout, cellWidth, cellHeight, LuaFunctionName, LuaFunctionChangName, SetDataCount,
                          Reset, MoveSeeIndex, SeeIndex, IndexChange, SetActionType, setInitDone, ResetPosition,
                          ExecuteInEditor, GiveDiff),
                         (), ())
};

}  // namespace client
