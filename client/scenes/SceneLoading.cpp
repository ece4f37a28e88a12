// The half of MBundleManager that loads scenes.

#include <algorithm>
#include <utility>

#include "client/core/Game.h"
#include "client/core/GameLogic.h"
#include "client/resources/MBundleManager.h"
#include "client/resources/ResourceLinks.h"
#include "client/resources/vessa/Assets.h"
#include "client/resources/vessa/BundleAsset.h"
#include "client/scenes/SceenNode.h"
#include "engine/asset/Scenes.h"
#include "engine/base/Log.h"

namespace client {

using engine::Node;
using engine::Ref;

namespace {

// UnloadAllScenes and CloseScenes both pass over this scene, so it is neither counted nor closed.
constexpr const char* StartScene = "Startup";

// Without a slash rfind gives npos, and npos + 1 wraps to 0, so the whole name stays: "Fight/Deck"
// gives "Deck", "Harbour" gives "Harbour".
std::string LastPart(const std::string& path) {
    return path.substr(path.rfind('/') + 1);
}

/// The scenes of the world map are kept, hidden: they take too long to load.
bool IsKept(const std::string& name) {
    return name.find("S_ZJMCD") != std::string::npos || name.find("MapWorld") != std::string::npos;
}

}  // namespace

void MBundleManager::CreateAllSceneFunc(const std::vector<std::string>& paths, int showIndex) {
    // ResLoad is emptied before the loop and refilled below, so in the end it holds just the named
    // paths. A scene that is in both sets is not unloaded.
    for (const std::string& path : std::exchange(ResLoad, {}))
        if (std::find(paths.begin(), paths.end(), path) == paths.end()) GetScene(path)->Unload();
    for (const std::string& path : paths) {
        const auto node = GetScene(path);
        node->Load();
        // Counts down to the place of the scene to show: with showIndex 1 the first pass sees 1
        // and hides, the second sees 0 and shows. With -1 every scene stays hidden.
        if (showIndex-- == 0)
            SetNowScene(path, true);
        else
            node->Hide();
        ResLoad.insert(path);
    }
    // Needed for scenes that stand already, and for an empty list, which counts as loaded at once.
    CheckAllLoad();
}

void MBundleManager::SetNowScene(const std::string& path, bool showCamera) {
    const auto node = GetScene(path);
    // The comparison keeps a scene that is shown again from being hidden first.
    if (nowShow && nowShow != node) nowShow->Hide();
    node->Show(showCamera);
    nowShow = node;
}

// Creates the node on first use, so callers never get null. Unloading leaves the node in Scenes,
// where its resState can still be asked for.
std::shared_ptr<SceenNode> MBundleManager::GetScene(const std::string& path) {
    auto& node = Scenes[path];
    if (!node) node = std::make_shared<SceenNode>(path);
    return node;
}

void MBundleManager::RemoveALLSceneFunc() {
    // Must be set before the first Unload, since CheckAllUnLoad does nothing without it.
    mIsUnloadingAll = true;
    ResUnLoad = std::exchange(ResLoad, {});
    // The loop runs over a copy because CheckAllUnLoad clears ResUnLoad, which must not happen to
    // a set that is being walked.
    const auto paths = ResUnLoad;
    for (const std::string& path : paths) GetScene(path)->Unload();
    CheckAllUnLoad();
}

void MBundleManager::CheckAllLoad() {
    const auto stands = [this](const std::string& path) { return GetScene(path)->resState == eSceneResState::Finish; };
    if (std::all_of(ResLoad.begin(), ResLoad.end(), stands)) LoadAllCallBack();
}

void MBundleManager::CheckAllUnLoad() {
    // A scene that only made place for others ends no operation of the queue.
    if (!mIsUnloadingAll) return;
    const auto isGone = [this](const std::string& path) { return GetScene(path)->resState == eSceneResState::None; };
    if (!std::all_of(ResUnLoad.begin(), ResUnLoad.end(), isGone)) return;
    // The flag and the set are reset before the callback, because that may start the next
    // operation, which fills them anew.
    mIsUnloadingAll = false;
    ResUnLoad.clear();
    UnloadAllCallBack();
}

void MBundleManager::LoadAllCallBack() {
    // The finished operation leaves the queue first, then GameLogic hears of the set, and only
    // then may the next operation change the scenes again.
    ResourceLinks::Current().DequeueSceneOperation();
    if (GameLogic::Instance) GameLogic::Instance->LoadOver();
    ResourceLinks::Current().DoSceneOperation();
}

void MBundleManager::UnloadAllCallBack() {
    ResourceLinks::Current().DequeueSceneOperation();
    ResourceLinks::Current().DoSceneOperation();
}

void MBundleManager::LoadScene(const std::string& name, bool sync, bool additive, Callback callback) {
    const std::string path = SetAssetName(name);
    RequireAssetLoaing(path);
    const std::shared_ptr<vessa::Asset> asset = vessa::Assets::LoadScene(path, !sync, additive);
    // The asset stores this callback, so it holds the asset weakly; a shared pointer would make
    // the asset keep itself alive.
    const auto arrive = [self = Ref(this), path, weak = std::weak_ptr(asset), callback](vessa::Asset& loaded) {
        callback(loaded.asset);
        if (self) self->RequireAsset(path, weak.lock());
    };
    // The rising number gives each request its own key, even when several wait for the same scene.
    asset->completed.Add({this, ++mWaiting}, arrive);
}

void MBundleManager::PrepareScene(const std::string& sceneName, std::function<void()> afterLoaded, bool onlyLoad) {
    // A scene that is already on its way is not loaded a second time just to be hidden: the action
    // joins those that wait, or runs at once if the scene stands.
    if (onlyLoad && sceneLoad.contains(sceneName)) {
        if (SceneIsFullyLoaded(sceneName))
            afterLoaded();
        else
            loadedSceneFunDic[sceneName].push_back(std::move(afterLoaded));
        return;
    }
    loadedSceneFunDic[sceneName].push_back(std::move(afterLoaded));
    // Noted before the routine starts, so that a further request finds it. OnPrepared takes it out
    // again.
    sceneLoad.insert(sceneName);
    engine::Start(Game::Instance, PrepareSceneCo(sceneName, onlyLoad));
}

// The name is taken by value because the routine outlives the call that starts it. It waits frame
// by frame until no scene is being unloaded, loads the bundle, and goes on in LoadSceneImpl.
engine::Routine MBundleManager::PrepareSceneCo(std::string sceneName, bool onlyLoad) {
    while (!unloadingScene.empty()) co_await engine::EndOfFrame();
    const auto load = [self = Ref(this), sceneName, onlyLoad](const auto&) {
        self->LoadSceneImpl(sceneName, onlyLoad);
    };
    LoadScene(Resource::GetScenePath(sceneName), false, true, load);
}

void MBundleManager::LoadSceneImpl(const std::string& sceneName, bool onlyLoad) {
    if (onlyLoad) {
        LoadEngineScene(sceneName, [sceneName] {
            // Runs before OnPrepared, so the waiting actions find the roots already switched off.
            OperatingSceneObjs(GetSceneByName(sceneName), [](Ref<Node> root) { root->SetActive(false); });
            ResourceLinks::Current().CloseCameraByName(sceneName);
        });
    } else {
        // The old scene's logic and fight camera are let go before loading starts, so that neither
        // is taken for the new scene's.
        GameLogic::Instance = nullptr;
        ResourceLinks::Current().CloseFightCamera();
        LoadEngineScene(sceneName, [] {});
    }
}

void MBundleManager::LoadEngineScene(const std::string& sceneName, const std::function<void()>& after) {
    const bool isLoaded = SceneIsFullyLoaded(sceneName);
    engine::LogInfo(std::string("sceneName isLoaded = ") + (isLoaded ? "True" : "False"));
    if (isLoaded) return;
    engine::LogInfo("load scene : " + sceneName);
    // The step in `after` runs in any case, but the waiting actions only while the manager still
    // exists.
    engine::LoadSceneLater("Scene/" + sceneName)->WhenDone([self = Ref(this), sceneName, after] {
        after();
        if (self) self->OnPrepared(sceneName);
    });
}

void MBundleManager::OnPrepared(const std::string& sceneName) {
    sceneLoad.erase(sceneName);
    // The list is taken out of the map before it is run, so an action that prepares the same scene
    // again starts a new list instead of changing this one.
    const auto waiting = loadedSceneFunDic.extract(sceneName);
    engine::LogInfo("load scene completed : " + sceneName + " ContainsKey=" + (waiting ? "True" : "False"));
    if (!waiting) return;
    for (const auto& action : waiting.mapped()) {
        // An action that throws is logged and the remaining ones still run.
        try {
            if (action) action();
        } catch (...) {
            engine::LogCaught("scene " + sceneName);
        }
    }
}

void MBundleManager::UnloadAllScenes(std::function<void()> callback) {
    unloadAllScenescallback = std::move(callback);
    // The names are gathered completely before anything closes, since OnSceneClosed compares
    // counts. With "Startup", "Harbour" and "MapWorld" loaded two are needed: "MapWorld" counts at
    // once, "Harbour" when it has gone, and then the callback runs.
    needUnloadScenes.clear();
    hasBeenUnloadScenes.clear();
    for (const engine::SceneHandle scene : engine::World::Current().Scenes())
        if (scene.IsLoaded() && scene.Name() != StartScene) needUnloadScenes.insert(scene.Name());
    // With nothing to close OnSceneClosed would not be reached, so the callback runs from here.
    if (needUnloadScenes.empty()) {
        if (unloadAllScenescallback) unloadAllScenescallback();
        return;
    }
    CloseScenes([](const std::string&) { return true; });
}

void MBundleManager::CloseScenes(const std::function<bool(const std::string& name)>& filter) {
    for (const engine::SceneHandle scene : engine::World::Current().Scenes())
        if (scene.IsValid() && scene.Name() != StartScene && filter(scene.Name())) UnLoadSceneImpl(scene);
}

void MBundleManager::UnLoadSceneImpl(engine::SceneHandle scene) {
    const std::string name = scene.Name();
    // A scene that is already being unloaded is not unloaded twice.
    if (unloadingScene.contains(name)) return;
    if (IsKept(name)) {
        // A kept scene is only switched off and counts as closed at once; its bundle stays too.
        OperatingSceneObjs(scene, [](Ref<Node> root) { root->SetActive(false); });
        return OnSceneClosed(name);
    }
    const std::string path = scene.Path();
    // What follows the prefix in the path names the bundle. The min keeps substr from throwing
    // when the path is shorter than the prefix; the name is then empty.
    const auto close = [self = Ref(this), name, bundle = path.substr(std::min(prefix.size(), path.size()))] {
        if (!self) return;
        self->Unload(bundle);
        // Erased before OnSceneClosed, so that whatever the callback asks for no longer sees this
        // scene as being unloaded.
        self->unloadingScene.erase(name);
        self->OnSceneClosed(name);
    };
    // Must come before the unloading, because close may run at once and erase the name. Inserted
    // afterwards it would stay, and PrepareSceneCo would wait without end.
    unloadingScene.insert(name);
    if (const auto unloading = engine::UnloadSceneLater(name))
        unloading->WhenDone(close);
    else
        close();
}

void MBundleManager::OnSceneClosed(const std::string& name) {
    hasBeenUnloadScenes.insert(name);
    // The callback is taken out before it runs, so it runs once and may itself ask for another
    // unloading.
    if (hasBeenUnloadScenes.size() == needUnloadScenes.size() && unloadAllScenescallback)
        std::exchange(unloadAllScenescallback, {})();
}

bool MBundleManager::CloseOtherScenes(const std::vector<std::string>& names) {
    if (names.empty()) return false;
    CloseScenes([&](const std::string& scene) {
        // Scenes carry only the last part of their path as name, so "Fight/Deck" in the list keeps
        // the scene "Deck".
        return std::none_of(names.begin(), names.end(),
                            [&](const std::string& name) { return LastPart(name) == scene; });
    });
    return SceneIsFullyLoaded(names);
}

bool MBundleManager::SceneIsFullyLoaded(const std::vector<std::string>& names) const {
    // all_of would be true for an empty list; here that is an error and counts as not loaded.
    if (names.empty()) {
        engine::LogError("SceneIsFullyLoaded ERROR!!! needOpenScenes == null || needOpenScenes.Count == 0");
        return false;
    }
    return std::all_of(names.begin(), names.end(),
                       [this](const std::string& name) { return SceneIsFullyLoaded(name); });
}

std::vector<std::string> MBundleManager::GetNeedLoadScene(const std::vector<std::string>& names) const {
    if (names.empty()) engine::LogError("GetLoadScene needOpenScenes == null || needOpenScenes.Count <= 0");
    std::vector<std::string> needed;
    // Walks backwards: for {"A", "B", "C"} with "B" loaded the result is {"C", "A"}.
    std::copy_if(names.rbegin(), names.rend(), std::back_inserter(needed),
                 [this](const std::string& name) { return !SceneIsFullyLoaded(name); });
    return needed;
}

engine::SceneHandle MBundleManager::GetSceneByName(const std::string& name) {
    // Only the last part is looked up, so scenes of equal name in different folders are not told
    // apart.
    return engine::World::Current().FindScene(LastPart(name));
}

void MBundleManager::OperatingSceneObjs(engine::SceneHandle scene, const std::function<void(Ref<Node>)>& action) {
    if (!action) return engine::LogError("OperatingSceneObjs() operatingObj == null");
    // A scene that is not there is passed over in silence, unlike a missing action.
    if (!scene.IsValid()) return;
    for (const Ref<Node> root : scene.Roots())
        if (root) action(root);
}

}  // namespace client
