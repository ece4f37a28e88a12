#pragma once

#include <array>
#include <optional>

#include "client/render/DrawLayersAdditionalPass.h"
#include "client/render/DualBlurPass.h"
#include "client/render/PerObjectShadowCasterPass.h"
#include "client/render/ScenePasses.h"
#include "engine/render/RenderingLayers.h"

namespace client {

class AdditionalCameraData;

/// The passes that the camera stack adds to the renderer of a camera. Does nothing unless its camera is drawn.
class CameraStackFeatures : public engine::RenderFeature {
public:
    explicit CameraStackFeatures(const CameraStackData& data);
    void BeginFrameRendering(const AdditionalCameraData& wanted);
    void EndFrameRendering();
    void AddRenderPasses(engine::ForwardRenderer& renderer, engine::RenderingData& data) override;

private:
    void AddScene(engine::ForwardRenderer& renderer);
    void AddForwards(engine::ForwardRenderer& renderer, const engine::RenderingData& data);

    const AdditionalCameraData* mWanted = nullptr;
    PreScenePass mPreScene;
    PerObjectShadowCasterPass mShadows;
    DrawLayersForwardPass mOpaques, mTransparents;
    // With an overlay sky the scene comes in two halves.
    DrawLayersForwardPass mOpaquesBefore, mTransparentsBefore, mOpaquesAfter, mTransparentsAfter;
    DrawOverlaySkyboxPass mOverlaySkybox;
    DualBlurPass mBlur;
    std::array<std::optional<DrawLayersAdditionalPass>, engine::MostAdditionalForwards> mForwards;
    ScreenMeshPass mScreenMesh;
};

/// Passes that let cameras outside of the stack show characters in their light, for the usual renderer.
class EditorFeatures : public engine::RenderFeature {
public:
    void AddRenderPasses(engine::ForwardRenderer& renderer, engine::RenderingData& data) override;

private:
    PreScenePass mPreScene;
    PerObjectShadowCasterPass mShadows;
};

}  // namespace client
