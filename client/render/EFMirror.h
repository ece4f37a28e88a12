#pragma once

#include <cstdint>
#include <map>
#include <memory>

#include "engine/object/Component.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"

namespace client {

/// The author's settings of a mirror.
class MirrorSettings : public engine::Component {
public:
    /// Nothing: as the viewing camera does.
    engine::Camera::Clear ClearFlag = engine::Camera::Clear::Nothing;
    bool m_DisablePixelLights = true;
    /// The edge of the picture, in pixels.
    int m_TextureSize = 256;
    float m_ClipPlaneOffset = 0.07f;
    /// Flat like a floor; otherwise it always faces the camera.
    bool m_IsFlatMirror = true;
    std::uint32_t m_ReflectLayers = 0xFFFFFFFF;

private:
    BOOST_DESCRIBE_CLASS(MirrorSettings, (Component),
                         (ClearFlag, m_DisablePixelLights, m_TextureSize, m_ClipPlaneOffset, m_IsFlatMirror,
                          m_ReflectLayers),
                         (), ())
};

/// Makes the renderer beside it a mirror: each camera that is about to draw it first draws the scene as the mirror
/// shows it, for the material's `_ReflectionTex`. Mirrors in mirrors keep their last picture.
class EFMirror : public MirrorSettings {
protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnWillRender(engine::Camera& camera) override;

private:
    void DrawMirrored(const engine::Camera& viewer);
    engine::Camera& CreateMirrorObjects(const engine::Camera& viewer);
    void UpdateCameraModes(const engine::Camera& viewer, engine::Camera& reflection) const;

    static inline bool s_InsideRendering = false;

    engine::Ref<engine::Renderer> render;
    std::map<engine::Ref<const engine::Camera>, engine::Ref<engine::Camera>> m_ReflectionCameras;
    std::shared_ptr<engine::RenderTexture> m_ReflectionTexture;

    BOOST_DESCRIBE_CLASS(EFMirror, (MirrorSettings), (), (), ())
};

}  // namespace client
