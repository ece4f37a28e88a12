#pragma once

#include <string>

namespace engine {

/// A font of the machine: a file, and which of the fonts in it.
struct SystemFont {
    std::string path;
    int index = 0;
};

/// The installed font that comes nearest to a family such as "DejaVu Sans".
SystemFont FindSystemFont(const std::string& family);

}  // namespace engine
