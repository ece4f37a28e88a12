#include "client/input/PinchCamera.h"

#include <algorithm>
#include <cmath>

#include "client/camera/CameraManager.h"
#include "client/core/Game.h"
#include "client/core/TarvoSceneManager.h"
#include "client/input/InputManagerEx.h"
#include "client/net/NetManager.h"
#include "client/scenes/SceneSets.h"
#include "engine/math/Space.h"
#include "engine/run/Clock.h"

namespace client {
namespace {

constexpr std::int32_t MainScene = 2;
/// The seconds of the way between the two places.
constexpr float MoveTime = 1;

// The camera of the main scene moves between two places, and looks in one of two directions.
constexpr glm::vec3 Far(38.48f, 1.355f, 29.81f), Near(36.67f, 1.53f, 28.72f);
constexpr float Pitch = 4.1f;
constexpr struct {
    /// Where the camera looks before. From any other direction nothing moves it.
    float yaw;
    float movingYaw;
} Directions[] = {{226.84f, -133.16f}, {209.03f, -133.16f}, {251, -109}, {240, -109}};

/// The path of the scene that shows; empty while there is none.
std::string ShownScene() {
    const auto sets = SceneSets::Instance;
    return sets && sets->GetNowShow() ? sets->GetNowShow()->ScenPath : "";
}

}  // namespace

void PinchCamera::BeginFrame() {
    if (mMultiTouch >= 0) --mMultiTouch;
}

bool PinchCamera::UpdateCameraZoomAtUI() {
    const float now = glm::distance(mInput.Touch().tempPos[0], mInput.Touch().tempPos[1]);
    // The first frame measures, the next one acts.
    if (!mInput.IsShouldMoveInKnightList || mMultiTouch < 0) {
        mInput.mMultiDistance = now;
        mMultiTouch = 1;
        return true;
    }
    const auto game = Game::Instance;
    const auto cameras = CameraManager::Instance;
    const bool hasFigures = game && game->NpcRoot && game->NpcRoot->ChildCount() > 0;
    if (TarvoSceneManager::Instance().SceneId != MainScene || !hasFigures) return true;
    const float spread = now - std::exchange(mInput.mMultiDistance, now);
    // Fingers that rest, or leave, do not turn the camera back.
    if (spread == 0 || !cameras || !cameras->HasCurCamera() || !NetManager::Instance) return true;
    const float yaw = cameras->GetCurCameraEulerAngles().y;
    const auto* direction =
        std::ranges::find_if(Directions, [yaw](const auto& known) { return std::abs(known.yaw - yaw) < 0.01f; });
    if (direction == std::end(Directions)) return true;
    mPinch.Stop();
    // The connection outlives all screens.
    mPinch = NetManager::Instance->StartRoutineCall(MoveCamera(spread > 0, direction->movingYaw));
    return true;
}

engine::Routine PinchCamera::MoveCamera(bool isLookAt, float yaw) {
    const std::string scene = ShownScene();
    if (timeCout <= 0) timeCout = MoveTime;
    while (timeCout > 0) {
        const float step = engine::Time().delta;
        timeCout -= step;
        if (isLookAt ? weight < 1 : weight > 0) {
            weight = engine::Clamp01(weight + (isLookAt ? step : -step) / MoveTime);
            co_await engine::NextFrame();
        } else {
            timeCout = 0;
        }
        const auto cameras = CameraManager::Instance;
        const std::string shown = ShownScene();
        if (shown.empty() || !cameras) continue;
        if (shown != scene) {
            timeCout = 0;
            co_return;
        }
        cameras->SetCurCameraPosition(engine::Lerp(Far, Near, weight), scene);
        cameras->SetCurCameraEulerAngles({Pitch, yaw, 0}, scene);
    }
}

}  // namespace client
