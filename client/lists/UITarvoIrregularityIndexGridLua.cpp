/*
 * Lays out a scrolling list in which the room of a cell can follow a curve, so that sizes change
 * as the content moves. Init measures the view and asks for cells, and MovePos turns drags into
 * changes of the offset. UpdatePosition hides cells far from the start and places the others, with
 * RoomBefore adding up what the earlier entries take. Both work from the same diff.
 */
#include "client/lists/UITarvoIrregularityIndexGridLua.h"

#include <algorithm>
#include <cmath>

#include "client/lists/GridForwarders.h"
#include "client/ui/binding/LuaBindRoot.h"
#include "engine/widget/UIWidgetBlend.h"
#include "engine/widget/WidgetPanel.h"

namespace client {

void UITarvoIrregularityIndexGridLua::Init() {
    gridWidget = GetNode().Get<engine::Widget>();
    mPanel = GetNode().GetAbove<engine::WidgetPanel>();
    const glm::vec2 view = mPanel->ViewSize() - mPanel->ClipSoftness();
    maxlenth = IsVertical() ? view.y : view.x;
    if (!IsPitch(Step())) return;
    // As many again stay bound before the start of the view.
    const float lines = maxlenth / Step();
    // A view of 500 with steps of 100 asks for 5 + 5 = 10 cells. A view of 200 with HideLineCount
    // 2 asks for 2 + 3 = 5.
    MakeCells(static_cast<int>(std::ceil(lines + std::max(lines, float(HideLineCount + 1)))), 1);
}

void UITarvoIrregularityIndexGridLua::OnCellsReady() {
    SnappingGrid::OnCellsReady();
    if (const auto blend = GetNode().GetAbove<engine::UIWidgetBlend>()) blend->OnInitWidgetList();
}

void UITarvoIrregularityIndexGridLua::OnCellMade(engine::Node& cell) {
    Forward<UITarvoDragIrregularityGridLua>(cell, engine::Ref(*this));
    SnappingGrid::OnCellMade(cell);
}

void UITarvoIrregularityIndexGridLua::MovePos(float dx, float dy) {
    // Horizontal places subtract diff while vertical ones add it, hence the opposite sign.
    GiveDiff(IsVertical() ? dy : -dx);
}

void UITarvoIrregularityIndexGridLua::UpdateAnimation() {
    // The motion is left as it is, so the snap can go on later. Other kinds of motion do not wait.
    if (mMotion.kind == Kind::Snap && DataRoot && !DataRoot->GetNode().ActiveInHierarchy()) return;
    SnappingGrid::UpdateAnimation();
}

double UITarvoIrregularityIndexGridLua::RoomBefore(int index, float length) const {
    const auto placeOf = [&](int entry) { return (Step() * (float(entry) + 0.5f) - diff) / length; };
    // Before its first key the curve is level: those entries all take the same room.
    const float start = ScaleCurve.Keys().empty() ? 0 : ScaleCurve.Keys().front().time;
    // Counts entries whose middle is not past the first key. With start 0, step 100 and diff 250
    // that gives 2, and the loop samples the curve from entry 2 on.
    const int level = std::clamp(static_cast<int>(std::floor((start * length + diff) / Step() - 0.5f)), 0, index);
    double room = double(ScaleCurve.At(start)) * level;
    for (int entry = level; entry < index; ++entry) room += ScaleCurve.At(placeOf(entry));
    return room * Step();
}

void UITarvoIrregularityIndexGridLua::UpdatePosition(int index, GridCell& cell) {
    const float ahead = OffsetOf(index);
    const bool isShown = std::abs(ahead) < maxlenth;
    cell.node->SetActive(isShown);
    if (!isShown) return;
    const float length = float(IsVertical() ? gridWidget->Height() : gridWidget->Width());
    const float middle = (Step() / 2 - ahead) / length;
    const auto bend = [&](float place) { return ConduplicateLine ? animationCurve.At(place) * float(offset) : 0.0f; };
    if (!IsVertical()) {
        cell.node->SetLocalPosition(
            {float(RoomBefore(index, length) - diff), cellWidth / 2 - bend(-ahead / length), 0});
    } else if (layout == TarvoLayout::Bottom) {
        cell.node->SetLocalPosition({cellWidth / 2 - bend(middle), diff + Step() * float(index), 0});
    } else {
        const float scale = ScaleCurve.At(middle);
        cell.node->SetLocalScale(glm::vec3(scale));
        // Moves a cell left by half its growth: 25 for a width of 100 at scale 1.5.
        cell.node->SetLocalPosition({cellWidth / 2 - bend(middle) - (scale - 1) * cellWidth / 2,
                                     float(diff - RoomBefore(index, length) - scale * Step() / 2), 0});
    }
}

}  // namespace client
