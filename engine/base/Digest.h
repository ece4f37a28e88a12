#pragma once

#include <filesystem>
#include <istream>
#include <optional>
#include <string>

namespace engine {

/// The MD5 sum as 32 lower-case hexadecimal digits; empty when the input cannot be read to its end. Reads in pieces.
std::optional<std::string> Md5Of(std::istream& stream);
std::optional<std::string> Md5OfFile(const std::filesystem::path& file);

}  // namespace engine
