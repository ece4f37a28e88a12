#pragma once

#include <memory>
#include <string_view>

namespace engine {
class TextAsset;
}

namespace client {

/// Reads a text by its short path: "Table/Icon.txt". Null when there is none. Its bundle does not stay for it.
std::shared_ptr<const engine::TextAsset> ReadText(std::string_view name);

}  // namespace client
