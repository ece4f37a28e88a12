/*
 * Draws the scene again as seen from beneath a flat surface and gives that picture to the
 * surface's material. While enabled, it is called when a camera begins: it tests whether this
 * viewer can see the surface, places a second camera in the mirrored view, draws with it and then
 * takes the fading materials out of their mirror state. The texture is kept from one camera to the
 * next, until isDirty or a disable releases it. The surface's first material is remembered,
 * because players with less quality may see another in its place.
 */
#include "client/render/PlanarReflect.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <glm/geometric.hpp>

#include "client/core/GameSetting.h"
#include "client/render/Reflection.h"
#include "engine/math/Space.h"
#include "engine/object/World.h"
#include "engine/render/Camera.h"
#include "engine/render/CameraPipelineData.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/RenderPipeline.h"
#include "engine/render/Texture.h"

namespace client {

using engine::BlendFactor;
using engine::Camera;
using engine::CameraPipelineData;
using engine::Material;
using engine::PropertyId;
using engine::RenderPipeline;
using engine::RenderTexture;

namespace {

// Works on shared materials, so other renderers that use them change too, and a material listed
// twice is visited twice: the action has to bear repeating.
void ForEachMaterial(const std::vector<engine::Ref<engine::MeshRenderer>>& renderers, const auto& action) {
    for (const engine::Ref<engine::MeshRenderer> renderer : renderers)
        for (int slot = 0; renderer && slot < renderer->MaterialCount(); ++slot)
            if (const auto material = renderer->SharedMaterial(slot)) action(*material);
}

}  // namespace

bool PlanarReflect::IsWanted() {
    return GameSetting::PlanarReflection() && GameSetting::RenderLevel() == 0;
}

void PlanarReflect::OnEnable() {
    render = GetNode().Get<engine::MeshRenderer>();
    RenderPipeline* pipeline = RenderPipeline::Find();
    if (!CubeMapReflectShader || !render || !pipeline) return SetEnabled(false);
    // Taken before UpdateSharedMaterial can put LowQualityMat into the slot, since OnDisable gives
    // this one back.
    planarMat = render->SharedMaterial();
    UpdateSharedMaterial();
    pipeline->onBeginCamera.Add(this, [this](Camera& camera) { ExecutePlanarReflections(camera); });
    if (BackGround) AddBackGround();
}

void PlanarReflect::OnDisable() {
    if (RenderPipeline* pipeline = RenderPipeline::Find()) pipeline->onBeginCamera.Remove(this);
    // Has to come before the nodes are destroyed: this switches cubeRender off, and ReleaseTexture
    // clears the target of the reflection camera.
    ReSetRendererToMirror();
    ReleaseTexture();
    if (render && planarMat) render->SetSharedMaterial(planarMat);
    if (reflectionCamera) engine::Destroy(reflectionCamera->GetNode());
    if (cubeRender) engine::Destroy(cubeRender->GetNode());
    reflectionCamera = nullptr;
    cubeRender = nullptr;
    cubeMat.reset();
}

void PlanarReflect::UpdateSharedMaterial() {
    enableReflection = IsWanted();
    if (render) render->SetSharedMaterial(enableReflection || !LowQualityMat ? planarMat : LowQualityMat);
}

void PlanarReflect::AddBackGround() {
    cubeMat = std::make_shared<Material>(CubeMapReflectShader);
    const auto cube = engine::NewNode("Background", GetNode());
    const std::uint32_t layers = m_settings.m_BackGroundLayers;
    // A node has one layer, so the lowest bit of the mask counts: 0x30 gives 4. An empty mask
    // would give 32, which is no bit of the mask, hence the 0.
    cube->SetLayer(layers ? std::countr_zero(layers) : 0);
    cubeRender = cube->Add<engine::MeshRenderer>();
    cubeRender->mesh = engine::Mesh::Cube();
    cubeRender->SetSharedMaterial(cubeMat);
    cubeRender->SetEnabled(false);
    UpdateBackGround();
}

void PlanarReflect::UpdateBackGround() {
    static const PropertyId cube = "_Cube0", middle = "_Center0", least = "_BoxMin0", most = "_BoxMax0",
                            roughness = "_Roughness";
    m_settings.m_StaticLayers &= ~(m_settings.m_BackGroundLayers | m_settings.m_ReflectLayers);
    if (!cubeRender) return;
    const glm::vec3 surface = GetNode().Position();
    const glm::vec3 half = m_settings.m_Size * 0.5f, room = surface + m_settings.m_Offset;
    cubeMat->SetTexture(cube, BackGround);
    cubeMat->SetVector(middle, glm::vec4(surface + m_settings.m_Center, 0));
    cubeMat->SetVector(least, glm::vec4(room - half, 0));
    cubeMat->SetVector(most, glm::vec4(room + half, 0));
    cubeMat->SetFloat(roughness, m_settings.m_BackGroundRoughness);
    engine::Node& node = cubeRender->GetNode();
    node.SetLocalScale(cubeBoundsSize);
    node.SetPosition(cubeBoundsCenter);
    node.SetRotation(cubeRotate);
}

void PlanarReflect::ExecutePlanarReflections(Camera& camera) {
    static const PropertyId reflection = "_PlanarReflectionTexture";
    if (enableReflection != IsWanted()) UpdateSharedMaterial();
    const auto data = camera.GetNode().Get<CameraPipelineData>();
    const bool isOverlay = data && data->cameraType == engine::CameraType::Overlay;
    const bool showsScene = camera.kind == Camera::Kind::Game && !isOverlay;
    // UpdateReflectionCamera comes last because, once it succeeds, the fading materials and the
    // background are in their mirror state until the end of this method undoes it. The reflection
    // camera has the kind Reflection and so fails showsScene, which keeps it from starting a
    // reflection of its own.
    if (!enableReflection || !planarMat || !showsScene || !IsSeenBy(camera) || !UpdateReflectionCamera(camera)) return;
    // All layers would leave the viewer nothing.
    if (m_settings.m_BackGroundLayers != 0xFFFFFFFF) camera.cullingMask &= ~m_settings.m_BackGroundLayers;
    // A change asked for while the surface is out of sight waits, as isDirty is cleared only after
    // a drawing. Releasing the texture makes the next step choose its size again.
    if (isDirty) {
        ReleaseTexture();
        UpdateBackGround();
    }
    RenderPipeline& pipeline = RenderPipeline::Current();
    if (!reflectionTexture) {
        const glm::ivec2 size = ReflectionResolution(camera, pipeline.renderScale);
        reflectionTexture =
            RenderTexture::GetTemporary(size.x, size.y, 16, engine::TextureFormat::Rgba8, "PlanarReflection");
    }
    reflectionCamera->targetTexture = reflectionTexture;

    // A copy, so that halving lodBias does not add up from camera to camera.
    engine::RenderSettings settings = pipeline.settings;
    settings.fog = false;
    settings.maximumLod = 1;
    settings.lodBias *= 0.5f;
    BeginPlanarReflections(*reflectionCamera);
    // An error ends here, so that the materials are still reset below and the viewer's own drawing
    // can go on.
    try {
        DrawReflection(*reflectionCamera, settings);
    } catch (...) {
        engine::LogCaught("planar reflection");
    }
    planarMat->SetTexture(reflection, reflectionTexture);
    ReSetRendererToMirror();
    isDirty = false;
}

bool PlanarReflect::IsSeenBy(const Camera& camera) const {
    return render && render->IsRunning() && camera.cullingMask >> GetNode().Layer() & 1 &&
           engine::MayTouch(engine::FrustumPlanes(camera.Projection() * camera.WorldToCamera()), render->WorldBounds());
}

bool PlanarReflect::UpdateReflectionCamera(const Camera& camera) {
    if (!reflectionCamera) {
        reflectionCamera = AddReflectionCamera("PlanarReflectionsCamera", GetNode());
        reflectionCamera->GetNode().SetParent(GetNode());
    }
    const engine::Node& surface = GetNode();
    const glm::vec3 normal = surface.Rotation() * engine::Normalized(m_settings.m_Normal);
    const glm::vec3 forward = camera.GetNode().Forward();
    // An orthographic view along the surface sees it edge on: forward (0, 0, 1) and normal (0, 1,
    // 0) give 0. In perspective, other rays can still meet it.
    if (camera.orthographic && std::fabs(glm::dot(forward, normal)) < 1e-5f) return false;

    const glm::vec3 position = surface.Position() + normal * planeOffset;
    const float offset = m_settings.m_ClipPlaneOffset;
    // With the surface at y = 2, an upward normal, no planeOffset and the default clip offset of
    // 0.07, the distance is -2.07, so the mirror lies at y = 2.07.
    const engine::Plane plane{normal, -glm::dot(normal, position) - offset};
    Camera& mirrored = *reflectionCamera;
    mirrored.CopyFrom(camera);
    mirrored.kind = Camera::Kind::Reflection;
    mirrored.viewport = {0, 0, 1, 1};
    mirrored.allowOcclusionCulling = false;
    mirrored.needsDepthTexture = false;
    mirrored.cullingMask = m_settings.m_ReflectLayers | m_settings.m_BackGroundLayers;
    mirrored.clear = BackGround ? Camera::Clear::Color : Camera::Clear::Skybox;
    CopySky(camera, mirrored);

    const glm::mat4 turnOver = CalculateReflectionMatrix(plane);
    mirrored.GetNode().SetPosition(engine::TransformPoint(turnOver, camera.GetNode().Position()));
    mirrored.GetNode().SetRotation(engine::LookRotation({forward.x, -forward.y, forward.z}));
    // Given as a matrix, because mirroring changes handedness, which no position and rotation can
    // express. CameraSpacePlane reads it next, so it has to be in place by then.
    mirrored.SetWorldToCamera(camera.WorldToCamera() * turnOver);
    // A little below the surface, so that no gap opens along its edge.
    const engine::Plane near = CameraSpacePlane(mirrored, position + normal * (offset - 0.1f), normal);
    // Tilts the near plane onto the surface, so that what lies below it does not block the view
    // from underneath.
    mirrored.SetProjection(engine::Oblique(camera.Projection(), near));
    SetRendererToMirror(plane);

    mirrored.GetNode().GetOrAdd<CameraPipelineData>()->renderShadows = false;
    return true;
}

void PlanarReflect::SetRendererToMirror(const engine::Plane& plane) {
    static const PropertyId side = "_PlanarReflectionNormal", fade = "_PlanarReflectionParam", source = "_SrcBlend",
                            target = "_DstBlend";
    // Describes a line, slope * d + offset: a start of 0 and an end of 10 give -0.1 and 1, hence 1
    // at the surface, 0.5 at 5 and 0 at 10. Equal distances would divide by zero, so the slope is
    // then 0.
    const float distance = m_settings.m_FadeOutStart - m_settings.m_FadeOutEnd;
    const float slope = distance != 0 ? 1 / distance : 0;
    ForEachMaterial(dynamicFadeOffObjects, [&](Material& material) {
        material.SetKeyword("_MIRROR_FADEOFF", true);
        material.SetVector(side, glm::vec4(plane.normal, plane.distance));
        material.SetVector(fade, {slope, -m_settings.m_FadeOutEnd * slope, 0, 0});
        material.SetFloat(source, static_cast<float>(BlendFactor::SrcAlpha));
        material.SetFloat(target, static_cast<float>(BlendFactor::OneMinusSrcAlpha));
    });
    if (cubeRender) cubeRender->SetEnabled(true);
}

// Sets One and Zero, the opaque blending, and not what the materials had before, so
// dynamicFadeOffObjects is meant for opaque materials.
void PlanarReflect::ReSetRendererToMirror() {
    static const PropertyId source = "_SrcBlend", target = "_DstBlend";
    ForEachMaterial(dynamicFadeOffObjects, [&](Material& material) {
        material.SetKeyword("_MIRROR_FADEOFF", false);
        material.SetFloat(source, static_cast<float>(BlendFactor::One));
        material.SetFloat(target, static_cast<float>(BlendFactor::Zero));
    });
    if (cubeRender) cubeRender->SetEnabled(false);
}

float PlanarReflect::GetScaleValue() const {
    switch (m_settings.m_ResolutionMultiplier) {
        case ResolutionMulltiplier::Full:
            return 1;
        case ResolutionMulltiplier::Third:
            return 0.33f;
        case ResolutionMulltiplier::Quarter:
            return 0.25f;
        default:
            return 0.5f;
    }
}

// 1920 by 1080 pixels at a scale of 0.5 and Quarter give 240 by 135. Fractions are cut off, and
// the lower bound of 1 keeps a tiny view from asking for an empty texture.
glm::ivec2 PlanarReflect::ReflectionResolution(const Camera& camera, float scale) const {
    return glm::max(glm::ivec2(glm::vec2(camera.PixelSize()) * scale * GetScaleValue()), glm::ivec2(1));
}

void PlanarReflect::ReleaseTexture() {
    if (reflectionCamera) reflectionCamera->targetTexture.reset();
    RenderTexture::ReleaseTemporary(reflectionTexture);
    reflectionTexture.reset();
}

}  // namespace client
