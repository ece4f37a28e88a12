#pragma once

#include "client/resources/vessa/Asset.h"

namespace engine {
class AssetLoading;
}

namespace client::vessa {

class Bundle;

/// An asset of a bundle, loaded inside Load.
class BundleAsset : public Asset {
public:
    explicit BundleAsset(std::string bundle) : assetBundleName(std::move(bundle)) {}
    void Load() override;
    void Unload() override;
    bool IsOutdated() const override;

    std::string assetBundleName;
    std::shared_ptr<Bundle> bundle;

protected:
    std::string FileName() const { return name.substr(name.rfind('/') + 1); }
};

/// Loaded over some frames.
class BundleAssetAsync : public BundleAsset {
public:
    using BundleAsset::BundleAsset;
    void Load() override;
    void Unload() override;
    void Finish() override;
    bool isDone() override;
    float progress() const override;

private:
    std::shared_ptr<engine::AssetLoading> _request;
};

/// Holds the bundle of a scene. Whoever wants the scene itself loads it when this is done.
class SceneAsset : public Asset {
public:
    SceneAsset(std::string scene, std::string bundle, bool additive)
        : sceneName(std::move(scene)), assetBundleName(std::move(bundle)), isAdditive(additive) {}
    void Load() override;
    void Unload() override;
    bool IsOutdated() const override;

    /// Without folder and ending.
    std::string sceneName;
    std::string assetBundleName;
    bool isAdditive;
    std::shared_ptr<Bundle> bundle;
};

class SceneAssetAsync : public SceneAsset {
public:
    using SceneAsset::SceneAsset;
    void Load() override;
    void Finish() override;
    bool isDone() override;
    float progress() const override;
};

}  // namespace client::vessa
