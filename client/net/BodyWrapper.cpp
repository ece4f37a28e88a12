/*
 * Packs bytes behind a length header and unpacks them again. No flag says whether the content is
 * compressed: Unwrap takes it as plain when it is at least as long as the header says, so Wrap may
 * keep a block only when it is strictly shorter than the input.
 */
#include "client/net/BodyWrapper.h"

#include <lz4.h>

#include <algorithm>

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
    // The lowest byte comes first: 300 is written as 2C 01 00 00.
    for (std::size_t i = 0; i < HeaderSize; ++i) wrapper[i] = static_cast<char>(bytes.size() >> 8 * i);
    // The output may take no more than the input size, and LZ4 returns 0 when a block does not
    // fit. Empty input skips the call and leaves just the header.
    const int packed = size ? LZ4_compress_default(bytes.data(), wrapper.data() + HeaderSize, size, size) : 0;
    if (packed > 0 && packed < size)
        wrapper.resize(HeaderSize + static_cast<std::size_t>(packed));
    else
        bytes.copy(wrapper.data() + HeaderSize, bytes.size());
    return wrapper;
}

std::string Unwrap(std::string_view wrapper, std::size_t most) {
    if (wrapper.size() < HeaderSize) throw BadBytes("The wrapper has no header.");
    std::uint64_t length = 0;
    for (std::size_t i = HeaderSize; i-- > 0;) length = length << 8 | static_cast<std::uint8_t>(wrapper[i]);
    const std::string_view content = wrapper.substr(HeaderSize);
    if (content.size() >= length) return std::string(content.substr(0, most));

    // Tested before the buffer is made, so a false length costs no memory: 10 bytes of content may
    // stand for at most 10 * 255 + 64 = 2614.
    if (length > LargestGain * content.size() + Slack || content.size() > LZ4_MAX_INPUT_SIZE)
        throw BadBytes("The wrapper promises more than its block can hold.");
    std::string bytes(std::min<std::uint64_t>(length, most), '\0');
    const int packed = static_cast<int>(content.size()), size = static_cast<int>(bytes.size());
    // The first of the two also checks that the block ends where the content does.
    const int unpacked = length <= most ? LZ4_decompress_safe(content.data(), bytes.data(), packed, size)
                                        : LZ4_decompress_safe_partial(content.data(), bytes.data(), packed, size, size);
    // A negative result means a malformed block, a smaller one a block that ends before the
    // promised bytes.
    if (unpacked != size) throw BadBytes("The compressed block is damaged.");
    return bytes;
}

}  // namespace client
