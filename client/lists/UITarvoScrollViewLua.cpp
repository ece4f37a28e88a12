/*
 * Passes presses, drags and offsets on to a list and, if there is one, to a second list that moves
 * along. `Press` decides whether a gesture counts and stores that in `isPress`; `Drag` relies on
 * it, so a refused press also silences the drags that follow.
 */
#include "client/lists/UITarvoScrollViewLua.h"

#include "client/lists/UITarvoGridLua.h"
#include "engine/widget/WidgetPanel.h"
#include "engine/widget/WidgetRoot.h"

namespace client {

void UITarvoScrollViewLua::OnStart() {
    mRoot = GetNode().GetAbove<engine::WidgetRoot>();
    const auto panel = GetNode().Get<engine::WidgetPanel>();
    if (AddClipSize == 0 || !panel) return;
    // The view grows at the end of the list.
    glm::vec4 region = panel->BaseClipRegion();
    // The region holds a centre and a size. For a vertical list, 40 more units move the centre
    // down by 20, so the upper edge stays where it was.
    if (movement == TarvoMovement::Vertical)
        region += glm::vec4(0, -AddClipSize / 2, 0, AddClipSize);
    else
        region += glm::vec4(AddClipSize / 2, 0, AddClipSize, 0);
    panel->SetBaseClipRegion(region);
}

void UITarvoScrollViewLua::Press(bool pressed) {
    // A release is heard when its press was, whatever the content has become since.
    if (pressed ? disableDragIfFits && thisGrid && thisGrid->IsCheckGridHeight() : !isPress) return;
    isPress = pressed;
    for (const auto& grid : {thisGrid, linkMoveGrid})
        if (grid) grid->Press(pressed);
}

void UITarvoScrollViewLua::Drag(float dx, float dy) {
    if (!isPress || !mCanDrag) return;
    // Without a root a pixel counts as one unit.
    const float units = mRoot ? mRoot->PixelSizeAdjustment() : 1;
    for (const auto& grid : {thisGrid, linkMoveGrid})
        if (grid) grid->MovePos(dx * units, dy * units);
}

void UITarvoScrollViewLua::DragOut() {
    for (const auto& grid : {thisGrid, linkMoveGrid})
        if (grid) grid->DragOut();
}

void UITarvoScrollViewLua::ReturnToOriginalPos(int value) {
    for (const auto& grid : {thisGrid, linkMoveGrid})
        if (grid) grid->SetDiffbyView(value);
}

}  // namespace client
