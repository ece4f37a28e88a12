/*
 * Draws a drum by position, scale and depth instead of rotation, with labels that can fade. Turn
 * derives all of these from the angle of a cell, while MoveSeeIndex glides to an entry and
 * IndexChange tells scripts about a new one.
 */
#include "client/lists/UITarvoRoundScaleGridLua.h"

#include <cmath>

#include "client/lists/GridForwarders.h"
#include "client/lua/TarvoLua.h"
#include "engine/widget/WidgetLabel.h"

namespace client {

void UITarvoRoundScaleGridLua::OnCellMade(engine::Node& cell) {
    Forward<UITarvoDragRoundScaleGridLua>(cell, engine::Ref(*this));
    if (SetATextAlpha && OtherGrid)
        for (const auto& forwarder : cell.GetAllBelow<UITarvoDragRoundScaleGridListLua>(engine::Search::All))
            forwarder->mGridList = {*this, OtherGrid};
    SnappingGrid::OnCellMade(cell);
}

void UITarvoRoundScaleGridLua::MoveSeeIndex(int index) {
    if (!mInitDone || !IsDrum()) return SeeIndex(index);
    const float rest = RestOf(std::clamp(index, 0, std::max(mDataCount - 1, 0)));
    // A drum at rest within one unit of the target stays put; a moving one is always sent to the
    // new target.
    if (!IsMoving() && std::abs(rest - diff) <= 1) return;
    targetDiff = rest;
    Begin(Kind::Snap);
}

void UITarvoRoundScaleGridLua::IndexChange(int index) {
    // The index is stored before the call and even without a function name, so repeats stay
    // silent.
    if (std::exchange(lastNotifyIndex, index) == index || LuaFunctionName.empty()) return;
    TarvoLua::instance().CallLua(LuaFunctionName, index);
}

void UITarvoRoundScaleGridLua::MovePos(float dx, float dy) {
    GiveDiff(movement == TarvoMovement::Vertical ? dy * 0.1f : dx);
}

void UITarvoRoundScaleGridLua::Turn(GridCell& cell, float degrees) {
    const float front = 90 - std::abs(degrees);
    cell.node->SetLocalPosition(
        {cellWidth / 2 + degrees * posXRef, radius * float(std::sin(glm::radians(double(degrees)))), 0});
    // With minScale 0.5, a cell at 45 degrees gets 0.5 + 45 * 0.5 / 90 = 0.75.
    cell.node->SetLocalScale(glm::vec3(minScale + front * (1 - minScale) / 90));
    cell.SetDepth(static_cast<int>(front));
    if (!SetATextAlpha) return;
    for (const auto& label : cell.labels)
        if (label) label->SetAlpha((front * 100 + float(label->Depth() % 100)) / 10000 / 0.9f);
}

}  // namespace client
