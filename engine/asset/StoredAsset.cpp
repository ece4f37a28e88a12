/*
 * Loads an asset in two stages. A job reads and decodes the bytes, which Begin hands to the
 * workers ahead of time, and Get then finishes the asset on the calling thread and looks up what
 * it needs through Content. While mPreparation is set the asset is not loaded; Get clears it, and
 * later calls return the same result.
 */
#include "engine/asset/StoredAsset.h"

#include "engine/asset/Content.h"
#include "engine/base/Log.h"
#include "engine/run/Loop.h"

namespace engine {
namespace {

std::string ShortName(const std::string& name) {
    return name.starts_with(ResourceFolder) ? name.substr(ResourceFolder.size()) : name;
}

}  // namespace

StoredAsset::StoredAsset(const std::string& name, std::type_index kind, std::function<std::string()> read)
    : mName(ShortName(name)), mKind(kind) {
    mPreparation = std::make_shared<Job<PreparedAsset>>(
        [name = mName, read = std::move(read), prepare = AssetKinds::All().ReaderOf(kind)] {
            return prepare({name, read()});
        });
}

void StoredAsset::Begin() const {
    if (mPreparation) Loop::Current().GetWorkers().Do(mPreparation);
}

std::set<std::string> StoredAsset::Names() const {
    return mPreparation ? mPreparation->Look().names : std::set<std::string>();
}

std::vector<std::shared_ptr<StoredAsset>> StoredAsset::BeginParts() const {
    std::vector<std::shared_ptr<StoredAsset>> parts;
    for (const std::string& name : Names())
        if (auto part = Content::Current().Locate(name); part && !part->IsLoaded()) {
            part->Begin();
            parts.push_back(std::move(part));
        }
    return parts;
}

bool StoredAsset::WarmUp() {
    const auto asset = Get();
    return asset && AssetKinds::All().WarmUp(asset, mKind);
}

std::shared_ptr<Asset> StoredAsset::Get() {
    // Finishing A may ask for B, which asks for A again; the inner call then gets null instead of
    // recursing without end.
    if (mIsFinishing) {
        LogError(mName + " needs itself");
        return nullptr;
    }
    if (mPreparation) {
        mIsFinishing = true;
        mPreparation->Finish();
        // Comes before Take, since it reads the names from the prepared result. Holding the parts
        // keeps loose ones alive, which Content holds only weakly.
        const auto parts = BeginParts();
        mAsset = mPreparation->Take().Finish(
            mName, [](const std::string& name, std::type_index kind) { return Content::Current().Find(name, kind); });
        mIsFinishing = false;
        mPreparation = nullptr;
    }
    return mAsset ? std::shared_ptr<Asset>(shared_from_this(), mAsset.get()) : nullptr;
}

}  // namespace engine
