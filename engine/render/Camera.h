#pragma once

#include <boost/describe/enum.hpp>
#include <cstdint>
#include <glm/mat4x4.hpp>
#include <memory>
#include <optional>

#include "engine/math/Types.h"
#include "engine/object/Component.h"
#include "engine/object/Roster.h"

namespace engine {

class Material;
class RenderTexture;

/// Draws the world as seen from its node, along +z.
class Camera : public Component {
public:
    enum class Kind { Game, Reflection, Preview };
    enum class Clear { Skybox = 1, Color = 2, Depth = 3, Nothing = 4 };
    enum class Path { Forward, Deferred };
    BOOST_DESCRIBE_NESTED_ENUM(Kind, Game, Reflection, Preview)
    BOOST_DESCRIBE_NESTED_ENUM(Clear, Skybox, Color, Depth, Nothing)
    BOOST_DESCRIBE_NESTED_ENUM(Path, Forward, Deferred)

    Kind kind = Kind::Game;
    Clear clear = Clear::Skybox;
    Color background{0.19f, 0.3f, 0.47f, 0};
    /// Layers of nodes that it sees.
    std::uint32_t cullingMask = 0xFFFFFFFF;
    /// Cameras with a smaller one draw first.
    float depth = 0;
    /// The part of the target that it fills, in 0..1.
    Rect viewport{0, 0, 1, 1};
    float nearPlane = 0.3f;
    float farPlane = 1000;
    /// Vertical, in degrees.
    float fieldOfView = 60;
    bool orthographic = false;
    /// Half the height that it sees.
    float orthographicSize = 5;
    /// Null for the screen.
    std::shared_ptr<RenderTexture> targetTexture;
    bool allowHdr = true;
    bool allowOcclusionCulling = true;
    bool needsDepthTexture = false;
    // Templates set these. They have no effect: there is one path, one display, and smooth edges are made afterwards.
    Path renderingPath = Path::Forward;
    bool allowMsaa = true;
    int targetDisplay = 0;

    glm::ivec2 PixelSize() const;
    float Aspect() const;
    void SetAspect(float aspect) { mAspect = aspect; }

    /// World to view space, which looks along -z.
    glm::mat4 WorldToCamera() const;
    glm::mat4 CameraToWorld() const;
    glm::mat4 Projection() const;
    // These matrices stay until they are reset, whatever the node and the fields say.
    void SetWorldToCamera(const glm::mat4& matrix) { mWorldToCamera = matrix; }
    void ResetWorldToCamera() { mWorldToCamera.reset(); }
    void SetProjection(const glm::mat4& matrix) { mProjection = matrix; }
    void ResetProjection() { mProjection.reset(); }

    /// All settings, with the set matrices, but not the place of the node.
    void CopyFrom(const Camera& other);

    // Screen points are pixels from the bottom left, with the distance in front of the camera as z.

    glm::vec3 WorldToScreen(glm::vec3 point) const;
    glm::vec3 ScreenToWorld(glm::vec3 point) const;
    /// In 0..1 of the camera's own rectangle.
    glm::vec3 WorldToViewport(glm::vec3 point) const;
    glm::vec3 ViewportToWorld(glm::vec3 point) const;
    /// Begins on the near plane.
    Ray ScreenToRay(glm::vec2 point) const;

    static Roster<Camera>& All();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Roster<Camera>;
    /// Where it draws, in pixels of the target.
    Rect PixelRect() const;

    std::optional<float> mAspect;
    std::optional<glm::mat4> mWorldToCamera;
    std::optional<glm::mat4> mProjection;
    int mRosterPlace = -1;

    BOOST_DESCRIBE_CLASS(Camera, (Component),
                         (kind, clear, background, cullingMask, depth, viewport, nearPlane, farPlane, fieldOfView,
                          orthographic, orthographicSize, targetTexture, allowHdr, allowOcclusionCulling,
                          needsDepthTexture, renderingPath, allowMsaa, targetDisplay),
                         (), ())
};

/// The sky of the camera on the same node, in place of the scene's.
class CameraSkybox : public Component {
public:
    std::shared_ptr<Material> material;

private:
    BOOST_DESCRIBE_CLASS(CameraSkybox, (Component), (material), (), ())
};

}  // namespace engine
