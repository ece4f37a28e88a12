/*
 * Draws the visible objects in three passes, split by render queue, with a material put in place
 * of their own. Solid and alpha-tested surfaces share one material and come before the opaques;
 * transparent ones have the other and come before the transparents. The passes are built once with
 * the feature, and AddRenderPasses hands them to the renderer.
 */
#include "client/render/OverdrawRendererFeature.h"

#include "engine/render/Material.h"

namespace client {

using engine::Material;
using engine::RenderEvent::BeforeOpaques;
using engine::RenderEvent::BeforeTransparents;

OverdrawRendererFeature::OverdrawRenderPass::OverdrawRenderPass(bool isGeometry, int firstQueue, int lastQueue,
                                                                std::shared_ptr<Material> material)
    : RenderPass(isGeometry ? "Geometry" : "Overdraw", isGeometry ? BeforeOpaques : BeforeTransparents),
      mOrder(isGeometry ? engine::DrawOrder::Opaque : engine::DrawOrder::Transparent),
      mFilter{firstQueue, lastQueue},
      overrideMaterial(std::move(material)) {}

void OverdrawRendererFeature::OverdrawRenderPass::Execute(engine::RenderContext& context, engine::RenderingData& data) {
    static const std::string surface[] = {"ForwardLit", "Forward", "ForwardUnlit"};
    context.DrawRenderers(data.visible, surface, mOrder, mFilter, nullptr, overrideMaterial.get());
}

OverdrawRendererFeature::OverdrawRendererFeature(std::shared_ptr<Material> opaqueMaterial,
                                                 std::shared_ptr<Material> transparentMaterial)
    : m_GeometryPass(true, 0, 2399, opaqueMaterial),
      m_AlphaTestPass(true, 2400, 2499, opaqueMaterial),
      m_OverdrawPass(false, 2500, 5000, std::move(transparentMaterial)) {}

void OverdrawRendererFeature::AddRenderPasses(engine::ForwardRenderer& renderer, engine::RenderingData&) {
    // The mask is read anew each time, so a changed layerMask takes hold when passes are next
    // added.
    m_AlphaTestPass.SetUp(layerMask);
    m_OverdrawPass.SetUp(layerMask);
    for (engine::RenderPass* pass : {&m_GeometryPass, &m_AlphaTestPass, &m_OverdrawPass}) renderer.Enqueue(*pass);
}

}  // namespace client
