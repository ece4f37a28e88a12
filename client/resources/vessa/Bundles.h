#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "client/resources/vessa/Registry.h"

namespace engine {
class BundleManifest;
}

namespace client::vessa {

class Bundle;

/// All open bundles, shared by those who use them, and the bundles that these need.
class Bundles {
public:
    using Failure = std::function<void(const std::string& text)>;
    /// Gives the folder that holds the bundle, or an empty text.
    using OverrideDataPathDelegate = std::string (*)(const std::string& bundleName);

    /// Opens the bundle of the first scene, with all that it needs, before the manifests are read in their turn. It
    /// stays open: the client comes back to that scene. Updates count only `withUpdates`.
    static void OpenFirst(std::string folder, const std::string& bundleName, bool withUpdates);

    /// Reads the platform manifest; one of the actions runs in a later frame. From then on new loads find what updates
    /// have replaced; what is open stays with those who hold it.
    static void Initialize(std::string folder, const std::string& platform, std::function<void()> onSuccess,
                           Failure onError);

    /// Loads a bundle together with all that it needs. Null, after one log line, before the manifest is there.
    static std::shared_ptr<Bundle> Load(const std::string& bundleName) { return Load(bundleName, false, false); }
    static std::shared_ptr<Bundle> LoadAsync(const std::string& bundleName) { return Load(bundleName, false, true); }
    /// Gives up one load.
    static void Unload(const std::shared_ptr<Bundle>& bundle);
    static void Unload(const std::string& path);
    /// Closes the bundle at once, whoever uses it.
    static void ForceUnload(const std::string& bundleName);
    /// Closes the bundle at once and opens it again: its file may have changed.
    static void ReLoadBundles(const std::string& bundleName);
    static void UnloadDependencies(Bundle& bundle);

    /// The variant that comes first in `activeVariants`.
    static std::string RemapVariantName(const std::string& bundleName);
    /// The folder to read a bundle from: updates win over what came with the application.
    static std::string GetDataPath(const std::string& bundleName);

    /// Whether a new load would open another file, or one that was written since.
    static bool IsReplaced(const Bundle& bundle);

    /// The paths of open bundles that are damaged and came with an update.
    static std::vector<std::string> DamagedUpdates();

    static void Update();
    /// Drops everything at once.
    static void Clear();

    /// Asynchronous loads in flight; 0 starts all at once.
    static inline int MAX_LOAD_SIZE_PERFREME = 8;
    static inline std::vector<std::string> activeVariants;
    static inline std::string dataPath;
    static inline std::shared_ptr<engine::BundleManifest> manifest;
    /// A second one, whose dependencies come first.
    static inline std::shared_ptr<engine::BundleManifest> manifestAdd;
    static inline std::vector<OverrideDataPathDelegate> OverrideBaseDownloadingUrl;

private:
    /// The bundle that holds the platform manifest.
    static std::shared_ptr<Bundle> LoadPlatform(const std::string& name) { return Load(name, true, false); }
    static std::shared_ptr<Bundle> Load(std::string bundleName, bool isManifest, bool isAsync);
    static std::shared_ptr<Bundle> Create(const std::string& path, const std::string& bundleName, bool isManifest,
                                          bool isAsync);
    static void LoadDependencies(Bundle& bundle, bool isAsync);
    static void StartWaiting();
    static void HideOutdated();
    static void Log(const std::string& text);

    /// The folder that updates are unpacked into.
    static inline std::string sUpdates;
    static inline std::shared_ptr<Bundle> sFirst;
    static inline Registry<Bundle> _bundles;
    static inline std::deque<std::shared_ptr<Bundle>> _ready2Load;
    static inline std::vector<std::shared_ptr<Bundle>> _loading;
};

}  // namespace client::vessa
