/*
 * Finds, opens, shares and closes bundles by name. Load maps the name to a variant, reuses a
 * current bundle or picks a folder and creates one, then loads its dependencies through the same
 * path; a successful call adds one use that the caller must release. Except for the platform
 * bundle, loading needs the manifest, so OpenFirst or Initialize comes first. Update has to run
 * regularly: it starts queued loads, updates the open bundles and closes those without users. The
 * state is static and has no locks.
 */
#include "client/resources/vessa/Bundles.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "client/core/Define.h"
#include "client/core/GameSetting.h"
#include "client/resources/AndroidHelper.h"
#include "client/resources/vessa/Bundle.h"
#include "client/resources/vessa/Utility.h"
#include "client/resources/vessa/WebBundle.h"
#include "engine/asset/Bundle.h"
#include "engine/asset/Manifest.h"
#include "engine/base/Log.h"

namespace client::vessa {
namespace {

/// Splits a name into bundle and variant: "ui.hd" is the variant "hd" of "ui".
std::pair<std::string, std::string> SplitVariant(const std::string& name) {
    // Anything after a second dot is dropped: "ui.hd.old" gives "ui" and "hd".
    const auto dot = name.find('.');
    if (dot == std::string::npos) return {name, {}};
    return {name.substr(0, dot), name.substr(dot + 1, name.find('.', dot + 1) - dot - 1)};
}

std::shared_ptr<engine::BundleManifest> ReadManifest(const Bundle& platform) {
    if (!platform.assetBundle) return nullptr;
    const std::type_index kind = typeid(engine::BundleManifest);
    return std::dynamic_pointer_cast<engine::BundleManifest>(platform.assetBundle->Load("AssetBundleManifest", kind));
}

/// All missing files count as equally old.
std::filesystem::file_time_type WriteTime(const std::string& file) {
    std::error_code missing;
    return std::filesystem::last_write_time(file, missing);
}

}  // namespace

void Bundles::OpenFirst(std::string folder, const std::string& bundleName, bool withUpdates) {
    // Results of an earlier attempt do not count.
    _bundles.Clear();
    dataPath = std::move(folder);
    // An empty sUpdates makes GetDataPath pass over the update folder.
    sUpdates = withUpdates ? Define::AutoUpdateDownLoadPath().string() + "/" : "";
    const std::string platform(Utility::AssetBundles);
    manifest = ReadManifest(*LoadPlatform(platform));
    // Initialize has to open the platform bundle anew, perhaps from an update, so this one must
    // not stay in the registry.
    ForceUnload(platform);
    sFirst = manifest ? Load(bundleName) : nullptr;
}

void Bundles::Initialize(std::string folder, const std::string& platform, std::function<void()> onSuccess,
                         Failure onError) {
    dataPath = std::move(folder);
    sUpdates = Define::AutoUpdateDownLoadPath().string() + "/";
    const auto bundle = LoadPlatform(platform);
    if (!bundle) return onError("No platform manifest is named");
    // A shared pointer in here would let the bundle own itself through its own callback and never
    // be freed.
    bundle->completed.Add(bundle.get(), [bundle = std::weak_ptr(bundle), onSuccess, onError](Asset&) {
        const auto opened = bundle.lock();
        opened->Release();
        if (!opened->assetBundle) return onError(opened->error());
        manifest = ReadManifest(*opened);
        opened->Bundle::Unload();
        if (!manifest) return onError(opened->name + " holds no AssetBundleManifest");
        // Comes before onSuccess so that loads started there already get the replaced files.
        HideOutdated();
        onSuccess();
    });
}

void Bundles::HideOutdated() {
    _bundles.Hide([](Bundle& bundle) { return bundle.isOutdated |= IsReplaced(bundle); });
    // Needs a pass of its own: a bundle is registered ahead of the dependencies it brings in, so
    // in a single pass their marks would come too late.
    _bundles.Hide([](Bundle& bundle) {
        return bundle.isOutdated |= std::ranges::any_of(bundle.dependencies, &Bundle::isOutdated);
    });
    if (!sFirst || !sFirst->isOutdated) return;
    auto newer = Load(sFirst->bundleName);
    // The old bundle stays if the new one did not open. After the swap newer is the old one, so
    // exactly one use is given up either way.
    if (newer->assetBundle) std::swap(sFirst, newer);
    newer->Release();
}

std::shared_ptr<Bundle> Bundles::Load(std::string bundleName, bool isManifest, bool isAsync) {
    if (bundleName.empty()) {
        engine::LogError("assetBundleName == null");
        return nullptr;
    }
    if (!isManifest) {
        if (!manifest) {
            engine::LogError("Please initialize AssetBundleManifest by calling Bundles.Initialize()");
            return nullptr;
        }
        bundleName = RemapVariantName(bundleName);
    }
    if (const auto known = _bundles.FindCurrent(bundleName)) {
        if (!isAsync) known->FinishAll();
        known->Retain();
        return known;
    }
    const std::string path = GetDataPath(bundleName) + bundleName;
    const auto bundle = Create(path, bundleName, isManifest, isAsync);
    // Registered before its dependencies, so that a circular dependency finds this bundle instead
    // of loading without end.
    _bundles.Add(bundleName, bundle);
    const bool isQueued = MAX_LOAD_SIZE_PERFREME > 0 && !bundle->isDone();
    if (isQueued)
        _ready2Load.push_back(bundle);
    else
        bundle->Load();
    if (!isManifest) LoadDependencies(*bundle, isAsync);
    // Dependencies have to be attached by now, or FinishAll would pass over them.
    if (!isManifest && !isAsync) bundle->FinishAll();
    bundle->Retain();
    Log("Load->" + path);
    return bundle;
}

std::shared_ptr<Bundle> Bundles::Create(const std::string& path, const std::string& bundleName, bool isManifest,
                                        bool isAsync) {
    std::shared_ptr<Bundle> bundle;
    if (Utility::IsUrl(path)) {
        const engine::BundleManifest* known = manifestAdd ? manifestAdd.get() : manifest.get();
        bundle = std::make_shared<WebBundle>(known ? known->HashOf(bundleName) : engine::BundleManifest::Hash{},
                                             !isManifest);
    } else if (isAsync) {
        bundle = std::make_shared<BundleAsync>();
    } else {
        bundle = std::make_shared<Bundle>();
    }
    bundle->name = path;
    bundle->bundleName = bundleName;
    // Kept for IsReplaced: a missing file has a fixed time here, so its later arrival shows as a
    // change.
    bundle->written = WriteTime(path);
    return bundle;
}

void Bundles::LoadDependencies(Bundle& bundle, bool isAsync) {
    std::vector<std::string> names;
    // With a, b here and b, c in manifest the result is a, b, c. Without the check below b would
    // be retained twice.
    if (manifestAdd) names = manifestAdd->AllDependencies(bundle.bundleName);
    for (std::string& name : manifest->AllDependencies(bundle.bundleName))
        if (std::find(names.begin(), names.end(), name) == names.end()) names.push_back(std::move(name));
    for (const std::string& name : names)
        if (auto dependency = Load(name, false, isAsync)) bundle.dependencies.push_back(std::move(dependency));
}

void Bundles::Unload(const std::shared_ptr<Bundle>& bundle) {
    bundle->Release();
}

void Bundles::Unload(const std::string& path) {
    if (const auto bundle = _bundles.FindIf([&](const Bundle& known) { return known.name == path; })) Unload(bundle);
}

void Bundles::ForceUnload(const std::string& bundleName) {
    const auto bundle = _bundles.Find(bundleName);
    if (!bundle) return;
    bundle->Unload();
    _bundles.Remove(bundle);
}

void Bundles::ReLoadBundles(const std::string& bundleName) {
    ForceUnload(bundleName);
    Load(bundleName);
}

void Bundles::UnloadDependencies(Bundle& bundle) {
    for (const auto& dependency : bundle.dependencies) dependency->Release();
    bundle.dependencies.clear();
}

std::string Bundles::RemapVariantName(const std::string& bundleName) {
    if (manifest->BundlesWithVariant().empty()) return bundleName;
    const std::string base = SplitVariant(bundleName).first;
    // Lower ranks win: a position in activeVariants, then unlisted, then none. With hd, sd active,
    // ui.sd ranks 1 and ui.hd 0, so ui.hd is chosen wherever it is listed.
    constexpr auto none = std::numeric_limits<std::size_t>::max();
    const std::size_t unlisted = none - 1;
    std::size_t best = none;
    std::string chosen = bundleName;
    for (const std::string& listed : manifest->BundlesWithVariant()) {
        const auto [listedBase, variant] = SplitVariant(listed);
        if (listedBase != base) continue;
        const auto active = std::find(activeVariants.begin(), activeVariants.end(), variant);
        const std::size_t rank =
            active == activeVariants.end() ? unlisted : static_cast<std::size_t>(active - activeVariants.begin());
        // Equal ranks keep the earlier entry, so without an active match the first listed variant
        // wins.
        if (rank >= best) continue;
        best = rank;
        chosen = listed;
    }
    if (best == unlisted)
        engine::LogWarning("Ambiguous asset bundle variant chosen because there was no matching active variant: " +
                           chosen);
    return chosen;
}

// The first place with an answer wins: updates, the cache, the overrides in order, then dataPath,
// which is returned without a check that the file is there. Callers append the bare name, so the
// folder has to end in a slash.
std::string Bundles::GetDataPath(const std::string& bundleName) {
    if (!sUpdates.empty() && Utility::Exists(sUpdates + bundleName)) {
        engine::LogInfo("发现到更新目录中:" + bundleName);
        return sUpdates;
    }
    const std::string cache = AndroidHelper::LBGetResCachePath();
    if (!cache.empty() && Utility::Exists(cache + "/assets/" + bundleName)) {
        engine::LogInfo("发现到LB目录中:" + bundleName);
        return cache + "/assets/";
    }
    for (const OverrideDataPathDelegate override : OverrideBaseDownloadingUrl)
        if (std::string folder = override(bundleName); !folder.empty()) return folder;
    return dataPath;
}

bool Bundles::IsReplaced(const Bundle& bundle) {
    const std::string path = GetDataPath(bundle.bundleName) + bundle.bundleName;
    // The path differs when the bundle would now come from another folder, the time when the file
    // was rewritten in place.
    return path != bundle.name || WriteTime(path) != bundle.written;
}

std::vector<std::string> Bundles::DamagedUpdates() {
    std::vector<std::string> damaged;
    _bundles.ForEach([&](const Bundle& bundle) {
        // Replaced bundles are left out: their path may by now hold a good file.
        const bool isUpdate = !sUpdates.empty() && bundle.name.starts_with(sUpdates) && !bundle.isOutdated;
        if (isUpdate && bundle.IsDamaged()) damaged.push_back(bundle.name);
    });
    return damaged;
}

void Bundles::StartWaiting() {
    // Finished loads leave the list only below, so their slots are free from the next call on.
    // With a limit of 8 and 8 in the list, 3 of them loaded, this call starts none and the next up
    // to 3.
    while (!_ready2Load.empty() && static_cast<int>(_loading.size()) < MAX_LOAD_SIZE_PERFREME) {
        const auto bundle = _ready2Load.front();
        _ready2Load.pop_front();
        // A synchronous request may have loaded it meanwhile.
        if (bundle->loadState != LoadState::Init) continue;
        bundle->Load();
        _loading.push_back(bundle);
    }
    std::erase_if(_loading, [](const auto& bundle) {
        return bundle->loadState == LoadState::Loaded || bundle->loadState == LoadState::Unload;
    });
}

void Bundles::Update() {
    if (MAX_LOAD_SIZE_PERFREME > 0) StartWaiting();
    // Releasing dependencies inside the sweep lets those registered later go in the same pass,
    // those registered earlier in the next Update.
    const auto unused = _bundles.Sweep([](Bundle& bundle) {
        if (bundle.Update() || !bundle.IsUnused()) return false;
        UnloadDependencies(bundle);
        return true;
    });
    for (const auto& bundle : unused) {
        bundle->Unload();
        Log("Unload->" + bundle->name);
    }
}

void Bundles::Clear() {
    sFirst = nullptr;
    _bundles.Clear();
    _ready2Load.clear();
    _loading.clear();
    OverrideBaseDownloadingUrl.clear();
    activeVariants.clear();
    manifest = manifestAdd = nullptr;
}

void Bundles::Log(const std::string& text) {
    if (GameSetting::Instance && GameSetting::Instance->IsPrintTestLog) engine::LogWarning("[Bundles]" + text);
}

}  // namespace client::vessa
