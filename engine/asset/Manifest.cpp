/*
 * Answers questions about the listed bundles through an index that the first question builds and
 * later ones reuse. The index holds positions in the list, so adding, removing or renaming entries
 * after that would make the answers wrong. Names that are not listed give empty results, not
 * errors.
 */
#include "engine/asset/Manifest.h"

#include <algorithm>
#include <charconv>

#include "engine/object/Types.h"

namespace engine {

const BundleManifest::Index& BundleManifest::GetIndex() const {
    if (mIndex) return *mIndex;
    mIndex.emplace();
    for (std::size_t i = 0; i < bundles.size(); ++i) {
        const std::string& name = bundles[i].name;
        // Of two entries with one name, the first is found.
        mIndex->places.emplace(name, i);
        if (name.find('.') != std::string::npos && !name.ends_with(".bundle")) mIndex->withVariant.push_back(name);
    }
    return *mIndex;
}

const BundleManifest::Entry* BundleManifest::Find(std::string_view bundle) const {
    const auto& places = GetIndex().places;
    const auto found = places.find(bundle);
    return found == places.end() ? nullptr : &bundles[found->second];
}

std::vector<std::string> BundleManifest::AllDependencies(std::string_view bundle) const {
    std::vector<std::string> all;
    const auto add = [&](auto& recurse, std::string_view name) -> void {
        const Entry* entry = Find(name);
        if (!entry) return;
        for (const std::string& dependency : entry->dependencies) {
            // Skipping known names before the recursion is what ends it when bundles need each
            // other in a circle.
            if (dependency == bundle || std::find(all.begin(), all.end(), dependency) != all.end()) continue;
            all.push_back(dependency);
            recurse(recurse, dependency);
        }
    };
    add(add, bundle);
    return all;
}

BundleManifest::Hash BundleManifest::HashOf(std::string_view bundle) const {
    Hash hash{};
    const Entry* entry = Find(bundle);
    if (!entry || entry->hash.size() != 32) return hash;
    // Digits 0 to 15 fill the first number, 16 to 31 the second.
    for (std::size_t half = 0; half < 2; ++half)
        std::from_chars(entry->hash.data() + half * 16, entry->hash.data() + half * 16 + 16, hash[half], 16);
    return hash;
}

void RegisterAssetTypes(Types& types) {
    types.Add<BundleManifest::Entry>("BundleManifest.Entry");
    types.Add<BundleManifest>();
}

}  // namespace engine
