/*
 * Fits a scroll list to a widget that follows the screen. Fix updates the widget's anchors first,
 * because FillWidth reads its size; the grid is laid out only after that, with the new columns and
 * scale, and shelves below the scroll view come last.
 */
#include "client/lists/ScrollViewResolution.h"

#include <algorithm>

#include "client/lists/StoreShelveLogic.h"
#include "client/lists/UITarvoGridLua.h"
#include "engine/widget/WidgetPanel.h"

namespace client {

void ScrollViewResolution::Fix() {
    const auto grid = ScrollView ? ScrollView->GetNode().GetBelow<UITarvoGridLua>(engine::Search::All) : nullptr;
    if (!grid || !TargetWidget) return;
    TargetWidget->ResetAndUpdateAnchors();
    if (ScrollView->movement == TarvoMovement::Vertical) FillWidth(*grid);
    grid->AwakeLogic();
    grid->ExecuteInEditor();
    if (const auto shelves = ScrollView->GetNode().GetBelow<StoreShelveLogic>()) shelves->InitShowPos();
}

void ScrollViewResolution::FillWidth(UITarvoGridLua& grid) {
    const auto panel = ScrollView->GetNode().Get<engine::WidgetPanel>();
    const auto content = grid.GetNode().Get<engine::Widget>();
    // Written as a negation, the test also turns away a width that is not a number, before it is
    // divided by.
    if (!panel || !content || !(grid.cellWidth > 0)) return;
    const glm::vec4 clip = panel->BaseClipRegion();
    const glm::ivec2 size(TargetWidget->Width(), TargetWidget->Height());
    panel->SetBaseClipRegion({clip.x, clip.y, size});
    // The space beside the list stays as it is in the design.
    const glm::ivec2 slack(glm::max(glm::vec2(clip.z, clip.w) - glm::vec2(content->Width(), content->Height()), 0.0f));
    content->SetSize(size.x - slack.x, size.y - slack.y);
    // With a widget 1000 wide, a slack of 20 and cells of 300, 3 columns fit; the content is 980
    // wide, so the scale becomes 980 / 3 / 300, about 1.09.
    grid.maxPerLine = std::max(static_cast<int>(float(size.x) / grid.cellWidth), 1);

    const glm::vec2 half(float(content->Width()) / 2, float(content->Height()) / 2);
    const float x = grid.ConduplicateLine ? grid.GetNode().LocalPosition().x : -half.x;
    grid.GetNode().SetLocalPosition({x, half.y, 0});
    grid.ResolutionScale = float(content->Width()) / float(grid.maxPerLine) / grid.cellWidth;
    grid.CallNotifyGridCount(grid.maxPerLine);
}

}  // namespace client
