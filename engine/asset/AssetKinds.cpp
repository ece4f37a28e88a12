/*
 * Chooses the reader for a file by the kind that is asked for or by its ending, and turns the file
 * into an asset in two halves. The first half runs as a job on the bytes and leaves a
 * PreparedAsset; Finish then calls what it left and names the result. A failure in the second half
 * becomes a log line and a null asset, so callers must expect null.
 */
#include "engine/asset/AssetKinds.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/run/Workers.h"

namespace engine {
namespace {

// The dot stays and the case goes: "Login.PREFAB" gives ".prefab", as endings are registered.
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
    // The kind moves to the end of the rows. Where two kinds share an ending, the earlier row
    // wins, so adding a kind again can change which one an ending stands for.
    std::erase_if(mRows, [&](const Row& row) { return row.kind == kind; });
    mRows.push_back({kind, std::move(endings), std::move(reader)});
}

const AssetKinds::Row* AssetKinds::Find(std::string_view name, std::type_index kind) const {
    const std::string ending = EndingOf(name);
    const Row* chosen = nullptr;
    for (const Row& row : mRows) {
        // The asked kind wins over the ending, even from a later row: "Login.prefab" asked for as
        // TextAsset is read as text, and as a Template only when the asked kind has no row. The
        // pointer holds until the next Add.
        if (row.kind == kind) return &row;
        if (!chosen && std::find(row.endings.begin(), row.endings.end(), ending) != row.endings.end()) chosen = &row;
    }
    return chosen;
}

std::type_index AssetKinds::KindOf(std::string_view name, std::type_index asked) const {
    const Row* row = Find(name, asked);
    return row ? row->kind : typeid(void);
}

AssetKinds::Reader AssetKinds::ReaderOf(std::type_index kind) const {
    for (const Row& row : mRows)
        if (row.kind == kind) return row.reader;
    // KindOf gives typeid(void) for unknown files, which leads here too. The error comes when the
    // reader is run, not when it is looked up.
    return [](const AssetFile& file) -> PreparedAsset {
        throw std::runtime_error("Nothing reads files such as " + file.name);
    };
}

bool AssetKinds::WarmUp(const std::shared_ptr<const Asset>& asset, std::type_index kind) const {
    const auto step = mWarmUps.find(kind);
    // A kind without a step has nothing to get ready, so it counts as finished at once.
    return step != mWarmUps.end() && step->second(asset);
}

std::shared_ptr<Asset> AssetKinds::Read(AssetFile file, std::type_index kind, const AssetSource& assets) const {
    // Copied first, because the file is moved into the reader and Finish still needs the name.
    const std::string name = file.name;
    const Reader reader = ReaderOf(KindOf(name, kind));
    return Job<PreparedAsset>([&] { return reader(std::move(file)); }).Take().Finish(name, assets);
}

std::shared_ptr<Asset> PreparedAsset::Finish(const std::string& name, const AssetSource& assets) const {
    try {
        // An empty `make` is how a reader says that there is nothing to build, as JsonReader does
        // when parsing fails. It gives null without a log line from here.
        auto asset = make ? make(assets) : nullptr;
        if (asset) asset->SetAssetName(name);
        return asset;
    } catch (const std::exception& exception) {
        LogError(name + ": " + exception.what());
        return nullptr;
    }
}

std::string_view TextAsset::Text() const {
    return WithoutMark(mBytes);
}

AssetKinds::Reader JsonReader(std::function<std::shared_ptr<Asset>(const std::shared_ptr<const Json>& json,
                                                                   const std::string& name, const AssetSource&)>
                                  read) {
    return [read = std::move(read)](const AssetFile& file) -> PreparedAsset {
        const auto json = ParseJson(file.bytes, file.name);
        if (!json) return {};
        auto names = TextsIn(*json);
        // Only a text with a dot can be a file name with an ending: "icon.png" stays, "Button"
        // goes. Texts that name no asset do no harm, since AssetLoading passes over what it cannot
        // locate.
        std::erase_if(names, [](const std::string& text) { return text.find('.') == std::string::npos; });
        // The copied pointer keeps the parsed JSON alive until the second half runs.
        return {[=, name = file.name](const AssetSource& assets) { return read(json, name, assets); },
                std::move(names)};
    };
}

AssetKinds::Reader RecordReader() {
    return JsonReader([](const auto& json, const std::string& name, const AssetSource& assets) {
        return ReadRecord(json, name, assets);
    });
}

void RegisterBasicAssets(AssetKinds& kinds) {
    kinds.Add(typeid(Template), {".prefab", ".scene"},
              JsonReader([](const auto& json, const std::string& name, const AssetSource& assets) {
                  return ReadTemplate(json, name, assets);
              }));
    kinds.Add(typeid(TextAsset), {".txt", ".bytes", ".lua", ".json"}, [](AssetFile file) -> PreparedAsset {
        // The object is already made in the first half; the second only hands it out.
        const auto text = std::make_shared<TextAsset>(std::move(file.bytes));
        return {[text](const AssetSource&) { return text; }, {}};
    });
    kinds.Add(typeid(DataRecord), {".asset", ""}, RecordReader());
}

}  // namespace engine
