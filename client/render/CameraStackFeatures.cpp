/*
 * Chooses the passes that draw a camera and hands them to its renderer. The constructor sets the
 * passes up once from the shared settings; BeginFrameRendering then lends them the wishes of one
 * camera, which AddRenderPasses and its two helpers read through mWanted. That pointer is set only
 * until EndFrameRendering, so AddRenderPasses has to run between the two.
 */
#include "client/render/CameraStackFeatures.h"

#include <algorithm>
#include <bit>

#include "client/render/AdditionalCameraData.h"
#include "engine/render/CameraPipelineData.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/render/WarmUp.h"

namespace client {

using engine::ForwardRenderer;
using engine::RenderingData;
using engine::RenderEvent::AfterRendering;
using engine::RenderEvent::BeforeOpaques;
using engine::RenderEvent::BeforeTransparents;

namespace {

/// How many extra passes are needed for everything that the camera sees: widgets lie on these layers too.
int CountForwards(const RenderingData& data) {
    // The highest bit from 24 up decides, not the number of bits: 0x05000000 gives 5 after the
    // shift and so three passes, although the layer in the middle is unused. Without such bits the
    // result is 0.
    std::uint32_t seen = 0;
    for (const engine::Renderer* renderer : data.visible) seen |= renderer->renderingLayerMask;
    return std::bit_width(seen >> 24);
}

}  // namespace

// The halves before the sky leave out afterSkyboxLayerMask, or its layers would be drawn twice:
// with 0b011 as opaque mask and 0b100 after the sky, mOpaques takes 0b111, mOpaquesBefore 0b011
// and mOpaquesAfter 0b100.
CameraStackFeatures::CameraStackFeatures(const CameraStackData& data)
    : mOpaques("Render Opaques", true, BeforeOpaques,
               data.rendererData->opaqueLayerMask | data.rendererData->afterSkyboxLayerMask,
               data.rendererData->Stencil()),
      // The opaque mask here too: content counts on it.
      mTransparents("Render Transparents", false, BeforeTransparents,
                    data.rendererData->opaqueLayerMask | data.rendererData->afterSkyboxLayerMask,
                    data.rendererData->Stencil()),
      mOpaquesBefore("Render Before Skybox Opaques", true, BeforeOpaques,
                     data.rendererData->opaqueLayerMask & ~data.rendererData->afterSkyboxLayerMask,
                     data.rendererData->Stencil()),
      mTransparentsBefore("Render Before Skybox Transparents", false, BeforeTransparents,
                          data.rendererData->transparentLayerMask & ~data.rendererData->afterSkyboxLayerMask,
                          data.rendererData->Stencil()),
      mOpaquesAfter("Render Afert Skybox Opaques", true, BeforeTransparents, data.rendererData->afterSkyboxLayerMask,
                    data.rendererData->Stencil()),
      mTransparentsAfter("Render Afert Skybox Transparents", false, BeforeTransparents,
                         data.rendererData->afterSkyboxLayerMask, data.rendererData->Stencil()),
      mBlur(data.boxBlurData) {
    const auto& shader = data.rendererData->clearDepthShader;
    const auto clearDepth = std::make_shared<engine::Material>(shader ? shader : engine::Shader::BuiltIn("ClearDepth"));
    // Nobody loads these two; the second is that of texts in scenes.
    engine::WarmUpLater({{clearDepth}, {std::make_shared<engine::Material>(engine::Shader::BuiltIn("Blended"))}});
    for (int i = 0; i < engine::MostAdditionalForwards; ++i)
        mForwards[std::size_t(i)].emplace(i, data.rendererData->Stencil(), clearDepth);
    // Off until BeginFrameRendering, as there are no wishes to read yet.
    active = false;
}

// Keeps only the address, so the wishes must stay alive until EndFrameRendering.
void CameraStackFeatures::BeginFrameRendering(const AdditionalCameraData& wanted) {
    mWanted = &wanted;
    active = true;
}

void CameraStackFeatures::EndFrameRendering() {
    mWanted = nullptr;
    active = false;
}

void CameraStackFeatures::AddRenderPasses(ForwardRenderer& renderer, RenderingData& data) {
    renderer.Enqueue(mPreScene);
    if (mShadows.Setup(data)) renderer.Enqueue(mShadows);
    AddScene(renderer);
    AddForwards(renderer, data);
    mScreenMesh.material = mWanted->ScreenMeshMaterial;
    if (mScreenMesh.material) renderer.Enqueue(mScreenMesh);
}

void CameraStackFeatures::AddScene(ForwardRenderer& renderer) {
    if (!mWanted->HasOverlaySkybox()) {
        renderer.Enqueue(mOpaques);
        renderer.Enqueue(mTransparents);
        return;
    }
    // mTransparentsBefore, mOpaquesAfter and mTransparentsAfter share the event
    // BeforeTransparents, so only the order in which they are added tells them apart.
    renderer.Enqueue(mOpaquesBefore);
    renderer.Enqueue(mTransparentsBefore);
    renderer.Enqueue(mOverlaySkybox);
    renderer.Enqueue(mOpaquesAfter);
    renderer.Enqueue(mTransparentsAfter);
}

void CameraStackFeatures::AddForwards(ForwardRenderer& renderer, const RenderingData& data) {
    const engine::CameraTargets& targets = data.targets;
    std::shared_ptr<engine::Texture> color = targets.color, depth = targets.depth;
    int event = BeforeTransparents;
    // The larger need wins: two passes asked for and a visible renderer on the third of these
    // layers give three.
    const int count = std::max(mWanted->AdditionalForwardsNum(), CountForwards(data));
    for (int i = 0; i < count; ++i) {
        // Event and targets stay changed for the rest of the loop. With a final index of 1 and
        // four passes, 0 and 1 come before the post effects, 2 and 3 after them.
        if (data.cameraData->renderPostProcessing && i > mWanted->FinalPostIndex()) {
            event = AfterRendering;
            // Behind the post effects the picture may stand elsewhere, and be larger.
            if (targets.color2D) {
                color = targets.color2D;
                depth = targets.depth2D;
            } else if (targets.afterPost) {
                color = targets.afterPost;
            }
        }
        // Added ahead of pass i with the same event and color target, so that the blur takes what
        // is already there and pass i stays sharp.
        if (i == mWanted->InsertPostIndex()) {
            mBlur.Setup(event, color);
            renderer.Enqueue(mBlur);
        }
        DrawLayersAdditionalPass& forward = *mForwards[std::size_t(i)];
        forward.Setup(event, color, depth, mWanted->Settings(i));
        renderer.Enqueue(forward);
    }
}

// Reads no wishes of a camera, so nothing has to be begun or ended around it.
void EditorFeatures::AddRenderPasses(ForwardRenderer& renderer, RenderingData& data) {
    renderer.Enqueue(mPreScene);
    if (mShadows.Setup(data)) renderer.Enqueue(mShadows);
}

}  // namespace client
