/*
 * Reads a node's position or a widget's corners and passes them to a script function by name. Most
 * of it runs from the engine's start or creation events; NotifyLocalPos runs when a binding is set
 * to true.
 */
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
    // The cell's index is read once and replaces the -1, so a later change of the cell does not
    // reach nIndex.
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
    const glm::vec4 sides = SidesOf(widget->LocalCorners());
    CallByName(sides.x, sides.y, sides.z, sides.w);
}

void UIWidgetWorldRect::OnStart() {
    const auto widget = NeedWidget(GetNode());
    if (!widget) return;
    const glm::vec4 sides = SidesOf(widget->WorldCorners());
    CallByName(sides.x, sides.y, sides.z, sides.w);
}

}  // namespace client
