/*
 * Derives a camera's matrices from its fields and its node, and uses them to take points between
 * world, viewport and screen. A matrix or aspect that was set wins over the derived one, and since
 * the conversions ask WorldToCamera and Projection, it reaches them too. Nothing is cached, so a
 * changed field or a moved node counts from the next call.
 */
#include "engine/render/Camera.h"

#include <glm/matrix.hpp>

#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/render/RenderDevice.h"
#include "engine/render/Texture.h"

namespace engine {

Roster<Camera>& Camera::All() {
    // Built at the first call, so it exists whenever a camera joins.
    static Roster<Camera> all;
    return all;
}

void Camera::OnEnable() {
    All().Join(*this);
}
void Camera::OnDisable() {
    All().Leave(*this);
}

Rect Camera::PixelRect() const {
    const glm::vec2 size =
        targetTexture ? glm::vec2(targetTexture->Width(), targetTexture->Height()) : glm::vec2(ScreenSize());
    return {viewport.x * size.x, viewport.y * size.y, viewport.width * size.x, viewport.height * size.y};
}

glm::ivec2 Camera::PixelSize() const {
    const Rect rect = PixelRect();
    // At least one pixel each way, so that Aspect doesn't divide by zero for an empty viewport.
    return glm::max(glm::ivec2(glm::round(glm::vec2(rect.width, rect.height))), glm::ivec2(1));
}

float Camera::Aspect() const {
    const glm::vec2 size = PixelSize();
    return mAspect.value_or(size.x / size.y);
}

glm::mat4 Camera::WorldToCamera() const {
    return mWorldToCamera ? *mWorldToCamera : ViewMatrix(GetNode().Position(), GetNode().Rotation());
}

glm::mat4 Camera::CameraToWorld() const {
    return glm::inverse(WorldToCamera());
}

glm::mat4 Camera::Projection() const {
    if (mProjection) return *mProjection;
    return orthographic ? Orthographic(orthographicSize, Aspect(), nearPlane, farPlane)
                        : Perspective(fieldOfView, Aspect(), nearPlane, farPlane);
}

// The target texture is shared, not duplicated, and mRosterPlace stays this camera's own. A new
// setting must be added here by hand.
void Camera::CopyFrom(const Camera& other) {
    kind = other.kind;
    clear = other.clear;
    background = other.background;
    cullingMask = other.cullingMask;
    depth = other.depth;
    viewport = other.viewport;
    nearPlane = other.nearPlane;
    farPlane = other.farPlane;
    fieldOfView = other.fieldOfView;
    orthographic = other.orthographic;
    orthographicSize = other.orthographicSize;
    targetTexture = other.targetTexture;
    allowHdr = other.allowHdr;
    allowOcclusionCulling = other.allowOcclusionCulling;
    needsDepthTexture = other.needsDepthTexture;
    renderingPath = other.renderingPath;
    allowMsaa = other.allowMsaa;
    targetDisplay = other.targetDisplay;
    mAspect = other.mAspect;
    mWorldToCamera = other.mWorldToCamera;
    mProjection = other.mProjection;
}

glm::vec3 Camera::WorldToViewport(glm::vec3 point) const {
    const glm::vec4 view = WorldToCamera() * glm::vec4(point, 1);
    const glm::vec4 clip = Projection() * view;
    // A point in the camera's plane can have w = 0; 1 keeps the division defined.
    const float w = clip.w != 0 ? clip.w : 1;
    // Brings -1..1 to 0..1: clip x 1 with w 2 gives 0.75. View space looks along -z, so the
    // distance is negated.
    return {(clip.x / w + 1) / 2, (clip.y / w + 1) / 2, -view.z};
}

glm::vec3 Camera::ViewportToWorld(glm::vec3 point) const {
    const glm::mat4 projection = Projection();
    // A point straight ahead at that distance yields the clip z and w that belong to it.
    // Multiplying by w undoes the division in WorldToViewport: with w 10, viewport x 0.75 becomes
    // clip x 5.
    const glm::vec4 clip = projection * glm::vec4(0, 0, -point.z, 1);
    const glm::vec4 at((point.x * 2 - 1) * clip.w, (point.y * 2 - 1) * clip.w, clip.z, clip.w);
    const glm::vec4 world = glm::inverse(projection * WorldToCamera()) * at;
    return glm::vec3(world) / (world.w != 0 ? world.w : 1);
}

glm::vec3 Camera::WorldToScreen(glm::vec3 point) const {
    const Rect rect = PixelRect();
    const glm::vec3 inside = WorldToViewport(point);
    return {rect.x + inside.x * rect.width, rect.y + inside.y * rect.height, inside.z};
}

glm::vec3 Camera::ScreenToWorld(glm::vec3 point) const {
    const Rect rect = PixelRect();
    return ViewportToWorld({(point.x - rect.x) / rect.width, (point.y - rect.y) / rect.height, point.z});
}

Ray Camera::ScreenToRay(glm::vec2 point) const {
    // Both points lie under the same pixel, so their difference is the direction in orthographic
    // views too.
    const glm::vec3 start = ScreenToWorld({point, nearPlane});
    return {start, Normalized(ScreenToWorld({point, farPlane}) - start)};
}

}  // namespace engine
