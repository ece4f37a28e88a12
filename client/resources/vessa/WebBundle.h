#pragma once

#include <filesystem>

#include "client/resources/vessa/Bundle.h"
#include "engine/asset/Manifest.h"

namespace engine {
class WebRequest;
}

namespace client::vessa {

/// A bundle behind an address. It is kept in the application's cache folder under its hash and read from there the next
/// time.
class WebBundle : public Bundle {
public:
    /// Bundles without a hash are not cached: they would all be taken for the same.
    WebBundle(engine::BundleManifest::Hash hash, bool cache)
        : cache(cache && hash != engine::BundleManifest::Hash{}), hash(hash) {}

    /// Deletes all cached bundles.
    static void ClearCache();

    void Load() override;
    void Unload() override;
    void Finish() override;
    bool isDone() override;
    float progress() const override;

private:
    std::filesystem::path CacheFile() const;

    bool cache;
    engine::BundleManifest::Hash hash;
    std::shared_ptr<engine::WebRequest> _request;
};

}  // namespace client::vessa
