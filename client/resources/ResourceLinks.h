#pragma once

#include <functional>
#include <string>

#include "engine/object/Ref.h"

namespace engine {
class Camera;
}  // namespace engine

namespace client {

/// What loading calls in the parts of the client above it. Each of them fills in its own at start-up; until then
/// nothing happens.
struct ResourceLinks {
    // The registry of scene cameras.
    std::function<void(const std::string& name, engine::Ref<engine::Camera> camera, bool open)> AddCamera =
        [](auto&&...) {};
    std::function<void(const std::string& name)> RemoveCamera = [](auto&&) {};
    std::function<void(const std::string& name)> OpenCamera = [](auto&&) {};
    std::function<void(const std::string& name)> CloseCameraByName = [](auto&&) {};
    std::function<bool()> HasCurCamera = [] { return false; };
    /// Whether the current camera has that name.
    std::function<bool(const std::string& name)> CheckCameraIsTrue = [](auto&&) { return false; };
    /// Drops what the fight cameras made for a scene.
    std::function<void()> ChangeScnenClean = [] {};

    // The queue of scene operations that scripts fill.
    std::function<void()> DequeueSceneOperation = [] {};
    std::function<void()> DoSceneOperation = [] {};
    std::function<void()> CloseFightCamera = [] {};

    /// Switches the camera of the windows on, if there is one.
    std::function<void()> ShowUICamera = [] {};
    /// Shows what belongs to a cut-scene again, while one plays.
    std::function<void()> ShowCutSceneUI = [] {};

    static ResourceLinks& Current();
};

}  // namespace client
