#include "client/ui/StackLayout.h"

#include <algorithm>
#include <utility>

#include "client/core/Logger.h"
#include "client/lua/TarvoLua.h"
#include "client/ui/UIRootLua.h"
#include "engine/base/Log.h"
#include "engine/base/Numbers.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"

namespace client {

using engine::Curve;
using engine::Node;
using engine::Ref;
using engine::Widget;
using engine::WidgetPivot;

namespace {

using Type = StackLayout::eLayoutType;

constexpr glm::vec2 TopLeft{0, 1}, BottomLeft{0, 0}, BottomRight{1, 0}, BottomMiddle{0.5f, 0};

bool IsCentered(Type type) {
    return type >= Type::HorizontalCenter;
}

/// Reads a curve at a place in a length; 0 without a length.
float At(const Curve& curve, int place, int length) {
    return length == 0 ? 0 : curve.At(static_cast<float>(place) / static_cast<float>(length));
}

void Move(Node& node, glm::vec2 way) {
    node.SetLocalPosition(node.LocalPosition() + glm::vec3(way, 0));
}

void Put(Node& node, glm::vec2 place) {
    node.SetLocalPosition({place, node.LocalPosition().z});
}

int Ancestors(const StackLayout& stack) {
    int count = 0;
    for (Ref<Node> node = stack.GetNode(); node; node = node->Parent()) ++count;
    return count;
}

/// Where the next child of a stack stands, and how large the stack is up to there. Children stand in runs, which are
/// columns or rows: "along" is the way through a run, "across" the way to the next one.
class Pen {
public:
    /// `bend` is the stack whose curve shifts the columns.
    Pen(const StackLayout& stack, const StackLayout& bend) : mStack(stack), mBend(bend) {
        const int top = stack.OffsetTop, bottom = stack.OffsetBottom;
        const int left = stack.OffsetLeft, right = stack.OffsetRight;
        switch (stack.LayoutType) {
            case Type::TopBottom:
                Begin(-1, top, left, stack.mPadding);
                mMarginsBehind = {right, bottom};
                break;
            case Type::LeftRight:
                Begin(1, left, top, stack.mPadding);
                mMarginsBehind = {right, bottom};
                break;
            case Type::BottomTop:
                Begin(1, bottom, left, bottom);
                mMarginsBehind = {right, top};
                mCorner = BottomLeft;
                break;
            case Type::RightLeft:
                Begin(-1, right, bottom, left + stack.mPadding);
                mLength = right;
                mMarginsBehind = {left, top};
                mCorner = BottomRight;
                break;
            default:
                break;
        }
        Follow();
        const bool isBottom = stack.mChildrenPivot == WidgetPivot::Bottom && stack.LayoutType != Type::RightLeft;
        if (isBottom) mCorner = BottomMiddle;
        mWayToPivot = TopLeft - mCorner;
        mIsPlacing = stack.LayoutType != Type::None && (isBottom || stack.mChildrenPivot == WidgetPivot::TopLeft);
    }

    /// Where the next child belongs.
    glm::vec3 Next(const Widget& child) {
        const Node& node = child.GetNode();
        glm::ivec2 size(child.Width(), child.Height());
        const glm::vec2 scale(node.LocalScale());
        glm::vec2 scaled(size);
        if (scale.x != 1 || scale.y != 1) {
            scaled *= scale;
            size = {engine::ToInt32(scaled.x), engine::ToInt32(scaled.y)};
        }
        glm::vec3 place = node.LocalPosition();
        if (mIsPlacing) place = {Corner() + WayToPivot(child) * scaled, place.z};
        mIsColumn ? Pass(size.y, size.x) : Pass(size.x, size.y);
        return place;
    }

    /// The size of the stack, with the margins behind the last child. The run that would come next is taken off again.
    glm::ivec2 Size() const {
        if (mStack.LayoutType == Type::None) return {0, 0};
        const int breadth = mBreadth - (EndsRun() ? mLastBreadth : 0);
        return (mIsColumn ? glm::ivec2(breadth, mLength) : glm::ivec2(mLength, breadth)) + mMarginsBehind;
    }

private:
    /// `direction` is that of the axis on which the runs lie. `nextRun` is how long later runs are before their first
    /// child.
    void Begin(int direction, int marginBefore, int marginBeside, int nextRun) {
        mDirection = direction;
        mRun = marginBefore;
        mAlong = mBegin = direction * marginBefore;
        mAcross = mBreadth = marginBeside;
        mNextRun = nextRun;
    }

    glm::vec2 Corner() const {
        if (mIsColumn) return {mAcross, mAlong};
        return {mAlong, mStack.LayoutType == Type::LeftRight ? -mAcross : mAcross};
    }

    /// The way from the placed corner to the child's pivot. Most children have the same one as the child before.
    glm::vec2 WayToPivot(const Widget& child) {
        if (child.Pivot() != mPivot) {
            mPivot = child.Pivot();
            mWayToPivot = child.PivotOffset() - mCorner;
        }
        return mWayToPivot;
    }

    /// True when the last child ended its run.
    bool EndsRun() const { return mStack.mMaxCount >= 1 && mCount % mStack.mMaxCount == 0; }

    /// Moves the pen past a child of that size, or on to the next run.
    void Pass(int length, int breadth) {
        const int padding = mStack.mPadding;
        const bool isFromTop = mStack.LayoutType == Type::TopBottom;
        mLength = std::max(mLength, mRun + length);
        if (mCount++ == 0) mBreadth += breadth;
        if (EndsRun()) {
            mAlong = mBegin;
            mRun = mNextRun;
            mAcross += padding + breadth;
            mBreadth += isFromTop ? breadth : padding + breadth;
        } else {
            mAlong += mDirection * (length + padding);
            mRun += length + padding;
            if (isFromTop) mBreadth = std::max(mBreadth, breadth);
        }
        mLastBreadth = breadth;
        Follow();
    }

    /// Columns from the top may follow the curve.
    void Follow() {
        if (!mBend.IsIrregularOffset || mStack.LayoutType != Type::TopBottom) return;
        const int length = mBend.StaticHeight == -1 ? mStack.Height() : mBend.StaticHeight;
        mAcross = engine::ToInt32(At(mBend.OffsetCurve, -mAlong, length) * static_cast<float>(mBend.Offset));
    }

    const StackLayout& mStack;
    const StackLayout& mBend;
    const bool mIsColumn = mStack.LayoutType == Type::TopBottom || mStack.LayoutType == Type::BottomTop;
    int mDirection = 1;
    /// The place of the next child, and the beginning of each run.
    int mAlong = 0, mAcross = 0, mBegin = 0;
    /// How long the present run is up to the next child, and how long the next one begins.
    int mRun = 0, mNextRun = 0;
    /// The size of the stack, along and across.
    int mLength = 0, mBreadth = 0;
    glm::ivec2 mMarginsBehind{0};
    int mCount = 0, mLastBreadth = 0;
    /// The point of a child that is put in its place.
    glm::vec2 mCorner = TopLeft;
    bool mIsPlacing = true;
    WidgetPivot mPivot = WidgetPivot::TopLeft;
    glm::vec2 mWayToPivot{0};
};

/// Counts through the cells of a centred stack.
struct Cell {
    /// Within the run, and the run itself.
    int index = 0, run = 0;

    /// True when a new run begins.
    bool Advance(int count) {
        if (++index < count || count < 1) return false;
        index = 0;
        ++run;
        return true;
    }
};

glm::ivec2 SizeOf(const Node& node) {
    const auto widget = node.Get<Widget>();
    return widget ? glm::ivec2(widget->Width(), widget->Height()) : glm::ivec2(0);
}

/// The greatest index within a run and the last run of so many cells.
glm::ivec2 LastCell(int count, int runLength) {
    if (count == 0) return {0, 0};
    if (runLength < 1) return {count - 1, 0};
    return {std::min(count, runLength) - 1, (count - 1) / runLength};
}

/// Runs are rows, or columns if the stack is turned.
void PutInCells(const std::vector<Ref<Node>>& children, glm::ivec2 size, int runLength, bool isTurned) {
    Cell cell;
    for (const Ref<Node>& child : children) {
        const glm::ivec2 place = isTurned ? glm::ivec2(cell.run, cell.index) : glm::ivec2(cell.index, cell.run);
        Put(*child, {place.x * size.x, -place.y * size.y});
        cell.Advance(runLength);
    }
}

/// One after another, as wide as they are; `runLength` of them in a row.
void PutByWidth(const std::vector<Ref<Node>>& children, int padding, int runLength) {
    Cell cell;
    glm::ivec2 place(0);
    for (std::size_t i = 0; i < children.size(); ++i) {
        Put(*children[i], place);
        if (i + 1 == children.size()) return;
        const glm::ivec2 step = SizeOf(*children[i]) / 2 + SizeOf(*children[i + 1]) / 2;
        if (cell.Advance(runLength))
            place = {0, place.y - std::max(place.y, step.y) - padding};
        else
            place.x += step.x + padding;
    }
}

}  // namespace

StackLayout::StackLayout() : OffsetCurve({{0, 0, 0, 1}, {1, 1, 1, 0}}), RotateCurve(OffsetCurve) {}

void StackLayout::OnEnable() {
    Widget::OnEnable();
    SetLayout();
    ResetLayout();
    engine::Start(this, SetLayoutOnceDrawn());
}

/// Labels and anchored widgets may have got their size only now.
engine::Routine StackLayout::SetLayoutOnceDrawn() {
    co_await engine::EndOfFrame();
    SetLayout();
}

void StackLayout::ResetLayout() {
    if (!std::exchange(mFlagDirty, true)) sDue.push_back(this);
}

void StackLayout::ResetAround(const Node& node) {
    for (const Node* above = &node; above; above = above->Parent().Get())
        if (const auto stack = above->Get<StackLayout>()) stack->ResetLayout();
}

void StackLayout::SetLayout() {
    mFlagDirty = false;
    Arrange(GetNode());
}

void StackLayout::SetDueLayouts() {
    if (sDue.empty()) return;
    std::vector<std::pair<int, Ref<StackLayout>>> due;
    for (const Ref<StackLayout>& stack : std::exchange(sDue, {}))
        if (stack && stack->mFlagDirty) due.emplace_back(Ancestors(*stack), stack);
    std::ranges::stable_sort(due, {}, [](const auto& entry) { return entry.first; });
    for (const auto& [ancestors, stack] : due) {
        if (!stack || !stack->mFlagDirty) continue;
        stack->mFlagDirty = false;
        try {
            // Disabled stacks are arranged when they are enabled.
            if (stack->IsRunning()) stack->SetLayout();
        } catch (...) {
            Logger::Error("A stack could not be arranged: {0}", engine::CaughtText());
        }
    }
}

void StackLayout::Arrange(const Node& node) {
    if (!node.Active() || node.ChildCount() == 0) return;
    const auto layout = node.Get<StackLayout>();
    if (layout && !IsCentered(layout->LayoutType)) return Stack(*layout);
    for (int i = 0; i < node.ChildCount(); ++i) {
        const Node& child = *node.Child(i);
        if (child.ChildCount() > 0) Arrange(child);
    }
    if (layout) Center(*layout);
}

/// Arranges the children first; then it is known which of them take room.
void StackLayout::ArrangeChildren(StackLayout& layout) {
    std::vector<Placed>& placed = layout.mPlaced;
    std::size_t count = 0;
    for (const Ref<Node>& entry : layout.GetNode().Children()) {
        const Node* child = entry.Get();
        if (!child) continue;
        if (child->ChildCount() > 0) Arrange(*child);
        if (!child->Active()) continue;
        if (placed.size() <= count) placed.resize(count + 1);
        Ref<Widget>& known = placed[count].widget;
        const Widget* widget = known.Get();
        if (!widget || &widget->GetNode() != child || widget->IsDying()) known = child->Get<Widget>();
        if (known) ++count;
    }
    placed.resize(count);
}

void StackLayout::Stack(StackLayout& layout) {
    ArrangeChildren(layout);
    Pen pen(layout, *this);
    for (Placed& child : layout.mPlaced)
        if (const Widget* widget = child.widget.Get()) child.place = pen.Next(*widget);
    // A loop of its own: a place that was written just before is slow to read.
    for (const Placed& child : layout.mPlaced)
        if (const Widget* widget = child.widget.Get()) widget->GetNode().SetLocalPosition(child.place);
    const glm::ivec2 size = layout.Limited(pen.Size(), layout);
    for (const auto& widget : layout.GetNode().GetAll<Widget>()) widget->SetSize(size.x, size.y);
    if (mSetPivot) FollowPivot(layout, size);
    if (CorrectWidget) CorrectWidget->SetSize(size.x, size.y);
    SwitchBackground(size.y);
    Tell();
}

glm::ivec2 StackLayout::Limited(glm::ivec2 size, const StackLayout& greatest) const {
    const auto limit = [](int length, int least, int most) {
        if (least > 0) length = std::max(length, least);
        return most > 0 ? std::min(length, most) : length;
    };
    return {limit(size.x, mMinWidth, greatest.mMaxWidth), limit(size.y, mMinHeight, greatest.mMaxHeight)};
}

void StackLayout::FollowPivot(const StackLayout& layout, glm::ivec2 size) const {
    const bool isBottom = layout.mChildrenPivot == WidgetPivot::Bottom;
    if (!isBottom && layout.mChildrenPivot != WidgetPivot::TopLeft) return;
    const glm::vec2 way = glm::trunc(((isBottom ? BottomMiddle : TopLeft) - layout.PivotOffset()) * glm::vec2(size));
    for (const Ref<Node>& child : layout.GetNode().Children())
        if (child->Active()) Move(*child, way);
}

void StackLayout::SwitchBackground(int height) const {
    if (mMaxHeight != -1) {
        Ref<Node> hidden = BgWidget2 ? &BgWidget2->GetNode() : nullptr;
        Ref<Node> shown = BgWidgetMax ? &BgWidgetMax->GetNode() : nullptr;
        if (height < mMaxHeight) std::swap(hidden, shown);
        // Around this stack, one for both would start it anew with each change, for ever.
        if (hidden && hidden != shown) hidden->SetActive(false);
        if (shown) shown->SetActive(true);
    }
    if (BgWidget2) BgWidget2->ResetAndUpdateAnchors();
    if (BgWidgetMax) BgWidgetMax->ResetAndUpdateAnchors();
}

void StackLayout::Tell() {
    if (NotifyBgSizeFuncName.empty()) return;
    if (!BgWidget2)
        TarvoLua::instance().CallLua(NotifyBgSizeFuncName);
    else if (!mNotice.IsRunning())
        mNotice = engine::Start(this, TellBackground());
}

engine::Routine StackLayout::TellBackground() {
    co_await engine::FixedStep();
    if (!BgWidget2) co_return;
    const auto corners = BgWidget2->WorldCorners();
    const glm::vec3 topLeft = UIRootLua::ToScreen(corners[engine::TopLeft]);
    const glm::vec3 bottomRight = UIRootLua::ToScreen(corners[engine::BottomRight]);
    TarvoLua::instance().CallLua(NotifyBgSizeFuncName, topLeft.x, topLeft.y, bottomRight.x, bottomRight.y);
}

// Around the middle.

void StackLayout::Center(StackLayout& layout) {
    Nodes children = layout.GetNode().Children();
    std::erase_if(children, [](const Ref<Node>& child) { return !child->Active(); });
    const bool isTurned = layout.LayoutType == Type::VerticalCenter;
    const bool isByWidth = layout.LayoutType == Type::HorizontalCenterPadding;
    if (isByWidth)
        PutByWidth(children, layout.mPadding, mMaxCount);
    else
        PutInCells(children, {layout.CellWidth, layout.CellHeight}, mMaxCount, isTurned);

    const glm::ivec2 last = LastCell(static_cast<int>(children.size()), mMaxCount);
    const glm::ivec2 size = layout.Limited({layout.OffsetLeft + (last.x + 1) * layout.CellWidth + layout.OffsetRight,
                                            layout.OffsetTop + (last.y + 1) * layout.CellHeight + layout.OffsetBottom},
                                           *this);
    for (const auto& widget : layout.GetNode().GetAll<Widget>())
        widget->SetSize(isTurned ? size.y : size.x, isTurned ? size.x : size.y);

    if (isByWidth)
        CenterWidgets(layout, children);
    else
        CenterCells(layout, last, size.y);
    SwitchBackground(size.y);
    if (IsIrregularOffset) Bend(layout, children);
}

void StackLayout::CenterWidgets(const StackLayout& layout, const Nodes& children) const {
    const int padding = layout.mPadding, count = static_cast<int>(children.size());
    const int runLength = mMaxCount >= 1 ? mMaxCount : count;
    // Incomplete runs do not count. The last complete one makes the width, all of them the height.
    int width = 0, height = 0;
    for (int first = 0; runLength >= 1 && first + runLength <= count; first += runLength) {
        int length = (runLength - 1) * padding, tallest = 0;
        for (int i = first; i < first + runLength; ++i) {
            const glm::ivec2 size = SizeOf(*children[static_cast<std::size_t>(i)]);
            if (i > first) length += size.x;
            tallest = std::max(tallest, size.y);
        }
        width = runLength < 2 ? 0 : length;
        if (mMaxCount >= 1) height += tallest + padding;
    }
    const glm::vec2 way(-width, mMaxCount < 1 ? height : height - padding);
    for (const Ref<Node>& child : layout.GetNode().Children()) Move(*child, way / 2.0f);
}

void StackLayout::CenterCells(const StackLayout& layout, glm::ivec2 last, int height) const {
    const glm::vec2 cell(layout.CellWidth, layout.CellHeight);
    // A full stack begins at its start.
    const bool isFull = mMaxHeight >= 1 && height >= mMaxHeight;
    glm::vec2 middle;
    if (layout.LayoutType == Type::HorizontalCenter) {
        middle = glm::vec2(last.x, -last.y) * cell / 2.0f;
        if (isFull) middle.y = static_cast<float>((layout.CellHeight - mMaxHeight) / 2);
    } else {
        middle = glm::vec2(last.y, -last.x) * cell / 2.0f;
        if (isFull) middle.x = static_cast<float>((mMaxWidth - layout.CellWidth) / 2);
    }
    const glm::ivec2 margins((layout.OffsetLeft - layout.OffsetRight) / 2,
                             -((layout.OffsetTop - layout.OffsetBottom) / 2));
    for (const Ref<Node>& child : layout.GetNode().Children()) Move(*child, glm::vec2(margins) - middle);
}

void StackLayout::Bend(const StackLayout& layout, const Nodes& children) const {
    const glm::ivec2 size(layout.CellWidth, layout.CellHeight);
    const glm::ivec2 length =
        StaticHeight == -1 ? glm::ivec2(layout.Width(), layout.Height()) : glm::ivec2(StaticHeight);
    const bool isColumn = mMaxCount == 1;
    const int count = static_cast<int>(children.size()), half = count / 2;
    const auto shift = [&](int place, int span) { return At(OffsetCurve, place, span) * static_cast<float>(Offset); };
    Cell cell;
    for (const Ref<Node>& child : children) {
        // Columns bend sideways by the height of a cell, rows up and down by its place in the row.
        const glm::ivec2 middle = glm::ivec2(cell.index, cell.run) * size + size / 2;
        const float sideways = isColumn ? shift(middle.y, length.y) : 0, up = isColumn ? 0 : shift(middle.x, length.x);
        if (layout.LayoutType == Type::HorizontalCenterPadding)
            Move(*child, {sideways, up});
        else if (isColumn)
            Put(*child, {sideways, (half - cell.run) * size.y + (count % 2 == 1 ? size.y / 2 : 0)});
        else if (layout.LayoutType == Type::HorizontalCenter)
            Put(*child, {(cell.index - half) * size.x + (count % 2 == 0 ? size.x / 2 : 0), up - cell.run * size.y});

        if (layout.LayoutType != Type::VerticalCenter) {
            const float turn = At(RotateCurve, middle.x, length.x) * static_cast<float>(Rotate);
            child->SetRotation(engine::FromAxis(2 * middle.x > length.x ? turn : -turn, {0, 0, 1}));
        }
        cell.Advance(mMaxCount);
    }
}

}  // namespace client
