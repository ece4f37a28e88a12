#include "client/scenes/SceenNode.h"

#include "client/core/GameLogic.h"
#include "client/core/Logger.h"
#include "client/resources/MBundleManager.h"
#include "client/resources/ResourceLinks.h"
#include "engine/asset/Scenes.h"
#include "engine/render/Camera.h"

namespace client {

using engine::Camera;
using engine::Node;
using engine::Ref;

std::string SceenNode::BundlePath() const {
    return Resource::GetScenePath(ScenPath);
}

void SceenNode::Load() {
    // Somebody may have unloaded all scenes at once, this one with them.
    if (resState == eSceneResState::Finish && !EngineScene.IsLoaded()) {
        ResourceLinks::Current().RemoveCamera(ScenPath);
        resState = eSceneResState::None;
    }
    if (resState == eSceneResState::Loading || resState == eSceneResState::Finish) return;
    resState = eSceneResState::Loading;
    if (std::exchange(mIsComing, true)) return;
    MBundleManager::Instace->LoadScene(BundlePath(), false, true,
                                       [self = shared_from_this()](const auto&) { self->LoadEngineScene(); });
}

void SceenNode::LoadEngineScene() {
    const auto loading = engine::LoadSceneLater("Scene/" + ScenPath);
    loading->WhenDone([self = shared_from_this(), operation = loading.get()] { self->OnLoaded(operation->Result()); });
}

void SceenNode::OnLoaded(engine::SceneHandle scene) {
    EngineScene = scene;
    mIsComing = false;
    const bool isWanted = resState == eSceneResState::Loading;
    resState = eSceneResState::Finish;
    if (!isWanted) {
        Logger::Error("scene need unload ={0}", ScenPath);
        Unload();
        return;
    }
    TakeCameras(useState == eSceneUseState::Use);
    if (useState == eSceneUseState::Use) Show(true);
    MBundleManager::Instace->CheckAllLoad();
}

void SceenNode::TakeCameras(bool all) {
    bool isFirst = true;
    for (const Ref<Node> root : EngineScene.Roots()) {
        const Ref<Camera> camera = root->Get<Camera>();
        if (camera && (all || isFirst))
            ResourceLinks::Current().AddCamera(ScenPath, camera, false);
        else if (!all)
            root->SetActive(false);
        if (camera) isFirst = false;
    }
}

void SceenNode::Unload() {
    Hide();
    if (resState == eSceneResState::Loading) {
        resState = eSceneResState::None;
    } else if (resState == eSceneResState::Finish) {
        ResourceLinks::Current().RemoveCamera(ScenPath);
        resState = eSceneResState::Unloading;
        const auto unloading = EngineScene.IsLoaded() ? engine::UnloadSceneLater(EngineScene.Name()) : nullptr;
        if (unloading)
            unloading->WhenDone([self = shared_from_this()] { self->OnUnloaded(); });
        else
            OnUnloaded();
    }
}

void SceenNode::OnUnloaded() {
    MBundleManager::Instace->Unload(BundlePath());
    if (resState == eSceneResState::Unloading) resState = eSceneResState::None;
    MBundleManager::Instace->CheckAllUnLoad();
}

void SceenNode::Show(bool showCamera) {
    const ResourceLinks& links = ResourceLinks::Current();
    useState = eSceneUseState::Use;
    if (resState != eSceneResState::Finish) return;
    const bool hadCamera = links.HasCurCamera();
    bool isCameraShown = !showCamera;
    for (const Ref<Node> root : EngineScene.Roots()) {
        if (isCameraShown || !root->Get<Camera>()) {
            root->SetActive(true);
        } else {
            // The registry switches the camera's node.
            if (!hadCamera || !links.CheckCameraIsTrue(ScenPath)) links.OpenCamera(ScenPath);
            isCameraShown = true;
        }
        if (const Ref<GameLogic> logic = root->Get<GameLogic>()) GameLogic::Instance = logic;
    }
    engine::World::Current().SetActiveScene(EngineScene);
}

void SceenNode::Hide() {
    if (useState != eSceneUseState::Use) return;
    useState = eSceneUseState::None;
    if (resState != eSceneResState::Finish) return;
    bool isCameraClosed = false;
    for (const Ref<Node> root : EngineScene.Roots()) {
        if (!isCameraClosed && root->Get<Camera>()) {
            ResourceLinks::Current().CloseCameraByName(ScenPath);
            isCameraClosed = true;
        } else {
            root->SetActive(false);
        }
    }
}

}  // namespace client
