/*
 * Shifts a scroll view's panel by a spring until a chosen child, or the active one nearest to the
 * middle of the clip region, stands there.
 */
#include "engine/widget/WidgetCenterOnChild.h"

#include "engine/object/Node.h"
#include "engine/widget/WidgetPanel.h"
#include "engine/widget/WidgetScrollView.h"
#include "engine/widget/WidgetSpringPanel.h"

namespace engine {

void WidgetCenterOnChild::CenterOn(Ref<Node> target) {
    const Ref<WidgetScrollView> view = GetNode().GetAbove<WidgetScrollView>();
    if (!view || !target) return;
    Node& panel = view->GetNode();
    const glm::vec3 middle(glm::vec2(view->Panel()->FinalClipRegion()), 0);
    // Both points are in the panel's own space: a child at x 150 with the middle at 0 gives -150,
    // so the panel goes left by 150.
    glm::vec3 way = middle - panel.ToLocal(target->Position());
    if (!view->CanMoveHorizontally()) way.x = 0;
    if (!view->CanMoveVertically()) way.y = 0;
    way.z = 0;
    WidgetSpringPanel::Begin(panel, panel.LocalPosition() + way, springStrength);
    if (onCenter) onCenter(target);
}

void WidgetCenterOnChild::Recenter() {
    const Ref<WidgetScrollView> view = GetNode().GetAbove<WidgetScrollView>();
    if (!view) return;
    const glm::vec2 middle(view->Panel()->FinalClipRegion());
    Ref<Node> nearest;
    float least = INFINITY;
    for (const Ref<Node>& child : GetNode().Children()) {
        const float distance = glm::distance(glm::vec2(view->GetNode().ToLocal(child->Position())), middle);
        // On equal distances the earlier child wins. With no active child, nearest stays null and
        // CenterOn returns at once.
        if (!child->Active() || distance >= least) continue;
        least = distance;
        nearest = child;
    }
    CenterOn(nearest);
}

}  // namespace engine
