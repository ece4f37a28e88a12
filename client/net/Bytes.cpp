/*
 * Turns numbers into big-endian bytes and back, with one bounds check that runs before a buffer is
 * touched. The reader moves a position over a view that it does not own. The queue owns its bytes
 * and leaves dropped ones in front of its start until erasing them is cheap.
 */
#include "client/net/Bytes.h"

#include <algorithm>

namespace client {
namespace {

void Check(std::size_t size, std::size_t offset, std::size_t count) {
    // Comparing the offset first keeps the subtraction from wrapping, and no sum of offset and
    // count is formed that could overflow.
    if (offset > size || size - offset < count) throw BadBytes("The bytes end too early.");
}

std::uint64_t Read(std::string_view buffer, std::size_t offset, std::size_t count) {
    Check(buffer.size(), offset, count);
    std::uint64_t number = 0;
    // 01 2C gives 1, then 256 + 44 = 300. Without the cast, a byte from 80 up could be
    // sign-extended and spoil the higher bits.
    for (const char byte : buffer.substr(offset, count)) number = number << 8 | static_cast<std::uint8_t>(byte);
    return number;
}

void Write(std::string& buffer, std::uint64_t number, std::size_t offset, std::size_t count) {
    Check(buffer.size(), offset, count);
    // Fills from the last byte back, and bits above the given width are dropped.
    for (std::size_t i = count; i-- > 0; number >>= 8) buffer[offset + i] = static_cast<char>(number);
}

}  // namespace

int BaseTypeByte::ReadShort(std::string_view buffer, std::size_t offset) {
    // Not sign-extended: FF FF gives 65535, whereas ReadInt turns four such bytes into -1.
    return static_cast<int>(Read(buffer, offset, 2));
}
std::int32_t BaseTypeByte::ReadInt(std::string_view buffer, std::size_t offset) {
    return static_cast<std::int32_t>(Read(buffer, offset, 4));
}
std::int64_t BaseTypeByte::ReadLong(std::string_view buffer, std::size_t offset) {
    return static_cast<std::int64_t>(Read(buffer, offset, 8));
}
void BaseTypeByte::WriteShort(std::string& buffer, std::int32_t number, std::size_t offset) {
    Write(buffer, static_cast<std::uint64_t>(number), offset, 2);
}
void BaseTypeByte::WriteInt(std::string& buffer, std::int32_t number, std::size_t offset) {
    Write(buffer, static_cast<std::uint64_t>(number), offset, 4);
}
void BaseTypeByte::WriteLong(std::string& buffer, std::int64_t number, std::size_t offset) {
    Write(buffer, static_cast<std::uint64_t>(number), offset, 8);
}

std::string_view ByteReader::Take(std::size_t count) {
    // A failed check throws before the position moves.
    Check(mBytes.size(), mPosition, count);
    const std::string_view taken = mBytes.substr(mPosition, count);
    mPosition += count;
    return taken;
}

void ByteQueue::Drop(std::size_t count) {
    // Of 10 bytes, dropping 4 only moves the start; dropping one more makes both halves 5 and
    // erases the front.
    mBegin += std::min(count, Size());
    // Moving the rest only when it is the smaller half keeps the cost of a byte constant.
    if (mBegin < mBytes.size() - mBegin) return;
    mBytes.erase(0, mBegin);
    mBegin = 0;
}

std::size_t ByteQueue::Remove(std::size_t place, std::size_t count) {
    // The place counts from the first waiting byte. With 10 waiting, place 8 and count 5 remove 2;
    // a place past the end removes none.
    const std::size_t removed = std::min(count, Size() - std::min(place, Size()));
    if (removed) mBytes.erase(mBegin + place, removed);
    return removed;
}

}  // namespace client
