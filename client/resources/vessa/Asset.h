#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <typeindex>
#include <vector>

#include "engine/base/Signal.h"
#include "engine/object/Asset.h"
#include "engine/object/Ref.h"

namespace client::vessa {

enum class LoadState : std::int32_t { Init, LoadAssetBundle, LoadAsset, Loaded, Unload };

/// Counts its users. The count may fall below zero.
class Reference {
public:
    void Retain() { ++refCount; }
    void Release() { --refCount; }
    bool IsUnused() const { return refCount <= 0; }

    std::int32_t refCount = 0;
};

/// One load, shared by all who ask for the same path. This base class stands for a path that nothing holds: it is done
/// at once and has no object.
class Asset : public Reference {
public:
    virtual ~Asset() = default;

    /// Also moves the load on: whoever waits asks again in a later frame.
    virtual bool isDone() { return true; }
    virtual float progress() const { return 1; }
    virtual std::string error() const { return mError; }
    void SetError(std::string text) { mError = std::move(text); }

    virtual void Load() {}
    virtual void Unload() {}
    /// Finishes the load inside the call.
    virtual void Finish() {}

    /// Whether a new load would find something else, since an update or a download in the background.
    virtual bool IsOutdated() const;

    /// Holds the asset for as long as an engine object lives, or until it is given back.
    void Require(engine::RefBase user);
    void Dequire(engine::RefBase user);
    /// How many loads hold it, without the engine objects that Require counts.
    std::int32_t Loads() const { return refCount - static_cast<std::int32_t>(_requires.size()); }

    /// Once a frame: lets go of users that are gone and tells that the asset is done. True while it is still loading.
    bool Update();

    std::type_index assetType = typeid(engine::Asset);
    /// Its full path or URL.
    std::string name;
    std::string bundleName;
    LoadState loadState = LoadState::Init;
    /// The text that a web load brought, when it is no asset.
    std::string text;
    std::string bytes;
    std::shared_ptr<engine::Asset> asset;
    /// Told once, from the first update that finds the asset done; who joins later is told in the next one.
    engine::Signal<Asset&> completed;

private:
    std::string mError;
    std::vector<engine::RefBase> _requires;
};

}  // namespace client::vessa
