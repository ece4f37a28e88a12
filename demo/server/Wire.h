#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// The protocol as the server sees it. Written from the byte tables alone and shares no code with the client, so that
/// each checks the other.
namespace demo {

struct Frame {
    std::uint8_t type = 0;
    std::uint8_t service = 0;
    std::uint32_t function = 0;
    std::uint32_t packet = 0;
    std::uint16_t error = 0;
    std::uint64_t client = 0;
    std::string payload;
};

/// The two ends of one connection's frames.
class FrameCodec {
public:
    /// The length in front of a body, and whether the body is compressed.
    static std::size_t BodySize(std::string_view header, bool& compressed);
    /// Throws std::runtime_error for a body that breaks the rules.
    Frame Read(std::string body, bool compressed);
    /// With its header; long bodies are compressed.
    std::string Write(const Frame& frame) const;
    /// A frame that brings the client a new key. All later payloads use it.
    std::string WriteNewKey();

private:
    std::string Cipher(std::string_view payload, bool encipher) const;
    /// 16 bytes of key, 16 of the vector; empty while payloads are plain.
    std::string mKey;
    /// The client has used the key. Payloads that were under way before are plain.
    bool mIsKeyUsed = false;
};

/// A message body, field by field.
class MessageWriter {
public:
    MessageWriter& Number(int field, std::uint64_t value);
    MessageWriter& Real(int field, float value);
    MessageWriter& Text(int field, std::string_view value);
    MessageWriter& Message(int field, const MessageWriter& value) { return Text(field, value.bytes); }

    std::string bytes;
};

/// The last number and the texts of each field. Throws std::runtime_error for a broken message.
struct MessageFields {
    explicit MessageFields(std::string_view bytes);
    std::string Text(int field) const;
    std::uint64_t Number(int field) const;

    std::map<int, std::uint64_t> numbers;
    std::map<int, std::vector<std::string>> texts;
};

}  // namespace demo
