#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/object/World.h"
#include "engine/run/Routine.h"

namespace engine {
class Asset;
}

namespace client {

namespace vessa {
class Asset;
}

class SceenNode;

/// The short paths of what has a place of its own in the content.
struct Resource {
    static std::string GetScenePath(const std::string& sceneName) { return "Scene/" + sceneName + ".scene"; }
    static std::string GetModelPath(const std::string& modelName) { return "Model/" + modelName + ".prefab"; }
    static std::string GetTerrainPath(const std::string& file) { return "SceneTerrainHeight/" + file + ".bytes"; }
};

/// Loads and unloads assets by their short path: "UI2/AutoUpdate", "Table/Icon.txt", and game scenes beside the
/// start-up scene. Every load is matched by one unload of the same path. Stands in the start-up scene.
class MBundleManager : public engine::Component {
public:
    /// Gets the asset, or nothing when there is none. Runs inside the load call when the asset is there already, else
    /// in a later frame.
    using Callback = std::function<void(const std::shared_ptr<engine::Asset>& asset)>;

    static inline engine::Ref<MBundleManager> Instace;
    static constexpr std::string_view prefix = "Assets/Res/";

    /// The full path; what has no "." is a template.
    static std::string SetAssetName(std::string_view shortPath);

    /// Updates whose manifests cannot be read are dropped.
    void LoadInitialize();
    /// Drops the updates and reads the manifests of the package. False when there are no updates.
    bool StartWithoutUpdates();
    virtual std::shared_ptr<vessa::Asset> LoadSync(std::string_view name, Callback callback = {});
    void LoadAsync(std::string_view name, Callback callback = {});
    /// While the first load of the path is on its way, the release waits for the next call for that path.
    virtual void Unload(std::string_view name);
    void UnloadUnusedAssets();

    /// In any letter case.
    bool ContainsRes(std::string_view name) const;
    bool ExistInBundle(std::string_view name) const;
    void OnChangeScene();

    // The counts, by full path.

    void RequireAssetLoaing(const std::string& path) { ++AssetLoading[path]; }
    void RemoveAssetLoaing(const std::string& path) { --AssetLoading[path]; }
    void RequireAssetRemoving(const std::string& path);
    void RemoveAssetRemoving(const std::string& path) { --AssetRemoveing[path]; }
    void RequireAsset(const std::string& path, const std::shared_ptr<vessa::Asset>& asset);

    /// The loader has read its manifests.
    bool IsInitOver = false;
    /// Why it cannot; empty while all is well.
    std::string InitFailure;
    std::unordered_map<std::string, std::shared_ptr<vessa::Asset>> AssetDic;
    std::unordered_map<std::string, std::int32_t> AssetLoading;
    std::unordered_map<std::string, std::int32_t> AssetRemoveing;

    // Sets of scenes, one of which is shown. The queue of scene operations asks for them and hears when they stand.

    /// Unloads the scenes that are not named, loads the named ones and shows the one at that place.
    void CreateAllSceneFunc(const std::vector<std::string>& paths, int showIndex);
    void SetNowScene(const std::string& path, bool showCamera);
    std::shared_ptr<SceenNode> GetScene(const std::string& path);
    std::shared_ptr<SceenNode> GetNowShow() const { return nowShow; }
    void RemoveALLSceneFunc();
    /// Tells the queue when the whole set is loaded, or unloaded.
    void CheckAllLoad();
    void CheckAllUnLoad();
    void LoadAllCallBack();
    void UnloadAllCallBack();

    std::map<std::string, std::shared_ptr<SceenNode>> Scenes;
    std::set<std::string> ResLoad;
    std::set<std::string> ResUnLoad;
    std::shared_ptr<SceenNode> nowShow;

    // Single scenes.

    /// Loads a scene in place of the game's, or only beside it and hidden; then runs the action.
    void PrepareScene(const std::string& sceneName, std::function<void()> afterLoaded, bool onlyLoad);
    /// Loads the bundle of a scene, by its short path.
    void LoadScene(const std::string& name, bool sync, bool additive, Callback callback);
    /// All but "Startup". Calls back when the last one is gone.
    void UnloadAllScenes(std::function<void()> callback);
    bool CloseOtherScenes(const std::vector<std::string>& names);
    bool SceneIsFullyLoaded(const std::vector<std::string>& names) const;
    bool SceneIsFullyLoaded(const std::string& name) const { return GetSceneByName(name).IsLoaded(); }
    /// The names that are not loaded yet, the last first.
    std::vector<std::string> GetNeedLoadScene(const std::vector<std::string>& names) const;
    /// By the last part of a path.
    static engine::SceneHandle GetSceneByName(const std::string& name);
    static void OperatingSceneObjs(engine::SceneHandle scene,
                                   const std::function<void(engine::Ref<engine::Node>)>& action);

protected:
    void OnCreate() override { Instace = this; }
    /// Gives all its loads back: whoever comes after it does not know of them.
    void OnDestroy() override;

private:
    engine::Routine InitializeLater();
    std::shared_ptr<vessa::Asset> Load(std::string_view name, bool isAsync, Callback&& callback);
    /// Remembers the asset and calls back, now or when it is done.
    void Deliver(const std::string& path, const std::shared_ptr<vessa::Asset>& asset, Callback callback);

    engine::Routine PrepareSceneCo(std::string sceneName, bool onlyLoad);
    void LoadSceneImpl(const std::string& sceneName, bool onlyLoad);
    void LoadEngineScene(const std::string& sceneName, const std::function<void()>& after);
    void OnPrepared(const std::string& sceneName);
    void CloseScenes(const std::function<bool(const std::string& name)>& filter);
    void UnLoadSceneImpl(engine::SceneHandle scene);
    void OnSceneClosed(const std::string& name);

    int mWaiting = 0;
    bool mIsUnloadingAll = false;

    /// Prepared scenes on their way, and who waits for them.
    std::set<std::string> sceneLoad;
    std::map<std::string, std::vector<std::function<void()>>> loadedSceneFunDic;
    /// Scenes that are being closed; until they are gone no other one is prepared.
    std::set<std::string> unloadingScene;
    std::set<std::string> needUnloadScenes;
    std::set<std::string> hasBeenUnloadScenes;
    std::function<void()> unloadAllScenescallback;

    BOOST_DESCRIBE_CLASS(MBundleManager, (Component), (IsInitOver), (), ())
};

}  // namespace client
