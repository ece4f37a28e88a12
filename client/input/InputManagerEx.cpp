#include "client/input/InputManagerEx.h"

#include <algorithm>

#include "client/camera/CameraManager.h"
#include "client/core/Extensions.h"
#include "client/core/GameLayer.h"
#include "client/core/GameSetting.h"
#include "client/core/TarvoSceneManager.h"
#include "client/input/Gyroscope.h"
#include "client/lua/LuaCall.h"
#include "client/objects/ObjManagerEx.h"
#include "client/story/TimelineMgr.h"
#include "client/summon/CallKnightLogic.h"
#include "engine/input/Input.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/physics/Casts.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/widget/WidgetCamera.h"

namespace client {
namespace {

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

}  // namespace

// The order counts: whoever consumes a touch keeps it from those behind.
const std::array<InputManagerEx::CallFunc, 13> InputManagerEx::szFunc = {{
    {&InputManagerEx::OnTimelineStateClick, CallFunc::Late, EC_TimeLine | EC_ClickDown},
    {&InputManagerEx::UpdateCameraZoom, CallFunc::Update, EC_OutUI | EC_Zoom, EC_MouseZoom},
    {&InputManagerEx::ClickInFight, CallFunc::Late, EC_AllFight | EC_ClickDown},
    {&InputManagerEx::UpdatePressMoveDirection, CallFunc::Update, EC_AllFight | EC_ClickDown, EC_AllFight | EC_Drag,
     EC_AllFight | EC_ClickUp},
    {&InputManagerEx::UpdataFightScenePrepareDragModel, CallFunc::Late, EC_PrepareFight | EC_ClickDown,
     EC_PrepareFight | EC_ClickUp, EC_PrepareFight | EC_Drag},
    {&InputManagerEx::UpdataFightSceneFightDragModel, CallFunc::Late, EC_InFight | EC_ClickDown,
     EC_InFight | EC_ClickUp, EC_InFight | EC_Drag},
    {&InputManagerEx::UpdataFightScenePrepareDragUI, CallFunc::Late, EC_PrepareFight | EC_ClickDown,
     EC_PrepareFight | EC_ClickUp, EC_PrepareFight | EC_Drag},
    {&InputManagerEx::UpdateSelectTargetInFight, CallFunc::Late, EC_AllFight | EC_OutUI | EC_ClickDown,
     EC_AllFight | EC_OutUI | EC_Drag, EC_AllFight | EC_OutUI | EC_ClickUp},
    {&InputManagerEx::UpdateMap, CallFunc::Update, EC_OutUI | EC_Drag},
    {&InputManagerEx::UpdateModelClick, CallFunc::Late, EC_ClickUp, EC_ClickDown, EC_Drag},
    {&InputManagerEx::NewUpdateMainUIMap, CallFunc::Late, EC_Drag, EC_ClickDown},
    {&InputManagerEx::UpdateCameraZoomAtUI, CallFunc::Late, EC_Zoom, EC_MouseZoom},
    {&InputManagerEx::CallClickCard, CallFunc::Late, EC_CallCard | EC_ClickDown},
}};

bool InputManagerEx::CallFunc::Fits(std::int32_t mask) const {
    return std::ranges::any_of(std::array{Contion1, Contion2, Contion3},
                               [mask](std::int32_t wanted) { return wanted != 0 && (mask & wanted) == wanted; });
}

void InputManagerEx::OnCreate() {
    Instance = this;
    GameSetting::onChange.Add(this, [](Setting what, float value) {
        if (what != Setting::Gyroscope) return;
        if (value == 0) return Gyroscope::Close();
        Gyroscope::Instance().Reset();
        Gyroscope::Instance().Open(1);
    });
}

void InputManagerEx::OnDestroy() {
    GameSetting::onChange.Remove(this);
    mPinch.Stop();
}

void InputManagerEx::DoUpdate() {
    if (mMultiTouch >= 0) --mMultiTouch;
    GetTouchType();
    Run(CallFunc::Update);
}

void InputManagerEx::DoLateUpdate() {
    Run(CallFunc::Late);
    if (mCurrentType == eOperationType::ClickUp || mCurrentType == eOperationType::Zoom) ResetClickState();
}

void InputManagerEx::Run(CallFunc::Pass pass) {
    mMask = SetData();
    if (mMask == 0) return;
    for (const CallFunc& rule : szFunc)
        if (rule.pass == pass && rule.Fits(mMask) && (this->*rule.Func)()) return;
}

void InputManagerEx::ResetClickState() {
    isMainUIMove = false;
    dragInUI = false;
    lastMapPoint.reset();
}

void InputManagerEx::GetTouchType() {
    mCurrentType = eOperationType::None;
    std::vector<engine::Touch> touches = engine::Input::Current().Touches();
    std::erase_if(touches, &engine::Touch::isCovered);
    if (touches.size() == 2) {
        mCurrentType = eOperationType::Zoom;
        mPressBeginPt = touches[0].position;
        mPressEndPt = touches[1].position;
    }
    if (touches.size() != 1) return;
    const engine::Touch& touch = touches[0];
    switch (touch.phase) {
        case engine::TouchPhase::Began:
            mCurrentType = eOperationType::ClickDown;
            mPressBeginPt = touch.position;
            // The touch before may have been cancelled.
            ResetClickState();
            break;
        case engine::TouchPhase::Moved:
            mCurrentType = eOperationType::Drag;
            mPressMovePt = touch.position;
            mMoveDeltaPt = touch.delta;
            break;
        case engine::TouchPhase::Ended:
            mCurrentType = eOperationType::ClickUp;
            mPressEndPt = touch.position;
            break;
        default:
            break;
    }
}

std::int32_t InputManagerEx::SetData() {
    const auto touch = [this](glm::vec2 point) {
        tempPos[0] = point;
        return GetFightState() | (IsTouchInUI(point) ? EC_InUI : EC_OutUI);
    };
    const std::int32_t scene = TimelineMgr::IsPlaying() ? EC_TimeLine : 0;
    switch (mCurrentType) {
        case eOperationType::ClickDown:
            return touch(mPressBeginPt) | EC_ClickDown | scene | (CallKnightLogic::Instance ? EC_CallCard : 0);
        case eOperationType::Drag:
            return touch(mPressMovePt) | EC_Drag;
        case eOperationType::ClickUp:
            return touch(mPressEndPt) | EC_ClickUp | scene;
        case eOperationType::Zoom:
            tempPos = {mPressBeginPt, mPressEndPt};
            return EC_Zoom | (std::ranges::any_of(tempPos, IsTouchInUI) ? EC_InUI : EC_OutUI);
        default:
            return 0;
    }
}

bool InputManagerEx::HasMoved() const {
    return !VectorExtension::Equal(glm::vec3(mPressMovePt, 0), glm::vec3(mPressBeginPt, 0));
}

bool InputManagerEx::IsTouchInUI(glm::vec2 point) {
    return std::ranges::any_of(UiHits(point, WidgetRay, GAMELAYER::UI), [](const engine::RayHit& hit) {
        return engine::WidgetCamera::IsVisible(hit.point, hit.collider->GetNode());
    });
}

std::vector<engine::RayHit> InputManagerEx::UiHits(glm::vec2 point, float length, std::string_view layer) {
    const auto camera = engine::WidgetCamera::MainCamera();
    if (!camera) return {};
    return engine::CastAll(camera->ScreenToRay(point), length, GAMELAYER::Mask(layer));
}

std::optional<engine::RayHit> InputManagerEx::SceneHit(float length, std::uint32_t layers) const {
    const auto cameras = CameraManager::Instance;
    if (!cameras || !cameras->HasCurCamera()) return std::nullopt;
    return engine::Cast(cameras->CurCameraScreenPoint2Ray(glm::vec3(tempPos[0], 0)), length, layers);
}

ObjBaseEx* InputManagerEx::ObjectOf(const engine::RayHit& hit) {
    return ObjManagerEx::Instance().GetObj(hit.collider->GetNode().Parent());
}

void InputManagerEx::SetCameraZoom(int newValue) {
    isadd = newValue == 1;
    YMin = isadd ? 263 : 236;
    YMax = isadd ? 277 : 250;
}

void InputManagerEx::LongTouchObj(std::uint64_t objId) {
    LuaCall::Do(LuaFunc::LongTouchObj, static_cast<double>(objId));
}

float InputManagerEx::distance(glm::vec3 p, glm::vec3 a, glm::vec3 b) {
    const glm::vec3 way = p - a;
    const float along = glm::dot(way, engine::Normalized(a - b));
    return std::sqrt(std::max(glm::dot(way, way) - along * along, 0.0f));
}

}  // namespace client
