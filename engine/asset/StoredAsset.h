#pragma once

#include <functional>
#include <memory>
#include <set>
#include <string>
#include <typeindex>
#include <vector>

#include "engine/asset/AssetKinds.h"
#include "engine/run/Workers.h"

namespace engine {

/// A file of the content as an asset of one kind: on its way, or there. Whoever holds the asset holds this, too.
class StoredAsset : public std::enable_shared_from_this<StoredAsset> {
public:
    /// `name` is the full one; `read` gives the bytes on any thread and throws when they are damaged.
    StoredAsset(const std::string& name, std::type_index kind, std::function<std::string()> read);

    std::type_index Kind() const { return mKind; }
    /// Lets the workers read it.
    void Begin() const;
    /// Whether Get need not wait for the workers.
    bool IsPrepared() const { return !mPreparation || mPreparation->IsDone(); }
    bool IsLoaded() const { return !mPreparation; }
    /// Assets that it may ask for, among other texts; known once it is prepared.
    std::set<std::string> Names() const;
    /// See AssetKinds::AddWarmUp.
    bool WarmUp();
    /// Does at once what has not been done. Null, after one log line, when it is damaged.
    std::shared_ptr<Asset> Get();

private:
    /// Lets the workers decode what it names, while this thread makes one after the other.
    std::vector<std::shared_ptr<StoredAsset>> BeginParts() const;

    const std::string mName;
    const std::type_index mKind;
    /// Null once the asset is loaded.
    std::shared_ptr<Job<PreparedAsset>> mPreparation;
    bool mIsFinishing = false;
    std::shared_ptr<Asset> mAsset;
};

}  // namespace engine
