/*
 * Takes one scene through loading, showing, hiding and unloading. resState follows the loading and
 * useState the wish to see the scene, so a Show that comes too early is only noted and OnLoaded
 * carries it out. SceneLoader does the work and calls back, after which SceneSets checks whether
 * the whole set is through.
 */
#include "client/scenes/SceenNode.h"

#include <utility>

#include "client/camera/CameraManager.h"
#include "client/core/Logger.h"
#include "client/scenes/GameLogic.h"
#include "client/scenes/SceneLoader.h"
#include "client/scenes/SceneSets.h"
#include "engine/base/Log.h"
#include "engine/object/Node.h"
#include "engine/render/Camera.h"

namespace client {
namespace {

/// Logs why a scene stays dark: only a camera among its roots is found.
void TellLostCamera(engine::SceneHandle scene, const std::string& path) {
    if (SceneLoader::CameraOf(scene)) return;
    for (const engine::Ref<engine::Node> root : scene.Roots()) {
        const auto logic = root->Get<GameLogic>();
        if (!logic) continue;
        std::string fault = "none of its roots has a Camera";
        if (logic->MainCamera)
            fault = "the MainCamera of " + root->Name() + " must be a root with a Camera, but " +
                    logic->MainCamera->Path() + " is none";
        engine::LogError("Scene " + path + ": " + fault);
    }
}

}  // namespace

void SceenNode::Load() {
    // Somebody may have unloaded all scenes at once, this one with them.
    if (resState == eSceneResState::Finish && !EngineScene.IsLoaded()) resState = eSceneResState::None;
    if (resState == eSceneResState::Loading || resState == eSceneResState::Finish) return;
    resState = eSceneResState::Loading;
    // Load, Unload and Load again during one engine load make a single request: the last call only
    // sets the state back to Loading, and OnLoaded then finds the scene wanted.
    if (std::exchange(mIsComing, true)) return;
    SceneLoader::Instance->Load(ScenPath, [this](engine::SceneHandle scene) { OnLoaded(scene); });
}

void SceenNode::OnLoaded(engine::SceneHandle scene) {
    EngineScene = scene;
    mIsComing = false;
    const bool isWanted = resState == eSceneResState::Loading;
    // Set even for an unwanted scene, since Unload removes only one that is in Finish.
    resState = eSceneResState::Finish;
    if (!isWanted) {
        Logger::Error("scene need unload ={0}", ScenPath);
        return Unload();
    }
    // Cameras() is null for a scene without a camera, so the result of CameraOf can be used here.
    if (const auto cameras = Cameras())
        cameras->AddCamera(ScenPath, SceneLoader::CameraOf(scene)->Get<engine::Camera>(), false);
    TellLostCamera(scene, ScenPath);
    // Otherwise the loader hides the roots directly, because this class's own Hide returns early
    // unless useState is Use.
    if (useState == eSceneUseState::Use)
        Show(true);
    else
        SceneLoader::Hide(EngineScene);
    SceneSets::Instance->CheckAllLoad();
}

void SceenNode::Unload() {
    // Comes first, while the state is still Finish; in any other state Hide would leave the camera
    // and the roots as they are.
    Hide();
    if (resState == eSceneResState::Loading) {
        // The engine's load is not stopped. OnLoaded sees that the state is no longer Loading and
        // unloads the scene then.
        resState = eSceneResState::None;
    } else if (resState == eSceneResState::Finish) {
        resState = eSceneResState::Unloading;
        if (const auto cameras = Cameras()) cameras->RemoveCamera(ScenPath);
        SceneLoader::Instance->Unload(EngineScene, [this] { OnUnloaded(); });
    }
}

void SceenNode::OnUnloaded() {
    // Load may have been called since, and its newer state must not be overwritten.
    if (resState == eSceneResState::Unloading) resState = eSceneResState::None;
    SceneSets::Instance->CheckAllUnLoad();
}

engine::Ref<CameraManager> SceenNode::Cameras() const {
    return SceneLoader::CameraOf(EngineScene) ? CameraManager::Instance : nullptr;
}

void SceenNode::Show(bool showCamera) {
    useState = eSceneUseState::Use;
    if (resState != eSceneResState::Finish) return;
    SceneLoader::Show(EngineScene, showCamera);
    const auto cameras = showCamera ? Cameras() : nullptr;
    if (cameras && !(cameras->HasCurCamera() && cameras->CheckCameraIsTrue(ScenPath))) cameras->OpenCamera(ScenPath);
}

void SceenNode::Hide() {
    // The wish is withdrawn even when the scene is not loaded yet, so that OnLoaded will not show
    // it.
    if (std::exchange(useState, eSceneUseState::None) != eSceneUseState::Use) return;
    if (resState != eSceneResState::Finish) return;
    if (const auto cameras = Cameras()) cameras->CloseCameraByName(ScenPath);
    SceneLoader::Hide(EngineScene);
}

}  // namespace client
