#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// Latin letters in lower case; all else stays as it is, in every locale.
std::string Lower(std::string_view text);

/// The parts between the separators, empty ones too; one empty part for an empty text.
std::vector<std::string> Split(std::string_view text, char separator);

}  // namespace engine
