#include "client/render/PerObjectShadowCasterPass.h"

#include "engine/math/Space.h"
#include "engine/render/CameraPipelineData.h"
#include "engine/render/Properties.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"

namespace client {

using engine::GlobalProperties;
using engine::PropertyId;
using engine::RenderTexture;

namespace {

/// From clip space, which goes from -1 to 1, to places in the map.
glm::mat4 ToTexture() {
    const glm::vec3 half(0.5f);
    return engine::PoseMatrix(half, glm::quat(1, 0, 0, 0), half);
}

struct Names {
    PropertyId map = "_PerObjectShadowmap", worldToShadow = "_PerObjectWorldToShadow", size = "_PerObjectShadowmapSize",
               direction = "_PerObjectShadowDir", bias = "_ShadowBias",
               offsets[4] = {"_PerObjectShadowOffset0", "_PerObjectShadowOffset1", "_PerObjectShadowOffset2",
                             "_PerObjectShadowOffset3"};
};
const Names& AllNames() {
    static const Names names;
    return names;
}

}  // namespace

PerObjectShadowCasterPass::PerObjectShadowCasterPass()
    : RenderPass("PerObject Shadowmap", engine::RenderEvent::BeforeShadows) {}

bool PerObjectShadowCasterPass::Setup(const engine::RenderingData& data) {
    mCasters.clear();
    if (!data.cameraData || !data.cameraData->m_CustomShadowData.drawPerobj) return false;
    const std::uint32_t mask = data.cameraData->m_CustomShadowData.perRenderinglayermask;
    for (engine::Renderer* renderer : data.visible)
        if (renderer->castsShadows && renderer->renderingLayerMask & mask) mCasters.push_back(renderer);
    return !mCasters.empty();
}

void PerObjectShadowCasterPass::Configure(engine::RenderContext& context, engine::RenderingData& data) {
    const int resolution = data.cameraData->m_CustomShadowData.perobjResolution;
    mMap = RenderTexture::GetTemporary(resolution, resolution, 0, engine::TextureFormat::Depth16,
                                       "_PerObjectShadowmapTexture");
    context.SetTarget(mMap);
    context.Clear(std::nullopt, true);
}

void PerObjectShadowCasterPass::Execute(engine::RenderContext& context, engine::RenderingData& data) {
    const engine::CustomShadowData& shadow = data.cameraData->m_CustomShadowData;
    const glm::mat4& projection = shadow.perobjProjectionMatrix;
    const auto resolution = static_cast<float>(mMap->Width());
    const Names& names = AllNames();
    engine::PropertySet& all = GlobalProperties();

    // Biases count in pixels of the map; soft edges look farther around.
    const float pixel = 2 / projection[0][0] / resolution * (shadow.softPerobjShadow ? 2.5f : 1);
    all.SetVector(names.bias, {shadow.perobjDephtBias * pixel, shadow.perobjNormalBias * pixel, 0, 0});
    all.SetVector(names.direction, glm::vec4(glm::vec3(shadow.perobjlightDirection), 0));
    context.SetCamera(shadow.perobjViewMatrix, projection);
    static const std::string tag[] = {"ShadowCaster"};
    context.DrawRenderers(mCasters, tag, engine::DrawOrder::Opaque, engine::DrawFilter::Opaque());

    const float half = 0.5f / resolution;
    const glm::vec2 corners[] = {{-half, -half}, {half, -half}, {-half, half}, {half, half}};
    for (int i = 0; i < 4; ++i) all.SetVector(names.offsets[i], glm::vec4(corners[i], 0, 0));
    all.SetVector(names.size, {1 / resolution, 1 / resolution, resolution, resolution});
    all.SetMatrix(names.worldToShadow, ToTexture() * projection * shadow.perobjViewMatrix);
    all.SetTexture(names.map, mMap);
}

void PerObjectShadowCasterPass::Cleanup() {
    GlobalProperties().Remove(AllNames().map);
    GlobalProperties().Remove(AllNames().size);
    RenderTexture::ReleaseTemporary(mMap);
    mMap.reset();
}

}  // namespace client
