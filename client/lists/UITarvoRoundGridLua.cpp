/*
 * Turns the cells of a drum about their horizontal axis, fades their labels and tells scripts
 * which entry is chosen. SeeIndex tells the script first and turns the drum only if Order is
 * unchanged after that call.
 */
#include "client/lists/UITarvoRoundGridLua.h"

#include <algorithm>
#include <cmath>

#include "client/lists/GridForwarders.h"
#include "client/lua/TarvoLua.h"
#include "engine/math/Space.h"
#include "engine/widget/WidgetLabel.h"

namespace client {

void UITarvoRoundGridLua::OnCellMade(engine::Node& cell) {
    Forward<UITarvoDragRoundGridLua>(cell, engine::Ref(*this));
    SnappingGrid::OnCellMade(cell);
}

void UITarvoRoundGridLua::SeeIndex(int index) {
    if (mInitDone) index = std::clamp(index, 0, std::max(mDataCount - 1, 0));
    const auto order = Order();
    IndexChange(index);
    // Scripts may answer by turning it elsewhere.
    if (order == Order()) DrumGrid::SeeIndex(index);
}

void UITarvoRoundGridLua::IndexChange(int index) {
    // A script that asks for the index it is being told ends here instead of being called again.
    // The previous value comes back afterwards, so nested calls for other indexes unwind properly.
    if (mTelling == index || LuaFunctionName.empty()) return;
    const int before = std::exchange(mTelling, index);
    TarvoLua::instance().CallLua(LuaFunctionName, index);
    mTelling = before;
}

void UITarvoRoundGridLua::MovePos(float dx, float dy) {
    GiveDiff(movement == TarvoMovement::Vertical ? dy : dx);
}

void UITarvoRoundGridLua::Turn(GridCell& cell, float degrees) {
    cell.node->SetLocalRotation(engine::FromAxis(degrees, {1, 0, 0}));
    cell.node->SetLocalPosition({cellWidth / 2, radius * float(std::sin(glm::radians(double(degrees)))), 0});
    const auto label = cell.node->Get<engine::WidgetLabel>();
    const float front = 90 - std::abs(degrees);
    // Both parts meet at 30, where the slope gives 1. At 75 degrees front is 15 and alpha 0.625.
    if (label) label->SetAlpha(front > 30 ? 1 : front * 0.025f + 0.25f);
}

}  // namespace client
