#pragma once

#include <boost/describe/enum.hpp>
#include <functional>
#include <map>
#include <vector>

#include "engine/cinema/CameraShaker.h"
#include "engine/math/Curve.h"
#include "engine/run/Routine.h"

namespace client {

enum class ShakeType {
    CameraMatrix,  ///< bends the view, the camera stays
    LocalPosition  ///< moves, turns and zooms the camera
};
BOOST_DESCRIBE_ENUM(ShakeType, CameraMatrix, LocalPosition)

/// Shakes cameras in even waves; several shakes of one camera are averaged. The brain beside the camera applies them:
/// without one, a camera does not shake.
class CameraShake : public engine::CameraShaker {
public:
    struct Motion {
        /// Swings to both sides, else from rest to one side and back.
        bool vLoseState = false;
        /// Other than 0: the curve scales the strength, over the share of the time that has passed.
        int vRangeType = 0;
        engine::Curve vAnimationCurve{};
        float vAllTime = 0;
        ShakeType shakeType = ShakeType::CameraMatrix;
        int numberOfShakes = 0;
        glm::vec3 shakeAmount{0};
        /// In degrees.
        glm::vec3 rotationAmount{0};
        float fovAmount = 0;
        /// Multiplies all amounts.
        float distance = 0;
        float uiShakeModifier = 0;
    };

    /// The callback comes when the shake ends. Of several that OpenShake breaks off, only the last one of a camera
    /// calls back.
    void Shake(const Motion& motion, std::function<void()> callback = {});
    /// Whether a shake of the camera runs and may go on.
    bool OnGetCameraShakeState(engine::Ref<engine::Camera> camera) const {
        return OpenShake && m_States.contains(camera);
    }
    /// Whether one runs on any of its cameras.
    bool IsShaking() const { return !m_States.empty(); }

    void Displace(engine::Camera& camera) override;

    /// All enabled shakes that have cameras.
    static std::vector<engine::Ref<CameraShake>> GetComponents();

    /// Empty: the camera beside it, or else the current one of the scene.
    std::vector<engine::Ref<engine::Camera>> m_Cameras;
    /// False breaks off all running shakes, and is true again once they have ended.
    bool OpenShake = true;
    /// How far widgets shake with the camera, as x and y in pixels.
    engine::Rect m_ShakeRect;

protected:
    void OnEnable() override;
    void OnDestroy() override;

private:
    struct ShakeState {
        Motion motion;
        std::function<void()> callback;
        double start;
        /// Pixels by which widgets move for a unit of the shake.
        glm::vec2 uiScale;
        int endedShakes = 0;

        glm::vec3 position{0};
        glm::quat rotation{1, 0, 0, 0};
        glm::vec2 uiPosition{0};
        float fieldOfView = 0;

        /// False when it is over.
        bool Advance();
    };
    using StateList = std::vector<ShakeState>;

    engine::Routine Run();
    void Advance();
    static glm::quat GetAvgRotation(const StateList& states);

    /// The running shakes of each camera that has any.
    std::map<engine::Ref<engine::Camera>, StateList> m_States;
    engine::RoutineHandle mRun;

    BOOST_DESCRIBE_CLASS(CameraShake, (CameraShaker), (m_Cameras, OpenShake), (), ())
};

}  // namespace client
