#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include "client/resources/vessa/Asset.h"

namespace engine {
class Bundle;
class BundleOpening;
}  // namespace engine

namespace client::vessa {

/// A bundle file, opened inside Load. `name` is its path, `bundleName` its name in the platform manifest.
class Bundle : public Asset {
public:
    void Load() override;
    void Unload() override;

    // The state of the bundle together with all that it needs.

    bool AllDone();
    /// The first error; empty when there is none.
    std::string Failure() const;
    float AverageProgress() const;
    void FinishAll();

    bool IsOutdated() const override;
    /// Whether the file cannot be opened, or something in it cannot be read.
    bool IsDamaged() const;

    std::vector<std::shared_ptr<Bundle>> dependencies;
    /// An update has replaced its file, or one that it needs.
    bool isOutdated = false;
    /// When its file was written.
    std::filesystem::file_time_type written;
    std::shared_ptr<engine::Bundle> assetBundle;

protected:
    void Take(std::shared_ptr<engine::Bundle> opened);
};

/// Opened over some frames.
class BundleAsync : public Bundle {
public:
    void Load() override;
    void Unload() override;
    void Finish() override;
    bool isDone() override;
    float progress() const override;

private:
    std::shared_ptr<engine::BundleOpening> _request;
};

}  // namespace client::vessa
