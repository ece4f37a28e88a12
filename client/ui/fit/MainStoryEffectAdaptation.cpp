/*
 * Scales an effect by how much the sprite above it and the shape of the screen differ from the
 * starting values, when enabled and then every tenth frame.
 */
#include "client/ui/fit/MainStoryEffectAdaptation.h"

#include "engine/object/Node.h"
#include "engine/widget/WidgetBasicSprite.h"
#include "engine/widget/WidgetCamera.h"

namespace client {

void MainStoryEffectAdaptation::OnEnable() {
    FollowingFit::OnEnable();
    Scale();
}

void MainStoryEffectAdaptation::OnFrame() {
    // The sprite may be fitted later than this.
    constexpr int FramesBetween = 10;
    if (++mFrames < FramesBetween) return;
    mFrames = 0;
    Scale();
}

void MainStoryEffectAdaptation::Fix() {
    const glm::vec2 screen = engine::WidgetCamera::ScreenSize();
    NowScreenScale = screen.x / screen.y;
}

void MainStoryEffectAdaptation::Scale() {
    const auto sprite = GetNode().GetAbove<engine::WidgetBasicSprite>();
    if (!sprite || startWidth == 0 || startHeight == 0) return;
    const glm::vec2 size(float(sprite->Width()) / startWidth * startScaleX,
                         float(sprite->Height()) / startHeight * startScaleY);
    // A sprite twice as wide as startWidth doubles startScaleX. On a square screen NowScreenScale
    // is 1, so the default screenScale enlarges all three axes by another 1.78.
    GetNode().SetLocalScale(glm::vec3(size, 1) * (screenScale / NowScreenScale));
}

}  // namespace client
