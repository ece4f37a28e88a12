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

struct zip;

namespace engine {

class Bundle;

/// Gives a bundle, or nothing, when it is done.
class BundleOpening : public Operation {
public:
    explicit BundleOpening(std::filesystem::path file) : mFile(std::move(file)) {}
    void Finish() override;
    std::shared_ptr<Bundle> Result() const { return mResult; }

private:
    std::filesystem::path mFile;
    std::shared_ptr<Bundle> mResult;
};

/// Gives an asset, or nothing, when it is done.
class AssetLoading : public Operation {
public:
    AssetLoading(std::shared_ptr<Bundle> bundle, std::string name, std::type_index kind)
        : mBundle(std::move(bundle)), mName(std::move(name)), mKind(kind) {}
    void Finish() override;
    std::shared_ptr<Asset> Result() const { return mResult; }

private:
    std::shared_ptr<Bundle> mBundle;
    std::string mName;
    std::type_index mKind;
    std::shared_ptr<Asset> mResult;
};

/// A packed folder of the content tree: a plain zip file whose entries have their full names. While it is open, the
/// assets in it can be named by others.
class Bundle : public std::enable_shared_from_this<Bundle> {
public:
    /// Nothing, after one log line, when the file is missing or damaged.
    static std::shared_ptr<Bundle> Open(const std::filesystem::path& file);
    /// Opens it at the start of the next frame.
    static std::shared_ptr<BundleOpening> OpenLater(const std::filesystem::path& file);
    ~Bundle();

    const std::filesystem::path& File() const { return mFile; }
    std::vector<std::string> Names() const;

    /// By file name with its ending, in any letter case. The same object as long as the bundle holds it.
    std::shared_ptr<Asset> Load(std::string_view fileName, std::type_index kind = typeid(Asset));
    std::shared_ptr<AssetLoading> LoadLater(std::string fileName, std::type_index kind = typeid(Asset));
    bool Contains(std::string_view fileName) const;
    /// By full name: "Assets/Res/UI2/Login.prefab".
    std::shared_ptr<Asset> LoadByFullName(std::string_view name, std::type_index kind);

    /// Closes it; what it had loaded lives on only where it is held.
    void Unload();
    /// Lets go of what nobody else holds. True when there was something.
    bool ReleaseUnused();

private:
    struct Entry {
        std::string name;
        std::uint64_t index;
        std::shared_ptr<Asset> asset;
        /// As what it was read.
        std::type_index kind = typeid(void);
    };

    Bundle(std::filesystem::path file, zip* archive) : mFile(std::move(file)), mArchive(archive) {}
    std::shared_ptr<Asset> LoadEntry(Entry& entry, std::type_index kind);

    std::filesystem::path mFile;
    zip* mArchive;
    std::vector<Entry> mEntries;
    /// By lower-case file name.
    std::unordered_map<std::string, std::size_t> mByName;
};

}  // namespace engine
