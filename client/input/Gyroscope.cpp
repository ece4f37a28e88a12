/*
 * Moves the map picture by the device's rotation rate in each frame while the main window is open,
 * through one component made on demand. Open starts the sensor and stores the current camera
 * angles as a base, to which SetCameraAngles adds the offset in eulerAgnles.
 */
#include "client/input/Gyroscope.h"

#include "client/camera/CameraManager.h"
#include "client/camera/ScriptFunctions.h"
#include "client/core/Game.h"
#include "client/core/GameSetting.h"
#include "client/input/InputManagerEx.h"
#include "client/lists/OnDrapMap.h"
#include "client/scenes/SceneSets.h"
#include "engine/input/Input.h"
#include "engine/object/Node.h"

namespace client {
namespace {

engine::Ref<Gyroscope> instance;
/// Seconds between two readings of the device.
constexpr float Interval = 0.1f;

}  // namespace

Gyroscope& Gyroscope::Instance() {
    if (!instance) {
        const auto node = engine::NewNode("Gyroscope");
        if (Game::Instance) node->SetParent(Game::Instance->GetNode());
        instance = node->Add<Gyroscope>();
    }
    return *instance;
}

bool Gyroscope::IsOpenGyroscope() {
    return engine::Input::Current().Gyroscope();
}

void Gyroscope::Open([[maybe_unused]] int nType) {
    engine::Input::Current().SetGyroscope(true);
    engine::Input::Current().SetGyroscopeInterval(Interval);
    SetBaseEulerAgnles();
}

void Gyroscope::Close() {
    engine::Input::Current().SetGyroscope(false);
}

void Gyroscope::SetBaseEulerAgnles() {
    const auto cameras = CameraManager::Instance;
    // Without a current camera the former base stays as it is.
    if (cameras && cameras->HasCurCamera()) baseEulerAgnles = cameras->GetCurCameraEulerAngles();
}

void Gyroscope::SetCameraAngles() const {
    const auto cameras = CameraManager::Instance;
    const auto sets = SceneSets::Instance;
    if (cameras && sets && sets->GetNowShow())
        cameras->SetCurCameraEulerAngles(baseEulerAgnles + eulerAgnles, sets->GetNowShow()->ScenPath);
}

void Gyroscope::OnFrame() {
    const auto settings = GameSetting::Instance;
    const auto touches = InputManagerEx::Instance;
    const auto map = OnDrapMap::Instance;
    if (!IsOpenGyroscope() || !UIMainIsOpen || !map || !settings || !settings->IsGyroscopeOpen()) return;
    // A finger that already drags the picture wins, so the two sources never add up.
    if (touches && touches->isMainUIMove) return;
    const glm::vec3 rate = engine::Input::Current().RotationRate();
    // The axes cross: a turn about y shifts the picture sideways, one about x shifts it up or
    // down. At the default speed a rate of 0.5 about y gives 0.5 * 30 = 15.
    map->OnDrapMapOperation(rate.y * xSpeed, rate.x * ySpeed);
}

}  // namespace client
