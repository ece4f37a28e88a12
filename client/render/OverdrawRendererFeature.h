#pragma once

#include <memory>

#include "engine/render/ForwardRenderer.h"

namespace engine {
class Material;
}

namespace client {

/// Shows how often each pixel is drawn: draws the scene once more, everything with one of two plain materials.
class OverdrawRendererFeature : public engine::RenderFeature {
public:
    OverdrawRendererFeature(std::shared_ptr<engine::Material> opaqueMaterial,
                            std::shared_ptr<engine::Material> transparentMaterial);
    void AddRenderPasses(engine::ForwardRenderer& renderer, engine::RenderingData& data) override;

    /// The layers whose alpha-tested and transparent surfaces count; solid surfaces always show.
    static inline int layerMask = -1;

private:
    class OverdrawRenderPass : public engine::RenderPass {
    public:
        OverdrawRenderPass(bool isGeometry, int firstQueue, int lastQueue, std::shared_ptr<engine::Material> material);
        void SetUp(int layers) { mFilter.layerMask = static_cast<std::uint32_t>(layers); }
        void Execute(engine::RenderContext& context, engine::RenderingData& data) override;

    private:
        engine::DrawOrder mOrder;
        engine::DrawFilter mFilter;
        std::shared_ptr<engine::Material> overrideMaterial;
    };
    OverdrawRenderPass m_GeometryPass, m_AlphaTestPass, m_OverdrawPass;
};

}  // namespace client
