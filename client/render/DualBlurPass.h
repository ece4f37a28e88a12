#pragma once

#include "client/render/CameraStackData.h"
#include "engine/render/ForwardRenderer.h"

namespace client {

/// Blurs all that stands so far, by making it smaller in steps and larger again.
class DualBlurPass : public engine::RenderPass {
public:
    explicit DualBlurPass(std::shared_ptr<DualBoxBlurData> settings);
    /// For the next camera.
    void Setup(int event, std::shared_ptr<engine::Texture> destination);

    void Execute(engine::RenderContext& context, engine::RenderingData& data) override;
    void Cleanup() override { mDestination.reset(); }

private:
    std::shared_ptr<DualBoxBlurData> mSettings;
    std::shared_ptr<engine::Texture> mDestination;
};

}  // namespace client
