/*
 * Loads an asset in small steps, with the assets that its file names finished before it. IsReady
 * opens prepared parts, which puts what they name in front of them; Advance then finishes one part
 * per call from the front, and afterwards warms them up from the back. Finish cuts all this short
 * and gets the asset at once.
 */
#include "engine/asset/AssetLoading.h"

#include "engine/asset/Content.h"
#include "engine/run/Loop.h"

namespace engine {

AssetLoading::AssetLoading(std::shared_ptr<StoredAsset> asset)
    : mAsset(std::move(asset)), mParts{{mAsset}}, mKnown{mAsset} {}

std::shared_ptr<AssetLoading> AssetLoading::Start(std::shared_ptr<StoredAsset> asset) {
    asset->Begin();
    auto loading = std::make_shared<AssetLoading>(std::move(asset));
    Loop::Current().FinishLater(loading);
    return loading;
}

void AssetLoading::Finish() {
    if (IsDone()) return;
    mResult = mAsset->Get();
    mParts.clear();
    Complete();
}

bool AssetLoading::IsReady() {
    for (std::size_t i = mNext; i < mParts.size(); ++i)
        if (!mParts[i].isOpened && mParts[i].asset->IsPrepared()) Open(i);
    return mNext == mParts.size() || mParts[mNext].isOpened;
}

void AssetLoading::Open(std::size_t index) {
    mParts[index].isOpened = true;
    std::vector<Part> needed;
    for (const std::string& name : mParts[index].asset->Names()) {
        const auto found = Content::Current().Locate(name);
        // Each asset is taken in once, which also ends circles of assets that name each other.
        if (!found || found->IsLoaded() || !mKnown.insert(found).second) continue;
        found->Begin();
        needed.push_back({found});
    }
    // If A names B and C, the list [A] becomes [B, C, A], and A waits for both.
    mParts.insert(mParts.begin() + static_cast<std::ptrdiff_t>(index), needed.begin(), needed.end());
}

bool AssetLoading::Advance() {
    // `mParts` holds it until the end: nobody else may want it yet.
    if (mNext < mParts.size()) {
        mParts[mNext++].asset->Get();
        return false;
    }
    // The asset itself comes first: it knows best how its parts are shown.
    while (mWarm < mParts.size() && !mParts[mParts.size() - 1 - mWarm].asset->WarmUp()) ++mWarm;
    // A warm-up step was done and more may follow, so the rest waits for the next call.
    if (mWarm < mParts.size()) return false;
    Finish();
    return true;
}

float AssetLoading::Progress() const {
    // Finish empties `mParts`, so the division is only for the time before. Progress can fall: 1
    // of 2 parts is 0.5, and 0.25 once two more are found.
    return IsDone() ? 1 : static_cast<float>(mNext) / static_cast<float>(mParts.size());
}

}  // namespace engine
