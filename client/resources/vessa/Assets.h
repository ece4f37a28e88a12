#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "client/resources/vessa/Registry.h"
#include "engine/object/Component.h"

namespace client::vessa {

class Asset;
class AssetsManifest;
class SceneAsset;

/// Loads assets by their full path and keeps each for as long as it is used. What it knows is shared by the whole
/// program; the component only gives it its frames.
class Assets : public engine::Component {
public:
    using Failure = std::function<void(const std::string& text)>;

    /// Before all else: the bundle of the first scene, as Bundles::OpenFirst says.
    static void OpenFirst(const std::string& bundleName, bool withUpdates);
    /// Reads both manifests over some frames.
    static void Initialize(std::function<void()> onSuccess, Failure onError);
    /// Reads them again after an update. New loads find what it brought; whoever holds something old keeps it. One of
    /// the actions runs in a later frame.
    static void Restart(std::function<void()> onSuccess, Failure onError);
    /// Whether assets come from bundles; else the loose content tree gives them.
    static bool IsBundleMode();

    /// Null for an empty path. A path that no bundle holds gives an asset without object.
    static std::shared_ptr<Asset> Load(const std::string& path, std::type_index type) {
        return Load(path, type, false);
    }
    static std::shared_ptr<Asset> LoadAsync(const std::string& path, std::type_index type) {
        return Load(path, type, true);
    }
    /// A new one with each call.
    static std::shared_ptr<SceneAsset> LoadScene(const std::string& path, bool async, bool additive);
    /// Gives up one load.
    static void Unload(const std::shared_ptr<Asset>& asset);
    static void UnloadScene(const std::string& path);

    /// In any letter case.
    static std::optional<std::string> GetAssetBundleName(const std::string& path);
    static bool ExistInBundle(const std::string& path) { return GetAssetBundleName(path).has_value(); }

    /// Whether an open bundle of the updates is damaged.
    static bool HasDamagedUpdates();
    /// Forgets the updates, because the client cannot start with them. False when that would not help: the package has
    /// the same files, or a damaged one only cannot be read now and may be well the next time.
    static bool DropUpdates();
    /// Has the next start fetch the updates anew when one of them is damaged: once for each version, because the server
    /// itself may hold it so.
    static void RenewDamagedUpdates();

    /// Drops everything at once: at the end of the program, and between tests.
    static void Clear();

    /// By full path in lower case; the values are places in the list of bundles.
    static inline std::unordered_map<std::string, std::int32_t> bundleAssets;
    static inline std::string updatePath;

protected:
    void OnFrame() override;

private:
    static std::shared_ptr<Asset> Load(const std::string& path, std::type_index type, bool isAsync);
    static std::shared_ptr<Asset> Create(const std::string& path, std::type_index type,
                                         const std::optional<std::string>& bundle, bool isAsync);
    static void FindFolders();
    static void ReadManifest(const AssetsManifest& manifest);
    static std::string Bundles_overrideBaseDownloadingURL(const std::string& bundleName);
    static void Log(const std::string& text);

    static inline engine::Ref<Assets> sInstance;
    static inline std::vector<std::string> _bundles;
    static inline Registry<Asset> _assets;

    BOOST_DESCRIBE_CLASS(Assets, (Component), (), (), ())
};

}  // namespace client::vessa
