#pragma once

#include "client/render/CustomForward.h"
#include "engine/render/ForwardRenderer.h"

namespace client {

/// One of the eight passes that draw between the layers of the UI: its 3D models, and the widgets over them.
class DrawLayersAdditionalPass : public engine::RenderPass {
public:
    /// Counted from 0.
    DrawLayersAdditionalPass(int number, const engine::StencilState& stencil,
                             std::shared_ptr<engine::Material> clearDepth);
    /// Prepares the pass for the next camera.
    void Setup(int event, std::shared_ptr<engine::Texture> color, std::shared_ptr<engine::Texture> depth,
               const AddForwardsSettings& settings);

    void Configure(engine::RenderContext& context, engine::RenderingData& data) override;
    void Execute(engine::RenderContext& context, engine::RenderingData& data) override;
    void Cleanup() override;

private:
    void OverrideCamera(engine::RenderContext& context, const engine::Camera& camera) const;

    std::uint32_t mRenderingLayer;
    engine::StencilState mStencil;
    std::shared_ptr<engine::Material> mClearDepth;
    std::shared_ptr<engine::Texture> mColor, mDepth;
    AddForwardsSettings mSettings;
};

}  // namespace client
