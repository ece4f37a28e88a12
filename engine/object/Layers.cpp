/*
 * Keeps one program-wide list in which a name's index is its layer number, and searches it to turn
 * names into numbers and masks.
 */
#include "engine/object/Layers.h"

#include <algorithm>

namespace engine {
namespace {

std::vector<std::string>& Names() {
    static std::vector<std::string> names{"Default"};
    return names;
}

}  // namespace

void SetLayerNames(std::vector<std::string> names) {
    // A mask has 32 bits, so later names are dropped, which keeps the shift in LayerMask below 32.
    names.resize(std::min<std::size_t>(names.size(), 32));
    Names() = std::move(names);
}

int LayerNumber(std::string_view name) {
    const auto found = std::find(Names().begin(), Names().end(), name);
    return found == Names().end() || name.empty() ? -1 : static_cast<int>(found - Names().begin());
}

std::string LayerName(int layer) {
    return layer >= 0 && layer < static_cast<int>(Names().size()) ? Names()[static_cast<std::size_t>(layer)] : "";
}

std::uint32_t LayerMask(std::initializer_list<std::string_view> names) {
    std::uint32_t mask = 0;
    for (const std::string_view name : names)
        if (const int layer = LayerNumber(name); layer >= 0) mask |= 1u << layer;
    return mask;
}

}  // namespace engine
