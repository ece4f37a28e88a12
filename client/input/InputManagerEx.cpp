/*
 * Sends the touch of a frame through one rule table in two passes: DoUpdate classifies the touch
 * and runs the early rules, DoLateUpdate runs the late ones and then ends what a finished gesture
 * had begun. Run gets a bit mask of place, fight stage and touch kind from SetData and calls the
 * fitting handlers until one consumes the touch. The handlers live in the screen, fight and pinch
 * parts. DoUpdate must come first in a frame, because the late pass reuses its classification.
 */
#include "client/input/InputManagerEx.h"

#include <algorithm>
#include <cmath>

#include "client/core/GameSetting.h"
#include "client/core/TarvoSceneManager.h"
#include "client/input/Gyroscope.h"
#include "client/input/TouchHits.h"
#include "client/lua/LuaCall.h"
#include "client/story/TimelineMgr.h"
#include "client/summon/CallKnightLogic.h"
#include "engine/math/Space.h"
#include "engine/run/Clock.h"

namespace client {
namespace {

// Fight and preparation both carry EC_AllFight, so one condition can cover the two, while a rule
// for a single stage asks for its own bit.
std::int32_t GetFightState() {
    switch (TarvoSceneManager::Instance().GetFightStage()) {
        case eFightStage::None:
            return EC_OutFight;
        case eFightStage::Fight:
            return EC_InFight | EC_AllFight;
        default:
            return EC_PrepareFight | EC_AllFight;
    }
}

std::int32_t FrameCount() {
    return static_cast<std::int32_t>(engine::Time().frame);
}

/// A handler of one of the manager's parts.
template <auto Part, auto Handler>
bool Call(InputManagerEx& input) {
    return (input.*Part.*Handler)();
}

}  // namespace

// The order counts: a handler that consumes a touch keeps it from those behind.
const std::array<InputManagerEx::CallFunc, 13> InputManagerEx::szFunc = {{
    {Call<&InputManagerEx::mScreen, &ScreenTouches::OnTimelineStateClick>, CallFunc::Late, EC_TimeLine | EC_ClickDown},
    {[](InputManagerEx&) { return UpdateCameraZoom(); }, CallFunc::Update, EC_OutUI | EC_Zoom, EC_MouseZoom},
    {Call<&InputManagerEx::mFight, &FightTouches::ClickInFight>, CallFunc::Late, EC_AllFight | EC_ClickDown},
    {Call<&InputManagerEx::mFight, &FightTouches::UpdatePressMoveDirection>, CallFunc::Update,
     EC_AllFight | EC_ClickDown, EC_AllFight | EC_Drag, EC_AllFight | EC_ClickUp},
    {Call<&InputManagerEx::mFight, &FightTouches::UpdataFightScenePrepareDragModel>, CallFunc::Late,
     EC_PrepareFight | EC_ClickDown, EC_PrepareFight | EC_ClickUp, EC_PrepareFight | EC_Drag},
    {Call<&InputManagerEx::mFight, &FightTouches::UpdataFightSceneFightDragModel>, CallFunc::Late,
     EC_InFight | EC_ClickDown, EC_InFight | EC_ClickUp, EC_InFight | EC_Drag},
    {Call<&InputManagerEx::mFight, &FightTouches::UpdataFightScenePrepareDragUI>, CallFunc::Late,
     EC_PrepareFight | EC_ClickDown, EC_PrepareFight | EC_ClickUp, EC_PrepareFight | EC_Drag},
    {Call<&InputManagerEx::mFight, &FightTouches::UpdateSelectTargetInFight>, CallFunc::Late,
     EC_AllFight | EC_OutUI | EC_ClickDown, EC_AllFight | EC_OutUI | EC_Drag, EC_AllFight | EC_OutUI | EC_ClickUp},
    {Call<&InputManagerEx::mScreen, &ScreenTouches::UpdateMap>, CallFunc::Update, EC_OutUI | EC_Drag},
    {Call<&InputManagerEx::mScreen, &ScreenTouches::UpdateModelClick>, CallFunc::Late, EC_ClickUp, EC_ClickDown,
     EC_Drag},
    {Call<&InputManagerEx::mScreen, &ScreenTouches::NewUpdateMainUIMap>, CallFunc::Late, EC_Drag, EC_ClickDown},
    {Call<&InputManagerEx::mPinch, &PinchCamera::UpdateCameraZoomAtUI>, CallFunc::Late, EC_Zoom, EC_MouseZoom},
    {Call<&InputManagerEx::mScreen, &ScreenTouches::CallClickCard>, CallFunc::Late, EC_CallCard | EC_ClickDown},
}};

// All bits of one condition must be set. EC_OutUI | EC_Drag is 68: a drag beside the widgets
// outside a fight has the mask 128 + 64 + 4 = 196 and fits, the same drag on a widget has 133 and
// does not. Unused conditions are skipped, since 0 would fit any mask.
bool InputManagerEx::CallFunc::Fits(std::int32_t mask) const {
    return std::ranges::any_of(std::array{Contion1, Contion2, Contion3},
                               [mask](std::int32_t wanted) { return wanted != 0 && (mask & wanted) == wanted; });
}

void InputManagerEx::OnCreate() {
    Instance = this;
    GameSetting::onChange.Add(this, [](Setting what, float value) {
        if (what != Setting::Gyroscope) return;
        if (value == 0) return Gyroscope::Close();
        // Clears the old offset before Open takes a new base from the camera.
        Gyroscope::Instance().Reset();
        Gyroscope::Instance().Open(1);
    });
}

void InputManagerEx::OnDestroy() {
    GameSetting::onChange.Remove(this);
}

void InputManagerEx::DoUpdate() {
    // Ages the last pinch distance before the late pass decides whether it still counts.
    mPinch.BeginFrame();
    mTouch.GetTouchType();
    // The touch before may have been cancelled.
    if (mTouch.mCurrentType == eOperationType::ClickDown) ResetClickState();
    Run(CallFunc::Update);
}

void InputManagerEx::DoLateUpdate() {
    Run(CallFunc::Late);
    // Comes after the handlers, so that they can still act on the release before the queued
    // actions put things back.
    mTouch.Finish();
    const eOperationType type = mTouch.mCurrentType;
    // A second finger ends the drags as well; if one finger drags on afterwards, it measures
    // afresh.
    if (type == eOperationType::ClickUp || type == eOperationType::Zoom) ResetClickState();
}

void InputManagerEx::Run(CallFunc::Pass pass) {
    // Besides returning the mask, SetData fills tempPos and isInUI, which handlers read, so it
    // must run before them in both passes.
    const std::int32_t mask = SetData();
    if (mask == 0) return;
    for (const CallFunc& rule : szFunc)
        if (rule.pass == pass && rule.Fits(mask) && rule.Func(*this)) return;
}

void InputManagerEx::ResetClickState() {
    isMainUIMove = false;
    mScreen.ResetClickState();
}

std::int32_t InputManagerEx::SetData() {
    const auto touch = [this](glm::vec2 point) {
        mTouch.tempPos[0] = point;
        mTouch.isInUI = TouchHits::IsTouchInUI(point);
        return GetFightState() | (mTouch.isInUI ? EC_InUI : EC_OutUI);
    };
    const std::int32_t scene = TimelineMgr::IsPlaying() ? EC_TimeLine : 0;
    switch (mTouch.mCurrentType) {
        case eOperationType::ClickDown:
            return touch(mTouch.mPressBeginPt) | EC_ClickDown | scene | (CallKnightLogic::Instance ? EC_CallCard : 0);
        case eOperationType::Drag:
            return touch(mTouch.mPressMovePt) | EC_Drag;
        case eOperationType::ClickUp:
            return touch(mTouch.mPressEndPt) | EC_ClickUp | scene;
        case eOperationType::Zoom:
            mTouch.tempPos = {mTouch.mPressBeginPt, mTouch.mPressEndPt};
            // One finger on a widget is enough to make the whole pinch count as on the widgets.
            mTouch.isInUI = std::ranges::any_of(mTouch.tempPos, TouchHits::IsTouchInUI);
            // No fight or cut-scene bit goes in here, so rules that ask for one never see a pinch.
            return EC_Zoom | (mTouch.isInUI ? EC_InUI : EC_OutUI);
        default:
            return 0;
    }
}

// Both choices keep a span of 14: 263 to 277 for 1, and 236 to 250 for any other value. Until the
// first call the wider starting limits hold.
void InputManagerEx::SetCameraZoom(int newValue) {
    isadd = newValue == 1;
    YMin = isadd ? 263 : 236;
    YMax = isadd ? 277 : 250;
}

// The id travels as a double, which is exact for whole numbers up to 2 to the power of 53. The
// frame number goes along as the last argument.
void InputManagerEx::SelectTargetInFight(std::uint64_t objId, float x, float z) {
    LuaCall::Do(LuaFunc::SelectTargetInFight, static_cast<double>(objId), x, z, FrameCount());
}

void InputManagerEx::FightClickBlank(float x, float y) {
    LuaCall::Do(LuaFunc::FightClickBlank, x, y, FrameCount());
}

void InputManagerEx::LongTouchObj(std::uint64_t objId) {
    LuaCall::Do(LuaFunc::LongTouchObj, static_cast<double>(objId));
}

// Uses Pythagoras: the squared length of the way from a to p, less the squared part along the
// line. For p (3, 4, 0), a at the origin and b (1, 0, 0) that is 25 - 9 = 16, so the distance is
// 4.
float InputManagerEx::distance(glm::vec3 p, glm::vec3 a, glm::vec3 b) {
    const glm::vec3 way = p - a;
    const float along = glm::dot(way, engine::Normalized(a - b));
    // Rounding can push the difference just below 0 for a point on the line; the limit keeps the
    // root valid.
    return std::sqrt(std::max(glm::dot(way, way) - along * along, 0.0f));
}

}  // namespace client
