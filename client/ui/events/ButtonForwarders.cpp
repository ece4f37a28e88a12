/*
 * Turns clicks into script calls whose arguments are worked out at the moment of the click. Each
 * method reads a place, a cell index or the sides of a widget and passes them to Call or
 * CallByName of the base. Without the needed target or widget, a click calls nothing.
 */
#include "client/ui/events/ButtonForwarders.h"

#include "client/ui/UIRootLua.h"
#include "client/ui/binding/LuaBindIndex.h"
#include "engine/object/Node.h"
#include "engine/physics/Collider.h"
#include "engine/widget/UIWidgetBlend.h"
#include "engine/widget/Widget.h"

namespace client {

void Ui2LuaButtonIndexPos::ButtonClick() {
    // Worked out at the first click and kept, so later clicks tell the same place even if the node
    // has moved. A local position of (10, 20) and a collider centre of (4, 6) give (12, 23).
    if (!mPosition) mPosition = GetNode().LocalPosition() + GetNode().Get<engine::BoxCollider>()->center * 0.5f;
    CallByName(Index, mPosition->x, mPosition->y);
}

void Ui2LuaButtonBindCellIndex::ButtonClick() {
    if (Index2 == -1)
        Call(CellIndexOf(bindIndex));
    else
        Call(CellIndexOf(bindIndex), Index2);
}

void Ui2LuaButtonCellIndex::ButtonClick() {
    // Searched for until a cell is found, then kept. Without one, the script gets -1.
    if (!mIndex) mIndex = GetNode().GetAbove<LuaBindIndex>();
    Call(CellIndexOf(mIndex));
}

void Ui2LuaButtonPos::ButtonClick() {
    if (!target) return;
    const glm::vec3 place = TouchIn(*target);
    Call(Index, place.x, place.y, place.z);
}

void Ui2LuaButtonLocalPos::ButtonClick() {
    const glm::vec3 place = TargetTrans->ToLocal(GetNode().Position());
    CallByName(place.x, place.y, place.z);
}

void Ui2LuaButtonLocalPosToZero::ButtonClick() {
    // Negating the point turns it into the way back to the target's origin. For an unturned,
    // unscaled target at (3, 4, 0), the point is (-3, -4, 1) in its space and the script gets (3,
    // 4, -1).
    const glm::vec3 way = -TargetTrans->ToLocal({0, 0, 1});
    CallByName(way.x, way.y, way.z);
}

void Ui2LuaButtonWorldPos::ButtonClick() {
    const glm::vec3 place = GetNode().Position();
    CallByName(place.x, place.y, place.z);
}

void Ui2LuaButtonWidgetWorldRect::ButtonClick() {
    const auto widget = NeedWidget(GetNode());
    if (!widget) return;
    const glm::vec4 sides = SidesOf(widget->WorldCorners());
    Call(Index, sides.x, sides.y, sides.z, sides.w);
}

void Ui2LuaButtonWidgetLocalRect::ButtonClick() {
    const auto widget = NeedWidget(GetNode());
    if (!widget) return;
    const auto blend = isNeedBlend ? GetNode().GetAbove<engine::UIWidgetBlend>() : nullptr;
    const auto onScreen = [&](engine::Corner corner) {
        const glm::vec3 place = widget->WorldCorners()[corner];
        return UIRootLua::ToScreen(blend ? blend->BlendWorldPos(place) : place);
    };
    const glm::vec3 first = onScreen(engine::TopLeft), last = onScreen(engine::BottomRight);
    // The cell goes in front, so the script gets six arguments in a list and five outside.
    if (const int cell = CellIndexOf(bindIndex); cell != -1)
        Call(cell, Index, first.x, first.y, last.x, last.y);
    else
        Call(Index, first.x, first.y, last.x, last.y);
}

}  // namespace client
