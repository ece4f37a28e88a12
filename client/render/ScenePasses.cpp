/*
 * Passes that prepare and draw parts of a scene at set points of the frame. PreScenePass runs
 * before the opaque surfaces and turns the volume settings of the camera into global shader
 * values, through TellFog and TellRoleLight. These share one global property set, so what one
 * camera writes stays until something writes it again. The other passes draw chosen layers,
 * renderers with a certain shader tag, or one material over the full screen.
 */
#include "client/render/ScenePasses.h"

#include "client/render/VolumeComponents.h"
#include "engine/math/Space.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"

namespace client {

using engine::DrawFilter;
using engine::DrawOrder;
using engine::PropertyId;
using engine::RenderContext;
using engine::RenderingData;
using engine::RenderEvent::BeforeOpaques;
using engine::RenderEvent::BeforeTransparents;

namespace {

constexpr glm::vec3 Forward{0, 0, 1};

void TellFog(const Fog& fog) {
    static const PropertyId distance = "_TARVO_FogDistColor", atmosphere = "_TARVO_FogAtmosphereColor",
                            sun = "_TARVO_FogSunColor", parameters = "_TARVO_FogParam",
                            offset = "_TARVO_FogHeightOffset", scale = "_TARVO_FogHeightScale",
                            attenuation = "_TARVO_DistanceFogAttenuation";
    engine::PropertySet& all = engine::GlobalProperties();
    all.SetColor(distance, fog.fogDistanceColor.value);
    all.SetColor(atmosphere, fog.fogAtmosphereColor.value);
    all.SetColor(sun, fog.fogSunColor.value);
    all.SetVector(parameters, fog.GetFogParam());
    all.SetFloat(offset, fog.fogHeightSkyboxOffset.value);
    all.SetFloat(scale, fog.fogHeightSkyboxScale.value);
    all.SetFloat(attenuation, fog.DistanceFogAttenuation.value);
}

void TellRoleLight(const RoleLight& light, const engine::Camera& camera) {
    static const PropertyId direction = "_RoleLightDir", color = "_RoleLightColor", ambient = "_RoleAmbient",
                            contrast = "_RoleContrast", bright = "_RoleBright", shadowColor = "_CustomShadowColor",
                            shadowDirection = "_CustomShadowDir";
    // A direction in the space of the camera; the camera's matrix below turns it into the world,
    // so the light on characters follows the view. The w of 0 there keeps the camera's position
    // out of it.
    const glm::vec3 towards = engine::FromEuler(-light.LightRotation.value) * Forward;
    const glm::vec3 shadow = light.ShadowRotation.value;
    // Halves alpha too: (0.8, 0.6, 0.4, 1) becomes (0.4, 0.3, 0.2, 0.5).
    const Color half = light.AmbientColor.value * Color{0.5f, 0.5f, 0.5f, 0.5f};
    engine::PropertySet& all = engine::GlobalProperties();
    all.SetVector(direction, camera.CameraToWorld() * glm::vec4(towards, 0));
    all.SetColor(color, light.LightColor.value);
    all.SetColor(ambient, half);
    all.SetFloat(contrast, light.Contrast.value);
    all.SetFloat(bright, light.Bright.value);
    all.SetColor(shadowColor, light.ShadowColor.value);
    // Unlike the light, this is already a direction in the world and does not turn with the
    // camera. The third angle is left out.
    all.SetVector(shadowDirection, glm::vec4(engine::FromEuler({shadow.x, shadow.y, 0}) * Forward, 0));
}

}  // namespace

PreScenePass::PreScenePass() : RenderPass("Per Scene", BeforeOpaques) {
    // Switched on once, when the pass is made; Execute then only changes the values that go with
    // it.
    engine::SetGlobalKeyword("_HEIGHTFOG_ON", true);
}

void PreScenePass::Execute(RenderContext&, RenderingData& data) {
    static const PropertyId exposure = "_TARVO_SceneExposure", ambient = "_GlossyEnvironmentColor",
                            ortho = "_RoleOrthoParams";
    TellFog(data.volumes.Get<Fog>());
    TellRoleLight(data.volumes.Get<RoleLight>(), data.camera);
    engine::PropertySet& all = engine::GlobalProperties();
    // The setting is a difference from normal brightness: 0 gives a factor of 1, and -0.25 gives
    // 0.75.
    all.SetFloat(exposure, data.volumes.Get<SceneExposure>().exposure.value + 1);
    all.SetColor(ambient, data.volumes.Get<AmbientColor>().ambientLightColor.value);
    all.SetVector(ortho, OrthoParams(data.camera));
}

// An orthographic camera of size 5 and aspect 2 gives 10, 5, its field of view and 1; a
// perspective one has 0 in the last place.
glm::vec4 PreScenePass::OrthoParams(const engine::Camera& camera) {
    const float size = camera.orthographicSize;
    return {size * camera.Aspect(), size, camera.fieldOfView, camera.orthographic};
}

// The filter and mIsOpaque come from the same flag, so the surfaces let through and the way they
// are drawn agree for as long as the pass lives.
DrawLayersForwardPass::DrawLayersForwardPass(std::string name, bool isOpaque, int event, std::uint32_t layers,
                                             const engine::StencilState& stencil)
    : RenderPass(std::move(name), event),
      mIsOpaque(isOpaque),
      mFilter(isOpaque ? DrawFilter::Opaque(layers, 1) : DrawFilter::Transparent(layers, 1)),
      mStencil(stencil) {}

void DrawLayersForwardPass::Execute(RenderContext& context, RenderingData& data) {
    engine::ForwardRenderer::DrawSurfaces(context, data, mIsOpaque, mFilter, mStencil);
}

DrawOverlaySkyboxPass::DrawOverlaySkyboxPass() : RenderPass("Overlay Skybox", BeforeTransparents) {}

void DrawOverlaySkyboxPass::Execute(RenderContext& context, RenderingData& data) {
    // The tag alone picks the renderers here, as the filter stays at its default.
    static const std::string tag[] = {"RoleSkybox"};
    context.DrawRenderers(data.visible, tag, DrawOrder::Opaque, DrawFilter());
}

ScreenMeshPass::ScreenMeshPass() : RenderPass("ScreenMeshPass", BeforeTransparents) {}

void ScreenMeshPass::Execute(RenderContext& context, RenderingData&) {
    // Without a material the pass does nothing, so it may be queued before one is set.
    if (material) context.DrawFullScreen(*material);
}

// Tells whether the shader samples the given copy of the screen. Without a material or a shader
// the answer is false, as nothing would read it.
bool ScreenMeshPass::ReadsCopy(PropertyId copy) const {
    return material && material->GetShader() && material->GetShader()->Reads(copy);
}

}  // namespace client
