#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/object/World.h"

namespace client {

enum class eSceneResState : std::int32_t { None, Loading, Finish, Unloading };
enum class eSceneUseState : std::int32_t { None, Swap, Use };

/// One game scene, loaded beside the others and shown or hidden as a whole.
class SceenNode : public std::enable_shared_from_this<SceenNode> {
public:
    /// Below the folder of scenes.
    explicit SceenNode(std::string path) : ScenPath(std::move(path)) {}

    void Load();
    void Unload();
    void Show(bool showCamera);
    void Hide();

    const std::string ScenPath;
    engine::SceneHandle EngineScene;
    eSceneResState resState = eSceneResState::None;
    eSceneUseState useState = eSceneUseState::None;

private:
    std::string BundlePath() const;
    void LoadEngineScene();
    void OnLoaded(engine::SceneHandle scene);
    void OnUnloaded();
    /// Hands the scene's cameras to their registry; without `all` only the first, and hides everything else.
    void TakeCameras(bool all);

    /// The engine is loading it, whatever is wanted by now.
    bool mIsComing = false;
};

}  // namespace client
