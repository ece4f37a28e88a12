/*
 * Lists the entries of a zip file and hands out one StoredAsset for each entry and kind, with a
 * function that reads its bytes from the archive. Opening runs as a job whose result Finish adds
 * to Content; Open waits for it, while OpenLater leaves it to a worker and the loop. After Unload
 * the list of names stays, but nothing is found any more.
 */
#include "engine/asset/Bundle.h"

#include <algorithm>

#include "engine/asset/Archive.h"
#include "engine/asset/AssetLoading.h"
#include "engine/asset/Content.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/run/Loop.h"

namespace engine {
namespace {

std::string LowerFileName(std::string_view path) {
    // Without a slash, rfind gives npos, and npos + 1 is 0, so the whole name is kept.
    return Lower(path.substr(path.rfind('/') + 1));
}

}  // namespace

BundleOpening::BundleOpening(const std::filesystem::path& file)
    : mReading(std::make_shared<Job<std::shared_ptr<Bundle>>>([file] { return std::make_shared<Bundle>(file); })) {}

void BundleOpening::Begin() const {
    Loop::Current().GetWorkers().Do(mReading);
}

void BundleOpening::Finish() {
    if (IsDone()) return;
    mResult = mReading->Take();
    // Added before Complete, so that its assets can be located once the opening counts as done.
    if (mResult) Content::Current().Add(mResult);
    Complete();
}

std::shared_ptr<Bundle> Bundle::Open(const std::filesystem::path& file) {
    BundleOpening opening(file);
    opening.Finish();
    return opening.Result();
}

std::shared_ptr<BundleOpening> Bundle::OpenLater(const std::filesystem::path& file) {
    auto opening = std::make_shared<BundleOpening>(file);
    opening->Begin();
    Loop::Current().FinishLater(opening);
    return opening;
}

Bundle::Bundle(const std::filesystem::path& file) : mFile(file), mArchive(std::make_shared<Archive>(file)) {
    for (int i = 0; i < mArchive->Count(); ++i) {
        std::string name = mArchive->NameOf(i);
        // The size before push_back is the index of the entry that follows. Indices stay right
        // while the vector grows; pointers would not.
        mByName.emplace(LowerFileName(name), mEntries.size());
        mEntries.push_back({std::move(name), i, {}});
    }
}

Bundle::~Bundle() = default;

Bundle::Entry* Bundle::Find(std::string_view name) {
    const auto found = mByName.find(LowerFileName(name));
    return found == mByName.end() || !mArchive ? nullptr : &mEntries[found->second];
}

std::shared_ptr<StoredAsset> Bundle::Locate(std::string_view name, std::type_index kind) {
    Entry* entry = Find(name);
    // Find ignores folders and letter case, so the full name must be compared as well:
    // "Old/Login.prefab" does not give "UI2/Login.prefab".
    return entry && entry->name == name ? AsKind(*entry, kind) : nullptr;
}

std::shared_ptr<StoredAsset> Bundle::LocateFile(std::string_view fileName, std::type_index kind) {
    if (Entry* entry = Find(fileName)) return AsKind(*entry, kind);
    LogError("The bundle " + mFile.string() + " holds no " + std::string(fileName));
    return nullptr;
}

std::shared_ptr<StoredAsset> Bundle::AsKind(Entry& entry, std::type_index kind) {
    // Settled before the search, so that asking for typeid(Asset) and for the kind behind the
    // ending gives the same object.
    const std::type_index wanted = AssetKinds::All().KindOf(entry.name, kind);
    for (const auto& asset : entry.assets)
        if (asset->Kind() == wanted) return asset;
    // Holds the archive and not the bundle, so a load that is under way can still read after
    // Unload.
    const auto read = [archive = mArchive, index = entry.index] { return archive->Read(index); };
    return entry.assets.emplace_back(std::make_shared<StoredAsset>(entry.name, wanted, read));
}

std::shared_ptr<Asset> Bundle::Load(std::string_view fileName, std::type_index kind) {
    const auto asset = LocateFile(fileName, kind);
    return asset ? asset->Get() : nullptr;
}

std::shared_ptr<AssetLoading> Bundle::LoadLater(std::string_view fileName, std::type_index kind) {
    const auto asset = LocateFile(fileName, kind);
    return asset ? AssetLoading::Start(asset) : nullptr;
}

bool Bundle::IsDamaged() const {
    return mArchive && mArchive->IsDamaged();
}

void Bundle::Unload() {
    mArchive = nullptr;
    for (Entry& entry : mEntries) entry.assets.clear();
}

bool Bundle::ReleaseUnused() {
    bool isReleased = false;
    for (Entry& entry : mEntries)
        isReleased |= std::erase_if(entry.assets, [](const auto& asset) { return asset.use_count() == 1; }) > 0;
    return isReleased;
}

}  // namespace engine
