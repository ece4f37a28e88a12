#pragma once

#include <cstdint>
#include <optional>

#include "client/input/TouchHits.h"
#include "engine/math/Types.h"
#include "engine/object/Ref.h"

namespace engine {
class Node;
}

namespace client {

class Gesture;
class ObjBaseEx;

/// Touches in fights: they choose targets, swing the camera, and drag units over the grid. Handlers return true when
/// they have consumed the touch.
class FightTouches {
public:
    explicit FightTouches(Gesture& touch) : mTouch(touch) {}

    bool ClickInFight();
    bool UpdatePressMoveDirection();
    bool UpdataFightScenePrepareDragModel();
    bool UpdataFightSceneFightDragModel();
    bool UpdataFightScenePrepareDragUI();
    bool UpdateSelectTargetInFight();

    /// Hands a unit to the finger, if the grid lets it be dragged; 0 for the one under the finger.
    void UpdateInFightDragModel(std::uint64_t objId);

private:
    static bool CheckCameraIsFight();
    /// The unit that stands on a cell, or null.
    static ObjBaseEx* RayCastObj(const engine::RayHit& cell);
    std::optional<engine::RayHit> SceneHit(float length, std::uint32_t layers) const;

    /// The held unit, or null. Scripts may remove it at any time.
    ObjBaseEx* Held() const;
    /// Until it is put down; with the gesture it goes back.
    void Hold(const ObjBaseEx& unit, float clickHeight);
    void SetFightSelectObjectInfo();
    /// Keeps the point where the unit was grabbed under the finger.
    void MoveHeld(ObjBaseEx& unit, glm::vec3 ground) const;
    /// Puts the unit where it was picked up, and tells the scripts.
    void ReturnHeld(ObjBaseEx& unit);
    void DragInPreparation(ObjBaseEx& unit);
    void DropInPreparation(const ObjBaseEx& unit);
    void DragInFight(ObjBaseEx& unit);
    void DropInFight(const ObjBaseEx& unit);
    bool PressCard();
    bool DragCard() const;
    void DropCard();

    void EndCameraDrag();

    Gesture& mTouch;
    engine::Ref<engine::Node> selectObj;
    glm::vec3 ObjInitPos{0};
    /// The height of the grabbed point above the unit's place.
    float modelClickHeight = 0;
    /// The finger brings a unit from a card of the window.
    bool prepareDragUi = false;
    /// The finger swings the camera.
    bool isUpdateView = false;
};

}  // namespace client
