#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/net/Bytes.h"

namespace client {

struct ServiceBase {
    /// The type of a frame. Requests of the client are CS.
    enum MessageType : std::uint8_t {
        CS = 1,
        SC = 2,
        SS = 3,
        Connect = 4,
        Lost = 5,
        Sync = 6,
        Ping = 7,
        SB = 8,
        BS = 9,
        SCAll = 10,
        SCServer = 11,
        SCList = 12,
        SAS = 13
    };
    /// The service of the server that a frame is for.
    enum ServiceType : std::int32_t {
        Login = 1,
        Logic = 2,
        Scene = 3,
        Chat = 4,
        Activity = 5,
        Rank = 6,
        Team = 7,
        Directory = 8,
        GameMaster = 10
    };
};

/// A message between the client and a server. Copies are independent.
struct MessageFrame {
    std::uint8_t Type = 0;
    /// Only the low 8 bits travel.
    std::int32_t ServiceType = 0;
    std::uint32_t FuncId = 0;
    /// Pairs a request with its reply.
    std::uint32_t PacketId = 0;
    /// Only the low 16 bits travel.
    std::uint32_t Error = 0;
    std::uint64_t ClientId = 0;
    std::uint64_t CharacterId = 0;
    std::vector<std::uint64_t> Routing;
    /// The payload: a message in the protocol-buffers format.
    std::string Data;

    /// The payload was lost or cannot be read: the frame must not pass for an empty message. Never travels.
    bool IsDamaged = false;

    /// Appends the body. The payload is enciphered when there is a key.
    void Serialize(ByteWriter writer) const;
    /// Reads one body and takes over a key that comes with it. Throws BadBytes when the body ends too early or the
    /// payload does not fit the key.
    static MessageFrame Deserialize(ByteReader& reader);
};

/// A number in 2, 3, 5 or 9 bytes: a tag, then the value.
void WriteLongOpt(ByteWriter& writer, std::uint64_t value);
std::uint64_t ReadLongOpt(ByteReader& reader);

}  // namespace client
