/*
 * Keeps the set of wanted scenes and tells the caller when it stands or has gone. Each request
 * stores one callback, and the scenes report through CheckAllLoad and CheckAllUnLoad, which run it
 * once all nodes have the awaited state. Nodes stay in Scenes after unloading, so their state can
 * still be read.
 */
#include "client/scenes/SceneSets.h"

#include <algorithm>
#include <utility>

namespace client {

void SceneSets::CreateAllSceneFunc(const std::vector<std::string>& paths, int showIndex, Action loaded) {
    // Scenes that stand before this call returns do not complete the set yet.
    mLoaded = {};
    for (const std::string& path : std::exchange(ResLoad, {}))
        if (std::ranges::find(paths, path) == paths.end()) GetScene(path).Unload();
    for (const std::string& path : paths) {
        GetScene(path).Load();
        if (showIndex-- == 0)
            SetNowScene(path, true);
        else
            GetScene(path).Hide();
        ResLoad.insert(path);
    }
    mLoaded = std::move(loaded);
    // Catches scenes that already stood during the loop; an empty list completes here as well.
    CheckAllLoad();
}

void SceneSets::RemoveALLSceneFunc(Action unloaded) {
    // Drops the callback of an earlier request that has not ended.
    mUnloaded = {};
    ResUnLoad = std::exchange(ResLoad, {});
    for (const std::string& path : ResUnLoad) GetScene(path).Unload();
    mUnloaded = std::move(unloaded);
    CheckAllUnLoad();
}

void SceneSets::SetNowScene(const std::string& path, bool showCamera) {
    SceenNode& node = GetScene(path);
    if (nowShow && nowShow != &node) nowShow->Hide();
    node.Show(showCamera);
    // The pointer stays valid because the map owns each node through a unique_ptr and erases none.
    nowShow = &node;
}

SceenNode& SceneSets::GetScene(const std::string& path) {
    auto& node = Scenes[path];
    if (!node) node = std::make_unique<SceenNode>(path);
    return *node;
}

void SceneSets::CheckAllLoad() {
    const auto stands = [this](const std::string& path) { return GetScene(path).resState == eSceneResState::Finish; };
    if (mLoaded && std::ranges::all_of(ResLoad, stands)) std::exchange(mLoaded, {})();
}

void SceneSets::CheckAllUnLoad() {
    const auto isGone = [this](const std::string& path) { return GetScene(path).resState == eSceneResState::None; };
    if (mUnloaded && std::ranges::all_of(ResUnLoad, isGone)) std::exchange(mUnloaded, {})();
}

}  // namespace client
