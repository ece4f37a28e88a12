/*
 * Finds out by dynamic_cast whether at least one component of a node derives from WidgetEvents.
 */
#include "engine/widget/WidgetEvents.h"

#include <algorithm>

#include "engine/object/Node.h"

namespace engine {

bool HearsTouches(const Node& node) {
    const auto hears = [](const Ref<Component>& component) {
        return dynamic_cast<const WidgetEvents*>(component.Get()) != nullptr;
    };
    return std::ranges::any_of(node.Components(), hears);
}

}  // namespace engine
