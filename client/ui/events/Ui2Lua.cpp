/*
 * Helpers that the forwarders share to find a cell index, a widget, its sides or the touch before
 * they call a script.
 */
#include "client/ui/events/Ui2Lua.h"

#include "client/ui/binding/LuaBindIndex.h"
#include "engine/base/Log.h"
#include "engine/object/Node.h"
#include "engine/render/Camera.h"
#include "engine/widget/Widget.h"
#include "engine/widget/WidgetCamera.h"

namespace client {

int CellIndexOf(engine::Ref<LuaBindIndex> cell) {
    return cell ? cell->GetIndex() : -1;
}

engine::Ref<engine::Widget> NeedWidget(const engine::Node& node) {
    const auto widget = node.Get<engine::Widget>();
    if (!widget) engine::LogError("CurrentNodeWidgetMessage : " + node.Path() + " 节点上没有Widget");
    return widget;
}

glm::vec4 SidesOf(const std::array<glm::vec3, 4>& corners) {
    // Only two opposite corners are read, so a turned widget gives the ends of its diagonal and
    // not a box around it.
    const glm::vec3 first = corners[engine::TopLeft], last = corners[engine::BottomRight];
    return {first.x, first.y, last.x, last.y};
}

glm::vec3 TouchIn(const engine::Node& space) {
    using engine::WidgetCamera;
    return space.ToLocal(WidgetCamera::CurrentCamera()->ScreenToWorld({WidgetCamera::CurrentTouch().position, 0}));
}

}  // namespace client
