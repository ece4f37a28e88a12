#pragma once

#include <boost/describe/enum.hpp>
#include <cstdint>
#include <glm/mat4x4.hpp>
#include <memory>
#include <vector>

#include "engine/math/Types.h"
#include "engine/object/Component.h"

namespace engine {

class ForwardRenderer;

enum class CameraType { Base, Overlay };
/// Full: at the size of the screen. Half: at the lower size. All: at the lower size too, but what follows the post
/// effects at that of the screen.
enum class CameraResolutionType { Default, Full, Half, All };
enum class Antialiasing { None, Fast, SubpixelMorphological };
BOOST_DESCRIBE_ENUM(CameraType, Base, Overlay)
BOOST_DESCRIBE_ENUM(CameraResolutionType, Default, Full, Half, All)
BOOST_DESCRIBE_ENUM(Antialiasing, None, Fast, SubpixelMorphological)

/// The shadow maps that a camera wants.
struct CustomShadowData {
    /// The map of the scene.
    bool draw = false;
    glm::mat4 viewMatrix{1};
    glm::mat4 projectionMatrix{1};
    glm::vec4 cascadeSplitDistance{0};
    glm::vec4 lightDirection{0};
    int shadowResolution = 1024;
    std::uint32_t shadowLayerMask = 0xFFFFFFFF;
    std::uint32_t renderinglayermask = 0xFFFFFFFF;
    /// The map of single objects.
    bool drawPerobj = false;
    bool softPerobjShadow = false;
    glm::mat4 perobjViewMatrix{1};
    glm::mat4 perobjProjectionMatrix{1};
    glm::vec4 perobjlightDirection{0};
    float perobjDephtBias = 0;
    float perobjNormalBias = 0;
    int perobjResolution = 2048;
    std::uint32_t perRenderinglayermask = 0xFFFFFFFF;
    bool customShadow = false;
};

/// The pipeline's settings of the camera on the same node. A camera without it counts as a base camera.
class CameraPipelineData : public Component {
public:
    CameraType cameraType = CameraType::Base;
    /// Overlay cameras that draw over this base camera, the first one first.
    std::vector<Ref<Camera>> cameraStack;
    std::uint32_t volumeLayerMask = 1;
    bool renderPostProcessing = false;
    Antialiasing antialiasing = Antialiasing::None;
    bool requiresDepthTexture = false;
    bool requiresColorTexture = false;
    bool renderShadows = true;
    bool dithering = false;

    /// Draws the camera instead of the usual one.
    std::shared_ptr<ForwardRenderer> m_OverrideRenderer;
    CustomShadowData m_CustomShadowData;
    CameraResolutionType m_ResolutionType = CameraResolutionType::Default;
    /// The lower size, in pixels; without effect while it is 0.
    int m_HalfWidth = 0;
    int m_HalfHeight = 0;
    float m_RenderScale = 1;
    int m_MsaaSamples = 1;
    bool m_ColorGrading = true;

    // Not supported: both only log that.
    void SetOverrideColor(Color color);
    void SetGrabTexture(bool grab);

private:
    BOOST_DESCRIBE_CLASS(CameraPipelineData, (Component),
                         (cameraType, cameraStack, volumeLayerMask, renderPostProcessing, antialiasing,
                          requiresDepthTexture, requiresColorTexture, renderShadows, dithering, m_ResolutionType,
                          m_HalfWidth, m_HalfHeight, m_RenderScale, m_MsaaSamples, m_ColorGrading),
                         (), ())
};

}  // namespace engine
