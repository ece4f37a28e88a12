/*
 * Turns a touch in the fight view into camera drags, moved units, dragged cards and chosen
 * targets, and reports the outcome to the scripts. A press that takes hold of something sets
 * isUpdateView, selectObj or prepareDragUi; later states of the same touch act only while that is
 * set. Each hold also leaves a function with mTouch.AtEnd, which lets go if no drop has done so
 * before. A held unit keeps the camera from being dragged. The functions that return a bool answer
 * true when the touch is consumed.
 */
#include "client/input/FightTouches.h"

#include <algorithm>

#include "client/camera/CameraManager.h"
#include "client/core/GameLayer.h"
#include "client/core/TarvoSceneManager.h"
#include "client/field/FightCellSelectMgr.h"
#include "client/field/FightCellShadow.h"
#include "client/field/RoundFightCamera.h"
#include "client/field/RoundFightCamera_N.h"
#include "client/field/SceneCellManager.h"
#include "client/input/Gesture.h"
#include "client/input/InputManagerEx.h"
#include "client/lua/LuaCall.h"
#include "client/objects/ObjBaseEx.h"
#include "client/objects/ObjManagerEx.h"
#include "client/ui/events/DragForwarders.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/physics/Casts.h"
#include "engine/physics/Collider.h"
#include "engine/widget/WidgetCamera.h"

namespace client {
namespace {

using engine::RayHit;

constexpr std::uint32_t ObjLayerMask = GAMELAYER::Mask(GAMELAYER::ObjPlayer) | GAMELAYER::Mask(GAMELAYER::Monster),
                        Cells = GAMELAYER::Mask(GAMELAYER::FightCell),
                        WideCells = GAMELAYER::Mask(GAMELAYER::FightCellEx),
                        Ground = GAMELAYER::Mask(GAMELAYER::Terrain);
/// How far a finger reaches: for units, for a look at who stands on a cell, and for all of the ground.
constexpr float NearRay = 40, CellRay = 400, FarRay = 500;
/// Held units float a little.
constexpr float HeldHeight = 0.3f;
/// The cells that show where a unit may go.
constexpr int PathGroup = 1;

// The place of the cell's node, not the point that was hit, so the result is the same wherever on
// the cell the finger lands.
glm::vec3 PlaceOf(const RayHit& hit) {
    return hit.collider->GetNode().Position();
}

std::optional<RayHit> CellBelow(glm::vec3 place, float length) {
    return engine::Cast({place, {0, -1, 0}}, length, Cells);
}

// Looks up from 3 below the cell, so that a unit whose collider reaches somewhat below the cell is
// still met from outside.
std::optional<RayHit> UnitAbove(const RayHit& cell) {
    return engine::Cast({PlaceOf(cell) - glm::vec3(0, 3, 0), {0, 1, 0}}, FarRay, ObjLayerMask);
}

FightCell CellAt(glm::vec3 place) {
    return FightCellSelectMgr::Instance().GetRowCol(place);
}

}  // namespace

bool FightTouches::CheckCameraIsFight() {
    const auto cameras = CameraManager::Instance;
    return cameras && cameras->HasCurCamera() && cameras->CheckCameraIsTrue(RoundFightCamera::mCameraManagerName);
}

std::optional<RayHit> FightTouches::SceneHit(float length, std::uint32_t layers) const {
    return TouchHits::FirstOfScene(mTouch.tempPos[0], length, layers);
}

// Null both when the cell is empty and when what stands there belongs to no known unit.
ObjBaseEx* FightTouches::RayCastObj(const RayHit& cell) {
    const auto unit = UnitAbove(cell);
    return unit ? TouchHits::ObjectOf(*unit) : nullptr;
}

// Reports where the press began: no widget there means a blank click, otherwise the scripts hear
// of a click on the window. A visible node with IgnoreClickFightUI silences both. The answer is
// false in every case, so the touch stays free for other uses.
bool FightTouches::ClickInFight() {
    if (!CheckCameraIsFight() || !engine::WidgetCamera::MainCamera()) return false;
    const std::vector<RayHit> hits = TouchHits::OfUI(mTouch.mPressBeginPt, TouchHits::WidgetRay, GAMELAYER::UI);
    const bool isIgnored = std::ranges::any_of(hits, [](const RayHit& hit) {
        const engine::Node& node = hit.collider->GetNode();
        return node.Get<IgnoreClickFightUI>() && engine::WidgetCamera::IsVisible(hit.point, node);
    });
    if (hits.empty())
        InputManagerEx::FightClickBlank(0, 0);
    else if (!isIgnored)
        LuaCall::Do(LuaFunc::ClickUIInFight);
    return false;
}

// The camera.

bool FightTouches::UpdatePressMoveDirection() {
    // The camera drag starts only on a press outside the window that meets no unit, neither
    // directly nor on the cell under the finger. Whether it runs is settled at the press; a drag
    // that begins elsewhere never turns into one.
    const auto zones = RoundFightCamera_N::Intance;
    if (!CheckCameraIsFight() || !RoundFightCamera::Intance || !zones) return false;
    if (Held()) {
        isUpdateView = false;
        return false;
    }
    switch (mTouch.mCurrentType) {
        case eOperationType::ClickDown:
            isUpdateView = !mTouch.isInUI && !SceneHit(FarRay, ObjLayerMask);
            // A finger on the cell beside a unit's body still means the unit, so that press must
            // not move the camera either.
            if (isUpdateView)
                if (const auto cell = SceneHit(CellRay, Cells)) isUpdateView = !UnitAbove(*cell);
            if (isUpdateView) mTouch.AtEnd([this] { EndCameraDrag(); });
            return isUpdateView;
        case eOperationType::Drag:
            if (isUpdateView && mTouch.HasMoved()) zones->OnDrag(glm::vec3(mTouch.mMoveDeltaPt, 0), true);
            return isUpdateView;
        default:
            EndCameraDrag();
            return false;
    }
}

// May be called twice for one touch, by the release and by AtEnd. The exchange clears the flag
// first, so the second call does nothing and the scripts get the camera's parameters once.
void FightTouches::EndCameraDrag() {
    const auto zones = RoundFightCamera_N::Intance;
    if (!std::exchange(isUpdateView, false) || !zones) return;
    zones->ResetDragPos();
    if (!zones->isNoDrag) zones->CallLuaCameraParam();
}

// Units.

ObjBaseEx* FightTouches::Held() const {
    // The unit is looked up anew from its transform each time instead of keeping a pointer to it,
    // so callers must be ready for null.
    return selectObj ? ObjManagerEx::Instance().GetObj(selectObj) : nullptr;
}

// Remembers where the unit stood, for ReturnHeld, and how high above its origin it was gripped,
// for MoveHeld. The drops clear selectObj, so the function left with AtEnd returns the unit only
// when nothing else has let go of it.
void FightTouches::Hold(const ObjBaseEx& unit, float clickHeight) {
    selectObj = unit.ObjTransform();
    ObjInitPos = unit.GetPosition();
    modelClickHeight = clickHeight;
    mTouch.AtEnd([this] {
        if (ObjBaseEx* held = Held()) ReturnHeld(*held);
    });
}

void FightTouches::MoveHeld(ObjBaseEx& unit, glm::vec3 ground) const {
    const glm::vec3 eye = CameraManager::Instance->GetCurCameraWorldPosition();
    // Goes back from the ground towards the eye until the ray is as high as the grip, so the
    // gripped part stays under the finger. With the eye at (0, 10, 0), ground at (20, 0, 0) and a
    // grip of 2, a fifth of the way back gives (16, 2, 0); the next line lowers that to 0.3. This
    // counts on ground near height 0.
    glm::vec3 place = ground - modelClickHeight / eye.y * (ground - eye);
    place.y -= modelClickHeight - HeldHeight;
    // A camera on the ground sees no place for it.
    if (engine::IsFinite(place)) unit.SetPosition(place);
}

// Puts the unit back and lets go before the scripts are called. In the fight they get -1 for the
// place, as for a drop outside the cells; before it, they get the unit's old cell as if it had
// been dropped there.
void FightTouches::ReturnHeld(ObjBaseEx& unit) {
    const std::uint64_t id = unit.GetObjId();
    unit.SetPosition(ObjInitPos);
    selectObj = nullptr;
    if (TarvoSceneManager::Instance().GetFightStage() == eFightStage::Fight) {
        LuaCall::Do(LuaFunc::DragCellEnd, -1, -1, -1, id);
        return;
    }
    const FightCell cell = CellAt(ObjInitPos);
    LuaCall::Do(LuaFunc::PrepareChangePos, id, cell.row, cell.col);
}

bool FightTouches::UpdataFightScenePrepareDragModel() {
    if (!CheckCameraIsFight()) return false;
    // Read before the press is handled, so a unit picked up in this call is not dragged until the
    // next one.
    ObjBaseEx* unit = Held();
    if (!unit && mTouch.mCurrentType == eOperationType::ClickDown) SetFightSelectObjectInfo();
    if (unit && mTouch.mCurrentType == eOperationType::Drag) DragInPreparation(*unit);
    if (unit && mTouch.mCurrentType == eOperationType::ClickUp) DropInPreparation(*unit);
    return false;
}

void FightTouches::SetFightSelectObjectInfo() {
    if (mTouch.isInUI) return;
    const auto mayMove = [](const ObjBaseEx* unit) {
        return unit && !FightCellSelectMgr::Instance().CheckObjCanotDrag(unit->GetObjId());
    };
    const auto hold = [this](const ObjBaseEx& unit, const RayHit& hit) {
        Hold(unit, hit.point.y - unit.GetPosition().y);
    };
    // The cell under the finger goes first. If it has no unit that may move, a unit hit directly
    // is tried, but only one that has a cell below it.
    if (const auto cell = SceneHit(NearRay, Cells))
        if (const ObjBaseEx* unit = RayCastObj(*cell); mayMove(unit)) return hold(*unit, *cell);
    const auto hit = SceneHit(NearRay, ObjLayerMask);
    if (!hit || !CellBelow(PlaceOf(*hit) + glm::vec3(0, 1, 0), FarRay)) return;
    if (const ObjBaseEx* unit = TouchHits::ObjectOf(*hit); mayMove(unit)) hold(*unit, *hit);
}

void FightTouches::DragInPreparation(ObjBaseEx& unit) {
    const auto ground = SceneHit(FarRay, Ground);
    // A finger that leaves the ground ends the drag at once, and the unit goes home.
    if (!ground) return ReturnHeld(unit);
    MoveHeld(unit, ground->point);
    // The cell is sought below the floating unit, not below the finger, as the two differ by the
    // shift in MoveHeld.
    const auto cell = CellBelow(unit.GetPosition(), FarRay);
    const glm::vec3 place = cell ? cell->point : FightCellSelectMgr::Instance().GetCellPostion(-1, -1);
    LuaCall::Do(LuaFunc::PrepareDragModel, place.x, place.y, place.z, unit.GetObjId());
    if (!cell) SceneCellManager::RemovePath(PathGroup);
}

void FightTouches::DropInPreparation(const ObjBaseEx& unit) {
    const std::uint64_t id = unit.GetObjId();
    // Starts 1 above the unit, so that a cell level with it is not missed.
    const auto hit = CellBelow(unit.GetPosition() + glm::vec3(0, 1, 0), NearRay);
    // Let go before the scripts hear of it, or the function left with AtEnd would carry the unit
    // back.
    selectObj = nullptr;
    if (hit) {
        const FightCell cell = CellAt(PlaceOf(*hit));
        LuaCall::Do(LuaFunc::PrepareChangePos, id, cell.row, cell.col);
        return;
    }
    LuaCall::Do(LuaFunc::FightObjOut, id);
    SceneCellManager::RemovePath(PathGroup);
}

bool FightTouches::UpdataFightSceneFightDragModel() {
    if (!CheckCameraIsFight()) return false;
    if (ObjBaseEx* unit = Held()) {
        if (mTouch.mCurrentType == eOperationType::ClickUp) DropInFight(*unit);
        if (mTouch.mCurrentType == eOperationType::Drag && mTouch.HasMoved()) DragInFight(*unit);
        return false;
    }
    if (mTouch.mCurrentType != eOperationType::ClickDown || mTouch.isInUI) return false;
    if (const auto hit = SceneHit(NearRay, ObjLayerMask)) {
        const ObjBaseEx* unit = TouchHits::ObjectOf(*hit);
        if (unit && FightCellSelectMgr::Instance().CheckObjCanDrag(unit->GetObjId()))
            Hold(*unit, hit->point.y - unit->GetPosition().y);
    }
    // Sent for the pressed cell whether or not a unit was picked up above.
    if (const auto cell = SceneHit(NearRay, Cells)) {
        const glm::vec3 place = PlaceOf(*cell);
        LuaCall::Do(LuaFunc::CheckIsPosHaveObj, place.x, place.y, place.z);
    }
    return false;
}

void FightTouches::DragInFight(ObjBaseEx& unit) {
    const auto ground = SceneHit(FarRay, Ground);
    if (!ground) return ReturnHeld(unit);
    MoveHeld(unit, ground->point);
    const glm::vec3 place = unit.GetPosition();
    LuaCall::Do(LuaFunc::FightDragModel, place.x, place.y, place.z, unit.GetObjId());
}

// A drop on a cell reports the middle of that cell; a drop elsewhere reports -1 three times. The
// unit itself is not moved here.
void FightTouches::DropInFight(const ObjBaseEx& unit) {
    const std::uint64_t id = unit.GetObjId();
    const auto cell = CellBelow(unit.GetPosition() + glm::vec3(0, 1, 0), NearRay);
    selectObj = nullptr;
    if (!cell) {
        LuaCall::Do(LuaFunc::DragCellEnd, -1, -1, -1, id);
        return;
    }
    const glm::vec3 place = PlaceOf(*cell);
    LuaCall::Do(LuaFunc::DragCellEnd, place.x, place.y, place.z, id);
}

// Picks up the unit with this id, or for 0 the one nearest to the finger, if none is held yet. The
// wide cells let a press beside a unit still find it.
void FightTouches::UpdateInFightDragModel(std::uint64_t objId) {
    const FightCellSelectMgr& grid = FightCellSelectMgr::Instance();
    const auto canDrag = [&](const ObjBaseEx* unit) { return unit && grid.CheckObjCanDrag(unit->GetObjId()); };
    constexpr float clickHeight = 0.1f;
    if (objId != 0) {
        const ObjBaseEx* unit = ObjManagerEx::Instance().GetObj(objId);
        if (canDrag(unit)) Hold(*unit, clickHeight);
        return;
    }
    if (Held()) return;
    const ObjBaseEx* nearest = nullptr;
    float least = INFINITY;
    const auto cells = TouchHits::OfScene(mTouch.tempPos[0], FarRay, WideCells);
    for (const RayHit& cell : cells) {
        const ObjBaseEx* unit = RayCastObj(cell);
        // Measured from the first cell hit. Units that may not be dragged count as infinitely far
        // and are skipped: of 3, infinity and 1, the third is taken. At equal distances the
        // earlier one stays.
        const float distance = canDrag(unit) ? glm::distance(unit->GetPosition(), cells[0].point) : INFINITY;
        if (distance >= least) continue;
        least = distance;
        nearest = unit;
    }
    if (nearest) Hold(*nearest, clickHeight);
}

// Cards of the window.

bool FightTouches::UpdataFightScenePrepareDragUI() {
    if (!CheckCameraIsFight()) return false;
    if (mTouch.mCurrentType == eOperationType::ClickDown) return PressCard();
    if (!prepareDragUi) return false;
    if (mTouch.mCurrentType == eOperationType::Drag) return DragCard();
    if (mTouch.mCurrentType == eOperationType::ClickUp) DropCard();
    return true;
}

// Goes through the widgets under the finger in turn. A node with IgnoreClickFightUI ends the
// search if it comes before a card; other widgets are passed over.
bool FightTouches::PressCard() {
    for (const RayHit& hit : TouchHits::OfUI(mTouch.tempPos[0], 10'000, GAMELAYER::UI)) {
        const engine::Node& node = hit.collider->GetNode();
        if (node.Get<IgnoreClickFightUI>()) return false;
        if (!node.Get<Ui2LuaDragBindCellIndex>()) continue;
        // DropCard clears the flag, so this reports -1 only when the touch ends without a drop.
        mTouch.AtEnd([this] {
            if (std::exchange(prepareDragUi, false)) LuaCall::Do(LuaFunc::PerpareUIClickUp, -1, -1);
        });
        return prepareDragUi = true;
    }
    return false;
}

bool FightTouches::DragCard() const {
    const auto ground = SceneHit(FarRay, Ground);
    // The card stays held without ground below the finger; only this state of the touch is left
    // unconsumed.
    if (!ground) return false;
    constexpr std::int32_t noUnit = 0;
    LuaCall::Do(LuaFunc::PrepareDragModel, ground->point.x, ground->point.y, ground->point.z, noUnit);
    return true;
}

void FightTouches::DropCard() {
    prepareDragUi = false;
    const auto hit = SceneHit(NearRay, Cells);
    const FightCell cell = hit ? CellAt(PlaceOf(*hit)) : FightCell{};
    LuaCall::Do(LuaFunc::PerpareUIClickUp, cell.row, cell.col);
}

// Targets.

bool FightTouches::UpdateSelectTargetInFight() {
    if (!CheckCameraIsFight() || !CameraManager::Instance->GetCurCameraActiveState()) return false;
    // All of the touch is consumed, but only the press chooses.
    if (mTouch.mCurrentType != eOperationType::ClickDown) return true;
    const ObjBaseEx* unit = nullptr;
    glm::vec3 place(0);
    // The unit on the pressed cell wins. Otherwise the first unit hit directly is taken, and its
    // own position replaces that of the cell.
    if (const auto cell = SceneHit(CellRay, Cells)) {
        place = PlaceOf(*cell);
        unit = RayCastObj(*cell);
    }
    if (!unit) {
        for (const RayHit& hit : TouchHits::OfScene(mTouch.tempPos[0], NearRay, ObjLayerMask)) {
            unit = TouchHits::ObjectOf(hit);
            if (!unit) unit = ObjManagerEx::Instance().GetObj(hit.collider->GetNode());
            if (!unit) continue;
            place = unit->GetPosition();
            break;
        }
    }
    // With no unit the id is 0 and the place is that of the cell, or 0, 0 when no cell was hit
    // either.
    InputManagerEx::SelectTargetInFight(unit ? unit->GetObjId() : 0, place.x, place.z);
    return true;
}

}  // namespace client
