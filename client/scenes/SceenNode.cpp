#include "client/scenes/SceenNode.h"

#include <utility>

#include "client/core/Logger.h"
#include "client/scenes/SceneLoader.h"
#include "client/scenes/SceneSets.h"

namespace client {

void SceenNode::Load() {
    // Somebody may have unloaded all scenes at once, this one with them.
    if (resState == eSceneResState::Finish && !EngineScene.IsLoaded()) resState = eSceneResState::None;
    if (resState == eSceneResState::Loading || resState == eSceneResState::Finish) return;
    resState = eSceneResState::Loading;
    if (std::exchange(mIsComing, true)) return;
    SceneLoader::Instance->Load(ScenPath, [this](engine::SceneHandle scene) { OnLoaded(scene); });
}

void SceenNode::OnLoaded(engine::SceneHandle scene) {
    EngineScene = scene;
    mIsComing = false;
    const bool isWanted = resState == eSceneResState::Loading;
    resState = eSceneResState::Finish;
    if (!isWanted) {
        Logger::Error("scene need unload ={0}", ScenPath);
        return Unload();
    }
    if (useState == eSceneUseState::Use)
        Show(true);
    else
        SceneLoader::Hide(EngineScene);
    SceneSets::Instance->CheckAllLoad();
}

void SceenNode::Unload() {
    Hide();
    if (resState == eSceneResState::Loading) {
        resState = eSceneResState::None;
    } else if (resState == eSceneResState::Finish) {
        resState = eSceneResState::Unloading;
        SceneLoader::Instance->Unload(EngineScene, [this] { OnUnloaded(); });
    }
}

void SceenNode::OnUnloaded() {
    if (resState == eSceneResState::Unloading) resState = eSceneResState::None;
    SceneSets::Instance->CheckAllUnLoad();
}

void SceenNode::Show(bool showCamera) {
    useState = eSceneUseState::Use;
    if (resState == eSceneResState::Finish) SceneLoader::Show(EngineScene, showCamera);
}

void SceenNode::Hide() {
    if (std::exchange(useState, eSceneUseState::None) != eSceneUseState::Use) return;
    if (resState == eSceneResState::Finish) SceneLoader::Hide(EngineScene);
}

}  // namespace client
