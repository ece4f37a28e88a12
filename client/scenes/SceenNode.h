#pragma once

#include <cstdint>
#include <string>

#include "engine/object/World.h"

namespace client {

class CameraManager;

enum class eSceneResState : std::int32_t { None, Loading, Finish, Unloading };
enum class eSceneUseState : std::int32_t { None, Swap, Use };

/// A game scene of a set, loaded beside the others and shown or hidden as a whole. Its camera is registered by its
/// path. Lives as long as the sets do.
class SceenNode {
public:
    /// `path` counts from the folder of scenes.
    explicit SceenNode(std::string path) : ScenPath(std::move(path)) {}
    SceenNode(const SceenNode&) = delete;
    SceenNode& operator=(const SceenNode&) = delete;

    void Load();
    void Unload();
    void Show(bool showCamera);
    void Hide();

    const std::string ScenPath;
    engine::SceneHandle EngineScene;
    eSceneResState resState = eSceneResState::None;
    eSceneUseState useState = eSceneUseState::None;

private:
    void OnLoaded(engine::SceneHandle scene);
    void OnUnloaded();
    /// Null for a scene without a camera, or without a registry.
    engine::Ref<CameraManager> Cameras() const;

    /// The engine is loading it, whatever is wanted by now.
    bool mIsComing = false;
};

}  // namespace client
