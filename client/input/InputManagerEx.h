#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/math/Types.h"
#include "engine/object/Component.h"
#include "engine/run/Routine.h"

namespace engine {
struct RayHit;
}

namespace client {

class ObjBaseEx;

/// What the fingers do in a frame.
enum class eOperationType : std::int32_t {
    None = -1,
    ClickDown,
    Drag,
    ClickUp,
    Zoom,           ///< two fingers are on the screen
    MouseZoom = 5,  ///< nothing makes it yet
};

/// Where, when and how the screen is touched. A rule asks for a sum of these.
enum EContion : std::int32_t {
    EC_InUI = 1,
    EC_InFight = 2,
    EC_Drag = 4,
    EC_ClickDown = 8,
    EC_ClickUp = 16,
    EC_Zoom = 32,
    EC_OutUI = 64,
    EC_OutFight = 128,
    EC_MouseZoom = 256,
    EC_PrepareFight = 512,
    EC_CallCard = 1024,  ///< the player summons
    EC_TimeLine = 2048,  ///< a cut-scene plays
    EC_AllFight = 4096,  ///< before and in a fight
};

/// Does what touches do besides the widgets: they choose and drag the units of a fight, swing its camera, tap on models
/// and cards, lead on in cut-scenes, and move the picture behind the main window. Each frame has two passes over a
/// table of rules; whoever consumes the touch ends the pass.
class InputManagerEx : public engine::Component {
public:
    static constexpr engine::LatePlace LateOrder = engine::LatePlace::Input;
    static inline engine::Ref<InputManagerEx> Instance;

    /// The first pass, within the frame's work.
    void DoUpdate();
    /// The second one. What happened in between counts: a window may have opened.
    void DoLateUpdate();

    /// Ends what belongs to one gesture.
    void ResetClickState();

    // These have no effect, and use nothing up.
    static void Reset() {}
    static bool UpdataFightSceneDrag() { return false; }
    static bool UpdateSelectTargetOutFight() { return false; }
    static bool UpdateMove() { return false; }

    /// A finger moves the picture behind the main window.
    bool isMainUIMove = false;
    /// While off, two fingers don't move the camera.
    bool IsShouldMoveInKnightList = true;
    /// Between two fingers, when it was last measured.
    float mMultiDistance = 0;

    /// Chooses the limits of the zoom: 1 for the higher ones.
    void SetCameraZoom(int isadd);
    bool isadd = false;
    float YMin = 232, YMax = 250, FovMax = 55, FovMin = 40;

    /// The finger takes that unit along as soon as it moves, if the grid lets it; 0 for the one under the finger.
    void UpdateInFightDragModel(std::uint64_t objId);

    static void LongTouchObj(std::uint64_t objId);
    static void SelectTargetInFight(std::uint64_t objId, float x, float z);
    static void FightClickBlank(float x, float y);

    /// Of a point from the straight line through two others.
    static float distance(glm::vec3 p, glm::vec3 a, glm::vec3 b);

protected:
    void OnCreate() override;
    void OnLate() override { DoLateUpdate(); }
    void OnDestroy() override;

private:
    /// The handler tells whether it has consumed the touch.
    struct CallFunc {
        bool (InputManagerEx::*Func)();
        enum Pass { Update, Late } pass;
        /// One of them is enough; 0 is none.
        std::int32_t Contion1, Contion2 = 0, Contion3 = 0;

        bool Fits(std::int32_t mask) const;
    };
    static const std::array<CallFunc, 13> szFunc;

    void GetTouchType();
    /// The conditions that hold now.
    std::int32_t SetData();
    void Run(CallFunc::Pass pass);
    bool HasMoved() const;

    // What lies under a point of the screen. Without the camera it is nothing.

    static constexpr float WidgetRay = 100;
    static bool IsTouchInUI(glm::vec2 point);
    static std::vector<engine::RayHit> UiHits(glm::vec2 point, float length, std::string_view layer);
    std::optional<engine::RayHit> SceneHit(float length, std::uint32_t layers) const;
    /// The object to whose root the collider belongs, or null.
    static ObjBaseEx* ObjectOf(const engine::RayHit& hit);

    // The handlers.

    bool OnTimelineStateClick();
    bool UpdateCameraZoom() { return false; }
    bool ClickInFight();
    bool UpdatePressMoveDirection();
    bool UpdataFightScenePrepareDragModel();
    bool UpdataFightSceneFightDragModel();
    bool UpdataFightScenePrepareDragUI();
    bool UpdateSelectTargetInFight();
    bool UpdateModelClick();
    bool UpdateMap();
    bool NewUpdateMainUIMap();
    bool UpdateCameraZoomAtUI();
    bool CallClickCard();

    void ClickModel() const;

    // For the handlers of fights.

    static bool CheckCameraIsFight();
    /// The unit that stands on a cell, or null.
    static ObjBaseEx* RayCastObj(const engine::RayHit& cell);
    /// The held unit, or null. Scripts may remove it at any time.
    ObjBaseEx* Held() const;
    void Hold(const ObjBaseEx& unit, float clickHeight);
    void SetFightSelectObjectInfo();
    /// Keeps the point where the unit was grabbed under the finger.
    void MoveHeld(ObjBaseEx& unit, glm::vec3 ground) const;
    void DragInPreparation(ObjBaseEx& unit);
    void DropInPreparation(const ObjBaseEx& unit);
    void DragInFight(ObjBaseEx& unit);
    void DropInFight(const ObjBaseEx& unit);

    /// Of the frame.
    eOperationType mCurrentType = eOperationType::None;
    std::int32_t mMask = 0;
    /// The place of the touch; the second one is that of another finger.
    std::array<glm::vec2, 2> tempPos{};
    /// The last ones of each kind. Two fingers have the first and the last of them.
    glm::vec2 mPressBeginPt{0}, mPressMovePt{0}, mPressEndPt{0};
    glm::vec2 mMoveDeltaPt{0};

    // Taps on models.
    double clickTime = 0;
    bool drag = false;
    bool isClickUI = false;

    // The picture behind the main window.
    bool dragInUI = false;
    glm::vec2 lastMove{0};
    /// Where the finger was that is dragged over the flat map.
    std::optional<glm::vec2> lastMapPoint;

    // Fights.
    engine::Ref<engine::Node> selectObj;
    glm::vec3 ObjInitPos{0};
    /// Above the unit's place.
    float modelClickHeight = 0;
    /// The finger brings a unit from a card of the window.
    bool prepareDragUi = false;
    /// It swings the camera.
    bool isUpdateView = false;

    // Two fingers.

    /// Moves the camera nearer or away, from where the move before has left it.
    engine::Routine MoveCamera(bool isLookAt, float yaw);

    /// Below 0 when no distance was measured in the frame before.
    int mMultiTouch = 0;
    engine::RoutineHandle mPinch;
    float timeCout = 0;
    /// 1 is near.
    float weight = 0;

    BOOST_DESCRIBE_CLASS(InputManagerEx, (Component), (IsShouldMoveInKnightList), (), ())
};

}  // namespace client
