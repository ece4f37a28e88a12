#pragma once

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "engine/object/Asset.h"
#include "engine/object/Template.h"

namespace engine {

/// A file of the content tree on its way to become an asset.
struct AssetFile {
    /// Below the resource folder, with the ending: "UI2/Login.prefab".
    std::string name;
    std::string bytes;
};

/// Passed from the first half of a reader to the second.
struct PreparedAsset {
    /// Makes the asset, once, on the main thread. May give null after a log line.
    std::function<std::shared_ptr<Asset>(const AssetSource& assets)> make;
    /// Texts that may name assets which it will ask for: those are loaded before.
    std::set<std::string> names;

    /// Null, after one log line, when it cannot be made.
    std::shared_ptr<Asset> Finish(const std::string& name, const AssetSource& assets) const;
};

/// How the files of the content tree become assets: by the kind that is asked for and by the ending. Each folder of the
/// engine adds its kinds at start-up.
class AssetKinds {
public:
    /// Runs on any thread, so it only unpacks, parses and decodes; objects, textures and whatever else belongs to the
    /// main thread are made by what it leaves.
    using Reader = std::function<PreparedAsset(AssetFile file)>;

    static AssetKinds& All();

    /// The endings are written in lower case, with the dot. Adding a kind again replaces its reader.
    void Add(std::type_index kind, std::vector<std::string> endings, Reader reader);
    /// Runs both halves. typeid(Asset) asks for the kind that the ending stands for.
    std::shared_ptr<Asset> Read(AssetFile file, std::type_index kind = typeid(Asset),
                                const AssetSource& assets = {}) const;
    /// Gets ready what would hold up the first frame that shows the asset: one step in each call, which gives false
    /// when there is none left.
    using WarmUpStep = std::function<bool(const std::shared_ptr<const Asset>& asset)>;
    /// For loaded assets of exactly this kind.
    void AddWarmUp(std::type_index kind, WarmUpStep step) { mWarmUps[kind] = std::move(step); }
    bool WarmUp(const std::shared_ptr<const Asset>& asset, std::type_index kind) const;
    /// The reader of exactly this kind; one that throws when there is none.
    Reader ReaderOf(std::type_index kind) const;
    /// The kind that Read would give: a model's file can also be read as a mesh. typeid(void) when nothing reads it.
    std::type_index KindOf(std::string_view name, std::type_index asked) const;

private:
    struct Row {
        std::type_index kind;
        std::vector<std::string> endings;
        Reader reader;
    };
    const Row* Find(std::string_view name, std::type_index kind) const;

    std::vector<Row> mRows;
    std::map<std::type_index, WarmUpStep> mWarmUps;
};

/// The text of a file, and its bytes as they are. A byte-order mark is no part of the text.
class TextAsset : public Asset {
public:
    explicit TextAsset(std::string bytes) : mBytes(std::move(bytes)) {}
    const std::string& Bytes() const { return mBytes; }
    std::string_view Text() const;

private:
    std::string mBytes;
};

/// A reader for JSON files: any thread parses, then `read` makes the asset on the main thread.
AssetKinds::Reader JsonReader(std::function<std::shared_ptr<Asset>(const std::shared_ptr<const Json>& json,
                                                                   const std::string& name, const AssetSource&)>
                                  read);
/// Reads {"Type": {fields}}: data records, and other kinds of assets that may be written in this form.
AssetKinds::Reader RecordReader();

/// Node templates, scenes, texts and data records.
void RegisterBasicAssets(AssetKinds& kinds);

}  // namespace engine
