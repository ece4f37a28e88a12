/*
 * Renders the depth of chosen casters into a square map and publishes it, with all that is needed
 * to look it up, as global shader properties. A derived pass fills mView and mCasters first; then
 * Configure borrows the map, Execute draws and publishes, and Cleanup takes the map back from the
 * shaders and returns it to the pool. SceneShadowPass fills both from the camera's data.
 */
#include "engine/render/ShadowMapPass.h"

#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/render/CameraPipelineData.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"

namespace engine {
namespace {

/// From clip space, which goes from -1 to 1, to places in the map.
glm::mat4 ToTexture() {
    // Half the size, then moved by a half: -1 becomes 0, 0 becomes 0.5 and 1 becomes 1. Depth is
    // changed likewise, so that it can be compared with the map.
    const glm::vec3 half(0.5f);
    return PoseMatrix(half, glm::quat(1, 0, 0, 0), half);
}

}  // namespace

ShadowMapPass::ShadowMapPass(std::string name, const std::string& prefix)
    : RenderPass(std::move(name), RenderEvent::BeforeShadows),
      mNames{prefix + "Shadowmap",
             prefix + "WorldToShadow",
             prefix + "ShadowmapSize",
             prefix + "ShadowDir",
             {prefix + "ShadowOffset0", prefix + "ShadowOffset1", prefix + "ShadowOffset2", prefix + "ShadowOffset3"}},
      mTargetName(prefix + "ShadowmapTexture") {}

void ShadowMapPass::Configure(RenderContext& context, RenderingData&) {
    mMap = RenderTexture::GetTemporary(mView.resolution, mView.resolution, 0, TextureFormat::Depth16, mTargetName);
    context.SetTarget(mMap);
    // The map is itself the depth target, so there is no color to clear.
    context.Clear(std::nullopt, true);
}

void ShadowMapPass::Execute(RenderContext& context, RenderingData&) {
    static const PropertyId bias = "_ShadowBias";
    const auto resolution = static_cast<float>(mView.resolution);
    PropertySet& all = GlobalProperties();

    // Soft edges look farther around.
    const float pixel = 2 / mView.projection[0][0] / resolution * (mView.isSoft ? 2.5f : 1);
    // Must be set before the casters are drawn. The minus turns the direction, which points to the
    // light, away from it.
    all.SetVector(bias, glm::vec4(mView.direction * -mView.depthBias, mView.normalBias) * pixel);
    context.SetCamera(mView.view, mView.projection);
    context.DrawRenderers(mCasters, {&RenderContext::ShadowTag, 1}, DrawOrder::Opaque, DrawFilter::Opaque());

    // Half a pixel to each side, so the four offsets are the corners of one map pixel around the
    // place looked up.
    const float half = 0.5f / resolution;
    const glm::vec2 corners[] = {{-half, -half}, {half, -half}, {-half, half}, {half, half}};
    for (int i = 0; i < 4; ++i) all.SetVector(mNames.offsets[i], glm::vec4(corners[i], 0, 0));
    all.SetVector(mNames.size, {1 / resolution, 1 / resolution, resolution, resolution});
    all.SetVector(mNames.direction, glm::vec4(mView.direction, 0));
    all.SetMatrix(mNames.worldToShadow, ToTexture() * mView.projection * mView.view);
    // Only now, as GL leaves it undefined to read from a texture while drawing into it.
    all.SetTexture(mNames.map, mMap);
}

void ShadowMapPass::Cleanup() {
    // Taken from the shaders before the pool may lend the map to somebody else.
    GlobalProperties().Remove(mNames.map);
    GlobalProperties().Remove(mNames.size);
    RenderTexture::ReleaseTemporary(mMap);
    mMap.reset();
}

SceneShadowPass::SceneShadowPass() : ShadowMapPass("Shadows", "_Scene") {}

bool SceneShadowPass::Setup(const RenderingData& data) {
    mCasters.clear();
    if (!data.cameraData || !data.cameraData->renderShadows || !data.cameraData->m_CustomShadowData.draw) return false;
    const CustomShadowData& shadow = data.cameraData->m_CustomShadowData;
    // A caster must pass both masks. The layer is a bit number: layer 3 passes a mask of 8, as 8
    // >> 3 & 1 is 1.
    Renderer::All().ForEach([&](Renderer& renderer) {
        if (renderer.shadowCasting != ShadowCasting::Off && renderer.renderingLayerMask & shadow.renderinglayermask &&
            shadow.shadowLayerMask >> renderer.GetNode().Layer() & 1)
            mCasters.push_back(&renderer);
    });
    mView = {shadow.viewMatrix, shadow.projectionMatrix, shadow.lightDirection, shadow.shadowResolution, 1.5f, 2};
    return !mCasters.empty();
}

}  // namespace engine
