#pragma once

#include <vector>

#include "engine/cinema/CameraBlend.h"
#include "engine/cinema/ViewSource.h"
#include "engine/object/Component.h"

namespace engine {

class CameraShaker;

/// Lets the real camera on the same node show virtual ones: of those on the layers that the camera sees, the one that
/// was switched on last. While there is none, or the brain is disabled, the camera is left alone.
class CameraBrain : public Component {
public:
    static constexpr LatePlace LateOrder = LatePlace::Cameras;

    CameraBlend defaultBlend;
    /// The first one that fits comes before the default.
    std::vector<CustomCameraBlend> customBlends;

    struct Shot {
        Ref<ViewSource> camera;
        float weight;
    };
    /// Written by cut-scenes: they show over what the brain has chosen, as far as their weights go.
    std::vector<Shot> shots;

    /// Shows a virtual camera that was just switched on, without waiting for the next late hook.
    void UpdateNow();
    /// The source that shows, or is being blended to.
    Ref<ViewSource> Shown() const { return mShown; }
    bool IsBlending() const;

protected:
    void OnEnable() override;
    void OnLate() override { UpdateNow(); }

private:
    void SwitchTo(Ref<ViewSource> source);
    void Write(const CameraView& view) const;

    Ref<Camera> mCamera;
    Ref<CameraShaker> mShaker;
    Ref<ViewSource> mShown;
    /// Kept for when the source is gone before the next one comes.
    std::string mShownName;
    /// The last picture, without shots and shakes.
    CameraView mView;
    /// A blend begins with the picture that was shown last, whatever has become of its camera.
    CameraView mFrom;
    CameraBlend mBlend;
    double mBlendStart = 0;

    BOOST_DESCRIBE_CLASS(CameraBrain, (Component), (defaultBlend, customBlends), (), ())
};

}  // namespace engine
