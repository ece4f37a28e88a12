#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>

namespace client {

/// Thrown where received bytes end too early or make no sense.
class BadBytes : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// Big-endian numbers at a place in a buffer. Throws BadBytes for a place outside.
struct BaseTypeByte {
    static int ReadShort(std::string_view buffer, std::size_t offset);
    static std::int32_t ReadInt(std::string_view buffer, std::size_t offset);
    static std::int64_t ReadLong(std::string_view buffer, std::size_t offset);
    static void WriteShort(std::string& buffer, std::int32_t number, std::size_t offset);
    static void WriteInt(std::string& buffer, std::int32_t number, std::size_t offset);
    static void WriteLong(std::string& buffer, std::int64_t number, std::size_t offset);
};

/// Reads big-endian numbers one after another. Throws BadBytes at the end.
class ByteReader {
public:
    explicit ByteReader(std::string_view bytes) : mBytes(bytes) {}

    std::uint8_t Byte() { return static_cast<std::uint8_t>(Take(1)[0]); }
    std::uint16_t Short() { return static_cast<std::uint16_t>(BaseTypeByte::ReadShort(Take(2), 0)); }
    std::uint32_t Int() { return static_cast<std::uint32_t>(BaseTypeByte::ReadInt(Take(4), 0)); }
    std::uint64_t Long() { return static_cast<std::uint64_t>(BaseTypeByte::ReadLong(Take(8), 0)); }
    /// A view into the buffer.
    std::string_view Take(std::size_t count);

    std::size_t Position() const { return mPosition; }
    std::size_t Size() const { return mBytes.size(); }

private:
    std::string_view mBytes;
    std::size_t mPosition = 0;
};

/// Appends big-endian numbers to a buffer.
class ByteWriter {
public:
    explicit ByteWriter(std::string& buffer) : mBuffer(buffer) {}

    void Byte(std::uint8_t number) { mBuffer.push_back(static_cast<char>(number)); }
    void Short(std::uint16_t number) { BaseTypeByte::WriteShort(mBuffer, number, Grow(2)); }
    void Int(std::uint32_t number) { BaseTypeByte::WriteInt(mBuffer, static_cast<std::int32_t>(number), Grow(4)); }
    void Long(std::uint64_t number) { BaseTypeByte::WriteLong(mBuffer, static_cast<std::int64_t>(number), Grow(8)); }
    void Bytes(std::string_view bytes) { mBuffer.append(bytes); }

private:
    std::size_t Grow(std::size_t count) {
        mBuffer.resize(mBuffer.size() + count);
        return mBuffer.size() - count;
    }
    std::string& mBuffer;
};

/// Bytes that come in at the end and leave at the front.
class ByteQueue {
public:
    std::string_view Waiting() const { return std::string_view(mBytes).substr(mBegin); }
    std::size_t Size() const { return mBytes.size() - mBegin; }
    bool IsEmpty() const { return Size() == 0; }
    /// To append to. Views of what waits end with the next change.
    std::string& End() { return mBytes; }
    void Drop(std::size_t count);
    /// Takes up to `count` bytes out of the middle, as far as they are there, and says how many.
    std::size_t Remove(std::size_t place, std::size_t count);

private:
    std::string mBytes;
    std::size_t mBegin = 0;
};

}  // namespace client
