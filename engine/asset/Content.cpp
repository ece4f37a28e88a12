#include "engine/asset/Content.h"

#include <algorithm>

#include "engine/asset/AssetKinds.h"
#include "engine/asset/Bundle.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/run/Loop.h"

namespace engine {
namespace {

class Sweep : public Operation {
public:
    explicit Sweep(std::vector<std::weak_ptr<Bundle>> bundles) : mBundles(std::move(bundles)) {}
    void Finish() override {
        // What goes may have been the last to hold others.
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
    mLoose.clear();
}

void Content::Add(const std::shared_ptr<Bundle>& bundle) {
    // Those that are gone make place when it is needed.
    if (mBundles.size() == mBundles.capacity())
        std::erase_if(mBundles, [](const auto& weak) { return weak.expired(); });
    mBundles.push_back(bundle);
}

std::shared_ptr<Asset> Content::Find(std::string_view name, std::type_index kind) {
    std::string full(name);
    if (!name.starts_with(ResourceFolder)) full.insert(0, ResourceFolder);
    for (const auto& weak : mBundles)
        if (const auto bundle = weak.lock())
            if (auto asset = bundle->LoadByFullName(full, kind)) return asset;
    return FindLoose(full, kind);
}

std::shared_ptr<Asset> Content::FindLoose(const std::string& fullName, std::type_index kind) {
    if (mLooseFolder.empty()) return nullptr;
    const std::pair key(fullName, AssetKinds::All().KindOf(fullName, kind));
    const auto known = mLoose.find(key);
    if (known != mLoose.end())
        if (auto asset = known->second.lock()) return asset;
    const auto path = PathBelow(mLooseFolder, fullName);
    auto bytes = path ? ReadFile(*path) : std::nullopt;
    if (!bytes) return nullptr;
    auto asset = Read(fullName, std::move(*bytes), kind);
    mLoose[key] = asset;
    return asset;
}

std::shared_ptr<Asset> Content::Read(const std::string& fullName, std::string bytes, std::type_index kind) {
    const auto find = [this](const std::string& name, std::type_index wanted) { return Find(name, wanted); };
    const std::string name = fullName.starts_with(ResourceFolder) ? fullName.substr(ResourceFolder.size()) : fullName;
    if (std::find(mReading.begin(), mReading.end(), name) != mReading.end()) {
        LogError(name + " needs itself");
        return nullptr;
    }
    mReading.push_back(name);
    auto asset = AssetKinds::All().Read({name, std::move(bytes)}, kind, find);
    mReading.pop_back();
    return asset;
}

std::shared_ptr<Operation> Content::SweepUnused() {
    auto sweep = std::make_shared<Sweep>(mBundles);
    Loop::Current().FinishLater(sweep);
    return sweep;
}

}  // namespace engine
