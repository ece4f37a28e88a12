#pragma once

#include <array>
#include <cstdint>

#include "client/input/FightTouches.h"
#include "client/input/Gesture.h"
#include "client/input/PinchCamera.h"
#include "client/input/ScreenTouches.h"
#include "engine/math/Types.h"
#include "engine/object/Component.h"

namespace client {

/// Conditions of a touch: its place, its time and its kind. A rule asks for a sum of these.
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
    /// The second one. Tests the widgets under the touch again: a window may have opened in between.
    void DoLateUpdate();

    /// The touch of the present frame.
    const Gesture& Touch() const { return mTouch; }
    /// Ends the drags of a gesture.
    void ResetClickState();

    // Empty operations, which consume no touch.
    static void Reset() {}
    static bool UpdateCameraZoom() { return false; }
    static bool UpdataFightSceneDrag() { return false; }
    static bool UpdateSelectTargetOutFight() { return false; }
    static bool UpdateMove() { return false; }

    /// A finger moves the picture behind the main window.
    bool isMainUIMove = false;
    /// While off, two fingers don't move the camera.
    bool IsShouldMoveInKnightList = true;
    /// The distance of two fingers at the last measurement.
    float mMultiDistance = 0;

    /// Chooses the limits of the zoom: 1 for the higher ones.
    void SetCameraZoom(int isadd);
    bool isadd = false;
    float YMin = 232, YMax = 250, FovMax = 55, FovMin = 40;

    void UpdateInFightDragModel(std::uint64_t objId) { mFight.UpdateInFightDragModel(objId); }

    static void LongTouchObj(std::uint64_t objId);
    static void SelectTargetInFight(std::uint64_t objId, float x, float z);
    static void FightClickBlank(float x, float y);

    /// The distance of a point from the straight line through two others.
    static float distance(glm::vec3 p, glm::vec3 a, glm::vec3 b);

protected:
    void OnCreate() override;
    void OnLate() override { DoLateUpdate(); }
    void OnDestroy() override;

private:
    struct CallFunc {
        bool (*Func)(InputManagerEx& input);
        enum Pass { Update, Late } pass;
        /// A touch must meet one of the conditions; 0 is none.
        std::int32_t Contion1, Contion2 = 0, Contion3 = 0;

        bool Fits(std::int32_t mask) const;
    };
    static const std::array<CallFunc, 13> szFunc;

    /// The conditions that hold now.
    std::int32_t SetData();
    void Run(CallFunc::Pass pass);

    Gesture mTouch;
    ScreenTouches mScreen{*this};
    FightTouches mFight{mTouch};
    PinchCamera mPinch{*this};

    BOOST_DESCRIBE_CLASS(InputManagerEx, (Component), (IsShouldMoveInKnightList), (), ())
};

}  // namespace client
