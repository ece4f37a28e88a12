/*
 * Draws plain rectangles in one colour from a list that its owner replaces. An equal list changes
 * nothing, so it can be passed every frame.
 */
#include "engine/widget/WidgetInputMark.h"

#include "engine/widget/WidgetMaterial.h"

namespace engine {

void WidgetInputMark::Show(std::vector<Rect> areas) {
    if (areas == mAreas) return;
    mAreas = std::move(areas);
    MarkAsChanged();
}

void WidgetInputMark::OnFill(WidgetGeometry& geometry, Color color) {
    for (const Rect& area : mAreas) geometry.AddQuad(area, {0, 0, 1, 1}, ByteColor(color));
}

std::shared_ptr<Material> WidgetInputMark::GetMaterial() const {
    return DefaultWidgetMaterial();
}

}  // namespace engine
