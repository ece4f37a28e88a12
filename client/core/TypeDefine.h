#pragma once

#include <cstdint>

namespace client::TypeDefine {

// The platform's own limits are macros, one of which has the same name.
#undef ULONG_MAX
inline constexpr std::uint64_t ULONG_MAX = ~std::uint64_t{0};
inline constexpr std::uint64_t INVALID_ULONG = ~std::uint64_t{0};
inline constexpr std::int32_t INVALID_ID = -1;

}  // namespace client::TypeDefine
