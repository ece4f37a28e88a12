#pragma once

#include "client/render/CameraStackData.h"
#include "engine/render/ForwardRenderer.h"

namespace client {

/// Blurs the picture drawn so far, by scaling it down in steps and up again.
class DualBlurPass : public engine::RenderPass {
public:
    explicit DualBlurPass(std::shared_ptr<DualBoxBlurData> settings);
    /// Prepares the pass for the next camera.
    void Setup(int event, std::shared_ptr<engine::Texture> destination);

    void Execute(engine::RenderContext& context, engine::RenderingData& data) override;
    void Cleanup() override { mDestination.reset(); }

private:
    std::shared_ptr<DualBoxBlurData> mSettings;
    std::shared_ptr<engine::Texture> mDestination;
};

}  // namespace client
