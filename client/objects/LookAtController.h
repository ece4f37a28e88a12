#pragma once

#include <string>

#include "engine/animate/Animator.h"
#include "engine/run/Routine.h"

namespace client {

/// Lets a character in a window look at whoever looks at it, and blink. Whoever shows it calls the two steps once a
/// frame.
class LookAtController : public engine::LookAtComponent {
public:
    engine::Ref<engine::Animator> animator;
    engine::Ref<engine::Node> cameraTrans, headTrans, chestTrans;
    /// Whether it looks at all.
    bool IKON = false;
    float weightEye = 0, weightHead = 0, weightBody = 0;
    /// Progress of the look from 0 to 1, and its speed in a second.
    float smootherHead = 0, smootherEye = 0;
    float speedHead = 2, speedEye = 4;
    /// How much the chest must face the camera.
    float limit = 0.5f;
    /// Seconds since the last blink, and until the next one; -1 while that is open.
    float time = 0, blinktime = -1;

    /// The first node, from this one down, whose name contains `name`.
    static engine::Ref<engine::Node> FindTransInChild(engine::Node& root, std::string_view name);
    void GetCurCam(engine::Ref<engine::Node> camera) { cameraTrans = camera; }
    void CalculateLookat();
    void CalculateBlink();
    /// The viseme that shows, by the end of its clip's name.
    std::string GetClipName() const;

    void OnAnimatorIK(int layer) override;

protected:
    void OnStart() override;

private:
    /// False while the eyes are closed.
    bool Blink();
    engine::Routine OpenEyes();

    BOOST_DESCRIBE_CLASS(LookAtController, (LookAtComponent),
                         (IKON, speedHead, speedEye, limit, CalculateLookat, CalculateBlink), (), ())
};

/// Holds the LookAtController of a scene.
class LookAtLogic : public engine::Component {
public:
    static inline engine::Ref<LookAtLogic> Instance;
    engine::Ref<LookAtController> lookatac;

protected:
    void OnCreate() override { Instance = this; }

private:
    BOOST_DESCRIBE_CLASS(LookAtLogic, (Component), (lookatac), (), ())
};

}  // namespace client
