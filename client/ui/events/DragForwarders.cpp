/*
 * Turns press, move and release events into script calls that carry an index and positions. A
 * press starts the state of a gesture, which is the finger or the wait for a long press. Moves and
 * drags use it or lift the node, and the release ends it.
 */
#include "client/ui/events/DragForwarders.h"

#include <algorithm>

#include "client/ui/binding/LuaBindIndex.h"
#include "engine/object/Node.h"
#include "engine/render/Camera.h"
#include "engine/widget/WidgetCamera.h"

namespace client {

using engine::WidgetCamera;

// Ui2LuaDrag

void Ui2LuaDrag::ButtonDown() {
    mFingerId = WidgetCamera::CurrentTouch().finger;
    Down(Index);
}

void Ui2LuaDrag::ButtonUp() {
    Up(Index);
    mFingerId = -1;
}

void Ui2LuaDrag::ButtonMove() {
    const auto& touches = WidgetCamera::Touches();
    // Other fingers may be down too, so the one that pressed is looked up by its number. If it is
    // gone, no move is told.
    const auto touch = std::ranges::find(touches, mFingerId, &engine::WidgetTouch::finger);
    if (touch == touches.end()) return;
    const glm::vec3 place = WidgetCamera::CurrentCamera()->WorldToScreen(GetNode().Position());
    Move(Index, place.x, place.y, touch->position.x, touch->position.y);
}

// Ui2LuaDragBindCellIndex

void Ui2LuaDragBindCellIndex::ButtonDown() {
    Down(bindIndex->GetIndex());
}

void Ui2LuaDragBindCellIndex::ButtonUp() {
    // Lowered before the call, so the script already finds the old depths.
    mLift.Lower();
    Up(bindIndex->GetIndex());
}

void Ui2LuaDragBindCellIndex::ButtonMove() {
    mLift.Raise(GetNode());
    const glm::vec2 view = WidgetCamera::CurrentTouch().position / WidgetCamera::ScreenSize();
    // A finger outside the screen counts as being on its edge: x = 1200 on a width of 1000 gives
    // 1.2, which becomes 1.
    const glm::vec3 world = WidgetCamera::MainCamera()->ViewportToWorld({glm::clamp(view, 0.0f, 1.0f), 0});
    const glm::vec3 place = TouchIn(*GetNode().Parent());
    Move(bindIndex->GetIndex(), world.x, world.y, place.x, place.y);
}

// Ui2LuaButtonIndexPress

/// In seconds.
constexpr float LongPress = 0.3f;

void Ui2LuaButtonIndexPress::ButtonPress() {
    // Ends an earlier wait, so that only the latest press can call FuncPressName.
    mLongPress.Stop();
    mLongPress = engine::Start(this, WaitForLongPress());
}

engine::Routine Ui2LuaButtonIndexPress::WaitForLongPress() {
    co_await engine::Seconds(LongPress);
    // Dragging does not end the wait, so a drag held long enough calls this function too.
    if (!FuncPressName.empty()) TarvoLua::instance().CallLua(FuncPressName, Index);
}

void Ui2LuaButtonIndexPress::ButtonDrag() {
    mLift.Raise(GetNode());
    CallAt(FuncDragName, WidgetCamera::CurrentTouch().position);
}

void Ui2LuaButtonIndexPress::OnFrame() {
    // No touch event is being told here, hence the last event's position instead of the current
    // touch.
    if (IsNeedUpdate && mLift.IsRaised()) CallAt(FuncDragName, WidgetCamera::LastEventPosition());
}

void Ui2LuaButtonIndexPress::ButtonRelease() {
    mLongPress.Stop();
    const bool isTap = WidgetCamera::CurrentTouch().HeldFor() <= LongPress;
    if (isTap && !FuncName.empty()) CallByName(Index);
    // Must come before Lower, which clears IsRaised. A release after 0.2 seconds calls only
    // FuncName without a drag, but both functions after one; after 0.5 seconds it calls only
    // FuncReleaseName.
    if (!isTap || mLift.IsRaised()) CallAt(FuncReleaseName, WidgetCamera::CurrentTouch().position);
    mLift.Lower();
}

void Ui2LuaButtonIndexPress::CallAt(const std::string& function, glm::vec2 screenPoint) const {
    if (function.empty()) return;
    const glm::vec3 world = WidgetCamera::MainCamera()->ScreenToWorld({screenPoint, 0});
    const glm::vec3 place = GetNode().Parent()->ToLocal(world);
    TarvoLua::instance().CallLua(function, Index, place.x, place.y);
}

}  // namespace client
