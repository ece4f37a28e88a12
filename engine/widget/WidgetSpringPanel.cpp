/*
 * Slides a panel's node toward a target frame by frame and shifts the clip offset by the opposite
 * amount, so that the visible window stays put; it switches itself off on arrival.
 */
#include "engine/widget/WidgetSpringPanel.h"

#include <cmath>

#include "engine/object/Node.h"
#include "engine/run/Clock.h"
#include "engine/widget/WidgetPanel.h"

namespace engine {
namespace {

/// Nearer than this it is there, in UI units.
constexpr float Near = 0.1f;

}  // namespace

Ref<WidgetSpringPanel> WidgetSpringPanel::Begin(Node& panel, glm::vec3 target, float strength) {
    const Ref<WidgetSpringPanel> spring = panel.GetOrAdd<WidgetSpringPanel>();
    spring->target = target;
    spring->strength = strength;
    spring->onFinished = nullptr;
    spring->SetEnabled(true);
    return spring;
}

void WidgetSpringPanel::OnFrame() {
    Node& node = GetNode();
    const glm::vec3 before = node.LocalPosition();
    // The share depends on time, not on the number of frames: at strength 10, 0.1 seconds cover 1
    // - e^-1, about 63% of the way, in one frame or in two.
    const float part = 1 - std::exp(-strength * Time().unscaledDelta);
    glm::vec3 now = before + (target - before) * part;
    const bool isThere = glm::distance(now, target) < Near;
    if (isThere) now = target;
    node.SetLocalPosition(now);
    if (const Ref<WidgetPanel> panel = node.Get<WidgetPanel>())
        panel->SetClipOffset(panel->ClipOffset() - glm::vec2(now - before));
    if (!isThere) return;
    // Off before the handler runs, and the handler is copied, because it may call Begin, which
    // clears onFinished and enables the spring again.
    SetEnabled(false);
    if (const auto finished = onFinished) finished();
}

}  // namespace engine
