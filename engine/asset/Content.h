#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <utility>
#include <vector>

#include "engine/object/Asset.h"
#include "engine/run/Operation.h"

namespace engine {

class AssetLoading;
class Bundle;
class StoredAsset;

/// Where all asset names begin.
inline constexpr std::string_view ResourceFolder = "Assets/Res/";

/// All assets that can be named now: those of open bundles, and while developing those of a loose content tree.
class Content {
public:
    static Content& Current();

    /// The folder that holds "Assets"; its files are served as they are. An empty path ends that.
    void SetLooseFolder(std::filesystem::path folder);
    const std::filesystem::path& LooseFolder() const { return mLooseFolder; }

    /// By full name, or by the name below the resource folder. Null when there is none.
    std::shared_ptr<StoredAsset> Locate(std::string_view name, std::type_index kind = typeid(Asset));
    std::shared_ptr<Asset> Find(std::string_view name, std::type_index kind = typeid(Asset));
    template <class T>
    std::shared_ptr<T> Find(std::string_view name) {
        return std::dynamic_pointer_cast<T>(Find(name, typeid(T)));
    }
    /// Over the next frames, with what it names.
    std::shared_ptr<AssetLoading> LoadLater(std::string_view name, std::type_index kind = typeid(Asset));

    /// Lets go of all assets that nobody holds.
    std::shared_ptr<Operation> SweepUnused();

private:
    friend class BundleOpening;
    void Add(const std::shared_ptr<Bundle>& bundle);
    std::shared_ptr<StoredAsset> LocateLoose(const std::string& fullName, std::type_index kind);

    /// The newest last; it wins.
    std::vector<std::weak_ptr<Bundle>> mBundles;
    std::filesystem::path mLooseFolder;
    std::map<std::pair<std::string, std::type_index>, std::weak_ptr<StoredAsset>> mLoose;
};

}  // namespace engine
