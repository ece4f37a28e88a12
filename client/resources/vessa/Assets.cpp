#include "client/resources/vessa/Assets.h"

#include <algorithm>
#include <utility>

#include "client/core/Define.h"
#include "client/core/GameSetting.h"
#include "client/core/Logger.h"
#include "client/core/TTF.h"
#include "client/resources/vessa/Asset.h"
#include "client/resources/vessa/AssetsManifest.h"
#include "client/resources/vessa/BundleAsset.h"
#include "client/resources/vessa/Bundles.h"
#include "client/resources/vessa/Utility.h"
#include "client/resources/vessa/WebAsset.h"
#include "engine/asset/Content.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/object/World.h"
#include "engine/platform/Preferences.h"

namespace client::vessa {
namespace {

/// The preference with the last version that was fetched anew because a file of it was damaged.
constexpr const char* RenewedVersion = "renewedVersion";

/// A damaged file that cannot be read now may be well the next time, but not where the storage is worn out.
bool StaysDamaged(const std::string& file) {
    std::error_code error;
    return engine::ReadFile(file, error) || error == std::errc::io_error;
}

/// Whether the package would bring back the same file.
bool IsAsPackaged(const std::filesystem::path& file) {
    const auto packaged = engine::AppFolders().packaged / file.filename();
    std::error_code missing;
    return std::filesystem::file_size(file, missing) == std::filesystem::file_size(packaged, missing) &&
           engine::ReadFile(file) == engine::ReadFile(packaged);
}

}  // namespace

bool Assets::IsBundleMode() {
    return !GameSetting::Instance || GameSetting::Instance->assetBundleMode;
}

void Assets::FindFolders() {
    if (Utility::dataPath.empty()) Utility::dataPath = engine::AppFolders().packaged.string();
    updatePath = Utility::updatePath();
    std::erase(Bundles::OverrideBaseDownloadingUrl, Bundles_overrideBaseDownloadingURL);
    Bundles::OverrideBaseDownloadingUrl.push_back(Bundles_overrideBaseDownloadingURL);
}

void Assets::OpenFirst(const std::string& bundleName, bool withUpdates) {
    FindFolders();
    Bundles::OpenFirst(Utility::dataPath + "/", bundleName, withUpdates);
}

void Assets::Initialize(std::function<void()> onSuccess, Failure onError) {
    if (!sInstance) {
        const engine::Ref<engine::Node> holder = engine::NewNode("Assets");
        engine::World::Current().KeepThroughLoads(*holder);
        sInstance = holder->Add<Assets>();
    }
    FindFolders();
    Log(std::string("Init->assetBundleMode ") + (IsBundleMode() ? "True" : "False") + " | dataPath " +
        Utility::dataPath);
    if (!IsBundleMode()) return onSuccess();

    const auto next = [onSuccess, onError] {
        const auto loading = Load(std::string(Utility::AssetsManifestAsset), typeid(AssetsManifest));
        loading->completed.Add(loading.get(), [onSuccess, onError](Asset& loaded) {
            loaded.Release();
            const auto manifest = std::dynamic_pointer_cast<AssetsManifest>(loaded.asset);
            if (!manifest) return onError("manifest == null");
            ReadManifest(*manifest);
            onSuccess();
        });
    };
    Bundles::Initialize(Utility::dataPath + "/", std::string(Utility::AssetBundles), next, onError);
}

void Assets::ReadManifest(const AssetsManifest& manifest) {
    if (Utility::downloadURL.empty()) Utility::downloadURL = manifest.downloadURL;
    Bundles::activeVariants = manifest.activeVariants;
    _bundles = manifest.bundles;
    const auto has = [](const auto& list, std::int32_t index) { return index >= 0 && index < std::ssize(list); };
    bundleAssets.clear();
    bundleAssets.reserve(manifest.assets.size());
    for (const AssetData& asset : manifest.assets) {
        if (!has(manifest.dirs, asset.dir) || !has(manifest.bundles, asset.bundle)) {
            Logger::Error("The manifest names no folder or bundle for {0}", asset.name);
            continue;
        }
        std::string path = engine::Lower(manifest.dirs[asset.dir] + "/" + asset.name);
        std::replace(path.begin(), path.end(), '\\', '/');
        bundleAssets[std::move(path)] = asset.bundle;
    }
}

void Assets::Restart(std::function<void()> onSuccess, Failure onError) {
    if (!sInstance) return onError("[Assets]Restart ERROR!!!   CAN'T FIND instance");
    engine::DestroyNow(sInstance);
    Initialize(std::move(onSuccess), std::move(onError));
}

std::shared_ptr<Asset> Assets::Load(const std::string& path, std::type_index type, bool isAsync) {
    if (path.empty()) {
        engine::LogError("invalid path");
        return nullptr;
    }
    if (const auto known = _assets.FindCurrent(path)) {
        if (!isAsync) known->Finish();
        known->Retain();
        return known;
    }
    const auto bundle = GetAssetBundleName(path);
    const std::shared_ptr<Asset> asset = Create(path, type, bundle, isAsync);
    asset->assetType = type;
    asset->name = path;
    _assets.Add(path, asset);
    asset->Load();
    asset->Retain();
    Log("Load->" + path + "|" + bundle.value_or(""));
    return asset;
}

std::shared_ptr<Asset> Assets::Create(const std::string& path, std::type_index type,
                                      const std::optional<std::string>& bundle, bool isAsync) {
    if (bundle && isAsync) return std::make_shared<BundleAssetAsync>(*bundle);
    if (bundle) return std::make_shared<BundleAsset>(*bundle);
    if (Utility::IsUrl(path)) return std::make_shared<WebAsset>();
    auto asset = std::make_shared<Asset>();
    if (IsBundleMode())
        engine::LogError("检查文件是否在bundle里" + path);
    else
        asset->asset = engine::Content::Current().Find(path, type);
    return asset;
}

std::shared_ptr<SceneAsset> Assets::LoadScene(const std::string& path, bool async, bool additive) {
    std::string scene = path.substr(path.rfind('/') + 1);
    scene = scene.substr(0, scene.rfind('.'));
    const std::string bundle = GetAssetBundleName(path).value_or("");
    const auto asset = async ? std::make_shared<SceneAssetAsync>(scene, bundle, additive)
                             : std::make_shared<SceneAsset>(scene, bundle, additive);
    asset->name = path;
    asset->Load();
    asset->Retain();
    _assets.Add(path, asset);
    return asset;
}

void Assets::Unload(const std::shared_ptr<Asset>& asset) {
    asset->Release();
}

void Assets::UnloadScene(const std::string& path) {
    if (const auto asset = _assets.Find(path)) Unload(asset);
}

std::optional<std::string> Assets::GetAssetBundleName(const std::string& path) {
    if (path == Utility::AssetsManifestAsset) return std::string(Utility::ManifestBundle);
    const auto found = bundleAssets.find(engine::Lower(path));
    if (found == bundleAssets.end()) return std::nullopt;
    return _bundles[static_cast<std::size_t>(found->second)];
}

std::string Assets::Bundles_overrideBaseDownloadingURL(const std::string& bundleName) {
    return Utility::Exists(updatePath + bundleName) ? updatePath : std::string();
}

bool Assets::HasDamagedUpdates() {
    return !Bundles::DamagedUpdates().empty();
}

bool Assets::DropUpdates() {
    const auto damaged = Bundles::DamagedUpdates();
    const auto files = TTF::GetFiles(Define::AutoUpdateDownLoadPath(), "*");
    if (!std::ranges::all_of(damaged, StaysDamaged) || std::ranges::all_of(files, IsAsPackaged)) return false;
    for (const std::string& file : damaged) Logger::Error("{0} is damaged", file);
    Logger::Error("The client cannot start with its updates and drops them");
    Define::DropUpdates();
    return true;
}

void Assets::RenewDamagedUpdates() {
    const auto damaged = Bundles::DamagedUpdates();
    if (damaged.empty()) return;
    engine::Preferences& kept = engine::Preferences::Current();
    const std::string version = Define::VersionText();
    if (kept.Text(RenewedVersion) == version || !std::ranges::all_of(damaged, StaysDamaged)) return;
    kept.SetText(RenewedVersion, version);
    // First, so that it stays at one time. On a full disk a later save takes it along.
    kept.Save();
    Logger::Error("{0} is damaged: the next start fetches the updates anew", damaged.front());
    // Without the version the next start drops them.
    std::error_code ignored;
    std::filesystem::remove(Define::AutoUpdateDownLoadPath() / Define::GameVerFileName, ignored);
}

void Assets::OnFrame() {
    for (const auto& asset : _assets.Sweep([](Asset& asset) { return !asset.Update() && asset.IsUnused(); })) {
        asset->Unload();
        Log("Unload->" + asset->name);
    }
    Bundles::Update();
}

void Assets::Clear() {
    _assets.Clear();
    _bundles.clear();
    bundleAssets.clear();
    Utility::dataPath.clear();
    Utility::downloadURL.clear();
    Bundles::Clear();
}

void Assets::Log(const std::string& text) {
    if (GameSetting::Instance && GameSetting::Instance->IsPrintTestLog) engine::LogWarning("[Assets]" + text);
}

}  // namespace client::vessa
