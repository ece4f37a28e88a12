#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/base/Signal.h"
#include "engine/object/Component.h"
#include "engine/render/Renderer.h"
#include "engine/render/Shader.h"

namespace engine {
class RenderTexture;
}

namespace client {

enum class ResolutionMulltiplier { Full, Half, Third, Quarter };
BOOST_DESCRIBE_ENUM(ResolutionMulltiplier, Full, Half, Third, Quarter)

struct PlanarReflectionSettings {
    /// Size of the mirrored picture, compared with the viewer's.
    ResolutionMulltiplier m_ResolutionMultiplier = ResolutionMulltiplier::Half;
    float m_ClipPlaneOffset = 0.07f;
    /// Layers of what never moves, of what is mirrored, and of what is only seen in the mirror: viewers lose these.
    std::uint32_t m_StaticLayers = 0xFFFFFFFF;
    std::uint32_t m_ReflectLayers = 0;
    std::uint32_t m_BackGroundLayers = 0xFFFFFFFF;
    glm::vec3 m_Normal{0, 1, 0};
    /// The middle from which the background was taken, and the room that it shows, from the surface.
    glm::vec3 m_Center{0};
    glm::vec3 m_Offset{0};
    glm::vec3 m_Size{10, 20, 10};
    /// Distances from the surface between which some renderers fade in the mirror.
    float m_FadeOutStart = 0;
    float m_FadeOutEnd = 10;
    float m_BackGroundRoughness = 0.075f;
    /// Content has it, but no reflection shows shadows.
    bool m_Shadows = false;

    BOOST_DESCRIBE_CLASS(PlanarReflectionSettings, (),
                         (m_ResolutionMultiplier, m_ClipPlaneOffset, m_StaticLayers, m_ReflectLayers,
                          m_BackGroundLayers, m_Normal, m_Center, m_Offset, m_Size, m_FadeOutStart, m_FadeOutEnd,
                          m_BackGroundRoughness, m_Shadows),
                         (), ())
};

/// Makes a flat surface, such as water, mirror the scene: draws it turned over before each camera, and gives the
/// picture to the surface's material as `_PlanarReflectionTexture`, which lies on the screen as the surface does.
/// Players with less quality see another material.
class PlanarReflect : public engine::Component {
public:
    /// Emitted right before a reflection is drawn, with its camera.
    static inline engine::Signal<engine::Camera&> BeginPlanarReflections;

    PlanarReflectionSettings m_settings;
    std::shared_ptr<engine::Material> LowQualityMat;
    /// Without it there is no reflection.
    std::shared_ptr<engine::Shader> CubeMapReflectShader;
    /// Stands behind everything in the mirror, on a cube of its own.
    std::shared_ptr<engine::Texture> BackGround;
    /// Along the normal.
    float planeOffset = 0;
    std::vector<engine::Ref<engine::MeshRenderer>> dynamicFadeOffObjects;
    glm::vec3 cubeBoundsCenter{0};
    glm::vec3 cubeBoundsSize{1};
    glm::quat cubeRotate{1, 0, 0, 0};

    /// Makes the picture anew; called after a change of the settings or of the size of the screen.
    void UpdateReflectionTexture() { isDirty = true; }
    void UpdateSharedMaterial();
    glm::ivec2 ReflectionResolution(const engine::Camera& camera, float scale) const;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    static bool IsWanted();
    float GetScaleValue() const;
    void AddBackGround();
    void UpdateBackGround();
    void ExecutePlanarReflections(engine::Camera& camera);
    bool IsSeenBy(const engine::Camera& camera) const;
    /// False when this camera can see no reflection.
    bool UpdateReflectionCamera(const engine::Camera& camera);
    void SetRendererToMirror(const engine::Plane& plane);
    void ReSetRendererToMirror();
    void ReleaseTexture();

    engine::Ref<engine::MeshRenderer> render, cubeRender;
    engine::Ref<engine::Camera> reflectionCamera;
    std::shared_ptr<engine::RenderTexture> reflectionTexture;
    std::shared_ptr<engine::Material> planarMat, cubeMat;
    bool isDirty = false;
    bool enableReflection = false;

    BOOST_DESCRIBE_CLASS(PlanarReflect, (Component),
                         (m_settings, LowQualityMat, CubeMapReflectShader, BackGround, planeOffset,
                          dynamicFadeOffObjects, cubeBoundsCenter, cubeBoundsSize, cubeRotate, UpdateReflectionTexture),
                         (), ())
};

}  // namespace client
