#include "engine/asset/Bundle.h"

#include <zip.h>

#include <algorithm>
#include <optional>

#include "engine/asset/AssetKinds.h"
#include "engine/asset/Content.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/run/Loop.h"

namespace engine {
namespace {

constexpr std::uint64_t LargestPiece = 1 << 24;

std::string LowerFileName(std::string_view path) {
    return Lower(path.substr(path.rfind('/') + 1));
}

/// Nothing when the entry is damaged.
std::optional<std::string> ReadEntry(zip* archive, std::uint64_t index) {
    zip_stat_t stat;
    if (zip_stat_index(archive, index, 0, &stat) != 0) return std::nullopt;
    zip_file_t* file = zip_fopen_index(archive, index, 0);
    if (!file) return std::nullopt;
    std::string bytes;
    bool whole = true;
    // The size is only a promise: memory grows with what is really there.
    while (whole && bytes.size() < stat.size) {
        const std::size_t begin = bytes.size();
        const std::size_t count = std::min<std::uint64_t>(stat.size - begin, LargestPiece);
        bytes.resize(begin + count);
        whole = zip_fread(file, bytes.data() + begin, count) == static_cast<zip_int64_t>(count);
    }
    // One byte more than there is: only the end of the entry tells whether its sum is right.
    char more;
    whole = whole && zip_fread(file, &more, 1) == 0;
    zip_fclose(file);
    if (!whole) return std::nullopt;
    return bytes;
}

}  // namespace

void BundleOpening::Finish() {
    if (IsDone()) return;
    mResult = Bundle::Open(mFile);
    Complete();
}

void AssetLoading::Finish() {
    if (IsDone()) return;
    mResult = mBundle->Load(mName, mKind);
    Complete();
}

std::shared_ptr<Bundle> Bundle::Open(const std::filesystem::path& file) {
    int code = 0;
    zip* archive = zip_open(file.c_str(), ZIP_RDONLY, &code);
    if (!archive) {
        zip_error_t error;
        zip_error_init_with_code(&error, code);
        LogError("The bundle " + file.string() + " cannot be opened: " + zip_error_strerror(&error));
        zip_error_fini(&error);
        return nullptr;
    }
    std::shared_ptr<Bundle> bundle(new Bundle(file, archive));
    const auto count = static_cast<std::uint64_t>(std::max<zip_int64_t>(zip_get_num_entries(archive, 0), 0));
    for (std::uint64_t i = 0; i < count; ++i) {
        const char* name = zip_get_name(archive, i, 0);
        if (!name) continue;
        bundle->mByName.emplace(LowerFileName(name), bundle->mEntries.size());
        bundle->mEntries.push_back({name, i, nullptr});
    }
    Content::Current().Add(bundle);
    return bundle;
}

std::shared_ptr<BundleOpening> Bundle::OpenLater(const std::filesystem::path& file) {
    auto opening = std::make_shared<BundleOpening>(file);
    Loop::Current().FinishLater(opening);
    return opening;
}

Bundle::~Bundle() {
    Unload();
}

std::vector<std::string> Bundle::Names() const {
    std::vector<std::string> names;
    for (const Entry& entry : mEntries) names.push_back(entry.name);
    return names;
}

bool Bundle::Contains(std::string_view fileName) const {
    return mByName.contains(LowerFileName(fileName));
}

std::shared_ptr<Asset> Bundle::Load(std::string_view fileName, std::type_index kind) {
    const auto found = mByName.find(LowerFileName(fileName));
    if (found == mByName.end() || !mArchive) {
        LogError("The bundle " + mFile.string() + " holds no " + std::string(fileName));
        return nullptr;
    }
    return LoadEntry(mEntries[found->second], kind);
}

std::shared_ptr<Asset> Bundle::LoadByFullName(std::string_view name, std::type_index kind) {
    const auto found = mByName.find(LowerFileName(name));
    if (found == mByName.end() || mEntries[found->second].name != name || !mArchive) return nullptr;
    return LoadEntry(mEntries[found->second], kind);
}

std::shared_ptr<AssetLoading> Bundle::LoadLater(std::string fileName, std::type_index kind) {
    auto loading = std::make_shared<AssetLoading>(shared_from_this(), std::move(fileName), kind);
    Loop::Current().FinishLater(loading);
    return loading;
}

std::shared_ptr<Asset> Bundle::LoadEntry(Entry& entry, std::type_index kind) {
    const std::type_index wanted = AssetKinds::All().KindOf(entry.name, kind);
    if (entry.asset && entry.kind == wanted) return entry.asset;
    auto bytes = ReadEntry(mArchive, entry.index);
    if (!bytes) {
        LogError("The bundle " + mFile.string() + " is damaged at " + entry.name);
        return nullptr;
    }
    const std::shared_ptr<Asset> asset = Content::Current().Read(entry.name, std::move(*bytes), kind);
    entry.asset = asset;
    entry.kind = wanted;
    return asset;
}

void Bundle::Unload() {
    if (!mArchive) return;
    zip_discard(mArchive);
    mArchive = nullptr;
    for (Entry& entry : mEntries) entry.asset = nullptr;
}

bool Bundle::ReleaseUnused() {
    bool isReleased = false;
    for (Entry& entry : mEntries)
        if (entry.asset.use_count() == 1) {
            entry.asset = nullptr;
            isReleased = true;
        }
    return isReleased;
}

}  // namespace engine
