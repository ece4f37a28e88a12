/*
 * Offers touch events in two forms: signals that code connects to, and handler lists that run
 * through WidgetEventDelegate.
 */
#include "engine/widget/WidgetEventListener.h"

#include "engine/object/Node.h"

namespace engine {

Ref<WidgetEventListener> WidgetEventListener::Get(Node& node) {
    return node.GetOrAdd<WidgetEventListener>();
}

void WidgetEventTrigger::OnDrag(glm::vec2 delta) {
    const Value arguments[] = {double(delta.x), double(delta.y)};
    WidgetEventDelegate::Execute(onDrag, arguments);
}

}  // namespace engine
