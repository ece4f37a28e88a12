#pragma once

#include <array>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/math/Types.h"
#include "engine/object/Node.h"
#include "engine/render/CameraPipelineData.h"
#include "engine/run/Routine.h"

namespace engine {
class Camera;
}

namespace client {

class CameraShake;

/// A scene camera, by the name under which it was registered.
struct CameraData {
    std::string mName;
    engine::Ref<engine::Camera> mCamera;
    /// Runs once, when the present move ends.
    std::function<void()> onCurCameraMoveOverBack;
};

/// Knows the cameras of scenes, fights and cut-scenes by name. One at most is the current one: it draws the scene, and
/// the UI camera draws over it. A request that cannot be met gives one warning and a default.
class CameraManager : public engine::Component {
public:
    static constexpr engine::LatePlace LateOrder = engine::LatePlace::CameraStack;
    static inline engine::Ref<CameraManager> Instance;

    // Written by those who own them.

    static inline engine::Ref<engine::Camera> UICamera;
    /// The name under which the present fight or cut-scene has its camera.
    static inline std::string FightCameraName, TimelineCameraName;

    // Registration.

    /// Registers a camera, and opens or closes it as `defaultState` says. A living camera that has the name already
    /// keeps it, and is opened or closed in place of the new one.
    void AddCamera(const std::string& vName, engine::Ref<engine::Camera> vCamera, bool defaultState);
    void RemoveCamera(const std::string& vName);
    /// Makes it the current one; the last one is switched off.
    void OpenCamera(const std::string& vName);
    /// Makes it the current one too, but leaves the last one and the UI camera as they are.
    void OpenCameraOperation(const std::string& vName);
    void CloseCameraByName(const std::string& vName);
    void CloseCurCamera(bool setUICameraBase);
    void SetUICameraRenderType(engine::CameraType type);
    /// Clears the camera stacks of all registered cameras, so that nothing draws over them.
    void OnCloseUICamera();

    // The current camera, if it has the name that the caller expects.

    /// Without a duration, sets the local position at once. Otherwise moves to that place in the world, and calls back
    /// on arrival unless another move comes before.
    void SetCurCameraPosition(glm::vec3 position, const std::string& vCameraName, float duration = 0,
                              std::function<void()> callback = {});
    void SetCurCameraLocalRotation(glm::quat rotation, const std::string& vCameraName);
    void SetCurCameraRotate(glm::quat rotation, const std::string& vCameraName);
    /// Sets the angles in the world, in degrees. With a duration, it turns the shortest way round.
    void SetCurCameraEulerAngles(glm::vec3 angles, const std::string& vCameraName, float duration = 0);
    void SetCurCameraFOV(float fov, const std::string& vCameraName);

    // The current camera, whatever its name.

    engine::Ref<engine::Camera> GetCurCamera() const;
    bool HasCurCamera() const { return Current() != nullptr; }
    bool CheckCameraIsTrue(const std::string& vCameraName) const;
    glm::vec3 GetCurCameraPosition() const;
    glm::vec3 GetCurCameraWorldPosition() const;
    glm::quat GetCurCameraRotate() const;
    glm::vec3 GetCurCameraEulerAngles() const;
    glm::vec3 GetCurCameraRight() const;
    glm::vec3 GetCurCameraUp() const;
    glm::vec3 GetCurCameraForward() const;
    float GetCurCameraFOV() const;
    bool GetCurCameraActiveState() const;
    bool GetCurCameraEnableState() const;
    glm::vec3 CurCameraScreenToWorldPoint(glm::vec3 point) const;
    glm::vec3 CurCameraWorld2ScreenPoint(glm::vec3 point) const;
    glm::vec3 CurCameraWorld2ViewportPoint(glm::vec3 point) const;
    /// Without a camera its direction is zero.
    engine::Ray CurCameraScreenPoint2Ray(glm::vec3 point) const;
    /// Whether a point falls into the picture, also from behind.
    bool CheckCurCameraLook(glm::vec3 point) const;
    std::optional<std::array<engine::Plane, 6>> CurCameraCalculateFrustumPlanes() const;
    engine::Ref<CameraShake> GetCurCameraShakeComponent() const;
    template <class T>
    engine::Ref<T> GetCurCameraComponent() const {
        const engine::Node* node = CurrentNode("GetCurCameraComponent --- mCurCameraData  == null");
        return node ? node->Get<T>() : nullptr;
    }
    template <class T>
    engine::Ref<T> GetCurCameraComponentInChildren() const {
        const engine::Node* node = CurrentNode("GetCurCameraComponentInChildren --- mCurCameraData  == null");
        return node ? node->GetBelow<T>() : nullptr;
    }

    // Any registered camera, in its parent.

    glm::vec3 GetCameraPosition(const std::string& vName);
    void SetCameraPostion(const std::string& vName, glm::vec3 position);

protected:
    void OnCreate() override;
    /// Puts the UI camera over the current one, or lets it draw by itself.
    void OnLate() override;

private:
    /// Null while there is none, or when it was destroyed.
    engine::Camera* Current() const;
    /// Like Current(), with a warning when there is none.
    engine::Camera* Current(std::string_view warning) const;
    engine::Node* CurrentNode(std::string_view warning) const;
    /// The camera that a setter works on. Null, after one of the warnings, unless it is the current one.
    engine::Camera* Expected(const std::string& vCameraName, std::string_view missing, std::string_view other) const;
    /// Null, after a warning that begins with `operation`, when no such camera lives.
    CameraData* Find(const std::string& vName, const std::string& operation);
    static void CameraStateOperation(const CameraData* vCameraData, bool state);

    std::unordered_map<std::string, CameraData> AllCameras;
    /// Points into the registry; null for none.
    CameraData* mCurCameraData = nullptr;
    engine::RoutineHandle curCameraTweener;

    BOOST_DESCRIBE_CLASS(CameraManager, (Component), (), (), ())
};

}  // namespace client
