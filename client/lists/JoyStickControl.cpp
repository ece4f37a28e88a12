/*
 * Runs an on-screen stick from touch to script. A press stores the finger in mHold, each frame
 * draws the knob towards that finger and reports it, and a release puts the knob back in the
 * middle. mHold decides everything: while it is set, further presses are ignored, and what Grasp
 * switches on is switched off exactly once by Release.
 */
#include "client/lists/JoyStickControl.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/math/Space.h"
#include "engine/render/Camera.h"
#include "engine/run/Clock.h"
#include "engine/widget/Widget.h"
#include "engine/widget/WidgetCamera.h"
#include "engine/widget/WidgetEventListener.h"

namespace client {
namespace {

/// A knob that is held lies above whatever stands around it.
constexpr int HeldDepth = 1000;
/// The speed that the scripts are told climbs steeply up to this way of the knob, in units.
constexpr float FullWay = 60;

glm::vec2 OnScreen(const engine::Camera& camera, const engine::Node& node) {
    return glm::vec2(camera.WorldToScreen(node.Position()));
}

}  // namespace

// The knob must have a parent; this is not checked.
engine::Node& JoyStickControl::Base() const {
    return *GetNode().Parent();
}

void JoyStickControl::OnCreate() {
    if (!area) return;
    if (showType == ShowType::Static) return area->SetActive(false);
    // Not seen, but still touched.
    if (const auto widget = area->Get<engine::Widget>()) widget->SetColor({1, 1, 1, 1.0f / 255});
    // The listener sits on another node, so it holds a reference to the stick and checks it before
    // use.
    engine::WidgetEventListener::Get(*area)->onPress.Add(this, [self = engine::Ref(*this)](bool pressed) {
        if (self) self->PressArea(pressed);
    });
    Base().SetActive(false);
}

void JoyStickControl::PressArea(bool pressed) {
    const auto camera = engine::WidgetCamera::MainCamera();
    if (pressed && camera && !mHold) {
        // The base moves under the finger before OnPress measures the offset in Grasp. The other
        // way round, the offset would belong to the old place and the knob would be pulled aside.
        Base().SetActive(true);
        const float depth = camera->WorldToScreen(Base().Position()).z;
        Base().SetPosition(camera->ScreenToWorld({engine::WidgetCamera::CurrentTouch().position, depth}));
    }
    OnPress(pressed);
}

void JoyStickControl::OnPress(bool pressed) {
    if (pressed)
        Grasp();
    else if (mHold && mHold->finger == engine::WidgetCamera::CurrentTouch().finger)
        Release();
}

void JoyStickControl::Grasp() {
    const auto camera = engine::WidgetCamera::MainCamera();
    if (mHold || !camera) return;
    const engine::WidgetTouch& touch = engine::WidgetCamera::CurrentTouch();
    mHold = {touch.finger, touch.position - OnScreen(*camera, GetNode())};
    engine::Input::Current().NeedMultiTouch(true);
    AddDepth(HeldDepth);
}

// The hold is cleared before the scripts are called and the base is hidden, because hiding it
// disables the knob and leads back here through OnDisable. The scripts hear the last direction, as
// the knob returns to the middle only afterwards.
void JoyStickControl::Release() {
    if (!mHold) return;
    engine::Input::Current().NeedMultiTouch(false);
    mHold.reset();
    AddDepth(-HeldDepth);
    MoveCallLua(false);
    GetNode().SetLocalPosition(glm::vec3(0));
    if (showType == ShowType::Dynamic && GetNode().ActiveInHierarchy()) Base().SetActive(false);
}

void JoyStickControl::AddDepth(int depth) const {
    for (const auto& widget : GetNode().GetAllBelow<engine::Widget>(engine::Search::All))
        widget->SetDepth(widget->Depth() + depth);
}

// With a Speed of 0.15, a limit of 400 lets the knob go 60 units. A later change of Speed does not
// rescale limits already set.
void JoyStickControl::SetBorder(float left, float right, float top, float bottom) {
    leftX = left * Speed;
    rightX = right * Speed;
    topY = top * Speed;
    bottomY = bottom * Speed;
    // Scripts may set it before the stick has found its area.
    if (IsRunning()) OnFrame();
}

void JoyStickControl::OnFrame() {
    const auto camera = engine::WidgetCamera::MainCamera();
    // Its window may have gone while it was held.
    if (!mHold && showType == ShowType::Dynamic) Base().SetActive(false);
    if (!mHold || !camera) return;
    // Other fingers may be busy elsewhere.
    const auto& touches = engine::WidgetCamera::Touches();
    const auto touch = std::ranges::find(touches, mHold->finger, &engine::WidgetTouch::finger);
    if (touch == touches.end()) return Release();
    const float depth = camera->WorldToScreen(GetNode().Position()).z;
    const glm::vec3 finger = Base().ToLocal(camera->ScreenToWorld({touch->position - mHold->offset, depth}));
    // std::clamp needs a lower bound that is not above the upper one. If the limits are crossed,
    // the knob is pinned to leftX or bottomY.
    const glm::vec3 goal(std::clamp(finger.x, leftX, std::max(leftX, rightX)),
                         std::clamp(finger.y, bottomY, std::max(bottomY, topY)), 0);
    // At 60 frames a second and a smoothSpeed of 10, the knob covers a sixth of the rest in each
    // frame.
    GetNode().SetLocalPosition(engine::Lerp(GetNode().LocalPosition(), goal, engine::Time().delta * smoothSpeed));
    MoveCallLua(true);
}

void JoyStickControl::MoveCallLua(bool isHeld) {
    if (callbackFunc.empty()) return;
    const glm::vec2 place(GetNode().LocalPosition());
    const float length = glm::length(place);
    // The factor is 1 at 30 units (30 / 30) and 3 at 45 (45 / 15). From close to 60 on, Speed is
    // the divisor, which keeps it from reaching 0 or turning negative.
    const glm::vec2 direction = engine::Normalized(place) * (length / std::max(Speed, FullWay - length));
    // Screen axes are turned onto the ground: a knob 30 units to the right gives x 0 and z 1, one
    // 30 units up gives x -1 and z 0.
    Lua_Drag.CallOrTell(&GetNode(), callbackFunc, -direction.y, 0.0f, direction.x, isHeld);
}

}  // namespace client
