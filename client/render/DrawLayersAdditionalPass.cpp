/*
 * Draws the surfaces of one additional rendering layer into given targets, optionally with cleared
 * depth and a projection of its own. Setup must come before Configure and Execute for each camera,
 * since it supplies the targets and settings that they read, and Cleanup lets go of the targets.
 * The shader global with the projection's size is kept in step with the projection in use.
 */
#include "client/render/DrawLayersAdditionalPass.h"

#include "client/render/ScenePasses.h"
#include "engine/math/Space.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/RenderingLayers.h"

namespace client {

using engine::DrawFilter;
using engine::RenderContext;
using engine::RenderingData;

namespace {

void TellOrthoParams(glm::vec4 parameters) {
    static const engine::PropertyId ortho = "_RoleOrthoParams";
    engine::GlobalProperties().SetVector(ortho, parameters);
}

}  // namespace

DrawLayersAdditionalPass::DrawLayersAdditionalPass(int number, const engine::StencilState& stencil,
                                                   std::shared_ptr<engine::Material> clearDepth)
    : RenderPass("Additional Forwards " + std::to_string(number), engine::RenderEvent::BeforeTransparents),
      mRenderingLayer(engine::GetAdditionalRenderlayerMask(number + 1)),
      mStencil(stencil),
      mClearDepth(std::move(clearDepth)) {}

void DrawLayersAdditionalPass::Setup(int wantedEvent, std::shared_ptr<engine::Texture> color,
                                     std::shared_ptr<engine::Texture> depth, const AddForwardsSettings& settings) {
    event = wantedEvent;
    mColor = std::move(color);
    mDepth = std::move(depth);
    mSettings = settings;
    // True only for a pass that replaces the projection and is told not to restore it.
    handsOnCamera = settings.overrideCamera && !settings.restoreCamera;
}

void DrawLayersAdditionalPass::Configure(RenderContext& context, RenderingData&) {
    context.SetTarget(mColor, mDepth);
}

void DrawLayersAdditionalPass::Execute(RenderContext& context, RenderingData& data) {
    // Depth is cleared before the surfaces are drawn, so that they are not hidden by what earlier
    // passes left there. The clearing material must exist if the settings ask for this.
    if (mSettings.clearDepth) context.DrawFullScreen(*mClearDepth);
    if (mSettings.overrideCamera) OverrideCamera(context, data.camera);
    engine::ForwardRenderer::DrawSurfaces(context, data, true, DrawFilter::Opaque(~0u, mRenderingLayer), mStencil);
    engine::ForwardRenderer::DrawSurfaces(context, data, false, DrawFilter::Transparent(~0u, mRenderingLayer),
                                          mStencil);
    // Puts the shader global back to the camera's values; the matrices given to SetCamera are not
    // touched here.
    if (mSettings.overrideCamera && mSettings.restoreCamera) TellOrthoParams(PreScenePass::OrthoParams(data.camera));
}

void DrawLayersAdditionalPass::OverrideCamera(RenderContext& context, const engine::Camera& camera) const {
    const AddForwardsSettings& own = mSettings;
    const glm::vec2 pixels = camera.PixelSize();
    const float size = own.sizeOrFov, aspect = pixels.x / pixels.y;
    glm::mat4 projection = own.orthographic ? engine::Orthographic(size, aspect, own.nearClipPlane, own.farClipPlane)
                                            : engine::Perspective(size, aspect, own.nearClipPlane, own.farClipPlane);
    projection[3] += own.offset;
    // A size of 5 on 1600 by 800 pixels gives (10, 5, 5, 1) when orthographic. In perspective the
    // last value is 0 and the size is an angle in degrees.
    TellOrthoParams({size * aspect, size, size, own.orthographic});
    context.SetCamera(camera.WorldToCamera(), projection);
}

void DrawLayersAdditionalPass::Cleanup() {
    mColor.reset();
    mDepth.reset();
}

}  // namespace client
