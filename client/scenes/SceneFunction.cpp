#include "client/scenes/SceneFunction.h"

#include "client/core/Logger.h"
#include "client/lua/HostTable.h"
#include "client/scenes/SceenNode.h"
#include "client/scenes/SceneLoader.h"
#include "client/scenes/SceneQueue.h"
#include "client/scenes/SceneSets.h"

namespace client {
namespace {

void ShowLoadedScene(const std::string& path, bool showCamera) {
    SceneSets::Instance->SetNowScene(path, showCamera);
    const engine::SceneHandle scene = SceneLoader::GetSceneByName(path);
    if (!scene.IsLoaded()) Logger::Debug("Not Load  :{0}", path);
    SceneLoader::Show(scene, showCamera);
}

}  // namespace

/// A scene is named by its path below "Scene", without the ending: "Harbour", "Fight/Deck".
const HostTable SceneFunction = {
    "scenefunction",
    OnError::Raise,
    {
        // scenefunction.CreateAllScene({"Field", "Harbour"}, id, index): both are loaded and all others go; the one at
        // that place, from 0, shows. When they stand, and one that showed has a GameLogic, CreateSceneOver(id) is
        // called. What is asked for meanwhile waits for its turn.
        {"CreateAllScene",
         [](std::vector<std::string> scenes, int id, int index) {
             SceneQueue::Instance->Push({SceneOperationType::Load, std::move(scenes), id, index});
         }},
        // scenefunction.BackScene(): all scenes go, in their turn
        {"BackScene", [] { SceneQueue::Instance->Push({SceneOperationType::Unload}); }},
        // areLoaded = scenefunction.NeedLoadScenes({"Field", "Harbour"})
        {"NeedLoadScenes", [](std::vector<std::string> scenes) { return SceneLoader::SceneIsFullyLoaded(scenes); }},
        // scenefunction.OnShowSceneAllObj("Harbour", withCamera): at once, in place of the one that shows
        {"OnShowSceneAllObj", [](std::string path, bool withCamera) { ShowLoadedScene(path, withCamera); }},
        // scenefunction.OnCloseSceneAllObj("Harbour"): it stays loaded
        {"OnCloseSceneAllObj", [](std::string path) { SceneLoader::Hide(SceneLoader::GetSceneByName(path)); }},
        // scenefunction.ChangeSceneCameraState(on): of the scene that shows
        {"ChangeSceneCameraState",
         [](bool on) {
             if (const SceenNode* shown = SceneSets::Instance->GetNowShow())
                 SceneLoader::SwitchCamera(shown->EngineScene, on);
         }},
        // scenefunction.GetSceneState(): nothing
        {"GetSceneState", [] {}},
    }};

}  // namespace client
