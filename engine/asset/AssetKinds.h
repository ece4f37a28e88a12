#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "engine/object/Asset.h"
#include "engine/object/Template.h"

namespace engine {

/// One file of the content tree on its way to become an asset.
struct AssetFile {
    /// Below the resource folder, with the ending: "UI2/Login.prefab".
    std::string name;
    std::string_view bytes;
    /// For what it names itself.
    AssetSource assets;
};

/// How the files of the content tree become assets: by the kind that is asked for and by the ending. Each folder of the
/// engine adds its kinds at start-up.
class AssetKinds {
public:
    /// Gives nothing, after one log line, for a damaged file.
    using Reader = std::function<std::shared_ptr<Asset>(const AssetFile& file)>;

    static AssetKinds& All();

    /// The endings are written in lower case, with the dot. Adding a kind again replaces its reader.
    void Add(std::type_index kind, std::vector<std::string> endings, Reader reader);
    /// typeid(Asset) asks for whatever the ending stands for.
    std::shared_ptr<Asset> Read(const AssetFile& file, std::type_index kind = typeid(Asset)) const;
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

/// Node templates, scenes, texts and data records.
void RegisterBasicAssets(AssetKinds& kinds);

}  // namespace engine
