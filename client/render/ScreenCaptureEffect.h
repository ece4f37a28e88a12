#pragma once

#include <functional>

#include "client/render/CaptureBase.h"
#include "engine/math/Curve.h"
#include "engine/render/Material.h"
#include "engine/run/Routine.h"

namespace client {

/// The way from one picture to another: a frame is kept and shown over everything, until it is let go and its material
/// dissolves it. The material finds the frame as `_ScreenTex`, and how far it has gone as `_Progress`.
class ScreenCaptureEffect : public CaptureBase {
public:
    /// There is one at a time: a new one takes the one before away.
    static inline engine::Ref<ScreenCaptureEffect> instance;

    using Callback = std::function<void()>;
    /// Ends what runs and captures a frame. `captured` is called at the end of that frame.
    void StartEffect(engine::Ref<engine::Camera> camera, Callback captured);
    /// Dissolves the picture, then calls `over`. Does nothing, not even call, before the picture is there.
    void Play(Callback over);
    void StopEffect() { EndEffect(); }
    void OnDestroySelf();

    std::shared_ptr<engine::Material> material;
    /// Seconds.
    float duration = 1;
    /// Progress over the part of the time that has passed; the effect ends at 1.
    engine::Curve curve;
    /// Keeps an asset loaded for as long as this lives.
    std::shared_ptr<void> source;

protected:
    void OnCreate() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    enum class State { Idle, CaptureEnd, Ready, Play };
    engine::Routine WaitForPicture();
    void ShowPicture();
    void EndEffect();

    State mState = State::Idle;
    /// A copy of the material for this run only.
    std::shared_ptr<engine::Material> mShown;
    float mProgress = 0, mTime = 0;
    Callback mCaptured, mOver;
    engine::RoutineHandle mWaiting;

    BOOST_DESCRIBE_CLASS(ScreenCaptureEffect, (CaptureBase), (material, duration, curve), (), ())
};

}  // namespace client
