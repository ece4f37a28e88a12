/*
 * Loads single assets and the bundles of scenes through the shared registry of Bundles. A loaded
 * bundle is held until Unload, which releases it once and leaves the closing to the registry. The
 * asynchronous kinds move forward when isDone is polled: first the bundle and its dependencies
 * open, then, for an asset, a request reads it from the bundle. A failure also counts as done, so
 * callers have to look at the result.
 */
#include "client/resources/vessa/BundleAsset.h"

#include "client/resources/vessa/Bundle.h"
#include "client/resources/vessa/Bundles.h"
#include "engine/asset/AssetLoading.h"
#include "engine/asset/Bundle.h"

namespace client::vessa {
namespace {

/// The part of a load's progress that stands for opening its bundles.
constexpr float BundleShare = 0.3f;

// Clearing the pointer keeps a second Unload from releasing twice.
void LetGo(std::shared_ptr<Bundle>& bundle) {
    if (bundle) bundle->Release();
    bundle = nullptr;
}

}  // namespace

void BundleAsset::Load() {
    bundle = Bundles::Load(assetBundleName);
    if (bundle && bundle->assetBundle) asset = bundle->assetBundle->Load(FileName(), assetType);
}

void BundleAsset::Unload() {
    LetGo(bundle);
    asset = nullptr;
}

bool BundleAsset::IsOutdated() const {
    return bundle && bundle->IsOutdated();
}

void BundleAssetAsync::Load() {
    bundle = Bundles::LoadAsync(assetBundleName);
    loadState = LoadState::LoadAssetBundle;
}

void BundleAssetAsync::Unload() {
    _request = nullptr;
    loadState = LoadState::Unload;
    BundleAsset::Unload();
}

void BundleAssetAsync::Finish() {
    if (bundle) bundle->FinishAll();
    // The first isDone turns the opened bundle into an asset request, which can then be finished;
    // the second takes its result.
    if (!isDone() && _request) _request->Finish();
    isDone();
}

bool BundleAssetAsync::isDone() {
    if (!error().empty()) return true;
    if (loadState == LoadState::LoadAssetBundle) {
        // AllDone comes before Failure because polling is what brings errors to light.
        const bool areOpen = !bundle || bundle->AllDone();
        if (bundle) SetError(bundle->Failure());
        if (!error().empty()) return true;
        if (!areOpen) return false;
        if (!bundle || !bundle->assetBundle) {
            SetError("assetBundle == null");
            return true;
        }
        _request = bundle->assetBundle->LoadLater(FileName(), assetType);
        loadState = LoadState::LoadAsset;
    }
    if (loadState == LoadState::LoadAsset && (!_request || _request->IsDone())) {
        if (_request) asset = _request->Result();
        loadState = LoadState::Loaded;
    }
    return loadState == LoadState::Loaded;
}

float BundleAssetAsync::progress() const {
    // With AverageProgress at 1 and the asset request at 0.5 this gives 0.3 + 0.5 * 0.7 = 0.65.
    const float opened = bundle ? bundle->AverageProgress() * BundleShare : 0;
    return opened + (_request ? _request->Progress() * (1 - BundleShare) : 0);
}

void SceneAsset::Load() {
    if (!assetBundleName.empty()) bundle = Bundles::Load(assetBundleName);
}

void SceneAsset::Unload() {
    LetGo(bundle);
}

bool SceneAsset::IsOutdated() const {
    return bundle && bundle->IsOutdated();
}

void SceneAssetAsync::Load() {
    if (!assetBundleName.empty()) bundle = Bundles::LoadAsync(assetBundleName);
    // Without a bundle there is nothing to wait for, and the first poll reports done.
    loadState = assetBundleName.empty() ? LoadState::LoadAsset : LoadState::LoadAssetBundle;
}

void SceneAssetAsync::Finish() {
    if (bundle) bundle->FinishAll();
    loadState = LoadState::Loaded;
}

bool SceneAssetAsync::isDone() {
    if (loadState == LoadState::Loaded) return true;
    if (loadState == LoadState::LoadAsset) {
        loadState = LoadState::Loaded;
        return true;
    }
    if (loadState != LoadState::LoadAssetBundle) return false;
    // An error ends the wait although loadState stays at LoadAssetBundle.
    if (!bundle || !bundle->Failure().empty()) return true;
    // The scene follows one poll after its bundles.
    if (bundle->AllDone()) loadState = LoadState::Loaded;
    return false;
}

float SceneAssetAsync::progress() const {
    return bundle ? bundle->AverageProgress() * BundleShare : 0;
}

}  // namespace client::vessa
