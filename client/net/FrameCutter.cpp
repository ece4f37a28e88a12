/*
 * Splits a stream of bytes into bodies by their length prefix, and turns bodies into frames and
 * back. Next waits until a body is whole and drops the excess of a very long one as it comes.
 * ReadFrame unwraps and parses what Next gave, and WriteFrame appends the same format to a buffer.
 */
#include "client/net/FrameCutter.h"

#include <algorithm>
#include <utility>

#include "client/net/BodyWrapper.h"
#include "engine/base/Log.h"

namespace client {
namespace {

constexpr std::size_t LengthSize = 4;
constexpr std::uint32_t TopBit = 0x80000000;
constexpr std::uint32_t LongFrame = 0x10000;
constexpr std::size_t LongestPlainBody = 128;
/// A payload may have half of this, and all other fields stand before it.
constexpr std::size_t MostOfBody = 0x200000;

}  // namespace

std::optional<FrameCutter::Body> FrameCutter::Next() {
    // The last view pointed into these bytes, so they had to stay until now.
    mBytes.Drop(std::exchange(mTaken, 0));
    if (mBytes.Size() < LengthSize) return {};
    const auto word = static_cast<std::uint32_t>(BaseTypeByte::ReadInt(mBytes.Waiting(), 0));
    if (word & TopBit) throw BadBytes("A frame has an impossible length.");
    const std::uint32_t length = word & ~WrappedBit;
    // Warns once per body, though Next meets the same prefix again until the body is whole.
    if (length >= LongFrame && !std::exchange(mIsAnnounced, true))
        engine::LogWarning("收到超长协议，协议长度:" + std::to_string(length));
    const std::size_t kept = std::min<std::size_t>(length, MostOfBody);
    // Of a body of 3 MiB, 2 are kept. With 2.5 MiB here, 0.5 is dropped and counted in mPassed;
    // once the last 0.5 has been dropped too, 2 + 1 reaches the length.
    mPassed += mBytes.Remove(LengthSize + kept, length - kept - mPassed);
    if (mBytes.Size() - LengthSize + mPassed < length) return {};
    mIsAnnounced = false;
    mPassed = 0;
    mTaken = LengthSize + kept;
    return Body{mBytes.Waiting().substr(LengthSize, kept), length, (word & WrappedBit) != 0};
}

std::optional<MessageFrame> ReadFrame(const FrameCutter::Body& body) {
    const auto read = [](std::string_view bytes) {
        ByteReader reader(bytes);
        return MessageFrame::Deserialize(reader);
    };
    if (!body.isWrapped) return read(body.bytes);
    try {
        // A plain body that was cut can still be parsed, but a cut wrapper cannot be unwrapped.
        if (body.bytes.size() < body.length) throw BadBytes("The wrapper is too long.");
        return read(Unwrap(body.bytes, MostOfBody));
    } catch (const std::exception&) {
        engine::LogError("严重错误, 数据解压缩错误");
        return {};
    }
}

void WriteFrame(std::string& out, const MessageFrame& frame, bool compress) {
    const std::size_t start = out.size();
    const std::size_t begin = start + LengthSize;
    // A routing id takes at most 9 bytes; the other fields and the padding of the payload stay
    // below 64.
    out.reserve(begin + frame.Data.size() + 9 * frame.Routing.size() + 64);
    out.resize(begin);
    try {
        frame.Serialize(ByteWriter(out));
    } catch (...) {
        // No half frame may stay in the buffer, where it would be sent.
        out.resize(start);
        throw;
    }
    std::uint32_t mark = 0;
    // The prefix does not count: 128 bytes stay plain, 129 are wrapped.
    if (compress && out.size() - begin > LongestPlainBody) {
        const std::string wrapper = Wrap(std::string_view(out).substr(begin));
        out.replace(begin, std::string::npos, wrapper);
        mark = WrappedBit;
    }
    // Written last, when the final size is known: a wrapper of 200 bytes gives 0x400000C8.
    BaseTypeByte::WriteInt(out, static_cast<std::int32_t>((out.size() - begin) | mark), start);
}

}  // namespace client
