#include "client/ui/events/Notifiers.h"

#include "client/ui/UIRootLua.h"
#include "client/ui/binding/LuaBindIndex.h"
#include "engine/object/Node.h"
#include "engine/widget/Widget.h"

namespace client {

void UINotifyPos::OnStart() {
    const glm::vec3 place = GetNode().Position();
    CallByName(nIndex, place.x, place.y);
}

void UINotifyLocalPos::OnStart() {
    if (nIndex == -1) nIndex = GetNode().Get<LuaBindIndex>()->GetIndex();
    const glm::vec3 place = GetNode().LocalPosition();
    CallByName(nIndex, place.x, place.y);
}

void UINotifyCellBindIndexPos::NotifyLocalPos() {
    const glm::vec3 place = UIRootLua::ToScreen(GetNode().Position());
    CallByName(place.x, place.y);
}

void UIWidgetLocalRect::OnCreate() {
    const auto widget = NeedWidget(GetNode());
    if (!widget) return;
    const auto corners = widget->LocalCorners();
    const glm::vec3 first = corners[engine::TopLeft], last = corners[engine::BottomRight];
    CallByName(first.x, first.y, last.x, last.y);
}

void UIWidgetWorldRect::OnStart() {
    const auto widget = NeedWidget(GetNode());
    if (!widget) return;
    const auto corners = widget->WorldCorners();
    const glm::vec3 first = corners[engine::TopLeft], last = corners[engine::BottomRight];
    CallByName(first.x, first.y, last.x, last.y);
}

}  // namespace client
