#pragma once

#include <optional>
#include <vector>

#include "client/lists/CellPlaces.h"
#include "client/lists/GridPump.h"
#include "client/lists/MeasuredCells.h"
#include "client/lists/RecyclingGrid.h"
#include "client/lists/UITarvoScrollViewLua.h"
#include "client/lua/ProxyLuaCall.h"
#include "client/widgets/CellWarp.h"
#include "engine/math/Curve.h"
#include "engine/run/Routine.h"

namespace engine {
class UIWidgetBlend;
class Widget;
class WidgetProgressBar;
}  // namespace engine

namespace client {

class CustomerDragAndDrop;

/// A list or grid of any number of entries that scrolls one way. Its cells are all of one size, or measured one by one
/// when their template has a negative height: chats are made of such. It stands on a widget below a
/// UITarvoScrollViewLua.
class UITarvoGridLua : public RecyclingGrid, public CellWarp {
public:
    /// A horizontal list without an end: behind its last entry comes the first one. Needs a CustomerDragAndDrop beside
    /// it.
    bool MainBanner = false;
    /// A short flick turns a page when it is at least so fast, in units per frame.
    float MainBannerSwitchSpeed = 5;
    /// Bends everything in the list; without one, the nearest above.
    engine::Ref<engine::UIWidgetBlend> Blend;
    /// Cells beyond those that fill the view, in lines.
    int HideLineCount = 2;
    /// The scale of the cells and the space between them, which ScrollViewResolution fits to the screen.
    float ResolutionScale = 1;
    engine::Ref<UITarvoScrollViewLua> ScrollView;
    /// Cells beside each other.
    int maxPerLine = 1;
    float cellWidth = 0, cellHeight = 0;
    /// A list of measured cells follows its end.
    bool IsAutoSeeBottom = true;
    float AotoHeightSpeed = 5;
    bool IsOnlyPositiveOrder = false;
    engine::Ref<engine::WidgetProgressBar> verticalScrollBar;
    /// Shown while there is more before and behind the view.
    engine::Ref<engine::Node> upNode, downNode;

    // Script functions.

    /// A list of measured cells has got another count while its end is not in view. One that keeps its last 100 lines
    /// gets the same count again.
    std::string NewMsgFuncName;
    /// Entries that were never seen come into view on the way to the end.
    std::string SeeNewFuncName;
    /// Told how many cells stand in a line.
    std::string NotifyGridCountFun;
    bool IsCallFunc = true, IsSeeNewFunc_CallFunc = true;

    // Other arrangements.

    /// A honeycomb: lines of one cell less and of all cells take turns.
    bool IsIrregularity = false;
    /// Shifts cells sideways by the curve at their place in the view, times `offset`.
    bool ConduplicateLine = false;
    engine::Curve animationCurve = engine::Curve::Linear(0, 0, 1, 1);
    int offset = 100;
    /// Spreads the columns by the curve at their place in the view.
    bool isChangeInterval = false;
    engine::Curve IntervalCurve = engine::Curve::Linear(0, 0, 1, 1);
    /// Cells are bent to the left or the right, by the rest of their index divided by 5.
    bool isOpenBlend = false;
    engine::Ref<engine::UIWidgetBlend> leftBlend, rightBlend;
    std::vector<int> leftcell, rightcell;

    /// Moves all lists of this kind that glide by themselves.
    static void DoUpdate() { sPump.Run(); }

    /// Makes the cells and arranges them, also anew after a change of the size.
    void AwakeLogic();
    void CallNotifyGridCount(int count);
    void SetDataCount(int value) override;
    /// Jumps to a line.
    void SeeIndex(int index);
    /// A line was asked for before there were cells, and shows at the end of their first frame.
    bool IsIndexWaiting() const { return mWaitingIndex.has_value(); }
    /// Moves horizontal lists by one cell, on for 1 or back for -1.
    void SetNext(int step);
    /// Jumps to the end of a list of measured cells that follows it, else to the start.
    void ViewDown();
    void SetDiffbyView(int value) {
        Halt();
        SetDiff(float(value), false);
    }
    void SetScrollViewHeight(int length);
    void Reset();
    int GetDragCount() const { return PerLineCount * LinesIn(maxlenth); }
    /// The lines of all entries.
    int GetGroupCount() const;
    /// The content fits the view.
    bool IsCheckGridHeight() const { return End() <= 0; }
    /// How often an endless list has gone round, by the page that is nearest to the start of the view.
    int Laps() const;
    /// Where the content stands at offset 0; another screen may move it.
    glm::vec3 Start() const { return beginPos; }

    /// Measures all cells that show something: their texts may have changed.
    void RefreshObjHeight();
    /// Places measured cells anew.
    void ResetNowSeeGrid();
    /// The height of all entries, as far as they were measured; -1 for cells of one size.
    float GetTotleHeight() const { return mMeasured ? float(mMeasured->Heights().Total()) : -1; }
    /// The height of one entry, and that of all before it. What was not measured counts as 0.
    float GetHeightByIndex(int index) const { return mMeasured ? mMeasured->Heights().At(index) : 0; }
    float GetAutoLenthToIndex(int index) const { return mMeasured ? float(mMeasured->Heights().Before(index)) : 0; }
    std::optional<engine::Ref<engine::UIWidgetBlend>> WarpOfCell(int index) const override;

    void Press(bool pressed) override;
    void DragOut();
    void MovePos(float dx, float dy) override;
    void GiveDiff(float d) override;
    void SetDiff(float newDiff, bool byLogic) override;
    void OnScrollBar();

    /// Places the cells anew; without cells the children, for authors.
    void ExecuteInEditor();
    /// Places them as a honeycomb, whatever the list is.
    void ExecuteInEditorIrregularity() { Preview(IsIrregularity); }
    /// Places them along the curve.
    void ExecuteConduplicateLine() { Preview(ConduplicateLine); }
    /// Fits the length of the content to the count. Measured cells do that by themselves.
    void ResetPosition();

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnStart() override;
    virtual void Init();

    void OnCellMade(engine::Node& cell) override;
    void OnCellsReady() override;
    Range GetCanSee() override;
    int IndexAt(int place) const override { return MainBanner && mDataCount > 0 ? place % mDataCount : place; }
    int PlaceOf(int index) const override;
    void RefreshNowSee(Range canSee) override;
    bool MovesCells() const override { return MainBanner; }
    void UpdatePosition(int index, GridCell& cell) override;
    void UpdataCellDataIndex(int index, GridCell& cell) override;
    GridCell* GetFree() override;

    GridPump& Pump() const override { return sPump; }
    void MoveTo(float newDiff) override;
    void StopAnimation() override;
    void EndFling() override { StopAnimation(); }
    float SlowestFling() const override { return 1; }
    float SnapTarget() const override { return logicDiff; }
    GridMotion::Way SnapWay() const override { return {.share = 0.15f, .end = 3}; }
    float RunTarget() const override { return End(); }
    float RunSpeed() const override { return AotoHeightSpeed; }

private:
    bool IsVertical() const { return ScrollView->movement == TarvoMovement::Vertical; }
    /// 1 where content moves up as the list goes on, -1 where it moves left or down: offsets are negative there.
    float Sign() const { return IsVertical() && ScrollView->layout == TarvoLayout::Top ? 1.0f : -1.0f; }
    /// The greatest offset, without its sign.
    float End() const { return std::max(totleLenth - maxlenth, 0.0f); }
    float Within(float offset) const {
        return Sign() * std::clamp(Sign() * offset, 0.0f, MainBanner ? INFINITY : End());
    }
    int LinesIn(float length) const;
    glm::vec3 Along(float distance) const;
    /// Moves the content, but binds no cells.
    void PutAt(float offset);

    /// Places the cells, or the children without any, as if the list had that arrangement.
    void Preview(bool& arrangement);
    void PlaceChildren() const;
    /// The places of cells follow every movement.
    bool IsBent() const { return ConduplicateLine || isChangeInterval; }
    int SpareLines() const { return HideLineCount + (AutoReset ? 2 : 0); }
    /// The carousel beside the list. One that does not run yet looks for its pages when it starts.
    engine::Ref<CustomerDragAndDrop> Carousel() const;
    /// Lets the carousel look for its pages again.
    void TellCarousel() const;
    engine::Routine ApplyWaiting();
    void SeeWaiting();
    /// Shows the present entries, where there were `before`. True when new ones may stand unseen at the end.
    bool ApplyCount(int before);
    /// Fits the content to entries of one size, and brings the nearest of them to the mark of a carousel.
    void ShowEntries();
    /// True when the list runs on by itself.
    bool StartAnimation();
    /// Turns a page after a short flick; false for any other touch.
    bool TurnPage();

    // The content and what tells of its length.

    void SetTotleHeight(double length);
    void ResetBarPosition();
    float ResetNodeView();
    void SetBarShow(bool isShown);
    void SetBlendCell(const GridCell& cell);

    static inline GridPump sPump;

    engine::Ref<engine::Widget> gridWidget;
    /// Where the content stands at offset 0.
    glm::vec3 beginPos{0};
    /// The length of the view and of one line, along the movement.
    float maxlenth = 0, perlenth = 0;
    int PerLineCount = 1;
    /// The length of the content, at least that of the view.
    float totleLenth = 0;
    /// The first line in view.
    int mNowSeeIndex = 0;
    /// Where an endless list was pressed, and when.
    float PressDiff = 0;
    std::uint64_t PressTime = 0;
    bool isViewBar = false;
    bool mIgnoreCallbacks = false;
    bool mHearsBar = false;
    /// The last movement led towards the end.
    bool moveUpOrDown = true;

    // Orders from before there were cells, until the end of the first frame that has them.

    bool mCountWaits = false;
    std::optional<int> mWaitingIndex;

    CellPlaces mPlaces{*this};
    friend CellPlaces;
    /// Set when cells have heights of their own.
    std::optional<MeasuredCells> mMeasured;
    friend MeasuredCells;

    ProxyLuaCall mNewMessage, mSeeNew, mGridCount;

    BOOST_DESCRIBE_CLASS(UITarvoGridLua, (RecyclingGrid),
                         (MainBanner, MainBannerSwitchSpeed, Blend, HideLineCount, ResolutionScale, ScrollView,
                          maxPerLine, cellWidth, cellHeight, IsAutoSeeBottom, AotoHeightSpeed, IsOnlyPositiveOrder,
                          verticalScrollBar, upNode, downNode, NewMsgFuncName, SeeNewFuncName, NotifyGridCountFun,
                          IsCallFunc, IsSeeNewFunc_CallFunc, IsIrregularity, ConduplicateLine, animationCurve, offset,
                          isChangeInterval, IntervalCurve, isOpenBlend, leftBlend, rightBlend, leftcell, rightcell,
                          AwakeLogic, CallNotifyGridCount, SetDataCount, SeeIndex, SetNext, ViewDown,
                          SetScrollViewHeight, Reset, GetDragCount, GetGroupCount, RefreshObjHeight, ResetNowSeeGrid,
                          GetTotleHeight, GetHeightByIndex, GetAutoLenthToIndex, OnScrollBar, ResetPosition,
                          ExecuteInEditor, ExecuteInEditorIrregularity, ExecuteConduplicateLine),
                         (), ())
};

}  // namespace client
