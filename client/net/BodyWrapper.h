#pragma once

#include <string>
#include <string_view>

namespace client {

/// The wrapper of compressed frame bodies and voice clips: the length of the content, little-endian in 4 bytes, then an
/// LZ4 block, or the content as it is where a block would not be shorter.
std::string Wrap(std::string_view bytes);

/// The first `most` bytes of the content, however long it says that it is. Throws BadBytes for a damaged wrapper.
std::string Unwrap(std::string_view wrapper, std::size_t most);

}  // namespace client
