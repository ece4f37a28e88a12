#include "client/render/DualBlurPass.h"

#include <algorithm>

#include "engine/render/Material.h"
#include "engine/render/Texture.h"

namespace client {

using engine::RenderTexture;

DualBlurPass::DualBlurPass(std::shared_ptr<DualBoxBlurData> settings)
    : RenderPass("Dual Box Blur Frame", engine::RenderEvent::BeforeTransparents), mSettings(std::move(settings)) {}

void DualBlurPass::Setup(int wantedEvent, std::shared_ptr<engine::Texture> destination) {
    event = wantedEvent;
    mDestination = std::move(destination);
}

void DualBlurPass::Execute(engine::RenderContext& context, engine::RenderingData&) {
    static const engine::PropertyId offset = "_BlurOffset";
    constexpr int MostSteps = 16;
    engine::Material& material = *mSettings->dualBlurMaterial;
    const glm::vec2 whole(mDestination->Width(), mDestination->Height());
    material.SetVector(offset, {mSettings->blurRadius / whole.x, mSettings->blurRadius / whole.y, 0, 0});

    glm::ivec2 size = whole / std::max(mSettings->RTDownScaling, 1.0f);
    std::vector<std::shared_ptr<RenderTexture>> levels;
    std::shared_ptr<engine::Texture> last = mDestination;
    const auto copy = [&](glm::ivec2 pixels) {
        levels.push_back(RenderTexture::GetTemporary(std::max(pixels.x, 1), std::max(pixels.y, 1), 0,
                                                     mDestination->Format(), "DualBoxBlur"));
        context.Blit(last, levels.back(), &material);
        last = levels.back();
    };
    const int steps = std::clamp(mSettings->iterator, 1, MostSteps);
    for (int i = 0; i < steps; ++i) copy({size.x >> i, size.y >> i});
    for (int i = steps - 2; i >= 0; --i) copy({size.x >> i, size.y >> i});
    context.Blit(last, mDestination, &material, 1);
    for (const auto& level : levels) RenderTexture::ReleaseTemporary(level);
}

}  // namespace client
