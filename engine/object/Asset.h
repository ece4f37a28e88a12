#pragma once

#include <memory>
#include <string>

namespace engine {

/// Shared data: a picture, a material, a mesh, a clip, a template. Whoever shows or plays it holds it.
class Asset {
public:
    virtual ~Asset() = default;

    /// Its name in the content tree, with the ending; empty for what was made at run time.
    const std::string& AssetName() const { return mAssetName; }
    void SetAssetName(std::string name) { mAssetName = std::move(name); }

private:
    std::string mAssetName;
};

/// An asset that is plain data of a registered type: settings, lists, curves.
class DataRecord : public Asset {};

}  // namespace engine
