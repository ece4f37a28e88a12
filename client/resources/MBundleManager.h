#pragma once

#include <cstdint>
#include <functional>
#include <memory>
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

/// The short paths of what has a place of its own in the content.
struct Resource {
    static std::string GetScenePath(const std::string& sceneName) { return "Scene/" + sceneName + ".scene"; }
    static std::string GetModelPath(const std::string& modelName) { return "Model/" + modelName + ".prefab"; }
    static std::string GetTerrainPath(const std::string& file) { return "SceneTerrainHeight/" + file + ".bytes"; }
};

/// Loads and unloads assets by their short path: "UI2/AutoUpdate", "Table/Icon.txt". Every load is matched
/// by one unload of the same path; a LoadTicket sees to that. Stands in the start-up scene.
class MBundleManager : public engine::Component {
public:
    /// Gets the asset, or null when there is none. Runs inside the load call when the asset is there already, else
    /// in a later frame.
    using Callback = std::function<void(const std::shared_ptr<engine::Asset>& asset)>;

    static inline engine::Ref<MBundleManager> Instace;
    static constexpr std::string_view prefix = "Assets/Res/";

    /// The full path; what has no "." is a template.
    static std::string SetAssetName(std::string_view shortPath);

    /// Updates whose manifests are damaged are dropped.
    void LoadInitialize();
    /// Drops the updates and reads the manifests of the package. False when that would not help; see
    /// vessa::Assets::DropUpdates.
    bool StartWithoutUpdates();
    virtual std::shared_ptr<vessa::Asset> LoadSync(std::string_view name, Callback callback = {});
    virtual void LoadAsync(std::string_view name, Callback callback = {});
    /// Only the bundle of a scene.
    void LoadScene(std::string_view name, bool sync, bool additive, Callback callback);
    /// While the first load of the path is on its way, the release waits for the next call for that path.
    virtual void Unload(std::string_view name);
    void UnloadUnusedAssets();

    /// In any letter case.
    bool ContainsRes(std::string_view name) const;
    bool ExistInBundle(std::string_view name) const;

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

protected:
    void OnCreate() override { Instace = this; }
    /// Gives all its loads back: whoever comes after it does not know of them.
    void OnDestroy() override;

private:
    engine::Routine InitializeLater();
    /// Shares what stands already; else `start` begins the load of the full path.
    std::shared_ptr<vessa::Asset> Load(
        std::string_view name, Callback&& callback,
        const std::function<std::shared_ptr<vessa::Asset>(const std::string& path)>& start);
    /// Remembers the asset and calls back, now or when it is done.
    void Deliver(const std::string& path, const std::shared_ptr<vessa::Asset>& asset, Callback callback);

    int mWaiting = 0;          ///< makes the signal keys of waiting callbacks differ
    bool mReadsAgain = false;  ///< the manifests could not be read once: the next failure drops the updates
    /// Loads that are still held, of assets that have been loaded anew since.
    std::unordered_map<std::string, std::vector<std::shared_ptr<vessa::Asset>>> mOutdated;

    BOOST_DESCRIBE_CLASS(MBundleManager, (Component), (IsInitOver), (), ())
};

}  // namespace client
