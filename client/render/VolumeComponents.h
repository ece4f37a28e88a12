#pragma once

#include <cstdint>

#include "engine/render/Volume.h"

namespace client {

using engine::Color;
using engine::EulerParameter;
using engine::VolumeComponent;
using engine::VolumeComponentOf;
using engine::VolumeParameter;

inline constexpr glm::vec3 DefaultlightDir{50, -30, 0};

/// The light of the characters, which is not that of the scene, and their shadow.
class RoleLight : public VolumeComponentOf<RoleLight> {
public:
    VolumeParameter<Color> LightColor{Color(), true};
    /// As seen by the camera.
    EulerParameter LightRotation{DefaultlightDir, true};
    VolumeParameter<Color> ShadowColor{Color{0, 0, 0, 1}, true};
    EulerParameter ShadowRotation{DefaultlightDir, true};
    VolumeParameter<std::uint32_t> ShadowLayerMask{0xFFFFFFFF};
    VolumeParameter<Color> AmbientColor{Color(), true};
    VolumeParameter<float> ShadowStart{-0.5f};
    VolumeParameter<float> Contrast{0};
    VolumeParameter<float> Bright{0};

private:
    BOOST_DESCRIBE_CLASS(RoleLight, (VolumeComponent),
                         (LightColor, LightRotation, ShadowColor, ShadowRotation, ShadowLayerMask, AmbientColor,
                          ShadowStart, Contrast, Bright),
                         (), ())
};

/// The light of the models in windows.
class UIRoleLight : public VolumeComponentOf<UIRoleLight> {
public:
    VolumeParameter<Color> LightColor{Color(), true};
    EulerParameter LightRotation{DefaultlightDir, true};
    VolumeParameter<Color> AmbientColor{Color(), true};

private:
    BOOST_DESCRIBE_CLASS(UIRoleLight, (VolumeComponent), (LightColor, LightRotation, AmbientColor), (), ())
};

/// The light that throws a character's shadow on itself.
class RoleSelfShadow : public VolumeComponentOf<RoleSelfShadow> {
public:
    EulerParameter ShadowRotation{glm::vec3(0), true};

private:
    BOOST_DESCRIBE_CLASS(RoleSelfShadow, (VolumeComponent), (ShadowRotation), (), ())
};

/// Is added to the ambient light of the scene.
class AmbientColor : public VolumeComponentOf<AmbientColor> {
public:
    VolumeParameter<Color> ambientLightColor{Color{0, 0, 0, 1}, true};

private:
    BOOST_DESCRIBE_CLASS(AmbientColor, (VolumeComponent), (ambientLightColor), (), ())
};

/// Haze that grows with the distance and lies low.
class Fog : public VolumeComponentOf<Fog> {
public:
    VolumeParameter<Color> fogDistanceColor{Color(), true};
    /// Near the ground.
    VolumeParameter<Color> fogAtmosphereColor{Color(), true};
    /// Towards the light.
    VolumeParameter<Color> fogSunColor{Color(), true};
    VolumeParameter<float> fogStartDistance{0, true};
    VolumeParameter<float> fogIntensity{0, true};
    VolumeParameter<float> fogHeightTop{0, true};
    VolumeParameter<float> fogHeightBottom{0, true};
    // On the sky it reaches up to the offset and thickens below by the scale.
    VolumeParameter<float> fogHeightSkyboxOffset{0, true};
    VolumeParameter<float> fogHeightSkyboxScale{0, true};
    VolumeParameter<float> DistanceFogAttenuation{1, true};

    /// Start, intensity, and two numbers a and b: height * a + b is 1 at the bottom and 0 at the top. Without a height
    /// these are 0.
    glm::vec4 GetFogParam() const;

private:
    BOOST_DESCRIBE_CLASS(Fog, (VolumeComponent),
                         (fogDistanceColor, fogAtmosphereColor, fogSunColor, fogStartDistance, fogIntensity,
                          fogHeightTop, fogHeightBottom, fogHeightSkyboxOffset, fogHeightSkyboxScale,
                          DistanceFogAttenuation),
                         (), ())
};

/// How much brighter the scene is.
class SceneExposure : public VolumeComponentOf<SceneExposure> {
public:
    VolumeParameter<float> exposure{0, true};

private:
    BOOST_DESCRIBE_CLASS(SceneExposure, (VolumeComponent), (exposure), (), ())
};

}  // namespace client
