#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "client/lua/ProtocolRecord.h"
#include "client/lua/objectDictionary2.h"

namespace client {

/// Writes field images in the wire format of protocol buffers, one after the other to the end of a text.
class MessageWriter {
public:
    explicit MessageWriter(std::string& out) : mOut(out) {}

    /// All fields of the class that the image has, in the order of the class.
    void WriteFields(const ProtocolRecord& record, const objectDictionary2& image);

private:
    /// Writes the value that the image holds under a key, if any, as the field of that number.
    void WriteField(int number, const ProtocolType& type, const objectDictionary2& image, double key);
    void WriteMessage(int number, const ProtocolType& type, const objectDictionary2& image);
    void WriteList(int number, const ProtocolType& element, const objectDictionary2& list);
    void WriteArray(int number, const ProtocolType& element, const objectDictionary2& array);
    void WriteMap(int number, const ProtocolType& type, const objectDictionary2& map);
    void WriteMapKey(const ProtocolType& type, double key);

    void WriteNumber(int number, CanUseType type, double value);
    void WriteBytes(int number, std::string_view bytes);
    void Append(const std::uint8_t* begin, const std::uint8_t* end);
    /// Runs the body and puts the length of what it wrote before it.
    template <class Body>
    void WriteNested(int number, const Body& body);

    std::string& mOut;
};

}  // namespace client
