/*
 * Opens and closes bundle files, at once or over some frames. Both ways end in Take, which keeps
 * the opened file or sets the error that Failure and IsDamaged read later. For the background way
 * isDone is more than a question: it fetches the result and moves loadState on, so the bundle
 * stays empty until somebody polls it or calls Finish.
 */
#include "client/resources/vessa/Bundle.h"

#include <algorithm>

#include "client/resources/vessa/Bundles.h"
#include "engine/asset/Bundle.h"
#include "engine/base/Log.h"

namespace client::vessa {

void Bundle::Load() {
    engine::LogWarning("[Bundles]LoadFromFile->" + name);
    Take(engine::Bundle::Open(name));
}

void Bundle::Take(std::shared_ptr<engine::Bundle> opened) {
    assetBundle = std::move(opened);
    if (!assetBundle) SetError(name + " LoadFromFile failed.");
}

void Bundle::Unload() {
    if (assetBundle) assetBundle->Unload();
    assetBundle = nullptr;
}

bool Bundle::IsOutdated() const {
    // Bundles that were missing may have come: the platform fetches some while the game runs.
    const auto hasCome = [](const Bundle& bundle) {
        return !bundle.assetBundle && !bundle.error().empty() && Bundles::IsReplaced(bundle);
    };
    return isOutdated || hasCome(*this) ||
           std::ranges::any_of(dependencies, [&](const auto& needed) { return hasCome(*needed); });
}

bool Bundle::IsDamaged() const {
    return !error().empty() || (assetBundle && assetBundle->IsDamaged());
}

// Dependencies are polled only once this bundle is done, and only up to the first that is not.
bool Bundle::AllDone() {
    return isDone() && std::all_of(dependencies.begin(), dependencies.end(), [](const auto& b) { return b->isDone(); });
}

std::string Bundle::Failure() const {
    std::string failure = error();
    for (std::size_t i = 0; failure.empty() && i < dependencies.size(); ++i) failure = dependencies[i]->error();
    return failure;
}

float Bundle::AverageProgress() const {
    float sum = progress();
    for (const auto& dependency : dependencies) sum += dependency->progress();
    // The bundle itself is the one added: at 1, with a single dependency at 0.5, it gives 0.75.
    return sum / static_cast<float>(dependencies.size() + 1);
}

void Bundle::FinishAll() {
    Finish();
    for (const auto& dependency : dependencies) dependency->Finish();
}

void BundleAsync::Load() {
    engine::LogWarning("[Bundles]LoadFromFileAsync->" + name);
    _request = engine::Bundle::OpenLater(name);
    loadState = LoadState::LoadAssetBundle;
}

void BundleAsync::Unload() {
    _request = nullptr;
    loadState = LoadState::Unload;
    Bundle::Unload();
}

void BundleAsync::Finish() {
    // A bundle still waiting in the queue is started here; the queue skips it later because it has
    // left Init.
    if (loadState == LoadState::Init) Load();
    if (_request) _request->Finish();
    // Takes the result over; without this call assetBundle would stay null.
    isDone();
}

bool BundleAsync::isDone() {
    if (loadState != LoadState::LoadAssetBundle) return loadState != LoadState::Init;
    if (!_request->IsDone()) return false;
    Take(_request->Result());
    if (!assetBundle) engine::LogError(error());
    loadState = LoadState::Loaded;
    return true;
}

float BundleAsync::progress() const {
    return _request ? _request->Progress() : 0;
}

}  // namespace client::vessa
