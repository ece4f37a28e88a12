/*
 * Turns the widgets below the panels into draw calls and gives these their place in the drawing
 * order. UpdateAll sorts the panels, then lets them follow their nodes, sort their widgets and
 * refresh the geometry; draw calls are built after that, and queues are numbered last, across all
 * panels. Most changes only set a flag, mSort or mRebuild for one panel, sSort or sAgain for all,
 * which the next pass acts on. The clip region also serves visibility tests, anchoring and keeping
 * content within bounds.
 */
#include "engine/widget/WidgetPanel.h"

#include <algorithm>

#include "engine/object/World.h"
#include "engine/widget/Widget.h"
#include "engine/widget/WidgetCamera.h"
#include "engine/widget/WidgetDrawCall.h"
#include "engine/widget/WidgetRoot.h"

namespace engine {
namespace {

constexpr int FirstRenderQueue = 3000;

}  // namespace

// The order of the panels changes at the next UpdateAll, not at once.
void WidgetPanel::SetDepth(int depth) {
    if (depth == mDepth) return;
    mDepth = depth;
    sSort = true;
}

glm::vec2 WidgetPanel::WindowSize() const {
    const Ref<WidgetRoot> root = Root();
    return WidgetCamera::ScreenSize() * (root ? root->PixelSizeAdjustment() : 1);
}

// ConstrainButDontClip counts as no clipping here and gives the window, while FinalClipRegion
// still gives its region.
glm::vec2 WidgetPanel::ViewSize() const {
    return HasClipping() ? glm::vec2(mClipRegion.z, mClipRegion.w) : WindowSize();
}

glm::vec4 WidgetPanel::FinalClipRegion() const {
    if (mClipping == Clipping::None) return glm::vec4(0, 0, WindowSize());
    return mClipRegion + glm::vec4(mClipOffset, 0, 0);
}

// A region of (10, 0, 300, 200) becomes (10, 0, 150, 100): the centre stays, and the size becomes
// the distance from centre to edge.
glm::vec4 WidgetPanel::DrawCallClipRange() const {
    return FinalClipRegion() * glm::vec4(1, 1, 0.5f, 0.5f);
}

std::array<glm::vec3, 4> WidgetPanel::LocalCorners() const {
    const glm::vec4 range = DrawCallClipRange();
    const float left = range.x - range.z, right = range.x + range.z, bottom = range.y - range.w,
                top = range.y + range.w;
    // The order is bottom left, top left, top right, bottom right.
    return {glm::vec3(left, bottom, 0), {left, top, 0}, {right, top, 0}, {right, bottom, 0}};
}

// The edge counts as inside: with a width of 300 around 0, a local x of 150 is visible and 151 is
// not. A panel that is almost transparent shows nothing, whatever its clipping.
bool WidgetPanel::IsVisible(glm::vec3 worldPoint) const {
    if (mAlpha < 0.001f) return false;
    if (!HasClipping()) return true;
    const glm::vec3 point = GetNode().ToLocal(worldPoint);
    const glm::vec4 range = DrawCallClipRange();
    return std::abs(point.x - range.x) <= range.z && std::abs(point.y - range.y) <= range.w;
}

glm::vec2 WidgetPanel::CalculateConstrainOffset(glm::vec2 min, glm::vec2 max) const {
    glm::vec4 range = DrawCallClipRange();
    // Content has to stay clear of the soft border too, so the range loses the softness on each
    // side.
    if (mClipping == Clipping::SoftClip) range -= glm::vec4(0, 0, mClipSoftness);
    const glm::vec2 low = glm::vec2(range) - glm::vec2(range.z, range.w),
                    high = glm::vec2(range) + glm::vec2(range.z, range.w);
    // This is where min lies when max touches the upper edge. For a range of -150 to 150, content
    // from -200 to -100 may have its min between -150 and 50, so it moves by 50. Content from -100
    // to 300 is larger than the range: the limits swap to -250 and -150, and it moves by -50 to
    // cover the range. Ordering the limits with min and max serves both cases.
    const glm::vec2 other = high - (max - min);
    return glm::clamp(min, glm::min(low, other), glm::max(low, other)) - min;
}

glm::vec4 WidgetPanel::AnchoredSides() const {
    const glm::vec3 position = GetNode().LocalPosition();
    const auto corners = LocalCorners();
    return {position.x + corners[BottomLeft].x, position.y + corners[BottomLeft].y, position.x + corners[TopRight].x,
            position.y + corners[TopRight].y};
}

// The node stays where it is and the region takes up the change. Position and offset are
// subtracted because AnchoredSides adds them: with position 100 and offset 20, sides at 50 and 250
// give a centre of 30 and a width of 200.
void WidgetPanel::ApplySides(glm::vec4 sides) {
    const glm::vec2 position(GetNode().LocalPosition()), low(sides.x, sides.y), high(sides.z, sides.w);
    SetBaseClipRegion({(low + high) * 0.5f - position - mClipOffset, high - low});
}

void WidgetPanel::OnEnable() {
    WidgetRect::OnEnable();
    sPanels.Join(*this);
    sSort = mRebuild = mSort = true;
    // Widgets that were here before it change over to it.
    for (Ref<Widget> widget : GetNode().GetAllBelow<Widget>())
        if (widget->IsRunning()) widget->ParentHasChanged();
}

// An edit may reach mDepth without SetDepth, so the panels are sorted again as well.
void WidgetPanel::OnEdited() {
    sSort = mRebuild = true;
    WidgetRect::OnEdited();
}

// The widgets stay in the roster, and OnEnable asks for the rebuild that makes new draw calls.
void WidgetPanel::OnDisable() {
    sPanels.Leave(*this);
    DropDrawCalls(0);
}

void WidgetPanel::Join(Widget& widget) {
    mWidgets.Join(widget);
    mSort = mRebuild = true;
}

void WidgetPanel::Leave(Widget& widget) {
    mWidgets.Leave(widget);
    mSort = mRebuild = true;
}

void WidgetPanel::SortNow() {
    mSort = false;
    // Kept to find out whether the sorting changed anything.
    const std::vector<Ref<Widget>> before = mWidgets.Items();
    int order = 0;
    // The place in the tree decides between widgets of equal depth, so these numbers must be fresh
    // before the sort compares them.
    for (Ref<Widget> widget : GetNode().GetAllBelow<Widget>()) widget->mOrder = order++;
    mWidgets.Sort(
        [](const Widget& a, const Widget& b) { return std::pair(a.mDepth, a.mOrder) < std::pair(b.mDepth, b.mOrder); });
    // Depths that change without changing the order matter only to draw calls with room beside them: these hold one
    // depth.
    const auto hasRoom = [](const Ref<WidgetDrawCall>& drawCall) {
        return drawCall->SkippedRenderQueue > 0 || drawCall->reserveRenderQueue > 0;
    };
    // Draw calls follow the order of this list, so an unchanged list can keep them.
    mRebuild = mRebuild || mWidgets.Items() != before || std::ranges::any_of(mDrawCalls, hasRoom);
}

/// Goes by index, because widgets may come and go meanwhile.
template <class Visit>
void WidgetPanel::ForEachWidget(const Visit& visit) {
    for (std::size_t i = 0; i < mWidgets.Items().size(); ++i)
        if (Widget* widget = mWidgets.Items()[i].Get()) Guarded(*widget, [&] { visit(*widget); });
}

void WidgetPanel::UpdateAll() {
    ++sRound;
    if (std::exchange(sSort, false))
        sPanels.Sort([](const WidgetPanel& a, const WidgetPanel& b) { return a.mDepth < b.mDepth; });
    // A copy, because handlers may enable or disable panels during the loops. References can
    // become empty meanwhile, hence the checks.
    const auto panels = sPanels.Items();
    for (const Ref<WidgetPanel>& panel : panels)
        if (panel) Guarded(*panel, [&] { panel->UpdateSelf(); });
    // The flag is cleared before the second pass, so a request raised during that pass waits for
    // the next update instead of looping.
    if (std::exchange(sAgain, false))
        for (const Ref<WidgetPanel>& panel : panels)
            if (panel) panel->ForEachWidget([&](Widget& widget) { panel->UpdateGeometry(widget, false); });
    // A panel that was disabled since the first loop has dropped its draw calls and must not build
    // new ones.
    for (const Ref<WidgetPanel>& panel : panels)
        if (panel && panel->IsRunning()) Guarded(*panel, [&] { panel->UpdateDrawCalls(); });
    AssignQueues();
}

// The node comes first, because the widgets need the new matrix and mMoved. Sorting comes before
// the visits, so they run in drawing order.
void WidgetPanel::UpdateSelf() {
    FollowNode();
    const WarpCorners before = mCorners;
    if (enableBlendPoint)
        OnSetPanelVert2Drawcall();
    else
        mCorners = {};
    // The corners are in world space, so a warped panel that moves counts as bent anew. Switching
    // the warp off does too, as the corners fall back to their empty state.
    mBendsAnew = mCorners != before;
    if (mSort) SortNow();
    ForEachWidget([this](Widget& widget) { UpdateWidget(widget); });
}

void WidgetPanel::FollowNode() {
    const unsigned pose = GetNode().PoseVersion();
    mMoved = pose != mPoseVersion;
    mPoseVersion = pose;
    if (!mMoved) return;
    // Handlers run before the matrix is renewed: WorldToLocal still gives the old one to them, but
    // a move they make is already part of the new one. The pose version was read earlier, so that
    // move is also noticed at the next update.
    if (!onTransformChange.IsEmpty()) onTransformChange(*this);
    mWorldToLocal = glm::inverse(GetNode().WorldMatrix());
}

void WidgetPanel::UpdateWidget(Widget& widget) {
    const bool moved = widget.UpdateTransform(mWorldToLocal, mMoved);
    if (mBendsAnew || (enableBlendPoint && moved)) widget.OnRefreshChildBox(mCorners);
    UpdateGeometry(widget, moved);
    // Requests for room last for one update. A handler of onUpdateWidget has to make them again
    // each time, and BuildDrawCalls reads them afterwards.
    widget.layerOffset = false;
    widget.skippedRenderQueue = 0;
    widget.reserveRenderQueue = 0;
    if (!widget.onUpdateWidget.IsEmpty()) widget.onUpdateWidget(widget);
}

void WidgetPanel::UpdateGeometry(Widget& widget, bool moved) {
    if (!widget.UpdateGeometry(*this, moved)) return;
    WidgetDrawCall* drawCall = widget.mDrawCall.Get();
    const bool fits = drawCall && drawCall->Takes(widget.GetMaterial(), widget.GetTexture());
    // A rebuild is due when a widget with vertices has no draw call that takes it, or when one
    // without vertices still sits in a fitting draw call. Otherwise the existing draw call is
    // enough and only has to gather its geometry again.
    if (fits != widget.Geometry().HasVertices()) mRebuild = true;
    if (drawCall) drawCall->MarkAsChanged();
}

void WidgetPanel::UpdateDrawCalls() {
    // An inspector may have ended some.
    if (std::erase_if(mDrawCalls, [](const Ref<WidgetDrawCall>& drawCall) { return !drawCall; }) > 0) mRebuild = true;
    if (std::exchange(mRebuild, false)) BuildDrawCalls();
    for (const Ref<WidgetDrawCall>& drawCall : mDrawCalls) drawCall->Update();
}

// Walks the widgets in drawing order and keeps one draw call open as long as the next widget fits.
// Widgets that could share a draw call but have a different one between them are not joined, as
// that would change what covers what. Existing draw calls are reused from the front.
void WidgetPanel::BuildDrawCalls() {
    std::size_t count = 0;
    WidgetDrawCall* open = nullptr;
    int skipped = 0, reserved = 0, lastDepth = 0;
    bool hasLayer = false;
    // Hands the room gathered so far to the finished draw call and resets it, so the next one
    // starts with none.
    const auto close = [&] {
        if (!open) return;
        open->SkippedRenderQueue = std::exchange(skipped, 0);
        open->reserveRenderQueue = std::exchange(reserved, 0);
        open->layerOffset = std::exchange(hasLayer, false);
        open = nullptr;
    };
    for (const Ref<Widget>& reference : mWidgets.Items()) {
        Widget* widget = reference.Get();
        if (!widget) continue;
        // Cleared before the checks, so that a hidden or empty widget does not keep its former
        // draw call.
        widget->mDrawCall = nullptr;
        if (!widget->mIsVisible || !widget->mGeometry.HasVertices()) continue;

        // A widget that asks for room begins a draw call; only widgets of the same depth may join it there.
        const bool asksForRoom = widget->skippedRenderQueue > 0 || widget->reserveRenderQueue > 0;
        const bool hasRoom = skipped > 0 || reserved > 0;
        // If a widget of depth 3 asks for room, it starts a draw call; another of depth 3 may
        // join, even if it asks too, and one of depth 4 starts the next.
        const bool mustBreak = hasRoom ? widget->mDepth != lastDepth : asksForRoom;
        const auto material = widget->GetMaterial();
        const auto texture = widget->GetTexture();
        if (open && (mustBreak || !open->Takes(material, texture))) close();
        if (!open) {
            if (count == mDrawCalls.size()) mDrawCalls.push_back(WidgetDrawCall::Make(*this));
            open = mDrawCalls[count++].Get();
            open->Begin(material, texture);
        }
        open->Add(*widget);
        widget->mDrawCall = open;
        // The largest request counts, not the sum: 2 and 3 give 3.
        skipped = std::max(skipped, widget->skippedRenderQueue);
        reserved = std::max(reserved, widget->reserveRenderQueue);
        hasLayer = hasLayer || widget->layerOffset;
        lastDepth = widget->mDepth;
    }
    // The last draw call is still open here and would otherwise miss its room.
    close();
    DropDrawCalls(count);
}

// `from` must not exceed the number of draw calls, or the resize would add empty references.
void WidgetPanel::DropDrawCalls(std::size_t from) {
    for (std::size_t i = from; i < mDrawCalls.size(); ++i) {
        if (!mDrawCalls[i]) continue;
        Node& node = mDrawCalls[i]->GetNode();
        node.SetActive(false);
        Destroy(node);
    }
    mDrawCalls.resize(from);
}

// Numbers run on from panel to panel in drawing order. If the first of two draw calls in an
// Automatic panel reserves 2, they get 3000 and 3003, and the next Automatic panel starts at 3004.
// Skipped queues lie before a draw call, reserved ones behind it.
void WidgetPanel::AssignQueues() {
    int queue = FirstRenderQueue, layer = 0, place = 0;
    for (const Ref<WidgetPanel>& panel : sPanels.Items()) {
        if (!panel) continue;
        panel->mDrawPlace = place++;
        panel->startingRenderlayer = layer;
        if (panel->renderQueue == RenderQueue::Automatic) panel->startingRenderQueue = queue;
        int next = panel->startingRenderQueue;
        for (const Ref<WidgetDrawCall>& drawCall : panel->mDrawCalls) {
            const int own = next + drawCall->SkippedRenderQueue;
            drawCall->SetRenderQueue(panel->renderQueue == RenderQueue::Explicit ? panel->startingRenderQueue : own);
            drawCall->SetRenderingLayer(layer);
            next = own + drawCall->reserveRenderQueue + 1;
            // The layer rises after the draw call has taken its own, so only what is drawn later
            // lies above.
            if (drawCall->layerOffset) layer += 2;
        }
        panel->endingRenderQueue = next;
        panel->endingRenderlayer = layer;
        switch (panel->renderQueue) {
            case RenderQueue::Automatic:
                queue = next;
                break;
            case RenderQueue::StartAt:
                // Later Automatic panels must not fall behind this one, but a low start does not
                // pull them back either: three plain draw calls from 3100 on move the count to at
                // least 3103, while a start at 2000 may leave it as it is.
                queue = std::max(queue, next);
                break;
            case RenderQueue::Explicit:
                // All draw calls share one queue, so one number is used up, and none by an empty
                // panel.
                if (!panel->mDrawCalls.empty()) queue = std::max(queue, panel->startingRenderQueue + 1);
                break;
        }
    }
}

void WidgetPanel::SetPanelVertOffset(glm::vec2 leftTop, glm::vec2 rightTop, glm::vec2 leftBottom,
                                     glm::vec2 rightBottom) {
    const glm::vec2 zero(0);
    enableBlendPoint = leftTop != zero || rightTop != zero || leftBottom != zero || rightBottom != zero;
    if (enableBlendPoint) {
        leftTopOffest = leftTop;
        rightTopOffest = rightTop;
        leftBottomOffest = leftBottom;
        rightBottomOffest = rightBottom;
    }
}

WarpCorners WidgetPanel::OnGetPanelVert(bool worldPos) const {
    glm::vec3 size(WidgetCamera::ScreenSize(), 0);
    glm::vec2 center(0);
    if (worldPos) {
        // Rotation and scale of the node act on the size, while its position enters through the
        // centre.
        size = TransformDirection(GetNode().WorldMatrix(), size);
        center = GetNode().Position();
    }
    WarpCorners corners = WarpCorners::Around(center, size);
    const auto pushed = [&](glm::vec2 corner, glm::vec2 percent) {
        // Percentages act on each axis from the centre outward: around 0, a corner at (640, 360)
        // pushed by 10 goes to (704, 396). Negative values pull it inward.
        return center + (corner - center) * (1.0f + percent * 0.01f);
    };
    corners.OffsetLeftTop = pushed(corners.DefaultLeftTop, leftTopOffest);
    corners.OffsetLeftBottom = pushed(corners.DefaultLeftBottom, leftBottomOffest);
    corners.OffsetRightTop = pushed(corners.DefaultRightTop, rightTopOffest);
    corners.OffsetRightBottom = pushed(corners.DefaultRightBottom, rightBottomOffest);
    return corners;
}

void WidgetPanel::DescribeProperties(PropertyList<WidgetPanel>& list) {
    list.Add<&WidgetPanel::Alpha, &WidgetPanel::SetAlpha>("alpha");
    // Goes through the setter, so a depth set by name also has the panels sorted.
    list.Add<&WidgetPanel::Depth, &WidgetPanel::SetDepth>("depth");
    list.Add<&WidgetPanel::BaseClipRegion, &WidgetPanel::SetBaseClipRegion>("baseClipRegion");
    list.Add<&WidgetPanel::ClipOffset, &WidgetPanel::SetClipOffset>("clipOffset");
    list.Add<&WidgetPanel::ClipSoftness, &WidgetPanel::SetClipSoftness>("clipSoftness");
}

}  // namespace engine
