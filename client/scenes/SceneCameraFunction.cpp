#include "client/camera/CameraManager.h"
#include "client/lua/HostTable.h"
#include "client/lua/LuaCall.h"
#include "client/scenes/SceneSets.h"
#include "client/scenes/ScriptFunctions.h"
#include "engine/base/Log.h"
#include "engine/math/Space.h"

namespace client {
namespace {

/// The name of the shown scene's camera. Empty, after `line` if there is one, while no scene is shown.
std::optional<std::string> SceneCamera(const char* line = nullptr) {
    const auto sets = SceneSets::Instance;
    if (sets && sets->GetNowShow()) return sets->GetNowShow()->ScenPath;
    if (line) engine::LogError(line);
    return std::nullopt;
}

void SetCameraRotate(const HostCall& call, glm::vec3 angles, float duration) {
    const auto cameras = CameraManager::Instance;
    const auto name = cameras ? SceneCamera("SetCameraRotate  SceneNowShow is null") : std::nullopt;
    if (!name) return;
    if (call.Count() == 5) {
        // A wider picture is turned further, to show the same on the side.
        const float correction = (cameras->GetCurCameraFOV() - call.Read<float>(5)) * 0.4f;
        angles.y += angles.y < -100 ? -correction : correction;
    }
    cameras->SetCurCameraEulerAngles(angles, *name, call.Count() == 4 || call.Count() == 5 ? duration : 0);
}

void SetCameraPosition(const HostCall& call, glm::vec3 position) {
    const auto name = SceneCamera("SetCameraPosition    NowSceneShow Is Null");
    if (!name) return;
    if (call.Count() == 3) CameraManager::Instance->SetCurCameraPosition(position, *name);
    if (call.Count() == 4)
        CameraManager::Instance->SetCurCameraPosition(position, *name, call.Read<float>(4),
                                                      [] { LuaCall::Do(LuaFunc::SetUICameraOver); });
}

void SetCameraRotationAndfieldOfView(glm::vec3 angles, float duration, float fov) {
    const auto cameras = CameraManager::Instance;
    const auto name = cameras ? SceneCamera("SetCameraRotationAndfieldOfView  SceneNowShow is null") : std::nullopt;
    if (!name) return;
    cameras->SetCurCameraFOV(fov, *name);
    if (duration == 0)
        cameras->SetCurCameraRotate(engine::FromEuler(angles), *name);
    else
        cameras->SetCurCameraEulerAngles(angles, *name, duration);
}

}  // namespace

const HostTable SceneCameraFunction = {
    "CameraFunction",
    OnError::Raise,
    {
        // CameraFunction.SetCameraRotate(x, y, z, seconds, [fieldOfView]): in degrees; with a field of view, y is made
        // for that one and fitted to the present one
        {"SetCameraRotate",
         [](HostCall& call, float x, float y, float z, float seconds) {
             SetCameraRotate(call, {x, y, z}, seconds);
         }},
        // CameraFunction.SetCameraPosition(x, y, z, [seconds]): SetUICameraOver() is called at the end of a move
        {"SetCameraPosition",
         [](HostCall& call, float x, float y, float z) {
             SetCameraPosition(call, {x, y, z});
         }},
        // CameraFunction.SetCameraRotationAndfieldOfView(x, y, z, seconds, fieldOfView)
        {"SetCameraRotationAndfieldOfView",
         [](float x, float y, float z, float seconds, float fov) {
             SetCameraRotationAndfieldOfView({x, y, z}, seconds, fov);
         }},
        // CameraFunction.OpenCurSceneCamera(): that of the scene shows again, as after a cut-scene
        {"OpenCurSceneCamera",
         [] {
             if (const auto name = SceneCamera()) CameraManager::Instance->OpenCamera(*name);
         }},
    }};

}  // namespace client
