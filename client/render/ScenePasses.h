#pragma once

#include <memory>

#include "engine/render/ForwardRenderer.h"

namespace engine {
class Material;
}

namespace client {

/// Tells the shaders what the volumes say to this camera: fog, exposure, and the light of the characters, which moves
/// with the camera.
class PreScenePass : public engine::RenderPass {
public:
    PreScenePass();
    void Execute(engine::RenderContext& context, engine::RenderingData& data) override;

    /// The projection for shaders, as `_RoleOrthoParams`.
    static glm::vec4 OrthoParams(const engine::Camera& camera);
};

/// Draws the renderers of the scene that stand on some layers.
class DrawLayersForwardPass : public engine::RenderPass {
public:
    DrawLayersForwardPass(std::string name, bool isOpaque, int event, std::uint32_t layers,
                          const engine::StencilState& stencil);
    void Execute(engine::RenderContext& context, engine::RenderingData& data) override;

private:
    bool mIsOpaque;
    engine::DrawFilter mFilter;
    engine::StencilState mStencil;
};

/// Draws the sky over what stands so far; it may let the scene through.
class DrawOverlaySkyboxPass : public engine::RenderPass {
public:
    DrawOverlaySkyboxPass();
    void Execute(engine::RenderContext& context, engine::RenderingData& data) override;
};

/// Draws one material over the whole picture.
class ScreenMeshPass : public engine::RenderPass {
public:
    ScreenMeshPass();
    void Execute(engine::RenderContext& context, engine::RenderingData& data) override;
    bool ReadsCopy(engine::PropertyId copy) const override;

    std::shared_ptr<engine::Material> material;
};

}  // namespace client
