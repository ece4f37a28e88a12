#pragma once

#include <google/protobuf/io/coded_stream.h>

#include <lua.hpp>
#include <string_view>

#include "client/lua/ProtocolRecord.h"

namespace client {

/// Reads the wire format of protocol buffers straight into new script tables. Malformed bytes throw, and what was
/// pushed until then is still on the stack.
class MessageReader {
public:
    MessageReader(std::string_view bytes, lua_State* state);

    /// Pushes one message with all fields of its class; what the bytes lack gets its default.
    void Read(const ProtocolRecord& record) { ReadMessage(record, 1); }

private:
    void ReadMessage(const ProtocolRecord& record, int depth);
    /// Stores the field in the table on top of the stack, below the open list or map if this is not its first element.
    void ReadField(const ProtocolStruct& field, std::uint32_t tag, int step, int depth);
    void ReadElement(const ProtocolStruct& field, std::uint32_t tag, int place, int depth);
    void ReadMapEntry(const ProtocolType& type, std::uint32_t tag, int depth);

    /// Pushes one value, or steps over a kind that has no place there and gives false.
    bool PushSingle(const ProtocolType& type, std::uint32_t tag, int depth);

    template <class Body>
    void ReadNested(const Body& body);
    std::uint32_t ReadTag();
    std::uint64_t ReadVarint();
    /// The length of what follows, which is there.
    int ReadLength();
    std::string_view ReadBytes();
    void Skip(std::uint32_t tag);

    std::string_view mBytes;
    google::protobuf::io::CodedInputStream mInput;
    lua_State* mState;
    /// How many the messages read so far have, with those that get their default.
    std::size_t mFields = 0;
};

}  // namespace client
