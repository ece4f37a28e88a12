#pragma once

#include <array>
#include <boost/describe/class.hpp>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object/Asset.h"

namespace engine {

class Types;

/// The packer's list of all bundles: their names, dependencies, and a hash of their content.
class BundleManifest : public DataRecord {
public:
    using Hash = std::array<std::uint64_t, 2>;

    struct Entry {
        std::string name;
        /// 32 hexadecimal digits.
        std::string hash;
        /// Direct ones.
        std::vector<std::string> dependencies;
        BOOST_DESCRIBE_CLASS(Entry, (), (name, hash, dependencies), (), ())
    };

    /// Bundles whose name has a variant behind a "."; the ending ".bundle" is none.
    const std::vector<std::string>& BundlesWithVariant() const { return GetIndex().withVariant; }
    /// Direct and indirect ones, each once, without the bundle itself.
    std::vector<std::string> AllDependencies(std::string_view bundle) const;
    /// Zero for an unknown bundle.
    Hash HashOf(std::string_view bundle) const;

    std::vector<Entry> bundles;
    BOOST_DESCRIBE_CLASS(BundleManifest, (DataRecord), (bundles), (), ())

private:
    struct Index {
        std::map<std::string, std::size_t, std::less<>> places;
        std::vector<std::string> withVariant;
    };
    /// Made with the first question; from then on the list stays as it is.
    const Index& GetIndex() const;
    const Entry* Find(std::string_view bundle) const;

    mutable std::optional<Index> mIndex;
};

void RegisterAssetTypes(Types& types);

}  // namespace engine
