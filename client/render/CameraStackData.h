#pragma once

#include <cstdint>
#include <memory>

#include "engine/render/ForwardRenderer.h"
#include "engine/render/Material.h"
#include "engine/render/Volume.h"

namespace client {

/// How the picture behind a window is blurred.
class DualBoxBlurData : public engine::DataRecord {
public:
    /// How often the picture is made smaller, 1 to 16.
    int iterator = 4;
    /// In pixels of the whole picture.
    float blurRadius = 5;
    /// How much smaller the first copy is, 1 or more.
    float RTDownScaling = 4;
    std::shared_ptr<engine::Material> dualBlurMaterial;

private:
    BOOST_DESCRIBE_CLASS(DualBoxBlurData, (DataRecord), (iterator, blurRadius, RTDownScaling, dualBlurMaterial), (), ())
};

/// The settings of the camera stack: "Camera/CameraStackData.asset".
class CameraStackData : public engine::DataRecord {
public:
    std::shared_ptr<engine::VolumeProfile> memoryProfile;
    /// The light of the models in windows.
    std::shared_ptr<engine::VolumeProfile> uiLightProfile;
    std::shared_ptr<engine::ForwardRendererConfig> rendererData;
    std::shared_ptr<DualBoxBlurData> boxBlurData;
    /// The layer of the volumes for the overlay camera.
    int overlayVolumeLayer = 0;
    std::uint32_t cameraVolumeLayerMask = 0;
    std::uint32_t overlayVolumeLayerMask = 0;
    /// Renderers that distort what lies behind them.
    std::uint32_t distortRenderLayerMask = 0;

    bool IsComplete() const { return memoryProfile && rendererData && boxBlurData && boxBlurData->dualBlurMaterial; }

private:
    BOOST_DESCRIBE_CLASS(CameraStackData, (DataRecord),
                         (memoryProfile, uiLightProfile, rendererData, boxBlurData, overlayVolumeLayer,
                          cameraVolumeLayerMask, overlayVolumeLayerMask, distortRenderLayerMask),
                         (), ())
};

}  // namespace client
