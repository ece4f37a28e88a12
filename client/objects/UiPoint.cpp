/*
 * Carries a scene point through the scene camera's viewport into the UI camera's world, and on
 * request divides it by the UI root's scale.
 */
#include "client/objects/UiPoint.h"

#include "client/camera/CameraManager.h"
#include "client/ui/UIRootLua.h"
#include "engine/render/Camera.h"
#include "engine/widget/WidgetRoot.h"

namespace client {

glm::vec3 UiPointOver(glm::vec3 scenePoint) {
    if (!CameraManager::Instance || !UIRootLua::Instance) return glm::vec3(0);
    const glm::vec3 seen = CameraManager::Instance->CurCameraWorld2ViewportPoint(scenePoint);
    return UIRootLua::Instance->GetUICamara()->ViewportToWorld(seen);
}

glm::vec2 UiPointInUnits(glm::vec3 scenePoint) {
    const glm::vec2 point(UiPointOver(scenePoint));
    // Zero may mean that UIRootLua is absent, so it returns before Instance is used. Otherwise a
    // scale of 0.5 turns (1, 2) into (2, 4).
    return point == glm::vec2(0) ? point : point / glm::vec2(UIRootLua::Instance->UIRoot->GetNode().LocalScale());
}

}  // namespace client
