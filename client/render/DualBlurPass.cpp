/*
 * Blurs a texture in place: Execute makes a blurred temporary copy of the destination, draws it
 * back over the destination and releases it. Setup must have supplied the destination, whose size
 * Execute reads.
 */
#include "client/render/DualBlurPass.h"

#include <algorithm>

#include "engine/render/PostPass.h"
#include "engine/render/Texture.h"

namespace client {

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
    // Turns the radius from pixels into a fraction of the picture: 2 pixels at a width of 1000 are
    // 0.002.
    material.SetVector(offset, {mSettings->blurRadius / whole.x, mSettings->blurRadius / whole.y, 0, 0});

    // The step count is held to 1..16, so 0 becomes 1 and 40 becomes 16.
    const auto blurred = engine::BlurredCopy(context, mDestination, material, mSettings->RTDownScaling,
                                             std::clamp(mSettings->iterator, 1, MostSteps));
    context.Blit(blurred, mDestination, &material, 1);
    engine::RenderTexture::ReleaseTemporary(blurred);
}

}  // namespace client
