/*
 * Handles touches outside the fight grid: it leads on in cut-scenes, tells a tap on a model from a
 * drag, and moves the world map and the picture behind the main window. Each handler casts rays
 * from the touch point and passes the result to Lua or to the object concerned. What the press
 * finds is kept in flags that later frames of the same gesture read. Only the cut-scene handler
 * consumes a touch; the others return false, so several may act on the same one.
 */
#include "client/input/ScreenTouches.h"

#include <algorithm>
#include <array>

#include "client/camera/CameraManager.h"
#include "client/camera/ModelCamera.h"
#include "client/camera/ScriptFunctions.h"
#include "client/core/GameLayer.h"
#include "client/field/FightCellShadow.h"
#include "client/input/InputManagerEx.h"
#include "client/input/TouchHits.h"
#include "client/lists/OnDrapMap.h"
#include "client/lists/UIDragRotate.h"
#include "client/lua/LuaCall.h"
#include "client/objects/ObjBaseEx.h"
#include "client/objects/ObjManagerEx.h"
#include "client/story/TimelineMgr.h"
#include "client/summon/NotifyCardClick.h"
#include "client/ui/UIRootLua.h"
#include "client/world/WordMapLogic.h"
#include "engine/object/Node.h"
#include "engine/physics/Casts.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/widget/WidgetCamera.h"

namespace client {
namespace {

using engine::RayHit;

constexpr float ModelRay = 1000, WholeRay = 10'000;
/// Seconds; a longer press is no tap.
constexpr float LongestTap = 0.2f;
/// Controls that act by themselves while a cut-scene plays.
constexpr std::array CutSceneControls = {"SkipButton", "CancelBtn", "AutoBtn", "MainStoryLogMask", "LogBtn"};

// Widgets with this component do not block a tap on what lies behind them.
bool IsIgnored(const RayHit& hit) {
    return hit.collider->GetNode().Get<IgnoreClickFightUI>() != nullptr;
}

/// 0 at the feet, 1 at the top.
float HeightOnModel(const RayHit& hit) {
    const engine::Bounds bounds = hit.collider->WorldBounds();
    const float height = bounds.Size().y;
    // A box from y 1 to y 3 hit at 2.5 gives 1.5 / 2 = 0.75. A flat box has no height to divide by
    // and gives 0.
    return height > 0 ? (hit.point.y - bounds.min.y) / height : 0;
}

}  // namespace

bool ScreenTouches::OnTimelineStateClick() {
    const Gesture& touch = mInput.Touch();
    if (TimelineMgr::Instance->GiveNameIsOpen || !engine::WidgetCamera::MainCamera()) return false;
    const bool isOnControl = std::ranges::any_of(
        TouchHits::OfUI(touch.mPressBeginPt, TouchHits::WidgetRay, GAMELAYER::UI),
        [](const RayHit& hit) { return std::ranges::count(CutSceneControls, hit.collider->GetNode().Name()) > 0; });
    // Not consuming the touch leaves the cut-scene where it is, as the control under the finger
    // does its own work.
    if (isOnControl) return false;
    TimelineMgr::Instance->OnTimelineStatePlayerInput();
    return true;
}

bool ScreenTouches::UpdateModelClick() {
    const Gesture& touch = mInput.Touch();
    if (touch.mCurrentType == eOperationType::ClickDown) {
        // A gesture can end without a release, so a flag left from the last one must not swallow
        // this tap.
        drag = false;
        // With no hits at all this is false, so a press on empty screen may still become a tap on
        // a model.
        isClickUI = !std::ranges::all_of(
            TouchHits::OfUI(touch.tempPos[0], ModelRay, GAMELAYER::UI),
            [](const RayHit& hit) { return IsIgnored(hit) || hit.collider->GetNode().Get<UIDragRotate>(); });
    }
    if (touch.mCurrentType == eOperationType::Drag && touch.HasMoved()) {
        drag = true;
        // Sent again in each drag frame in which the finger is away from its starting point, with
        // -1 in place of an object.
        LuaCall::Do(LuaFunc::OnModelClick, 1, -1, -1, 0);
    }
    // The exchange clears the flag while reading it; a release after a drag is no click.
    if (touch.mCurrentType == eOperationType::ClickUp && !std::exchange(drag, false)) ClickModel();
    return false;
}

void ScreenTouches::ClickModel() const {
    const Gesture& touch = mInput.Touch();
    if (isClickUI || touch.HeldFor() > LongestTap || !engine::WidgetCamera::MainCamera()) return;
    const auto findModel = [](const std::vector<RayHit>& hits) {
        const auto hit = std::ranges::find_if(hits, TouchHits::ObjectOf);
        return hit == hits.end() ? std::nullopt : std::optional(*hit);
    };
    // Models on the UIPlayer layer come first. Only if none is hit does the model camera look for
    // one on the Monster layer.
    auto hit = findModel(TouchHits::OfUI(touch.tempPos[0], ModelRay, GAMELAYER::UIPlayer));
    const auto models = ModelCamera::Instance ? ModelCamera::Instance->GetCamara() : nullptr;
    if (!hit && models)
        hit = findModel(
            engine::CastAll(models->ScreenToRay(touch.tempPos[0]), ModelRay, GAMELAYER::Mask(GAMELAYER::Monster)));
    if (hit) LuaCall::Do(LuaFunc::OnModelClick, 0, TouchHits::ObjectOf(*hit)->GetObjId(), 1, HeightOnModel(*hit));
}

bool ScreenTouches::UpdateMap() {
    const Gesture& touch = mInput.Touch();
    if (!WordMapLogic::Instance || !touch.HasMoved()) return false;
    // The first moved frame only stores its point, as there is nothing to compare with. From (100,
    // 50) to (110, 50) the next one passes on (10, 0).
    const auto last = std::exchange(lastMapPoint, touch.mPressMovePt);
    if (last && *last != touch.mPressMovePt) WordMapLogic::Instance->UpdateInputDirection(touch.mPressMovePt - *last);
    return false;
}

bool ScreenTouches::NewUpdateMainUIMap() {
    const Gesture& touch = mInput.Touch();
    if (!UIMainIsOpen) return false;
    if (touch.mCurrentType == eOperationType::ClickDown) {
        // Remembered for the whole drag: a press on a widget that has a parent and belongs to no
        // object keeps the picture still, wherever the finger goes afterwards.
        dragInUI = std::ranges::any_of(
            TouchHits::OfUI(touch.tempPos[0], WholeRay, GAMELAYER::UI),
            [](const RayHit& hit) { return hit.collider->GetNode().Parent() && !TouchHits::ObjectOf(hit); });
        return false;
    }
    const auto map = OnDrapMap::Instance;
    if (dragInUI || !map) return false;
    // The first step is measured from the press, later ones from the last point. The change runs
    // against the finger: from x 200 to x 215 it is -15.
    const glm::vec2 change = (mInput.isMainUIMove ? lastMove : touch.mPressBeginPt) - touch.mPressMovePt;
    map->OnDrapMapOperation(change.x, change.y);
    mInput.isMainUIMove = mInput.isMainUIMove || touch.HasMoved();
    lastMove = touch.mPressMovePt;
    return false;
}

bool ScreenTouches::CallClickCard() {
    const Gesture& touch = mInput.Touch();
    const auto root = UIRootLua::Instance;
    const auto camera = root ? root->GetUICamara() : nullptr;
    if (!camera) return false;
    const auto widgets =
        engine::CastAll(camera->ScreenToRay(touch.mPressBeginPt), ModelRay, GAMELAYER::Mask(GAMELAYER::UI));
    // Any widget without the ignoring component covers the cards. An empty list passes.
    if (!std::ranges::all_of(widgets, IsIgnored)) return false;
    for (const RayHit& hit : TouchHits::OfScene(touch.mPressBeginPt, WholeRay, GAMELAYER::Mask(GAMELAYER::Default))) {
        const auto card = hit.collider->GetNode().Get<NotifyCardClick>();
        if (!card) continue;
        card->NotifyOneCardClick();
        // Only the first card in the list of hits is told, even if several lie under the finger.
        break;
    }
    return false;
}

void ScreenTouches::ResetClickState() {
    dragInUI = false;
    // Without this the next drag would start with a jump from where the last one ended.
    lastMapPoint.reset();
}

}  // namespace client
