#pragma once

#include "engine/render/ForwardRenderer.h"

namespace engine {
class RenderTexture;
}

namespace client {

/// Draws the depth of characters as their light sees them, and lends it to the shaders until the camera is drawn.
class PerObjectShadowCasterPass : public engine::RenderPass {
public:
    PerObjectShadowCasterPass();
    /// False when this camera wants no such shadows, or sees nobody who throws one.
    bool Setup(const engine::RenderingData& data);

    void Configure(engine::RenderContext& context, engine::RenderingData& data) override;
    void Execute(engine::RenderContext& context, engine::RenderingData& data) override;
    void Cleanup() override;

private:
    std::vector<engine::Renderer*> mCasters;
    std::shared_ptr<engine::RenderTexture> mMap;
};

}  // namespace client
