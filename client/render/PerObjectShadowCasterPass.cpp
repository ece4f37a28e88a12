/*
 * Picks out the visible renderers that throw shadows and share a rendering layer with the camera's
 * mask, and builds the view of their shadow map from that camera's own shadow data.
 */
#include "client/render/PerObjectShadowCasterPass.h"

#include "engine/render/CameraPipelineData.h"
#include "engine/render/Renderer.h"

namespace client {

bool PerObjectShadowCasterPass::Setup(const engine::RenderingData& data) {
    // Emptied before the early return, so that a camera without these shadows does not keep the
    // casters of the one before.
    mCasters.clear();
    if (!data.cameraData || !data.cameraData->m_CustomShadowData.drawPerobj) return false;
    const engine::CustomShadowData& shadow = data.cameraData->m_CustomShadowData;
    for (engine::Renderer* renderer : data.visible)
        if (renderer->shadowCasting != engine::ShadowCasting::Off &&
            renderer->renderingLayerMask & shadow.perRenderinglayermask)
            mCasters.push_back(renderer);
    mView = {shadow.perobjViewMatrix, shadow.perobjProjectionMatrix, shadow.perobjlightDirection,
             shadow.perobjResolution, shadow.perobjDephtBias,        shadow.perobjNormalBias,
             shadow.softPerobjShadow};
    return !mCasters.empty();
}

}  // namespace client
