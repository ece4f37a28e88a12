#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "engine/object/Asset.h"
#include "engine/run/Operation.h"
#include "engine/run/Workers.h"

namespace engine {

class Archive;
class AssetLoading;
class Bundle;
class StoredAsset;

/// Opens a bundle on a worker. Its result is null when the file is missing or damaged.
class BundleOpening : public Operation {
public:
    explicit BundleOpening(const std::filesystem::path& file);
    void Begin() const;
    void Finish() override;
    bool IsReady() override { return mReading->IsDone(); }
    std::shared_ptr<Bundle> Result() const { return mResult; }

private:
    std::shared_ptr<Job<std::shared_ptr<Bundle>>> mReading;
    std::shared_ptr<Bundle> mResult;
};

/// A packed folder of the content tree: a plain zip file whose entries have their full names. While it is open, the
/// assets in it can be named by others.
class Bundle {
public:
    /// Null, after one log line, when the file is missing or damaged.
    static std::shared_ptr<Bundle> Open(const std::filesystem::path& file);
    /// In one of the next frames.
    static std::shared_ptr<BundleOpening> OpenLater(const std::filesystem::path& file);
    explicit Bundle(const std::filesystem::path& file);
    ~Bundle();

    /// By file name with its ending, in any letter case. The same object as long as the bundle holds it.
    std::shared_ptr<Asset> Load(std::string_view fileName, std::type_index kind = typeid(Asset));
    /// Over the next frames, with what it names. Null, after one log line, when there is no such file.
    std::shared_ptr<AssetLoading> LoadLater(std::string_view fileName, std::type_index kind = typeid(Asset));
    /// By full name: "Assets/Res/UI2/Login.prefab". Null when it is not in here.
    std::shared_ptr<StoredAsset> Locate(std::string_view name, std::type_index kind);

    /// Whether something in it could not be read. Files that make no sense although they are whole do not count.
    bool IsDamaged() const;
    /// Closes it; what it had loaded lives on only where it is held.
    void Unload();
    /// Lets go of what nobody else holds. True when there was something.
    bool ReleaseUnused();

private:
    struct Entry {
        std::string name;
        int index;
        /// One asset for each kind that was asked for.
        std::vector<std::shared_ptr<StoredAsset>> assets;
    };
    Entry* Find(std::string_view name);
    std::shared_ptr<StoredAsset> LocateFile(std::string_view fileName, std::type_index kind);
    std::shared_ptr<StoredAsset> AsKind(Entry& entry, std::type_index kind);

    std::filesystem::path mFile;
    /// Null once it is closed. Loads that are under way hold it, too.
    std::shared_ptr<const Archive> mArchive;
    std::vector<Entry> mEntries;
    /// By lower-case file name.
    std::unordered_map<std::string, std::size_t> mByName;
};

}  // namespace engine
