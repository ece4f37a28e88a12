/*
 * Packs bytes into numbers and back, four to a number.
 */
#include "client/codec/ByteNumbers.h"

#include <cstdint>
#include <stdexcept>

#include "engine/base/Numbers.h"

namespace client {

std::string Int2Bytes(const std::vector<double>& numbers) {
    const std::int64_t length = numbers.empty() ? -1 : engine::ToInt32(numbers[0]);
    // A length of 5 needs 2 groups, so at least 3 numbers with the length itself. An empty list
    // arrives as -1 and fails too.
    if (length < 0 || (length + 3) / 4 >= static_cast<std::int64_t>(numbers.size()))
        throw std::runtime_error("a byte string has fewer numbers than its length asks for");
    std::string bytes(static_cast<std::size_t>(length), '\0');
    for (std::size_t i = 0; i < bytes.size(); ++i)
        bytes[i] = static_cast<char>(engine::ToUint32(numbers[1 + i / 4]) >> (24 - i % 4 * 8));
    return bytes;
}

std::vector<int> Bytes2Int(std::string_view bytes) {
    std::vector<std::uint32_t> groups((bytes.size() + 3) / 4);
    // The unsigned cast keeps a byte from 128 up from spreading its sign over the bytes above it.
    // Byte 5 goes into group 1, shifted by 16.
    for (std::size_t i = 0; i < bytes.size(); ++i)
        groups[i / 4] |= static_cast<std::uint32_t>(static_cast<unsigned char>(bytes[i])) << (24 - i % 4 * 8);
    std::vector<int> numbers{static_cast<int>(bytes.size())};
    numbers.insert(numbers.end(), groups.begin(), groups.end());
    return numbers;
}

}  // namespace client
