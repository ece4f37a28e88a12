#pragma once

#include <optional>

#include "client/net/MessageFrame.h"

namespace client {

/// The prefix of each body holds its length, and in this bit whether it is wrapped.
constexpr std::uint32_t WrappedBit = 0x40000000;

/// Cuts the bytes of a connection into frames.
class FrameCutter {
public:
    /// Received bytes are appended here.
    std::string& End() { return mBytes.End(); }

    struct Body {
        /// The first 2 MiB of a longer one.
        std::string_view bytes;
        std::size_t length;
        bool isWrapped;
    };
    /// The next body that has arrived whole; the view ends with the next call. Throws BadBytes for a length that no
    /// frame has.
    std::optional<Body> Next();

private:
    ByteQueue mBytes;
    /// Bytes of the last body given out, which leave with the next call.
    std::size_t mTaken = 0;
    /// Bytes of a long body that were dropped as they came.
    std::size_t mPassed = 0;
    bool mIsAnnounced = false;
};

/// Throws BadBytes for a plain body that makes no sense. A wrapped one that is damaged or too long is logged and gives
/// nothing: what came after it can still be read.
std::optional<MessageFrame> ReadFrame(const FrameCutter::Body& body);

/// Appends the frame with its length. With `compress`, longer bodies are wrapped.
void WriteFrame(std::string& out, const MessageFrame& frame, bool compress);

}  // namespace client
