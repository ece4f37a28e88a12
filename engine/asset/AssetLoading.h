#pragma once

#include <memory>
#include <set>
#include <vector>

#include "engine/asset/StoredAsset.h"
#include "engine/run/Operation.h"

namespace engine {

/// An asset on its way, with all that it names. Workers read and decode; the main thread finishes one file after the
/// other, and then gets them ready for their first frame. Gives the asset, or null, when it is done.
class AssetLoading : public Operation {
public:
    explicit AssetLoading(std::shared_ptr<StoredAsset> asset);
    static std::shared_ptr<AssetLoading> Start(std::shared_ptr<StoredAsset> asset);

    void Finish() override;
    bool IsReady() override;
    bool Advance() override;
    bool KeepsOrder() const override { return true; }
    float Progress() const override;
    std::shared_ptr<Asset> Result() const { return mResult; }

private:
    struct Part {
        std::shared_ptr<StoredAsset> asset;
        /// Set once it is prepared and the assets that it names stand before it.
        bool isOpened = false;
    };
    void Open(std::size_t index);

    std::shared_ptr<StoredAsset> mAsset;
    /// The next part to finish. The last one is the asset itself.
    std::size_t mNext = 0;
    /// How many of them, counted from the last one, are warmed up.
    std::size_t mWarm = 0;
    std::vector<Part> mParts;
    std::set<std::shared_ptr<StoredAsset>> mKnown;
    std::shared_ptr<Asset> mResult;
};

}  // namespace engine
