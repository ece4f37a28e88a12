/*
 * Writes and reads the body of a frame: three fixed bytes, then only the fields that the presence
 * byte names, in the order of its bits. The payload comes last, and CBC enciphers it when a key is
 * stored. Reading can itself store a key that came with the frame, which then holds for that
 * frame's own payload and for later frames in both directions. Both functions must keep the same
 * order of fields, because nothing in the body names a field.
 */
#include "client/net/MessageFrame.h"

#include "client/core/Logger.h"
#include "client/net/Cipher.h"

namespace client {
namespace {

/// The first byte of a body says which fields follow.
enum Presence {
    HasServiceType = 1 << 0,
    HasFuncId = 1 << 1,
    HasPacketId = 1 << 2,
    HasError = 1 << 3,
    HasClientId = 1 << 4,
    HasCharacterId = 1 << 5,
    HasRouting = 1 << 6,
    HasData = 1 << 7
};
/// The second byte.
enum CipherFlags { CarriesKey = 1 << 0, IsEnciphered = 1 << 1 };

constexpr std::uint32_t LongestPayload = 0x100000;

// A field that is zero or empty is left out, and the reader's default restores it. FuncId 8000,
// PacketId 5 and a payload give 2 + 4 + 128 = 0x86.
std::uint8_t PresenceOf(const MessageFrame& frame) {
    return static_cast<std::uint8_t>((frame.ServiceType ? HasServiceType : 0) | (frame.FuncId ? HasFuncId : 0) |
                                     (frame.PacketId ? HasPacketId : 0) | (frame.Error ? HasError : 0) |
                                     (frame.ClientId ? HasClientId : 0) | (frame.CharacterId ? HasCharacterId : 0) |
                                     (frame.Routing.empty() ? 0 : HasRouting) | (frame.Data.empty() ? 0 : HasData));
}

void ReadPayload(ByteReader& reader, bool enciphered, MessageFrame& frame) {
    const std::uint32_t length = reader.Int();
    if (length > LongestPayload) {
        Logger::Error("Deserialize needLenthData = {0},bufflen={1}", length, reader.Size());
        // The payload is the last field, so no other field is lost by stopping here.
        frame.IsDamaged = true;
        return;
    }
    const std::string_view payload = reader.Take(length);
    if (enciphered && !CBCKeyChain::isCanUse()) {
        Logger::Error("cannot Deciphering because CBCKeyChain is not set key or iv");
        // Without a key, Deciphering gives the bytes back as they are. The mark tells the receiver
        // that Data is not a readable message.
        frame.IsDamaged = true;
    }
    frame.Data = enciphered ? CBC::Deciphering(payload) : std::string(payload);
}

}  // namespace

void MessageFrame::Serialize(ByteWriter writer) const {
    const std::uint8_t presence = PresenceOf(*this);
    // An empty payload is not sent at all, so the flag stays off even when there is a key.
    const bool enciphers = (presence & HasData) && CBCKeyChain::isCanUse();
    writer.Byte(presence);
    writer.Byte(enciphers ? IsEnciphered : 0);
    writer.Byte(Type);
    if (presence & HasServiceType) writer.Byte(static_cast<std::uint8_t>(ServiceType));
    if (presence & HasFuncId) writer.Int(FuncId);
    if (presence & HasPacketId) writer.Int(PacketId);
    if (presence & HasError) writer.Short(static_cast<std::uint16_t>(Error));
    if (presence & HasClientId) WriteLongOpt(writer, ClientId);
    if (presence & HasCharacterId) WriteLongOpt(writer, CharacterId);
    if (presence & HasRouting) {
        // The count travels in 16 bits. The bytes written so far are cut off again by WriteFrame.
        if (Routing.size() > 0xFFFF) throw std::length_error("A frame has too many routing ids.");
        writer.Short(static_cast<std::uint16_t>(Routing.size()));
        for (const std::uint64_t id : Routing) WriteLongOpt(writer, id);
    }
    if (!(presence & HasData)) return;
    const std::string enciphered = enciphers ? CBC::Encryption(Data) : std::string();
    // Both choices are named strings that outlive the view; a temporary would leave it dangling.
    const std::string_view payload = enciphers ? enciphered : Data;
    // The length is that of the bytes sent, padding included: 100 bytes of Data give 112 when
    // enciphered.
    writer.Int(static_cast<std::uint32_t>(payload.size()));
    writer.Bytes(payload);
}

MessageFrame MessageFrame::Deserialize(ByteReader& reader) {
    MessageFrame frame;
    const std::uint8_t presence = reader.Byte();
    const std::uint8_t cipher = reader.Byte();
    frame.Type = reader.Byte();
    if (presence & HasServiceType) frame.ServiceType = reader.Byte();
    if (presence & HasFuncId) frame.FuncId = reader.Int();
    if (presence & HasPacketId) frame.PacketId = reader.Int();
    if (presence & HasError) frame.Error = reader.Short();
    if (presence & HasClientId) frame.ClientId = ReadLongOpt(reader);
    if (presence & HasCharacterId) frame.CharacterId = ReadLongOpt(reader);
    if (presence & HasRouting)
        for (int left = reader.Short(); left > 0; --left) frame.Routing.push_back(ReadLongOpt(reader));
    // The key stands before the payload and must be stored first, since that payload may already
    // be enciphered with it.
    if (cipher & CarriesKey) {
        // Taken in a statement of its own, because C++ does not fix the order in which arguments
        // are evaluated, and two calls of Take there could swap key and vector.
        const std::string_view key = reader.Take(CBCKeyChain::KeySize);
        CBCKeyChain::setKeyChain(key, reader.Take(CBCKeyChain::KeySize));
    }
    if (presence & HasData) ReadPayload(reader, cipher & IsEnciphered, frame);
    return frame;
}

// The tag names the size: 300 is sent as tag 2 and two bytes, while 0xFFFF takes tag 3 and four.
void WriteLongOpt(ByteWriter& writer, std::uint64_t value) {
    // The largest value of two and of four bytes goes into the next size.
    if (value <= 0xFF) {
        writer.Byte(1);
        writer.Byte(static_cast<std::uint8_t>(value));
    } else if (value < 0xFFFF) {
        writer.Byte(2);
        writer.Short(static_cast<std::uint16_t>(value));
    } else if (value < 0xFFFFFFFF) {
        writer.Byte(3);
        writer.Int(static_cast<std::uint32_t>(value));
    } else {
        writer.Byte(4);
        writer.Long(value);
    }
}

std::uint64_t ReadLongOpt(ByteReader& reader) {
    switch (reader.Byte()) {
        case 1:
            return reader.Byte();
        case 2:
            return reader.Short();
        case 3:
            return reader.Int();
        // Tags other than 1 to 3 are read as eight bytes, not only the 4 that WriteLongOpt writes.
        default:
            return reader.Long();
    }
}

}  // namespace client
