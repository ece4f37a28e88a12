#pragma once

#include <boost/describe/class.hpp>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/object/Asset.h"

namespace client::vessa {

/// The place of an asset in the content tree, and the bundle that holds it.
struct AssetData {
    /// Into AssetsManifest::bundles and AssetsManifest::dirs.
    std::int32_t bundle = 0;
    std::int32_t dir = 0;
    /// With the ending.
    std::string name;

    BOOST_DESCRIBE_CLASS(AssetData, (), (bundle, dir, name), (), ())
};

/// Maps assets to their bundles. The packer writes it, the loader reads it at start.
class AssetsManifest : public engine::DataRecord {
public:
    std::string downloadURL;
    std::vector<std::string> activeVariants;
    std::vector<std::string> bundles;
    std::vector<std::string> dirs;
    std::vector<AssetData> assets;

    BOOST_DESCRIBE_CLASS(AssetsManifest, (engine::DataRecord), (downloadURL, activeVariants, bundles, dirs, assets), (),
                         ())
};

}  // namespace client::vessa
