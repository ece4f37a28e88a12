/*
 * Looks up the parts of a reused list cell once, so that showing another entry only means binding
 * again and shifting depths. The constructor fills the collections that BindGroup and SetDepth run
 * over. The free functions work on plain nodes: one checks a cell template for colliders without a
 * size, the other binds a new cell to the roots above its list.
 */
#include "client/lists/GridCell.h"

#include <algorithm>

#include "client/core/Logger.h"
#include "client/lists/GridDepthFlag.h"
#include "client/ui/binding/LuaBindIndex.h"
#include "client/ui/binding/LuaBindRoot.h"
#include "client/widgets/UIScrollViewSimpleCellLua.h"
#include "engine/physics/Collider.h"
#include "engine/widget/WidgetEvents.h"
#include "engine/widget/WidgetLabel.h"

namespace client {

using engine::Search;

GridCell::GridCell(engine::Ref<engine::Node> node)
    : node(node),
      binding(node->Get<LuaBindIndex>()),
      bound(node->GetAllBelow<LuaBindCell>(Search::All)),
      widgets(node->GetAllBelow<engine::Widget>(Search::All)),
      labels(node->GetAllBelow<engine::WidgetLabel>(Search::All)),
      size(node->GetBelow<UIScrollViewSimpleCellLua>(Search::All)) {
    // Flagged widgets are dropped here once, so SetDepth never reaches them; a flag that is added
    // later changes nothing.
    std::erase_if(widgets, [](const auto& widget) { return widget->GetNode().template Get<GridDepthFlag>(); });
}

void GridCell::BindGroup(const std::string& group, const std::string& path) const {
    for (const auto& one : bound) {
        if (!one || one->InType != group) continue;
        one->RemoveBind(true, false);
        one->CreateBind(path);
    }
}

// Starts from the depth that each widget has now. Calling it again is harmless while `more` is a
// multiple of 100, as the remainder drops it; other values add up from call to call.
void GridCell::SetDepth(int hundreds, int more) const {
    for (const auto& widget : widgets)
        if (widget) widget->SetDepth(DepthInCell(widget->Depth(), hundreds) + more);
}

// With 2 hundreds, 135 becomes 235 and -30 becomes 270: the remainder -30 is lifted to 70.
int DepthInCell(int depth, int hundreds) {
    // Behind the sides of a fan depths are below 0. A remainder with that sign would leave them in another order.
    return hundreds * 100 + (depth % 100 + 100) % 100;
}

void TellUntouchable(const engine::Node& cellTemplate, const std::string& path) {
    for (const auto& collider : cellTemplate.GetAllBelow<engine::BoxCollider>(Search::All)) {
        const engine::Node& node = collider->GetNode();
        const auto widget = node.Get<engine::Widget>();
        const bool hasSize = std::max(collider->size.x, collider->size.y) > 1;
        if (hasSize || (widget && widget->autoResizeBoxCollider) || !engine::HearsTouches(node)) continue;
        Logger::Error(
            "{0}: no finger finds the BoxCollider of {1}: it has no size, nor a widget with autoResizeBoxCollider",
            path, node.Path());
    }
}

void BindUnderRootsAbove(const engine::Node& list, const engine::Node& cell) {
    const auto bound = cell.GetAllBelow<LuaBindCell>(Search::All);
    // Goes from the list upwards, so where two roots share a group, the path of the higher one is
    // bound last.
    for (const engine::Node* node = &list; node; node = node->Parent().Get())
        for (const auto& root : node->GetAll<LuaBindRoot>())
            for (const auto& one : bound) {
                if (&one->GetNode() == &cell || one->InType != root->OutType) continue;
                one->RemoveBind(true, false);
                one->CreateBind(root->GetThisPath());
            }
}

}  // namespace client
