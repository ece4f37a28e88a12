#include "client/scenes/ScriptFunctions.h"

#include "client/camera/CameraManager.h"
#include "client/core/Game.h"
#include "client/core/Logger.h"
#include "client/lua/HostTable.h"
#include "client/lua/LuaCall.h"
#include "client/render/CameraStackManager.h"
#include "client/render/EffectManager.h"
#include "client/render/ScreenCaptureEffect.h"
#include "client/resources/LoadTicket.h"
#include "client/scenes/SceenNode.h"
#include "client/scenes/SceneLoader.h"
#include "client/scenes/SceneQueue.h"
#include "client/scenes/SceneSets.h"
#include "engine/base/Log.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"

namespace client {
namespace {

void ShowLoadedScene(const std::string& path, bool showCamera) {
    SceneSets::Instance->SetNowScene(path, showCamera);
    const engine::SceneHandle scene = SceneLoader::GetSceneByName(path);
    if (!scene.IsLoaded()) Logger::Debug("Not Load  :{0}", path);
    if (!scene.IsValid()) return;
    SceneLoader::Show(scene, showCamera);
    // Its camera may be none of its roots.
    const auto cameras = CameraManager::Instance;
    if (!showCamera)
        cameras->CloseCameraByName(path);
    else if (!cameras->HasCurCamera() || !cameras->CheckCameraIsTrue(path))
        cameras->OpenCamera(path);
}

void HideLoadedScene(const std::string& path) {
    SceneLoader::Hide(SceneLoader::GetSceneByName(path));
    CameraManager::Instance->CloseCameraByName(path);
}

void ShowSceneThroughItsCamera(bool on) {
    if (!on) return CameraManager::Instance->CloseCurCamera(true);
    if (const SceenNode* shown = SceneSets::Instance->GetNowShow())
        CameraManager::Instance->OpenCamera(shown->ScenPath);
}

/// Keeps the next frame of the current camera. The effect holds the load of its template while it lives.
void CreateTransition(const std::string& path) {
    const auto load = std::make_shared<LoadTicket>();
    *load = LoadTicket(path, [=](const std::shared_ptr<engine::Asset>& asset) {
        const auto source = std::dynamic_pointer_cast<engine::Template>(asset);
        if (!source) return engine::LogError("CreateScreenCaptureEffect resObj is null ; bundle:" + path);
        const auto node = engine::Instantiate(source->Root(), Game::Instance->EffectRoot);
        const auto effect = node->GetBelow<ScreenCaptureEffect>();
        if (!effect) {
            engine::Destroy(node);
            return Logger::Error("{0} has no ScreenCaptureEffect", path);
        }
        effect->source = load;
        effect->StartEffect(CameraManager::Instance->GetCurCamera(), [] { LuaCall::Do(LuaFunc::ScreenCaptureOver); });
    });
}

void PlayTransition() {
    const auto effect = ScreenCaptureEffect::instance;
    if (!effect) return;
    effect->Play([effect] {
        // The game may end while it plays.
        if (LuaCall::IsInit) LuaCall::Do(LuaFunc::DissolveOver);
        effect->OnDestroySelf();
    });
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
        {"OnCloseSceneAllObj", [](std::string path) { HideLoadedScene(path); }},
        // scenefunction.ChangeSceneCameraState(on): the camera of the scene that shows, or none
        {"ChangeSceneCameraState", [](bool on) { ShowSceneThroughItsCamera(on); }},
        // scenefunction.ChangeSceneColor(1): the look of what is remembered; 0 for the usual one
        {"ChangeSceneColor",
         [](int value) {
             if (CameraStackManager::Instance) CameraStackManager::Instance->SetMemoryFormatEnable(value == 1);
         }},
        // scenefunction.SetAllCellEffectVisible(effect, shown)
        {"SetAllCellEffectVisible",
         [](std::uint64_t effect, bool shown) { EffectManager::Instance().SetAllCellEffectVisible(effect, shown); }},
        // scenefunction.CreateScreenCaptureEffect("Effect_/Dissolve.prefab"): keeps the picture of the scene and shows
        // it over everything from when ScreenCaptureOver() is called
        {"CreateScreenCaptureEffect", [](std::string path) { CreateTransition(path); }},
        // scenefunction.OpenScreenCaptureEffect(): lets it go; DissolveOver() is called at the end
        {"OpenScreenCaptureEffect", [] { PlayTransition(); }},
        // scenefunction.DestroyScreenCaptureEffect(): at once
        {"DestroyScreenCaptureEffect",
         [] {
             if (ScreenCaptureEffect::instance) ScreenCaptureEffect::instance->OnDestroySelf();
         }},
        // scenefunction.GetSceneState(): nothing
        {"GetSceneState", [] {}},
    }};

}  // namespace client
