#pragma once

#include <memory>

#include "engine/object/Component.h"

namespace engine {
class RenderTexture;
class Volume;
}  // namespace engine

namespace client {

/// Keeps one frame of a camera: its picture, before and after the post effects, and what the effects were.
class CaptureBase : public engine::Component {
protected:
    /// Copies the next frame of the camera.
    void StartCapture(engine::Ref<engine::Camera> camera);
    void EndCapture();
    /// Called at the end of the frame: logs an error when the camera was destroyed before it was drawn.
    void CheckCapture() const;
    void OnDisable() override { EndCapture(); }

    /// The picture before the post effects.
    const std::shared_ptr<engine::RenderTexture>& CaptureTexture() const { return mTexture; }
    /// The picture after the post effects.
    const std::shared_ptr<engine::RenderTexture>& FinishedTexture() const { return mFinished; }
    /// Gives the present picture the look of that frame, by its weight.
    engine::Ref<engine::Volume> FrozenLook() const { return mLook; }

private:
    void FreezeLook();
    void StopListening();

    engine::Ref<engine::Camera> mCamera;
    std::shared_ptr<engine::RenderTexture> mTexture, mFinished;
    engine::Ref<engine::Volume> mLook;
    bool mIsDone = true;

    BOOST_DESCRIBE_CLASS(CaptureBase, (Component), (), (), ())
};

}  // namespace client
