#include "client/net/BodyWrapper.h"

#include <lz4.h>

#include <limits>

#include "client/net/Bytes.h"

namespace client {
namespace {

constexpr std::size_t HeaderSize = 4;

/// No byte of a block stands for more bytes of content than this.
constexpr std::uint64_t LargestGain = 255;
constexpr std::uint64_t Slack = 64;

}  // namespace

std::string Wrap(std::string_view bytes) {
    if (bytes.size() > LZ4_MAX_INPUT_SIZE) throw std::length_error("There is too much to wrap.");
    const int size = static_cast<int>(bytes.size());
    std::string wrapper(HeaderSize + bytes.size(), '\0');
    for (std::size_t i = 0; i < HeaderSize; ++i) wrapper[i] = static_cast<char>(bytes.size() >> 8 * i);
    const int packed = size ? LZ4_compress_default(bytes.data(), wrapper.data() + HeaderSize, size, size) : 0;
    if (packed > 0 && packed < size)
        wrapper.resize(HeaderSize + static_cast<std::size_t>(packed));
    else
        bytes.copy(wrapper.data() + HeaderSize, bytes.size());
    return wrapper;
}

std::string Unwrap(std::string_view wrapper) {
    if (wrapper.size() < HeaderSize) throw BadBytes("The wrapper has no header.");
    std::uint64_t length = 0;
    for (std::size_t i = HeaderSize; i-- > 0;) length = length << 8 | static_cast<std::uint8_t>(wrapper[i]);
    const std::string_view content = wrapper.substr(HeaderSize);
    if (content.size() >= length) return std::string(content);

    constexpr std::uint64_t limit = std::numeric_limits<int>::max();
    if (length > LargestGain * content.size() + Slack || length > limit)
        throw BadBytes("The wrapper promises more than its block can hold.");
    std::string bytes(length, '\0');
    const int unpacked =
        LZ4_decompress_safe(content.data(), bytes.data(), static_cast<int>(content.size()), static_cast<int>(length));
    if (unpacked != static_cast<int>(length)) throw BadBytes("The compressed block is damaged.");
    return bytes;
}

}  // namespace client
