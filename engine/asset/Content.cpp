/*
 * Turns an asset name into a stored asset by asking the open bundles, newest first, and then the
 * loose folder if one is set. Find loads what was located at once, while LoadLater hands it to
 * AssetLoading. Bundles and loose assets are held only weakly here, so others decide how long they
 * live, and a lookup must lock them before use.
 */
#include "engine/asset/Content.h"

#include <ranges>
#include <stdexcept>

#include "engine/asset/AssetLoading.h"
#include "engine/asset/Bundle.h"
#include "engine/base/Files.h"
#include "engine/run/Loop.h"

namespace engine {
namespace {

class Sweep : public Operation {
public:
    explicit Sweep(std::vector<std::weak_ptr<Bundle>> bundles) : mBundles(std::move(bundles)) {}
    void Finish() override {
        // A released asset may have been the last to hold others.
        for (bool isReleased = true; isReleased;) {
            isReleased = false;
            for (const auto& weak : mBundles)
                if (const auto bundle = weak.lock()) isReleased |= bundle->ReleaseUnused();
        }
        Complete();
    }

private:
    std::vector<std::weak_ptr<Bundle>> mBundles;
};

}  // namespace

Content& Content::Current() {
    static Content content;
    return content;
}

void Content::SetLooseFolder(std::filesystem::path folder) {
    mLooseFolder = std::move(folder);
    // Entries do not record their folder, so old ones could go on serving files of the former one.
    mLoose.clear();
}

void Content::Add(const std::shared_ptr<Bundle>& bundle) {
    // Slots of released bundles are reused when room is needed.
    if (mBundles.size() == mBundles.capacity())
        std::erase_if(mBundles, [](const auto& weak) { return weak.expired(); });
    mBundles.push_back(bundle);
}

std::shared_ptr<StoredAsset> Content::Locate(std::string_view name, std::type_index kind) {
    std::string full(name);
    // "UI2/Login.prefab" is looked up as "Assets/Res/UI2/Login.prefab".
    if (!name.starts_with(ResourceFolder)) full.insert(0, ResourceFolder);
    for (const auto& weak : mBundles | std::views::reverse)
        if (const auto bundle = weak.lock())
            if (auto asset = bundle->Locate(full, kind)) return asset;
    return mLooseFolder.empty() ? nullptr : LocateLoose(full, kind);
}

std::shared_ptr<StoredAsset> Content::LocateLoose(const std::string& fullName, std::type_index kind) {
    const std::type_index wanted = AssetKinds::All().KindOf(fullName, kind);
    // A name without a file leaves an empty entry, which locks to null, so the disk is asked again
    // next time.
    auto& known = mLoose[{fullName, wanted}];
    if (auto asset = known.lock()) return asset;
    const auto path = PathBelow(mLooseFolder, fullName);
    std::error_code ignored;
    if (!path || !std::filesystem::is_regular_file(*path, ignored)) return nullptr;
    // The path is copied, because the reading happens later, when this call is over.
    const auto read = [file = *path] {
        auto bytes = ReadFile(file);
        if (!bytes) throw std::runtime_error(file.string() + " cannot be read");
        return std::move(*bytes);
    };
    const auto asset = std::make_shared<StoredAsset>(fullName, wanted, read);
    known = asset;
    return asset;
}

std::shared_ptr<Asset> Content::Find(std::string_view name, std::type_index kind) {
    const auto asset = Locate(name, kind);
    return asset ? asset->Get() : nullptr;
}

std::shared_ptr<AssetLoading> Content::LoadLater(std::string_view name, std::type_index kind) {
    const auto asset = Locate(name, kind);
    return asset ? AssetLoading::Start(asset) : nullptr;
}

std::shared_ptr<Operation> Content::SweepUnused() {
    // The sweep gets a copy of the list: bundles added after this call are not visited.
    auto sweep = std::make_shared<Sweep>(mBundles);
    Loop::Current().FinishLater(sweep);
    return sweep;
}

}  // namespace engine
