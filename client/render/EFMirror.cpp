/*
 * Renders the scene from a mirrored camera into a texture just before a viewing camera draws the
 * mirror. OnWillRender guards against nesting and calls DrawMirrored, which gets a helper camera
 * for that viewer, copies the viewer's settings, sets the mirrored matrices and hands the picture
 * to the renderer. Helper cameras are kept per viewer, while one texture serves them all and is
 * overwritten by each drawing.
 */
#include "client/render/EFMirror.h"

#include <algorithm>
#include <glm/geometric.hpp>

#include "client/core/GameLayer.h"
#include "client/render/Reflection.h"
#include "engine/math/Space.h"
#include "engine/object/World.h"
#include "engine/render/Material.h"
#include "engine/render/RenderPipeline.h"
#include "engine/render/Texture.h"

namespace client {

using engine::Camera;
using engine::RenderTexture;

namespace {

engine::PropertyId ReflectionPicture() {
    static const engine::PropertyId name = "_ReflectionTex";
    return name;
}

}  // namespace

void EFMirror::OnEnable() {
    render = GetNode().Get<engine::Renderer>();
}

// Takes the picture off the renderer before the texture is let go, and destroys the helper
// cameras, which this component made.
void EFMirror::OnDisable() {
    if (render) render->Block().Remove(ReflectionPicture());
    m_ReflectionTexture.reset();
    for (const auto& [viewer, reflection] : m_ReflectionCameras)
        if (reflection) engine::DestroyNow(reflection->GetNode());
    m_ReflectionCameras.clear();
}

void EFMirror::OnWillRender(Camera& camera) {
    if (!render || !render->IsRunning() || !render->SharedMaterial()) return;
    camera.needsDepthTexture = true;
    // The flag is shared by all mirrors. Drawing a reflection can bring another mirror here, which
    // then returns at once instead of recursing.
    if (std::exchange(s_InsideRendering, true)) return;
    try {
        DrawMirrored(camera);
    } catch (...) {
        engine::LogCaught(Description());
    }
    s_InsideRendering = false;
}

void EFMirror::DrawMirrored(const Camera& viewer) {
    Camera& reflection = CreateMirrorObjects(viewer);
    const glm::vec3 eye = viewer.GetNode().Position(), position = GetNode().Position();
    const glm::vec3 normal = m_IsFlatMirror ? glm::vec3(0, 1, 0) : engine::Normalized(eye - position);
    UpdateCameraModes(viewer, reflection);
    // The fourth value is the plane's distance term: a floor at height 2 with an offset of 0.07
    // gives -2.07, a plane at height 2.07. The near plane below goes through the same height, so
    // what lies under the mirror is cut away.
    const glm::mat4 turnOver = CalculateReflectionMatrix({normal, -glm::dot(normal, position) - m_ClipPlaneOffset});
    reflection.SetWorldToCamera(viewer.WorldToCamera() * turnOver);
    const engine::Plane near = CameraSpacePlane(reflection, position + normal * m_ClipPlaneOffset, normal);
    reflection.SetProjection(engine::Oblique(viewer.Projection(), near));
    reflection.cullingMask = m_ReflectLayers & ~GAMELAYER::Mask(GAMELAYER::Mirror);
    reflection.targetTexture = m_ReflectionTexture;

    engine::Node& node = reflection.GetNode();
    const glm::vec3 angles = engine::ToEuler(viewer.GetNode().Rotation());
    node.SetPosition(engine::TransformPoint(turnOver, eye));
    node.SetRotation(engine::FromEuler({0, angles.y, angles.z}));
    // A copy, so dropping the pixel lights affects this reflection and not the pipeline's own
    // settings.
    engine::RenderSettings settings = engine::RenderPipeline::Current().settings;
    if (m_DisablePixelLights) settings.pixelLightCount = 0;
    DrawReflection(reflection, settings);
    render->SharedMaterial()->SetTexture(ReflectionPicture(), m_ReflectionTexture);
    // Other mirrors may have the same material.
    render->Block().SetTexture(ReflectionPicture(), m_ReflectionTexture);
}

Camera& EFMirror::CreateMirrorObjects(const Camera& viewer) {
    const int size = std::max(m_TextureSize, 1);
    if (!m_ReflectionTexture || m_ReflectionTexture->Width() != size)
        m_ReflectionTexture = std::make_shared<RenderTexture>(size, size, 16, engine::TextureFormat::Rgba8,
                                                              "_MirrorReflection" + std::to_string(Id()));
    // Drops rows whose viewer has gone, together with their helper camera, and rows whose helper
    // has gone, so that it is made anew below.
    std::erase_if(m_ReflectionCameras, [](const auto& row) {
        if (!row.first && row.second) engine::Destroy(row.second->GetNode());
        return !row.first || !row.second;
    });
    // The lookup adds an empty row for a new viewer, which is filled at once.
    engine::Ref<Camera>& reflection = m_ReflectionCameras[viewer];
    if (!reflection)
        reflection = AddReflectionCamera(
            "Mirror Refl Camera id" + std::to_string(Id()) + " for " + std::to_string(viewer.Id()), GetNode());
    return *reflection;
}

void EFMirror::UpdateCameraModes(const Camera& viewer, Camera& reflection) const {
    reflection.kind = Camera::Kind::Reflection;
    // Clear::Nothing in the settings stands for taking the viewer's own way of clearing.
    reflection.clear = ClearFlag == Camera::Clear::Nothing ? viewer.clear : ClearFlag;
    if (viewer.clear == Camera::Clear::Skybox) CopySky(viewer, reflection);
    reflection.background = viewer.background;
    reflection.nearPlane = viewer.nearPlane;
    reflection.farPlane = viewer.farPlane;
    reflection.orthographic = viewer.orthographic;
    reflection.orthographicSize = viewer.orthographicSize;
    reflection.fieldOfView = viewer.fieldOfView;
    reflection.SetAspect(viewer.Aspect());
}

}  // namespace client
