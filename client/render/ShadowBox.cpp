/*
 * Fits two boxes of light for a camera, one for the shadow on the scene and one for the finer
 * shadow of the characters on themselves, and writes them to its CustomShadowData. BeginCamera
 * updates the volumes and then runs FitScene and FitPerObject, which share one ShadowTest and so
 * must finish one after the other. Both mark the renderers that passed with bits in their layer
 * masks, and EndCamera takes the marks off. Casters come from the box's own lists, or from the
 * components in `shadowCasters` when `skipCasters` is off.
 */
#include "client/render/ShadowBox.h"

#include <algorithm>

#include "client/camera/CameraManager.h"
#include "client/core/GameSetting.h"
#include "client/render/VolumeComponents.h"
#include "engine/math/Space.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/RenderPipeline.h"
#include "engine/render/WarmUp.h"

namespace client {

using engine::Bounds;
using engine::Camera;
using engine::CameraPipelineData;
using engine::CustomShadowData;
using engine::Renderer;
using engine::RenderPipeline;
using engine::VolumeStack;

namespace {

void ShowSelfShadow(const Renderer& renderer, bool on) {
    // The keyword sits on the shared material, so it counts for whatever else draws with that
    // material.
    if (const auto material = renderer.SharedMaterial()) material->SetKeyword(ShadowBox::SelfShadowKeyword, on);
}

template <class List>
void Drop(List& list, const Renderer& renderer) {
    // Entries whose renderer is gone are dropped along the way, so the lists hold no renderer
    // twice and do not fill up with dead references.
    std::erase_if(list, [&](const auto& caster) { return !caster.renderer || caster.renderer == renderer; });
}

}  // namespace

void ShadowBox::AddCaster(Renderer& renderer, bool testAABB) {
    Drop(mCasters, renderer);
    mCasters.push_back({renderer, testAABB});
}

void ShadowBox::AddPerObjRenderers(Renderer& renderer) {
    Drop(perObjRenderers, renderer);
    perObjRenderers.push_back({renderer, true});
}

void ShadowBox::DelletPerObjRenderers(const Renderer& renderer) {
    Drop(perObjRenderers, renderer);
}

bool ShadowBox::IsBaseCamera(const Camera& camera) {
    // The UI camera itself counts only while a CameraManager exists and has no current camera.
    return CameraManager::UICamera != camera || (CameraManager::Instance && !CameraManager::Instance->HasCurCamera());
}

void ShadowBox::OnCreate() {
    // The newest box takes over; BeginCamera and EndCamera of an older one stop at their check of
    // `instance`.
    instance = this;
}

void ShadowBox::OnEnable() {
    GameSetting::onChange.Add(this, [this](Setting what, float value) { OnSetting(what, value); });
    RenderPipeline* pipeline = RenderPipeline::Find();
    if (!pipeline) return;
    pipeline->onBeginCamera.Add(this, [this](Camera& camera) { BeginCamera(camera); });
    pipeline->onEndCamera.Add(this, [this](Camera& camera) { EndCamera(camera); });
}

void ShadowBox::OnDisable() {
    GameSetting::onChange.Remove(this);
    RenderPipeline* pipeline = RenderPipeline::Find();
    if (!pipeline) return;
    pipeline->onBeginCamera.Remove(this);
    pipeline->onEndCamera.Remove(this);
}

void ShadowBox::OnSetting(Setting what, float value) {
    if (what == Setting::PerObjShadow)
        perOBjShadow = value != 0;
    else if (what == Setting::ShadowDistance)
        shadowDistace = value;
    else if (what == Setting::ShadowDepthBias)
        DephtBias = value;
    else if (what == Setting::ShadowQuality)
        shadowQuality = static_cast<int>(value);
}

void ShadowBox::BeginCamera(Camera& camera) {
    const auto data = camera.GetNode().Get<CameraPipelineData>();
    if (instance != *this || !data) return;
    CustomShadowData& shadow = data->m_CustomShadowData;
    shadow.customShadow = true;
    if (skipCasters && !ShadowCascade(camera)) return;
    // Must come before the fitting: RoleLight and RoleSelfShadow are read from this stack, blended
    // for the camera's place and layers.
    VolumeStack::Current().Update(camera.GetNode().Position(), data->volumeLayerMask);
    FitScene(camera, shadow);
    FitPerObject(camera, shadow);
}

/// The marks live no longer than the camera's drawing.
void ShadowBox::EndCamera(Camera& camera) {
    const auto data = camera.GetNode().Get<CameraPipelineData>();
    if (instance != *this || !data || (skipCasters && !ShadowCascade(camera))) return;
    // Both bits go here, because with `shadowCasters` this is the only round. The marks are taken
    // off whether or not the renderer passed its test.
    VisitCasters(camera, 0, [this](Renderer& renderer, const Bounds&, const Caster& caster) {
        renderer.renderingLayerMask &= ~(renderingLayerMask | preObjMask);
        if (caster.source) caster.source->DisablePerObjShadow(renderer);
    });
    if (!skipCasters) {
        CustomShadowData& shadow = data->m_CustomShadowData;
        shadow.draw = shadow.drawPerobj = shadow.customShadow = false;
        return;
    }
    // The renderers with a finer shadow have a list of their own, which the first round visits
    // only with `needUIRoleShadow`.
    VisitCasters(camera, 1, [this](Renderer& renderer, const Bounds&, const Caster&) {
        renderer.renderingLayerMask &= ~preObjMask;
        ShowSelfShadow(renderer, false);
    });
}

template <class Visitor>
void ShadowBox::VisitCasters(Camera& camera, int cascade, const Visitor& visit) {
    // Our own lists: cascade 0 visits `mCasters`, and `perObjRenderers` too when
    // `needUIRoleShadow` is on; cascade 1 visits `perObjRenderers` alone. Layers are not checked
    // here, so the visitor has to do that if it matters.
    if (skipCasters) {
        const auto visitAll = [&](const std::vector<Caster>& casters) {
            for (const Caster& caster : casters)
                if (Renderer* renderer = caster.renderer.Get()) visit(*renderer, renderer->WorldBounds(), caster);
        };
        if (cascade == 0) visitAll(mCasters);
        if (cascade == 1 || needUIRoleShadow) visitAll(perObjRenderers);
        return;
    }
    for (IShdowBoxCaster* source : shadowCasters) {
        bool testAABB = false;
        std::vector<engine::Ref<Renderer>> renderers;
        std::vector<Bounds> bounds;
        if (!source->ShadowCascade(camera, cascade, testAABB, renderers, bounds)) continue;
        // Renderers and bounds belong together by index, and the shorter list ends the loop. The
        // shift binds tighter than the `&`: for layer 5 the mask moves right by 5 and its lowest
        // bit decides.
        for (std::size_t i = 0; i < std::min(renderers.size(), bounds.size()); ++i)
            if (renderers[i] && camera.cullingMask >> renderers[i]->GetNode().Layer() & 1)
                visit(*renderers[i], bounds[i], {renderers[i], testAABB, source});
    }
}

void ShadowBox::FitScene(Camera& camera, CustomShadowData& shadow) {
    // Cleared first, so that each early return leaves the camera without a scene shadow.
    shadow.draw = false;
    const int quality = GameSetting::ShadowQuality();
    if (skipCasters && quality == 0) return;
    const RoleLight& light = VolumeStack::Current().Get<RoleLight>();
    shadowTest.StartTest(&camera, light.ShadowRotation.value, shadowDistace, light.ShadowStart.value);
    VisitCasters(camera, 0, [&](Renderer& renderer, const Bounds& bounds, const Caster& caster) {
        // Hidden characters stand in a layer that no camera shows.
        if (!renderer.IsRunning() || !(camera.cullingMask >> renderer.GetNode().Layer() & 1)) return;
        // Test also widens the box, so it runs once for each caster, and the bit tells exactly who
        // is inside.
        if (shadowTest.Test(bounds, caster.testAABB))
            renderer.renderingLayerMask |= renderingLayerMask;
        else
            renderer.renderingLayerMask &= ~renderingLayerMask;
    });
    // With the height test, as this shadow has to reach the ground.
    if (!shadowTest.EndTest(true)) return;
    shadow.draw = true;
    shadow.viewMatrix = shadowTest.viewMatrix;
    shadow.projectionMatrix = shadowTest.projMatrix;
    shadow.cascadeSplitDistance = shadowTest.cascadeSplitDistance;
    shadow.lightDirection = glm::vec4(shadowTest.ToLight(), 0);
    shadow.renderinglayermask = renderingLayerMask;
    shadow.shadowLayerMask = skipCasters ? light.ShadowLayerMask.value : ~0u;
    // Quality 0 has already returned for our own lists, so 1 gives 512 and anything else 1024.
    // With `shadowCasters` the size is that of the finer map.
    shadow.shadowResolution = !skipCasters ? shadowResolution : quality == 1 ? 512 : 1024;
}

void ShadowBox::FitPerObject(Camera& camera, CustomShadowData& shadow) {
    shadow.drawPerobj = false;
    if (skipCasters && !GameSetting::PerOBjShadow()) return;
    // This light moves with the camera.
    const glm::vec3 rotation = VolumeStack::Current().Get<RoleSelfShadow>().ShadowRotation.value;
    const glm::mat4 toWorld = camera.CameraToWorld();
    // The volume gives the angles in the camera's space, and its matrix carries the direction into
    // the world. ShadowTest wants the way the light travels, from light to surface, hence the
    // minus in the next step.
    const glm::vec3 toLight = engine::TransformDirection(toWorld, engine::FromEuler(rotation) * glm::vec3(0, 0, 1));
    const glm::quat way = engine::LookRotation(-toLight, glm::vec3(toWorld[1]));
    // Distance 0 keeps the camera's own far plane, and start 0 leaves the light's space at the
    // origin.
    shadowTest.StartTest(&camera, engine::ToEuler(way), 0, 0);
    VisitCasters(camera, 1, [this](Renderer& renderer, const Bounds& bounds, const Caster& caster) {
        // The first ones come some frames later, when there are programs for them.
        const engine::Surface shadowed{renderer.SharedMaterial(), renderer.Vertices(), {SelfShadowKeyword}};
        if (!renderer.IsRunning() || !engine::WarmUpLater({shadowed})->IsDone()) return;
        // Tested only after the returns above: a renderer that is not ready must not widen the
        // box, or the map would lose detail for nothing.
        if (!shadowTest.Test(bounds, caster.testAABB)) return;
        renderer.renderingLayerMask |= preObjMask;
        if (caster.source)
            caster.source->EnablePerObjShadow(renderer);
        else
            ShowSelfShadow(renderer, true);
    });
    // No height test here: the shadow falls on the characters, not on the ground.
    if (!shadowTest.EndTest(false)) return;
    shadow.drawPerobj = true;
    shadow.perobjViewMatrix = shadowTest.viewMatrix;
    shadow.perobjProjectionMatrix = shadowTest.projMatrix;
    shadow.perobjlightDirection = glm::vec4(shadowTest.ToLight(), 0);
    shadow.perRenderinglayermask = preObjMask;
    shadow.perobjResolution = shadowResolution;
    shadow.perobjDephtBias = DephtBias;
    shadow.perobjNormalBias = NormalBias;
    shadow.softPerobjShadow = !skipCasters && shadowQuality == 2;
}

}  // namespace client
