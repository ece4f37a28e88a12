#include "engine/asset/AssetKinds.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/base/Text.h"

namespace engine {
namespace {

std::string EndingOf(std::string_view name) {
    const auto dot = name.rfind('.');
    return dot == std::string_view::npos ? std::string() : Lower(name.substr(dot));
}

}  // namespace

AssetKinds& AssetKinds::All() {
    static AssetKinds kinds;
    return kinds;
}

void AssetKinds::Add(std::type_index kind, std::vector<std::string> endings, Reader reader) {
    std::erase_if(mRows, [&](const Row& row) { return row.kind == kind; });
    mRows.push_back({kind, std::move(endings), std::move(reader)});
}

const AssetKinds::Row* AssetKinds::Find(std::string_view name, std::type_index kind) const {
    const std::string ending = EndingOf(name);
    const Row* chosen = nullptr;
    for (const Row& row : mRows) {
        if (row.kind == kind) return &row;
        if (!chosen && std::find(row.endings.begin(), row.endings.end(), ending) != row.endings.end()) chosen = &row;
    }
    return chosen;
}

std::type_index AssetKinds::KindOf(std::string_view name, std::type_index asked) const {
    const Row* row = Find(name, asked);
    return row ? row->kind : typeid(void);
}

std::shared_ptr<Asset> AssetKinds::Read(const AssetFile& file, std::type_index kind) const {
    const Row* chosen = Find(file.name, kind);
    if (!chosen) {
        LogError("Nothing reads files such as " + file.name);
        return nullptr;
    }
    try {
        auto asset = chosen->reader(file);
        if (asset) asset->SetAssetName(file.name);
        return asset;
    } catch (...) {
        LogCaught(file.name);
        return nullptr;
    }
}

std::string_view TextAsset::Text() const {
    constexpr std::string_view mark = "\xEF\xBB\xBF";
    const std::string_view text = mBytes;
    return text.starts_with(mark) ? text.substr(mark.size()) : text;
}

void RegisterBasicAssets(AssetKinds& kinds) {
    kinds.Add(typeid(Template), {".prefab", ".scene"},
              [](const AssetFile& file) { return ReadTemplate(file.bytes, file.name, file.assets); });
    kinds.Add(typeid(TextAsset), {".txt", ".bytes", ".lua", ".json"},
              [](const AssetFile& file) { return std::make_shared<TextAsset>(std::string(file.bytes)); });
    kinds.Add(typeid(DataRecord), {".asset", ""},
              [](const AssetFile& file) { return ReadRecord(file.bytes, file.name, file.assets); });
}

}  // namespace engine
