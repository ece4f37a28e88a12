/*
 * Helpers around scroll views and tables: centring an object on a click, setting up a spring on a
 * panel, and changing or listing the children of a table. Apart from the spring's settings they
 * keep no state of their own and work through the widgets they are given.
 */
#include "client/lists/ListUtilities.h"

#include <utility>

#include "engine/object/World.h"
#include "engine/widget/WidgetCenterOnChild.h"
#include "engine/widget/WidgetGrid.h"
#include "engine/widget/WidgetPanel.h"
#include "engine/widget/WidgetScrollView.h"
#include "engine/widget/WidgetSpringPanel.h"

namespace client {

void UICenterTargetOnClick::OnClick() {
    if (!target) return;
    // A centring component above the target takes precedence. Even a disabled one ends the click
    // here, so the panel is not sprung instead.
    if (const auto center = target->GetAbove<engine::WidgetCenterOnChild>()) {
        if (center->Enabled()) center->CenterOn(target);
        return;
    }
    const auto panel = target->GetAbove<engine::WidgetPanel>();
    if (!panel || !panel->HasClipping()) return;
    engine::Node& node = panel->GetNode();
    // The panel moves against the target: one at (120, -300) in its space asks for (-120, 300). An
    // axis that the view cannot scroll keeps its present value.
    glm::vec3 place = -node.ToLocal(target->Position());
    const auto view = node.Get<engine::WidgetScrollView>();
    if (!view || !view->CanMoveHorizontally()) place.x = node.LocalPosition().x;
    if (!view || !view->CanMoveVertically()) place.y = node.LocalPosition().y;
    engine::WidgetSpringPanel::Begin(node, place, 6);
}

engine::Ref<SpringPanelMoveBy> SpringPanelMoveBy::Begin(engine::Node& panel, glm::vec3 target, float strength,
                                                        std::function<void()> onFinished) {
    // A panel has one such spring, so a second call overwrites the target and callback of the
    // first.
    const auto spring = panel.GetOrAdd<SpringPanelMoveBy>();
    spring->target = target;
    spring->strength = strength;
    spring->onFinished = std::move(onFinished);
    spring->SetEnabled(true);
    return spring;
}

void UITableExtension::AddChild(engine::WidgetTable& table, engine::Node& child) {
    child.SetParent(table.GetNode());
    table.MarkForReposition();
    table.SetEnabled(true);
}

bool UITableExtension::RemoveChild(engine::WidgetTable& table, engine::Node& child) {
    // Only direct children count; a node deeper in the table is left alone.
    if (child.Parent().Get() != &table.GetNode()) return false;
    engine::Destroy(child);
    table.MarkForReposition();
    table.SetEnabled(true);
    return true;
}

std::vector<engine::Ref<engine::Node>> UITableExtension::GetChildListEx(engine::WidgetTable& table) {
    // The flag is lifted just for the query and then put back, so the table's own layout goes on
    // treating hidden children as before.
    const bool hidesInactive = std::exchange(table.hideInactive, false);
    auto children = table.GetChildList();
    table.hideInactive = hidesInactive;
    return children;
}

}  // namespace client
