/*
 * Passes presses and drags from the touched object on to the list or drums that should move. A
 * forwarder without a target ignores the touch. Some targets take the movement in raw pixels,
 * others after InUnits has scaled it.
 */
#include "client/lists/GridForwarders.h"

#include "client/ui/UIRootLua.h"
#include "client/ui/binding/LuaBindIndex.h"
#include "engine/widget/WidgetRoot.h"

namespace client {

// With an adjustment of 1.5, 10 pixels become 15 units; without a root they stay 10.
glm::vec2 InUnits(glm::vec2 pixels) {
    const auto root = UIRootLua::Instance ? UIRootLua::Instance->UIRoot : nullptr;
    return root ? pixels * root->PixelSizeAdjustment() : pixels;
}

void UITarvoDragScrollViewLua::OnCreate() {
    if (!mScroll) mScroll = GetNode().GetBelow<UITarvoScrollViewLua>();
    if (!mScroll) ResetDragScrollView();
}

// Only an empty target or one found by an earlier search above is replaced. One that was assigned,
// or found below in OnCreate, differs from mFound and stays.
void UITarvoDragScrollViewLua::ResetDragScrollView() {
    if (!mScroll || mScroll == mFound) mScroll = mFound = GetNode().GetAbove<UITarvoScrollViewLua>();
}

void UITarvoDragScrollViewLua::OnPress(bool pressed) {
    if (mScroll) mScroll->Press(pressed);
}

void UITarvoDragScrollViewLua::OnDrag(glm::vec2 delta) {
    if (mScroll) mScroll->Drag(delta.x, delta.y);
}

void UITarvoDragScrollViewLua::OnDragOut() {
    if (mScroll) mScroll->DragOut();
}

void UITarvoDragRoundScaleGridListLua::OnPress(bool pressed) {
    for (const auto& grid : mGridList)
        if (grid) grid->Press(pressed);
}

void UITarvoDragRoundScaleGridListLua::OnDrag(glm::vec2 delta) {
    for (const auto& grid : mGridList)
        if (grid) grid->MovePos(delta.x, delta.y);
}

void UITarvoDragRoundSectorCircelGridLua::OnDrag(glm::vec2 delta) {
    // The index is read at each drag, since a cell shows different entries over time.
    const auto cell = GetNode().GetAbove<LuaBindIndex>();
    if (!mGrid || !cell) return;
    delta = InUnits(delta);
    mGrid->MovePosIndex(delta.x, delta.y, cell->GetIndex());
}

}  // namespace client
