#pragma once

#include <memory>
#include <string_view>

namespace engine {
class Asset;
class TextAsset;
}  // namespace engine

namespace client {

/// Reads an asset by its short path: "Table/Icon.txt". Null when there is none. Does not keep its bundle open.
std::shared_ptr<engine::Asset> ReadAsset(std::string_view name);
/// Reads a text asset.
std::shared_ptr<const engine::TextAsset> ReadText(std::string_view name);

}  // namespace client
