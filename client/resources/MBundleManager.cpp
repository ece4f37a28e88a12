/*
 * Maps short paths to assets and keeps the count of loads and unloads in balance. A load shares a
 * finished asset from AssetDic, or starts one in vessa::Assets and hands it to Deliver, which
 * records it and calls back now or on completion. Unload gives one load back, first from older
 * versions in mOutdated, then from AssetDic. LoadInitialize has to succeed first in bundle mode;
 * it retries by itself before it reports a failure.
 */
#include "client/resources/MBundleManager.h"

#include <algorithm>
#include <filesystem>
#include <utility>

#include "client/resources/vessa/Asset.h"
#include "client/resources/vessa/Assets.h"
#include "client/resources/vessa/BundleAsset.h"
#include "engine/asset/Content.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

namespace client {

using vessa::Assets;

namespace {

// Looks for a file in the content's loose folder. With the error code, a path that cannot be
// examined counts as absent instead of throwing.
bool IsLoose(const std::filesystem::path& path) {
    const auto& folder = engine::Content::Current().LooseFolder();
    std::error_code ignored;
    return !folder.empty() && std::filesystem::exists(folder / path, ignored);
}

}  // namespace

// "UI2/AutoUpdate" becomes "Assets/Res/UI2/AutoUpdate.prefab", and "Table/Icon.txt" becomes
// "Assets/Res/Table/Icon.txt". A dot in a folder name also keeps the ending from being added.
std::string MBundleManager::SetAssetName(std::string_view shortPath) {
    std::string path(prefix);
    path += shortPath;
    if (shortPath.find('.') == std::string_view::npos) path += ".prefab";
    return path;
}

void MBundleManager::LoadInitialize() {
    if (!Assets::IsBundleMode()) IsInitOver = true;
    // The callbacks may run after this component is gone, so they hold a reference they can test
    // instead of `this`.
    const engine::Ref<MBundleManager> self = this;
    Assets::Initialize(
        [self] {
            if (self) self->IsInitOver = true;
        },
        [self](const std::string& text) {
            engine::LogError(text);
            if (!self) return;
            // The first failure reads the manifests again in the next frame. Later ones drop the
            // updates and retry, and only when there is nothing to drop does the text reach
            // InitFailure.
            if (!std::exchange(self->mReadsAgain, true))
                engine::Start(self, self->InitializeLater());
            else if (!self->StartWithoutUpdates())
                self->InitFailure = text;
        });
}

bool MBundleManager::StartWithoutUpdates() {
    if (!Assets::DropUpdates()) return false;
    // Not ready again until the manifests of the package have been read.
    IsInitOver = false;
    engine::Start(this, InitializeLater());
    return true;
}

engine::Routine MBundleManager::InitializeLater() {
    // By then the loader has let go of what it could not read.
    co_await engine::NextFrame();
    LoadInitialize();
}

// Unloads each asset as often as it is still held. Loads on their way are not in these maps; the
// callback in Deliver gives them back when it finds the manager gone.
void MBundleManager::OnDestroy() {
    const auto giveBack = [](const std::shared_ptr<vessa::Asset>& asset) {
        while (asset->Loads() > 0) Assets::Unload(asset);
    };
    for (const auto& [path, asset] : std::exchange(AssetDic, {})) giveBack(asset);
    for (const auto& [path, assets] : std::exchange(mOutdated, {})) std::ranges::for_each(assets, giveBack);
}

std::shared_ptr<vessa::Asset> MBundleManager::LoadSync(std::string_view name, Callback callback) {
    return Load(name, std::move(callback),
                [](const std::string& path) { return Assets::Load(path, typeid(engine::Asset)); });
}

void MBundleManager::LoadAsync(std::string_view name, Callback callback) {
    // Without bundles the asset is loaded at once, so the callback runs inside this call.
    if (!Assets::IsBundleMode()) {
        if (!LoadSync(name, std::move(callback))->asset)
            engine::LogError("LoadSync resObj is null ; bundle:" + std::string(name));
        return;
    }
    Load(name, std::move(callback),
         [](const std::string& path) { return Assets::LoadAsync(path, typeid(engine::Asset)); });
}

void MBundleManager::LoadScene(std::string_view name, bool sync, bool additive, Callback callback) {
    Load(name, std::move(callback), [=](const std::string& path) { return Assets::LoadScene(path, !sync, additive); });
}

std::shared_ptr<vessa::Asset> MBundleManager::Load(
    std::string_view name, Callback&& callback,
    const std::function<std::shared_ptr<vessa::Asset>(const std::string& path)>& start) {
    const std::string path = SetAssetName(name);
    // AssetDic gets assets only once they are done, so a hit can call back immediately. An
    // outdated one is not shared, and the path is loaded anew.
    if (const auto known = AssetDic.find(path);
        known != AssetDic.end() && !known->second->IsUnused() && !known->second->IsOutdated()) {
        const auto asset = known->second;
        // Each sharer adds a load of its own, to be matched by its own Unload.
        asset->Retain();
        if (callback) callback(asset->asset);
        return asset;
    }
    // Counted before the start, because Deliver may finish within this call and RequireAsset then
    // takes the count off again.
    RequireAssetLoaing(path);
    const std::shared_ptr<vessa::Asset> asset = start(path);
    Deliver(path, asset, std::move(callback));
    return asset;
}

void MBundleManager::Deliver(const std::string& path, const std::shared_ptr<vessa::Asset>& asset, Callback callback) {
    if (asset->isDone()) {
        RequireAsset(path, asset);
        if (callback) callback(asset->asset);
        return;
    }
    // The asset holds the subscription: a strong reference would keep it for ever.
    const auto arrive = [self = engine::Ref(this), path, weak = std::weak_ptr(asset), callback](vessa::Asset& loaded) {
        const auto asset = weak.lock();
        if (self)
            self->RequireAsset(path, asset);
        else
            Assets::Unload(asset);
        if (callback) callback(loaded.asset);
    };
    asset->completed.Add({this, ++mWaiting}, arrive);
}

// Notes a release only while a load of the path is on its way; without one there is nothing to
// give back and the call has no effect.
void MBundleManager::RequireAssetRemoving(const std::string& path) {
    const auto loading = AssetLoading.find(path);
    if (loading != AssetLoading.end() && loading->second > 0) ++AssetRemoveing[path];
}

void MBundleManager::RequireAsset(const std::string& path, const std::shared_ptr<vessa::Asset>& asset) {
    if (!asset) return;
    RemoveAssetLoaing(path);
    auto& known = AssetDic[path];
    // An older version that is still held moves to mOutdated, so its holders can give it back. If
    // it has 2 loads when the new one arrives, the next two Unload calls go to the old version and
    // the third to the new.
    if (known && known != asset && !known->IsUnused()) mOutdated[path].push_back(known);
    known = asset;
}

void MBundleManager::Unload(std::string_view name) {
    const std::string path = SetAssetName(name);
    // Nobody can tell whose load this is: the oldest goes first.
    if (const auto old = mOutdated.find(path); old != mOutdated.end()) {
        Assets::Unload(old->second.front());
        if (old->second.front()->IsUnused()) old->second.erase(old->second.begin());
        if (old->second.empty()) mOutdated.erase(old);
        return;
    }
    const auto known = AssetDic.find(path);
    if (known == AssetDic.end()) return RequireAssetRemoving(path);
    const auto& asset = known->second;
    Assets::Unload(asset);
    // Releases that came while the asset was loading are made up for here: with 2 of them noted,
    // this call unloads three times.
    if (const auto pending = AssetRemoveing.find(path); pending != AssetRemoveing.end()) {
        for (int i = 0; i < pending->second; ++i) Assets::Unload(asset);
        AssetRemoveing.erase(pending);
    }
    // Comes last, since `asset` refers into the entry that is erased.
    if (asset->IsUnused()) AssetDic.erase(known);
}

void MBundleManager::UnloadUnusedAssets() {
    engine::Content::Current().SweepUnused();
}

bool MBundleManager::ContainsRes(std::string_view name) const {
    // The table is searched in lower case, which makes the letter case of the name irrelevant.
    if (Assets::IsBundleMode()) return Assets::bundleAssets.contains(engine::Lower(SetAssetName(name)));
    return IsLoose(std::filesystem::path(prefix) / name);
}

bool MBundleManager::ExistInBundle(std::string_view name) const {
    const std::string path = SetAssetName(name);
    // Asks both places whatever the mode, so a loose file is found even with bundles in use.
    return Assets::ExistInBundle(path) || IsLoose(path);
}

}  // namespace client
