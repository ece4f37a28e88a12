#include <algorithm>
#include <array>

#include "client/camera/CameraManager.h"
#include "client/camera/ModelCamera.h"
#include "client/camera/ScriptFunctions.h"
#include "client/core/GameLayer.h"
#include "client/field/FightCellShadow.h"
#include "client/input/InputManagerEx.h"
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
#include "engine/run/Clock.h"
#include "engine/widget/WidgetCamera.h"

namespace client {
namespace {

using engine::RayHit;

constexpr float ModelRay = 1000, WholeRay = 10'000;
/// In seconds; who presses longer does not tap.
constexpr double LongestTap = 0.2;
/// These do something of their own while a cut-scene plays.
constexpr std::array CutSceneControls = {"SkipButton", "CancelBtn", "AutoBtn", "MainStoryLogMask", "LogBtn"};

bool IsIgnored(const RayHit& hit) {
    return hit.collider->GetNode().Get<IgnoreClickFightUI>() != nullptr;
}

/// 0 at the feet, 1 at the top.
float HeightOnModel(const RayHit& hit) {
    const engine::Bounds bounds = hit.collider->WorldBounds();
    const float height = bounds.Size().y;
    return height > 0 ? (hit.point.y - bounds.min.y) / height : 0;
}

}  // namespace

bool InputManagerEx::OnTimelineStateClick() {
    if (TimelineMgr::Instance->GiveNameIsOpen || !engine::WidgetCamera::MainCamera()) return false;
    const bool isOnControl = std::ranges::any_of(
        UiHits(mPressBeginPt, WidgetRay, GAMELAYER::UI),
        [](const RayHit& hit) { return std::ranges::count(CutSceneControls, hit.collider->GetNode().Name()) > 0; });
    if (isOnControl) return false;
    TimelineMgr::Instance->OnTimelineStatePlayerInput();
    return true;
}

bool InputManagerEx::UpdateModelClick() {
    if (mCurrentType == eOperationType::ClickDown) {
        clickTime = engine::Time().Real();
        drag = false;
        isClickUI = !std::ranges::all_of(UiHits(tempPos[0], ModelRay, GAMELAYER::UI), [](const RayHit& hit) {
            return IsIgnored(hit) || hit.collider->GetNode().Get<UIDragRotate>();
        });
    }
    if (mCurrentType == eOperationType::Drag && HasMoved()) {
        drag = true;
        LuaCall::Do(LuaFunc::OnModelClick, 1, -1, -1, 0);
    }
    if (mCurrentType == eOperationType::ClickUp && !std::exchange(drag, false)) ClickModel();
    return false;
}

void InputManagerEx::ClickModel() const {
    if (isClickUI || engine::Time().Real() - clickTime > LongestTap || !engine::WidgetCamera::MainCamera()) return;
    const auto findModel = [](const std::vector<RayHit>& hits) {
        const auto hit = std::ranges::find_if(hits, ObjectOf);
        return hit == hits.end() ? std::nullopt : std::optional(*hit);
    };
    auto hit = findModel(UiHits(tempPos[0], ModelRay, GAMELAYER::UIPlayer));
    const auto models = ModelCamera::Instance ? ModelCamera::Instance->GetCamara() : nullptr;
    if (!hit && models)
        hit =
            findModel(engine::CastAll(models->ScreenToRay(tempPos[0]), ModelRay, GAMELAYER::Mask(GAMELAYER::Monster)));
    if (hit) LuaCall::Do(LuaFunc::OnModelClick, 0, ObjectOf(*hit)->GetObjId(), 1, HeightOnModel(*hit));
}

bool InputManagerEx::UpdateMap() {
    if (!WordMapLogic::Instance || !HasMoved()) return false;
    const auto last = std::exchange(lastMapPoint, mPressMovePt);
    if (last && *last != mPressMovePt) WordMapLogic::Instance->UpdateInputDirection(mPressMovePt - *last);
    return false;
}

bool InputManagerEx::NewUpdateMainUIMap() {
    if (!UIMainIsOpen) return false;
    if (mCurrentType == eOperationType::ClickDown) {
        dragInUI = std::ranges::any_of(UiHits(tempPos[0], WholeRay, GAMELAYER::UI), [](const RayHit& hit) {
            return hit.collider->GetNode().Parent() && !ObjectOf(hit);
        });
        return false;
    }
    const auto map = OnDrapMap::Instance;
    if (dragInUI || !map) return false;
    const glm::vec2 change = (isMainUIMove ? lastMove : mPressBeginPt) - mPressMovePt;
    map->OnDrapMapOperation(change.x, change.y);
    isMainUIMove = isMainUIMove || HasMoved();
    lastMove = mPressMovePt;
    return false;
}

bool InputManagerEx::CallClickCard() {
    const auto root = UIRootLua::Instance;
    const auto camera = root ? root->GetUICamara() : nullptr;
    const auto cameras = CameraManager::Instance;
    if (!camera || !cameras || !cameras->HasCurCamera()) return false;
    const auto widgets = engine::CastAll(camera->ScreenToRay(mPressBeginPt), ModelRay, GAMELAYER::Mask(GAMELAYER::UI));
    if (!std::ranges::all_of(widgets, IsIgnored)) return false;
    const engine::Ray ray = cameras->CurCameraScreenPoint2Ray(glm::vec3(mPressBeginPt, 0));
    for (const RayHit& hit : engine::CastAll(ray, WholeRay, GAMELAYER::Mask(GAMELAYER::Default))) {
        const auto card = hit.collider->GetNode().Get<NotifyCardClick>();
        if (!card) continue;
        card->NotifyOneCardClick();
        break;
    }
    return false;
}

}  // namespace client
