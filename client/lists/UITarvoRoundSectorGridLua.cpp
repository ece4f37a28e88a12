/*
 * Places the cells of a snapping list by angle, in a horizontal or vertical fan or, with
 * `IsCircel`, on a ring. The shared state is `diff`, the turn of the list in degrees: drags and
 * jumps change it, and `AngleOf` derives the angle of an entry from it. `UpdatePosition` hides
 * cells that are too far round and hands the others to `PlaceOnRing` or `PlaceInFan`. Angles fall
 * as the index rises, so in a horizontal fan later entries stand to the right.
 */
#include "client/lists/UITarvoRoundSectorGridLua.h"

#include <cmath>

#include "client/lists/CircleDecorations.h"
#include "client/lists/GridForwarders.h"
#include "engine/math/Space.h"
#include "engine/widget/UIWidgetBlend.h"

namespace client {
namespace {

/// Reads a curve over 90 degrees to either side; the result has the side of the angle.
float OnEitherSide(const engine::Curve& curve, float degrees) {
    // The divisor takes the sign of the angle, so both sides read the curve from 0 upwards. With
    // -45 it is read at 0.5, and a value of 0.3 there gives -27.
    const float side = degrees > 0 ? 90.0f : -90.0f;
    return curve.At(degrees / side) * side;
}

float Sin(float degrees) {
    return float(std::sin(glm::radians(double(degrees))));
}

}  // namespace

void UITarvoRoundSectorGridLua::OnEnable() {
    if (CirclePoint) CirclePoint->Grid = this;
    for (const auto& ring : CircleRotaList)
        if (ring) ring->Grid = this;
}

void UITarvoRoundSectorGridLua::Init() {
    // `jiao` is tested first because it is a divisor. 180 degrees in steps of 30 make 6 + 2 = 8
    // cells.
    if (IsPitch(jiao)) MakeCells(static_cast<int>(std::ceil(float(MaxAngle) / jiao)) + 2, 1);
}

void UITarvoRoundSectorGridLua::OnCellMade(engine::Node& cell) {
    Forward<UITarvoDragRoundSectorGridLua>(cell, engine::Ref(*this));
    SnappingGrid::OnCellMade(cell);
}

// Movement.

void UITarvoRoundSectorGridLua::MoveSeeIndex(int index) {
    if (!mInitDone || !IsCircel || IsCircelIrregularityradius) return SnappingGrid::MoveSeeIndex(index);
    Halt();
    mNowSeeIndex = std::clamp(index, 0, std::max(mDataCount - 1, 0));
    // With a step of 30 and index 2 the turn is 90, which puts entry 3 at angle 0 while
    // `mNowSeeIndex` stays 2.
    diff = logicDiff = jiao * float(mNowSeeIndex + 1);
    RefreshObj();
}

void UITarvoRoundSectorGridLua::SetCircelDiff(int index) {
    if (!IsCircel) return;
    Halt();
    diff = jiao * float(index);
    logicDiff = GetLogicDiff();
    RefreshObj();
}

void UITarvoRoundSectorGridLua::MovePos(float dx, float dy) {
    // A finger that travels one cell height turns the list by one step, on either axis. `dx` is
    // negated because a growing angle moves a cell to the left.
    GiveDiff((movement == TarvoMovement::Vertical ? dy : -dx) / cellHeight * jiao);
}

void UITarvoRoundSectorGridLua::MovePosIndex(float dx, float dy, int index) {
    // The ring bends, so the drag is projected on the directions from this entry to both
    // neighbours. Going towards the previous entry raises the turn, going towards the next one
    // lowers it.
    const glm::vec3 way(dx, dy, 0), here = GetIrregularityradiusPos(float(index));
    // How far the finger went towards a neighbour, as a turn.
    const auto turn = [&](int neighbour) {
        const glm::vec3 towards = engine::Normalized(GetIrregularityradiusPos(float(neighbour)) - here);
        return glm::dot(way, towards) / radius * jiao;
    };
    // A cell drawn at half size turns the ring twice as far for the same travel.
    const float size = IrregularityradiusScaleCurve.At(AngleOf(float(index)) / -float(MaxAngle));
    GiveDiff((turn(index - 1) - turn(index + 1)) / size);
}

// Places.

float UITarvoRoundSectorGridLua::GetPosByJiao(float degrees) const {
    return radius * Sin(degrees);
}

float UITarvoRoundSectorGridLua::RingRadius(float place) const {
    // A curve value of 0.5 with `Irregularityradiu` at 100 draws the ring in by 50 units.
    return IsCircelIrregularityradius ? radius - IrregularityradiusCurve.At(place) * Irregularityradiu : radius;
}

float UITarvoRoundSectorGridLua::GetPosByJiaoSin(float degrees) const {
    // The ring halves angles: entries with a step of 30 stand 15 degrees apart. Callers pass the
    // negated angle here and the plain one to `GetPosByJiaoCos`, which divides by a negative
    // number. Both thus read the radius curve at the same point, and the two coordinates share one
    // radius.
    return RingRadius(degrees / float(MaxAngle)) * Sin(degrees / 2);
}

float UITarvoRoundSectorGridLua::GetPosByJiaoCos(float degrees) const {
    return RingRadius(degrees / -float(MaxAngle)) * float(std::cos(glm::radians(double(degrees / 2))));
}

float UITarvoRoundSectorGridLua::GetAnimationCurve(float degrees) const {
    return OnEitherSide(animationCurve, degrees);
}

float UITarvoRoundSectorGridLua::GetOffsetCurve(float degrees) const {
    return OnEitherSide(OffsetCurve, degrees);
}

float UITarvoRoundSectorGridLua::AngleOf(float index) const {
    // With `diff` at 90 and a step of 30, entry 2 is at 30, entry 3 at 0 and entry 4 at -30,
    // before the curve.
    const float degrees = diff - jiao * index;
    return IsIrregularity ? GetAnimationCurve(degrees) : degrees;
}

glm::vec3 UITarvoRoundSectorGridLua::GetIrregularityradiusPos(float index) const {
    const float degrees = AngleOf(index);
    return {GetPosByJiaoSin(-degrees) + 100 * IrregularityradiusXoffetCurve.At(degrees / -float(MaxAngle)),
            GetPosByJiaoCos(degrees), 0};
}

void UITarvoRoundSectorGridLua::UpdatePosition(int index, GridCell& cell) {
    // With `MaxAngle` at 180 the limit is 90 if angles go through the curve, else 180. A hidden
    // cell keeps its last place.
    const bool isShown = std::abs(OffsetOf(index)) < float(MaxAngle) * (IsIrregularity ? 0.5f : 1.0f);
    cell.node->SetActive(isShown);
    if (!isShown) return;
    const float degrees = AngleOf(float(index));
    if (IsCircel)
        PlaceOnRing(cell, degrees);
    else
        PlaceInFan(index, cell, degrees);
}

void UITarvoRoundSectorGridLua::PlaceOnRing(GridCell& cell, float degrees) const {
    glm::vec3 place(GetPosByJiaoSin(-degrees), GetPosByJiaoCos(degrees), 0);
    if (IsCircelIrregularityradius) {
        const float part = degrees / -float(MaxAngle);
        place.x += 100 * IrregularityradiusXoffetCurve.At(part);
        cell.node->SetLocalScale(glm::vec3(IrregularityradiusScaleCurve.At(part)));
    }
    cell.node->SetLocalPosition(place);
    cell.node->SetLocalRotation(engine::FromAxis(IsCircelIrregularityradius ? 0 : degrees / 2, {0, 0, 1}));
    // Adding 90 keeps the depth from going negative: angles from -180 to 180 give 0 to 180.
    cell.SetDepth(static_cast<int>(degrees / 2 + 90));
}

float UITarvoRoundSectorGridLua::PushOf(float degrees, float offsetDegrees) const {
    return posXRef * (std::abs(degrees) + (IsIrregularOffset ? std::abs(GetOffsetCurve(offsetDegrees)) : 0));
}

void UITarvoRoundSectorGridLua::PlaceInFan(int index, GridCell& cell, float degrees) const {
    const bool isVertical = movement == TarvoMovement::Vertical, isTop = layout == TarvoLayout::Top;
    // `front` is 90 in the middle and 0 at 90 degrees; depth and the plain scale follow from it.
    const float away = std::abs(degrees), front = 90 - away, along = GetPosByJiao(degrees);
    float across = cellWidth / 2;
    if (isVertical)
        across += away * posXRef + (!isTop && IsIrregularOffset ? posXRef * GetOffsetCurve(away) : 0);
    else if (!isTop)
        across += PushOf(degrees, degrees);
    else if (!ZeroRotate)
        across += away * posXRef;

    const bool isBottomRow = !isVertical && !isTop;
    if (isBottomRow)
        if (const auto warp = cell.node->Get<engine::UIWidgetBlend>()) JoinNeighbours(index, *warp, degrees);
    cell.node->SetLocalPosition(isVertical ? glm::vec3(across, along, 0) : glm::vec3(-along, across, 0));

    // The size falls evenly from 1 to `minScale`: with 0.5, a cell at 45 degrees gets 0.75.
    float scale = minScale + front * (1 - minScale) / 90;
    if (isBottomRow && IsOpeScaleCurve) scale = ScaleCurve.At(degrees / (OffsetOf(index) > 0 ? 90.0f : -90.0f));
    cell.node->SetLocalScale(glm::vec3(scale));
    // The cell right behind the middle lies over the one in the middle.
    cell.SetDepth(static_cast<int>(front), !isVertical && degrees > -9 && degrees < 0 ? 100 : 0);

    // An angle of 40 leans a cell by 20, or by 10 with `IsIrregularity`. The sign flips for a
    // horizontal list at the top and a vertical one at the bottom.
    const float lean = (IsIrregularity ? 0.25f : 0.5f) * degrees;
    const bool leansBack = isVertical != isTop;
    cell.node->SetLocalRotation(engine::FromAxis(ZeroRotate ? 0 : leansBack ? -lean : lean, {0, 0, 1}));
}

void UITarvoRoundSectorGridLua::JoinNeighbours(int index, engine::UIWidgetBlend& warp, float degrees) const {
    const float push = PushOf(degrees, degrees);
    // Up or down to the edge of the neighbour, in hundredths of the cell.
    const auto edge = [&](int neighbour) {
        // If the neighbour is pushed 20 units further, a coefficient of 0.25 and a height of 100
        // give 0.25 * -20 * -100 / 100 = 5.
        return IrregularityCoefficient * (push - PushOf(AngleOf(float(neighbour)), OffsetOf(neighbour))) * -100 /
               cellHeight;
    };
    glm::vec2 right(0, edge(index + 1)), left(0, edge(index - 1));
    if (IsOpenEdgeBlend) {
        const float pull = EdgeBlendCurve.At(OffsetOf(index) / 90) * 100;
        // Negative angles lie right of the middle, so the side moved here is the one facing
        // outwards. A cell exactly in the middle keeps both.
        if (degrees < 0) right.x = -pull;
        if (degrees > 0) left.x = pull;
    }
    warp.rightTopOffest = warp.rightBottomOffest = right;
    warp.leftTopOffest = warp.leftBottomOffest = left;
}

}  // namespace client
