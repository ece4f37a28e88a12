/*
 * Casts rays from a point of the screen and returns the colliders they meet: widgets through the
 * widget camera, scene objects through the current camera of CameraManager. Without that camera
 * the result is empty, so a touch then counts as hitting nothing.
 */
#include "client/input/TouchHits.h"

#include <algorithm>

#include "client/camera/CameraManager.h"
#include "client/core/GameLayer.h"
#include "client/objects/ObjManagerEx.h"
#include "engine/object/Node.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/widget/WidgetCamera.h"

namespace client::TouchHits {

bool IsTouchInUI(glm::vec2 point) {
    // A hit alone is not enough: its point must also pass IsVisible for the collider's node before
    // the touch counts as one on a widget.
    return std::ranges::any_of(OfUI(point, WidgetRay, GAMELAYER::UI), [](const engine::RayHit& hit) {
        return engine::WidgetCamera::IsVisible(hit.point, hit.collider->GetNode());
    });
}

std::vector<engine::RayHit> OfUI(glm::vec2 point, float length, std::string_view layer) {
    const auto camera = engine::WidgetCamera::MainCamera();
    if (!camera) return {};
    return engine::CastAll(camera->ScreenToRay(point), length, GAMELAYER::Mask(layer));
}

std::vector<engine::RayHit> OfScene(glm::vec2 point, float length, std::uint32_t layers) {
    const auto cameras = CameraManager::Instance;
    if (!cameras || !cameras->HasCurCamera()) return {};
    return engine::CastAll(cameras->CurCameraScreenPoint2Ray(glm::vec3(point, 0)), length, layers);
}

std::optional<engine::RayHit> FirstOfScene(glm::vec2 point, float length, std::uint32_t layers) {
    const auto cameras = CameraManager::Instance;
    if (!cameras || !cameras->HasCurCamera()) return std::nullopt;
    return engine::Cast(cameras->CurCameraScreenPoint2Ray(glm::vec3(point, 0)), length, layers);
}

ObjBaseEx* ObjectOf(const engine::RayHit& hit) {
    // The lookup is given the direct parent of the collider's node, not the node itself.
    return ObjManagerEx::Instance().GetObj(hit.collider->GetNode().Parent());
}

}  // namespace client::TouchHits
