#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// The application names its layers once, at start-up: the first is layer 0. Until then there is only "Default".
void SetLayerNames(std::vector<std::string> names);
/// -1 for an unknown name.
int LayerNumber(std::string_view name);
/// Empty for a layer without a name.
std::string LayerName(int layer);
/// Sets a bit for each layer; unknown layers have none.
std::uint32_t LayerMask(std::initializer_list<std::string_view> names);

}  // namespace engine
