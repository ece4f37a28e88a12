#pragma once

#include <cstdint>
#include <string_view>

#include "engine/base/Signal.h"
#include "engine/math/Types.h"
#include "engine/object/Component.h"

namespace engine {
class Camera;
class Volume;
}  // namespace engine

namespace client {

/// The camera of fights. It stands in the place of the scene's camera while a fight is open, and goes through the
/// phases that the scripts announce. Where the player may swing it is RoundFightCamera_N's business, and what frames
/// single shots are the cameras of VirCamManager, which begin where this one stands.
class RoundFightCamera : public engine::Component {
public:
    static inline engine::Ref<RoundFightCamera> Intance;
    /// Its name in CameraManager.
    static constexpr const char* mCameraManagerName = "RoundFightCamera";
    /// Emitted when the fight is over, or when its scene makes way.
    static inline engine::Signal<> onClose;

    /// The fight is arranged around it.
    engine::Ref<engine::Node> objTarget;
    engine::Ref<engine::Camera> mainCamera;
    /// Has the tone mapping that skills switch on.
    engine::Ref<engine::Volume> volume;
    float Distance = 25;
    /// Vertical, in degrees; see SetFov.
    float Fov = 50;

    static void Open();
    static void Close();
    /// Whether its node is switched on.
    static bool IsActive();
    /// `ready` is the phase: 0 before the fight, 1 its start, 2 orders, 3 won, 4 ready again, 5 at a place of its own.
    static void InitCameraParam(bool autoCamera, int ready, glm::vec3 targetPos, glm::vec3 camloc, glm::vec3 camrot);
    /// Moves the view of the fight: see VirCamManager::InitFightLastCameraParam.
    static void InitLastCameraParam(glm::vec3 camloc, glm::vec3 camrot, int fov);
    static void ResetFov();
    static void SetNoDragState(bool state);
    /// Selects a key pose of the author: 0 or 2.
    static void SetCameraFixPos(int index);

    /// Sets the field of view, also that of the default virtual camera.
    void SetFov(float value);
    /// Back to where the phase began, or where the player left it.
    void Reset();
    /// Makes the present pose the one that the camera returns to.
    void ChangeDefaultCamera();

    /// "Open" or "Close" fades the tone mapping in or out. It stays until as many have closed as have opened it.
    void OnSetVolumeMode(std::string_view type, float sumTime);
    void OnClearAcesOperation();
    float ACSEWeight() const;

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    enum class Phase { Before, Start, Orders, Won, ReadyAgain, OwnPlace };

    void InitPhase(Phase phase, glm::vec3 camloc, glm::vec3 camrot);
    void CaptureStartPose();
    void CloseFight();
    void SavePlace() const;
    void InitVolume();
    void SetWeight(float weight);

    float _Distance = 0;
    bool autoCamera = false;
    /// The pose that Reset returns to: a local position, and angles in the world.
    glm::vec3 startPosition{0}, startRotation{0};
    /// There is a start pose.
    bool bInit = false;

    float VolumeChangeConstTime = 0.1f;
    /// The rest of the fade: above 0 while fading in, below while fading out.
    float VolumeChangeTime = 0;
    float VolumeChangeConstWeight = 1;
    /// How many skills hold the tone mapping open.
    std::int32_t currentACESOpenAction = 0;

    BOOST_DESCRIBE_CLASS(RoundFightCamera, (Component), (objTarget, mainCamera, volume, Distance, Fov), (),
                         (VolumeChangeConstTime, VolumeChangeConstWeight))
};

}  // namespace client
