/*
 * Moves nodes between parents while keeping their widgets informed, and measures the widgets below
 * a node.
 */
#include "engine/widget/WidgetToolsEx.h"

#include "engine/math/Space.h"
#include "engine/widget/Widget.h"

namespace engine {

void WidgetToolsEx::SetParentEX(Ref<Node> trans, Ref<Node> parent) {
    if (!trans) return;
    trans->SetParent(parent);
    WidgetRect::ParentHasChanged(*trans);
}

Bounds WidgetToolsEx::WidgetBounds(const Node& space, const Node& content) {
    // World corners are brought into the target space one by one, so the box lies along the axes
    // of that space even when the content is turned.
    const glm::mat4 toSpace = glm::inverse(space.WorldMatrix());
    Bounds bounds;
    for (Ref<Widget> widget : content.GetAllBelow<Widget>())
        if (widget->Enabled())
            for (const glm::vec3 corner : widget->WorldCorners()) bounds.Add(TransformPoint(toSpace, corner));
    return bounds;
}

}  // namespace engine
