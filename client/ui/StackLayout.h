#pragma once

#include <string>
#include <vector>

#include "engine/math/Curve.h"
#include "engine/run/Routine.h"
#include "engine/widget/Widget.h"

namespace client {

/// Arranges the widgets below it one after another and becomes as large as all of them. Stacks may stand in stacks: the
/// inner ones are arranged first. Inactive children take no room.
class StackLayout : public engine::Widget {
public:
    enum class eLayoutType {
        None = -1,
        TopBottom,
        LeftRight,
        BottomTop,
        RightLeft,
        // Cells around the middle.
        HorizontalCenter,
        VerticalCenter,
        HorizontalCenterPadding  ///< as wide as the widgets are
    };
    BOOST_DESCRIBE_NESTED_ENUM(eLayoutType, None, TopBottom, LeftRight, BottomTop, RightLeft, HorizontalCenter,
                               VerticalCenter, HorizontalCenterPadding)

    StackLayout();

    /// Arranges at the end of this frame, once, however often it is asked.
    void ResetLayout();
    /// Arranges now.
    void SetLayout();
    /// Calls ResetLayout for all stacks around a node: it has another size, or was shown or hidden.
    static void ResetAround(const engine::Node& node);
    /// Arranges all stacks that were asked to, from the outside in: a nested stack ends with its own settings.
    static void SetDueLayouts();

    eLayoutType LayoutType = eLayoutType::None;
    int mPadding = 0;
    /// Children in a column or row before the next one begins; below 1 there is only one.
    int mMaxCount = 0;
    /// Limits of the size; those below 1 do not count.
    int mMinHeight = -1, mMinWidth = -1, mMaxHeight = -1, mMaxWidth = -1;
    /// Children stand by their top left corner or by the middle of their bottom. With another value they stay.
    engine::WidgetPivot mChildrenPivot = engine::WidgetPivot::TopLeft;
    /// The children follow the stack's own pivot.
    bool mSetPivot = false;
    int OffsetTop = 0, OffsetBottom = 0, OffsetLeft = 0, OffsetRight = 0;
    int CellWidth = 100, CellHeight = 100;
    /// Shown while the stack is lower than its greatest height, and from there on.
    engine::Ref<engine::Widget> BgWidget2, BgWidgetMax;
    /// Becomes as large as the stack.
    engine::Ref<engine::Widget> CorrectWidget;
    /// A script function that is told the top left and the bottom right of BgWidget2 on the screen, or nothing without
    /// it.
    std::string NotifyBgSizeFuncName;

    /// Shifts and turns the children along curves, by their place in the stack.
    bool IsIrregularOffset = false;
    engine::Curve OffsetCurve;
    int Offset = 100;
    int Rotate = 50;
    /// The length that the curves span; -1 for the stack's own.
    int StaticHeight = -1;
    engine::Curve RotateCurve;

protected:
    void OnCreate() override { ResetLayout(); }
    void OnEnable() override;

private:
    using Nodes = std::vector<engine::Ref<engine::Node>>;
    /// A child that takes room, and where it will stand.
    struct Placed {
        engine::Ref<engine::Widget> widget;
        glm::vec3 place;
    };

    engine::Routine SetLayoutOnceDrawn();
    engine::Routine TellBackground();

    // Arrange a stack and everything below it. For stacks inside of this one, `layout` has the directions, sizes and
    // margins; how elements are bent, the background and who hears of the size are this stack's own settings.

    void Arrange(const engine::Node& node);
    void ArrangeChildren(StackLayout& layout);
    void Stack(StackLayout& layout);
    void FollowPivot(const StackLayout& layout, glm::ivec2 size) const;
    void Center(StackLayout& layout);
    void CenterCells(const StackLayout& layout, glm::ivec2 last, int height) const;
    void CenterWidgets(const StackLayout& layout, const Nodes& children) const;
    void Bend(const StackLayout& layout, const Nodes& children) const;
    void SwitchBackground(int height) const;
    void Tell();

    /// Keeps a size within the limits; `greatest` has the upper ones.
    glm::ivec2 Limited(glm::ivec2 size, const StackLayout& greatest) const;

    /// ResetLayout was called, and the stack is not arranged yet.
    bool mFlagDirty = false;
    engine::RoutineHandle mNotice;
    /// Kept for the next time: to look for a widget takes longer than to place it.
    std::vector<Placed> mPlaced;
    static inline std::vector<engine::Ref<StackLayout>> sDue;

    BOOST_DESCRIBE_CLASS(StackLayout, (Widget),
                         (LayoutType, mPadding, mMaxCount, mMinHeight, mMinWidth, mMaxHeight, mMaxWidth, mChildrenPivot,
                          mSetPivot, OffsetTop, OffsetBottom, OffsetLeft, OffsetRight, CellWidth, CellHeight, BgWidget2,
                          BgWidgetMax, CorrectWidget, NotifyBgSizeFuncName, IsIrregularOffset, OffsetCurve, Offset,
                          Rotate, StaticHeight, RotateCurve, ResetLayout, SetLayout),
                         (), ())
};

}  // namespace client
