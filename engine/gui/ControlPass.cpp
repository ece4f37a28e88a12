/*
 * Lays out controls in a single pass with the help of what the pass before measured. While a group
 * hands out places it sums up what its controls need; EndGroup stores that under the group's id,
 * and the next BeginGroup turns it into shares of spare or lacking width. Ids come from counting
 * within the innermost scope, so the same controls must come in the same order to find their
 * entries again. Controls that take room need an open root or group around them.
 */
#include "engine/gui/ControlPass.h"

#include <algorithm>

namespace engine::gui {
namespace {

/// Hashes both, so that no two controls of a window get the same id.
ImGuiID IdIn(ImGuiID scope, std::uint64_t number) {
    // The added 1 keeps number 0 from dropping out of the product.
    std::uint64_t mixed = (number + 1) * 0x9E3779B97F4A7C15 + scope;
    mixed = (mixed ^ mixed >> 32) * 0xD6E8FEB86659FD93;
    // In a product the high bits depend on all lower ones, so the high half is the better mixed.
    return static_cast<ImGuiID>(mixed >> 32);
}

}  // namespace

// What is kept by id outlives the pass: needs, scroll positions and the touched view.
void ControlPass::Begin() {
    mGroups.clear();
    mScopes.assign(1, {0, 0});
    mOnGround.clear();
    drawn.clear();
    focusesNext = false;
}

// The cast keeps control numbers below 2^32; BeginScope uses those above.
ImGuiID ControlPass::PeekId() const {
    return IdIn(mScopes.back().id, static_cast<std::uint32_t>(mScopes.back().controls));
}

ImGuiID ControlPass::NextId() {
    const ImGuiID id = PeekId();
    ++mScopes.back().controls;
    return id;
}

// Takes no number from the scope around it, so a scope that comes or goes leaves the ids after it
// alone.
void ControlPass::BeginScope(std::uint32_t id) {
    // Beyond all numbers of controls, so that no scope has the id of a control.
    PushScope(IdIn(mScopes.back().id, id + (std::uint64_t{1} << 32)));
}

// Steps over the gap only; Advance must follow to step over the control itself.
std::pair<ImVec2, float> ControlPass::Offer(const Place& place, float neededWidth, bool shares) {
    Group& group = mGroups.back();
    float needed = place.width > 0 ? place.width : std::max(neededWidth, place.minWidth);
    if (place.maxWidth > 0) needed = std::min(needed, place.maxWidth);
    // Example: a control that needs 120 with a minimum of 80 has a slack of 40. In a row with a
    // loss of 0.5 it gets 100.
    const float slack = place.width <= 0 && place.minWidth > 0 ? std::max(needed - place.minWidth, 0.0f) : 0;
    shares = shares && place.width <= 0;
    const float gap = std::exchange(group.isEmpty, false) ? 0 : Gap;
    group.next += gap;
    float width = needed;
    if (group.isRow) {
        group.needs.width += gap + needed;
        group.needs.sharers += shares;
        group.needs.slack += slack;
        width -= group.loss * slack;
        if (shares) width += group.share;
    } else {
        // A column is as wide as its widest control at its narrowest, whereas a row adds up its
        // controls.
        group.needs.width = std::max(group.needs.width, needed - slack);
        if (shares) width = std::max(needed - slack, group.width);
    }
    // Again, because a share may have widened it past its maximum.
    if (place.maxWidth > 0) width = std::min(width, place.maxWidth);
    return {group.isRow ? ImVec2(group.next, group.start.y) : ImVec2(group.start.x, group.next), width};
}

void ControlPass::Advance(ImVec2 start, ImVec2 size) {
    Group& group = mGroups.back();
    group.next += group.isRow ? size.x : size.y;
    group.extent = std::max(group.extent, group.isRow ? size.y : size.x);
    // The GUI library learns from this how far a window can scroll.
    ImVec2& last = ImGui::GetCurrentWindow()->DC.CursorMaxPos;
    last = ImMax(last, start + size);
}

ImRect ControlPass::OnScreen(const Rect& place) {
    const ImVec2 start = ImGui::GetCurrentWindow()->DC.CursorStartPos + ImVec2(place.x, place.y);
    return {start, start + ImVec2(place.width, place.height)};
}

// A fixed rectangle leaves the group untouched. Otherwise the margin counts above and below: a
// height of 20 with a margin of 4 takes 28, and the box begins 4 further down.
ImRect ControlPass::Take(const Place& place, float neededWidth, bool shares, float height, float margin) {
    if (place.at) return OnScreen(*place.at);
    if (place.height > 0) height = place.height;
    const auto [start, width] = Offer(place, neededWidth, shares);
    Advance(start, {width, height + 2 * margin});
    return {start.x, start.y + margin, start.x + width, start.y + margin + height};
}

void ControlPass::Touchable(const ImRect& box) {
    if (IsGround(*ImGui::GetCurrentWindow())) mOnGround.push_back(box);
}

ControlPass::Touch ControlPass::Press(const ImRect& box, bool isOn) {
    // Taken even when the control is out of sight, or all ids after it would shift.
    const ImGuiID id = NextId();
    Touchable(box);
    // Otherwise the library forgets after two frames which control is held.
    ImGui::KeepAliveID(id);
    bool isHovered = false, isHeld = false, isPressed = false;
    // Controls on the ground are also reached through its scroll views.
    if (ImGui::ItemAdd(box, id))
        isPressed = ImGui::ButtonBehavior(box, id, &isHovered, &isHeld, ImGuiButtonFlags_FlattenChildren);
    edits += isPressed;
    // A held control looks active only while the finger is over it. The sum below needs the "on"
    // states in the same order as the others.
    const int state = isHeld && isHovered ? GuiStyle::Active : isHovered ? GuiStyle::Hover : GuiStyle::Normal;
    return {static_cast<GuiStyle::State>(state + (isOn ? GuiStyle::OnNormal : 0)), isPressed, isHeld};
}

// Must run while the scroll view is the current window, so before EndChild.
void ControlPass::FollowFinger() {
    // A shorter way is a tap.
    constexpr float Least = 10;
    const ImGuiContext& context = *ImGui::GetCurrentContext();
    ImGuiWindow* view = context.CurrentWindow;
    const ImVec2 finger = context.IO.MousePos;
    // Its bar scrolls by itself.
    if (ImGui::IsMouseClicked(0) && context.HoveredWindow == view && view->InnerRect.Contains(finger)) {
        mTouchedView = view->ID;
        mTouchedScroll = view->Scroll;
        mScrolledAxis = ImGuiAxis_None;
    }
    if (mTouchedView != view->ID || !ImGui::IsMouseDown(0)) return;
    const ImVec2 way = finger - context.IO.MouseClickedPos[0];
    if (mScrolledAxis == ImGuiAxis_None) {
        if (std::max(std::abs(way.x), std::abs(way.y)) < Least) return;
        mScrolledAxis = std::abs(way.y) > std::abs(way.x) ? ImGuiAxis_Y : ImGuiAxis_X;
        // Nothing to scroll along this axis: the view lets go until the next touch, and the
        // control under the finger stays held.
        if (view->ScrollMax[mScrolledAxis] <= 0) {
            mTouchedView = 0;
            return;
        }
        // The control under the finger is not pressed.
        ImGui::ClearActiveID();
    }
    // Counts from where the scroll stood at the touch. Example: from 50, a finger that moved up by
    // 40 gives 90.
    if (mScrolledAxis == ImGuiAxis_Y)
        ImGui::SetScrollY(view, mTouchedScroll.y - way.y);
    else
        ImGui::SetScrollX(view, mTouchedScroll.x - way.x);
}

bool ControlPass::Shows(const std::string& text, const ImRect& box) {
    if (!ImGui::GetCurrentWindow()->ClipRect.Overlaps(box)) return false;
    if (remembers) drawn.push_back({text, {box.Min.x, box.Min.y, box.GetWidth(), box.GetHeight()}});
    return true;
}

void ControlPass::BeginGroup(bool isRow, const Place& place, float padding) {
    const ImGuiID id = NextId();
    // Nested groups may add entries meanwhile; the address kept in the group stays valid, as an
    // unordered_map never moves its elements.
    const auto [known, isNew] = mNeeds.try_emplace(id);
    const Needs needs = isNew && isRow ? Innermost().row : known->second;
    ImVec2 start;
    float width = 0;
    if (place.at) {
        const ImRect box = OnScreen(*place.at);
        start = box.Min;
        width = box.GetWidth();
    } else {
        // In a column it asks only for its narrowest width, and is widened to the column if that
        // is wider.
        const float slack = Innermost().isRow ? 0 : needs.slack;
        std::tie(start, width) = Offer(place, needs.width - slack + 2 * padding, true);
    }
    start += ImVec2(padding, padding);
    width -= 2 * padding;
    // Example: needs of 140 with two sharers in a width of 200 give each 30 more. In a width of
    // 100 with a slack of 80 the loss is 0.5, so a control with a slack of 40 gives up 20.
    const float rest = width - needs.width;
    const float share = needs.sharers && rest > 0 ? rest / static_cast<float>(needs.sharers) : 0;
    const float loss = needs.slack > 0 && rest < 0 ? std::min(-rest / needs.slack, 1.0f) : 0;
    mGroups.push_back({.isRow = isRow,
                       .isPlaced = place.at.has_value(),
                       .known = &known->second,
                       .start = start,
                       .width = width,
                       .share = share,
                       .loss = loss,
                       .next = isRow ? start.x : start.y});
}

ImRect ControlPass::EndGroup(float padding) {
    const Group group = mGroups.back();
    mGroups.pop_back();
    *group.known = group.needs;
    // The group is already popped, so this reaches the one around it.
    if (group.isRow) Innermost().row = group.needs;
    const float length = group.next - (group.isRow ? group.start.x : group.start.y);
    const ImVec2 used = group.isRow ? ImVec2(length, group.extent) : ImVec2(group.extent, length);
    const ImVec2 start = group.start - ImVec2(padding, padding);
    const ImVec2 size(std::max(used.x, group.width) + 2 * padding, used.y + 2 * padding);
    if (!group.isPlaced) Advance(start, size);
    return {start, start + size};
}

void ControlPass::BeginRoot(ImGuiID scope, ImVec2 start, float width) {
    PushScope(scope);
    // Has no `known` entry, so it has to be closed by EndRoot; EndGroup would write through a null
    // pointer.
    mGroups.push_back({.isPlaced = true, .start = start, .width = width, .next = start.y});
}

void ControlPass::EndRoot() {
    mGroups.pop_back();
    PopScope();
}

// For columns only, since it reads `next` as a height on the screen.
void ControlPass::Skip(float height) {
    Group& group = mGroups.back();
    const ImVec2 start(group.start.x, group.next + (std::exchange(group.isEmpty, false) ? 0 : Gap));
    group.next = start.y;
    Advance(start, {0, height});
}

}  // namespace engine::gui
