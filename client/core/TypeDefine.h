/*
 * Holds two marker values: all 64 bits set, and -1.
 */
#pragma once

#include <cstdint>

namespace client::TypeDefine {

inline constexpr std::uint64_t INVALID_ULONG = ~std::uint64_t{0};
inline constexpr std::int32_t INVALID_ID = -1;

}  // namespace client::TypeDefine
