/*
 * Keeps the render queues of a widget's children in step with it: on every eleventh frame a
 * routine starts, waits for the end of the frame and sets them anew.
 */
#include "client/story/TimelineEffectDepth.h"

#include "client/core/GameUtils.h"
#include "engine/object/Node.h"
#include "engine/widget/Widget.h"
#include "engine/widget/WidgetDrawCall.h"
#include "engine/widget/WidgetPanel.h"

namespace client {

void TimelineEffectDepth::OnFrame() {
    if (++count <= 10) return;
    count = 0;
    RefleshRenderQueue();
}

engine::Routine TimelineEffectDepth::ChangeRenderQueue() {
    co_await engine::EndOfFrame();
    // The widget may have gone during the wait.
    if (!widget) co_return;
    if (!panel) panel = GetNode().GetAbove<engine::WidgetPanel>();
    if (!widget->DrawCall() && !panel) co_return;
    // Right behind the texts of a window.
    const int queue = widget->DrawCall() ? 3025 : panel->startingRenderQueue;
    // With a draw call and 10 skipped queues the children get 3025 + 5 = 3030.
    for (const engine::Ref<engine::Node> child : widget->GetNode().Children())
        GameObjectExtension::SetRenderQueue(child, queue + widget->skippedRenderQueue / 2);
}

}  // namespace client
