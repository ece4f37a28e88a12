#pragma once

#include <glm/vec4.hpp>

namespace engine {
class Camera;
}

namespace client {

/// How one of the extra forward passes draws.
struct AddForwardsSettings {
    /// Draws with a projection of its own, from the camera's place.
    bool overrideCamera = false;
    /// The next pass has the camera's own again.
    bool restoreCamera = true;
    bool clearDepth = false;
    /// Is added to the last column of the projection, and so moves the picture.
    glm::vec4 offset{0};
    bool orthographic = false;
    /// Half the height that it sees, or degrees.
    float sizeOrFov = 60;
    float nearClipPlane = 0.1f;
    float farClipPlane = 20;
};

/// A 3D model between the widgets of a camera, which one of the eight extra forward passes draws.
class ICustomForward {
public:
    virtual ~ICustomForward() = default;
    virtual bool IsActive(const engine::Camera& camera) const = 0;
    /// Whether the depths are cleared before the model, and again before what comes after it.
    virtual bool ClearDepth() const = 0;
    virtual bool ResetDepth() const = 0;
    /// The pass, 1 to 8; 0 for none.
    virtual int Layering() const = 0;
    /// How many more passes must run for what lies over the model.
    virtual int LayeringOffset() const = 0;
    /// Whether the post effects cover the model too.
    virtual bool EnablePost() const = 0;
    /// Fills in the projection; false for that of the camera.
    virtual bool OverrideCamera(AddForwardsSettings& settings) const = 0;
};

/// A blur of everything that was drawn before one of the extra forward passes.
class IInsertPost {
public:
    virtual ~IInsertPost() = default;
    virtual bool IsActive(const engine::Camera& camera) const = 0;
    /// The pass, 1 to 8; others are ignored.
    virtual int Layer() const = 0;
    virtual int LayeringOffset() const = 0;
};

}  // namespace client
