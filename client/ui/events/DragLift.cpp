/*
 * Adds a fixed amount to the depth of a node's widgets and later takes it off again, with the list
 * of raised widgets as its memory.
 */
#include "client/ui/events/DragLift.h"

#include <utility>

#include "engine/object/Node.h"
#include "engine/widget/Widget.h"

namespace client {

constexpr int LiftedBy = 1000;

void DragLift::Raise(const engine::Node& node) {
    if (std::exchange(mIsRaised, true)) return;
    for (const auto& widget : node.GetAllBelow<engine::Widget>(engine::Search::All)) {
        widget->SetDepth(widget->Depth() + LiftedBy);
        // Keeps the raised depth, so Lower can tell whether someone changed it: 5 becomes 1005 and
        // returns to 5, but a widget set to 7 meanwhile stays at 7.
        mWidgets.push_back({widget, widget->Depth()});
    }
}

bool DragLift::Lower() {
    for (const auto& [widget, depth] : std::exchange(mWidgets, {}))
        if (widget && widget->Depth() == depth) widget->SetDepth(depth - LiftedBy);
    return std::exchange(mIsRaised, false);
}

}  // namespace client
