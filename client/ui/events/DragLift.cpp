#include "client/ui/events/DragLift.h"

#include <utility>

#include "engine/object/Node.h"
#include "engine/widget/Widget.h"

namespace client {

constexpr int LiftedBy = 1000;

void DragLift::Raise(const engine::Node& node) {
    if (std::exchange(mIsRaised, true)) return;
    mWidgets = node.GetAllBelow<engine::Widget>(engine::Search::All);
    for (const auto& widget : mWidgets) widget->SetDepth(widget->Depth() + LiftedBy);
}

bool DragLift::Lower() {
    for (const auto& widget : std::exchange(mWidgets, {}))
        if (widget) widget->SetDepth(widget->Depth() - LiftedBy);
    return std::exchange(mIsRaised, false);
}

}  // namespace client
