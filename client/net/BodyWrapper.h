#pragma once

#include <string>
#include <string_view>

namespace client {

/// The wrapper of compressed frame bodies and voice clips: the length of the content, little-endian in 4 bytes, then an
/// LZ4 block, or the content as it is where a block would not be shorter.
std::string Wrap(std::string_view bytes);

/// Throws BadBytes for a damaged wrapper. Never takes more memory than a block of this size can fill.
std::string Unwrap(std::string_view wrapper);

}  // namespace client
