/*
 * Keeps the scale of its node in step with the active height.
 */
#include "engine/widget/WidgetRoot.h"

#include "engine/object/Node.h"
#include "engine/widget/WidgetCamera.h"
#include "engine/widget/WidgetMaterial.h"

namespace engine {

void WidgetRoot::OnCreate() {
    ApplyScale();
    WarmUpWidgetMaterial();
}

void WidgetRoot::SetActiveHeight(int height) {
    mActiveHeight = height;
    ApplyScale();
}

float WidgetRoot::PixelSizeAdjustment() const {
    // 750 units on a screen of 1500 pixels make 0.5 units a pixel; the lower limit of 1 prevents a
    // division by zero.
    return float(mActiveHeight) / std::max(WidgetCamera::ScreenSize().y, 1.0f);
}

void WidgetRoot::ApplyScale() {
    // A height of zero or less leaves the scale as it was.
    if (mActiveHeight > 0) GetNode().SetLocalScale(glm::vec3(2 / float(mActiveHeight)));
}

}  // namespace engine
