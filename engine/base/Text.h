#pragma once

#include <string>
#include <string_view>

namespace engine {

/// Latin letters in lower case; all else stays as it is, in every locale.
std::string Lower(std::string_view text);

}  // namespace engine
