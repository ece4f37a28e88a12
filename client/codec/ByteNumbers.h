#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace client {

// Scripts hold a byte string as a list of numbers: its length, then one signed number for every four bytes, the first
// byte on top. The last number may stand for fewer.

/// Throws when there are fewer numbers than the length asks for.
std::string Int2Bytes(const std::vector<double>& numbers);
std::vector<int> Bytes2Int(std::string_view bytes);

}  // namespace client
