/*
 * Encodes the image of a script table as protocol buffer bytes at the end of mOut. WriteFields
 * goes through the class record, and WriteField asks the image for each key in the type of the
 * field and passes the value on, or writes nothing if the image has none. Messages, arrays and map
 * entries recurse through WriteNested, which fills in the length once the content is written.
 */
#include "client/codec/MessageWriter.h"

#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/wire_format_lite.h>

#include <stdexcept>

#include "client/codec/ByteNumbers.h"
#include "client/core/Logger.h"
#include "engine/base/Numbers.h"

namespace client {
namespace {

using google::protobuf::internal::WireFormatLite;
using Stream = google::protobuf::io::CodedOutputStream;

/// A tag and a number.
constexpr std::size_t LongestHead = 5 + 10;

}  // namespace

void MessageWriter::Append(const std::uint8_t* begin, const std::uint8_t* end) {
    mOut.append(reinterpret_cast<const char*>(begin), static_cast<std::size_t>(end - begin));
}

template <class Body>
void MessageWriter::WriteNested(int number, const Body& body) {
    std::uint8_t buffer[LongestHead];
    Append(buffer, WireFormatLite::WriteTagToArray(number, WireFormatLite::WIRETYPE_LENGTH_DELIMITED, buffer));
    // Most lengths fit into one byte, which is kept free; for a longer one the message moves.
    const std::size_t place = mOut.size();
    mOut.push_back(0);
    body();
    // The length is known only after the body has run. It does not count the byte kept free, and
    // place is an index because the string may move in memory as it grows.
    const std::size_t length = mOut.size() - place - 1;
    const std::uint8_t* const end = Stream::WriteVarint64ToArray(length, buffer);
    mOut[place] = static_cast<char>(buffer[0]);
    // A body of 300 bytes has the length bytes 172 and 2: the first fills the free byte, the
    // second is inserted and shifts the body by one. Up to 127 nothing shifts.
    if (end > buffer + 1)
        mOut.insert(place + 1, reinterpret_cast<const char*>(buffer + 1), static_cast<std::size_t>(end - buffer - 1));
}

void MessageWriter::WriteBytes(int number, std::string_view bytes) {
    std::uint8_t buffer[LongestHead];
    std::uint8_t* const length =
        WireFormatLite::WriteTagToArray(number, WireFormatLite::WIRETYPE_LENGTH_DELIMITED, buffer);
    // The length goes into the buffer right behind the tag, so both are appended together.
    Append(buffer, Stream::WriteVarint64ToArray(bytes.size(), length));
    mOut += bytes;
}

void MessageWriter::WriteNumber(int number, CanUseType type, double value) {
    const std::int64_t whole = engine::ToInteger(value);
    std::uint8_t buffer[LongestHead];
    const auto write = [&] {
        switch (type) {
            case CanUseType::tFloat:
                return WireFormatLite::WriteFloatToArray(number, static_cast<float>(value), buffer);
            case CanUseType::tINT:
                return WireFormatLite::WriteInt32ToArray(number, static_cast<std::int32_t>(whole), buffer);
            case CanUseType::tUINT:
                return WireFormatLite::WriteUInt32ToArray(number, static_cast<std::uint32_t>(whole), buffer);
            default:
                // Serves 64-bit numbers of both kinds and flags, since a varint depends on the
                // bits alone and not on the sign of the type.
                return WireFormatLite::WriteInt64ToArray(number, whole, buffer);
        }
    };
    Append(buffer, write());
}

void MessageWriter::WriteFields(const ProtocolRecord& record, const objectDictionary2& image) {
    // The index of a field is both its number on the wire and its key in the image.
    for (const ProtocolStruct* field : record.Fields()) WriteField(field->Index, field->ptType, image, field->Index);
}

void MessageWriter::WriteField(int number, const ProtocolType& type, const objectDictionary2& image, double key) {
    if (IsNumber(type.useType)) {
        double value = 0;
        if (image.GetDouble(key, value)) WriteNumber(number, type.useType, value);
        return;
    }
    bool flag = false;
    const objectDictionary2* inner = nullptr;
    switch (type.useType) {
        case CanUseType::tSTRING: {
            std::string text;
            if (image.GetString(key, text)) WriteBytes(number, text);
            break;
        }
        case CanUseType::tBool:
            if (image.GetBoolen(key, flag)) WriteNumber(number, type.useType, flag);
            break;
        case CanUseType::tBytes:
            // Int2Bytes throws if the list is shorter than its leading length asks for.
            if (image.GetDictionary(key, inner)) WriteBytes(number, Int2Bytes(inner->doubleList));
            break;
        case CanUseType::tList:
            if (image.GetDictionary(key, inner)) WriteList(number, *type.p1, *inner);
            break;
        case CanUseType::tDic:
            if (image.GetDictionary(key, inner)) WriteMap(number, type, *inner);
            break;
        case CanUseType::tOther:
            if (image.GetDictionary(key, inner)) WriteMessage(number, type, *inner);
            break;
        default:  // arrays are written as the elements of lists only
            break;
    }
}

void MessageWriter::WriteMessage(int number, const ProtocolType& type, const objectDictionary2& image) {
    if (!type.record) throw std::runtime_error("no message class " + type.Type);
    WriteNested(number, [&] { WriteFields(*type.record, image); });
}

void MessageWriter::WriteList(int number, const ProtocolType& element, const objectDictionary2& list) {
    // Lists and maps have no form as list elements, so nothing is written for them.
    if (element.useType == CanUseType::tList || element.useType == CanUseType::tDic) return;
    for (const auto& entry : list.list) {
        const objectDictionary2* inner = nullptr;
        if (element.useType != CanUseType::tArray)
            WriteField(number, element, list, entry.key);
        else if (list.GetDictionary(entry.key, inner))
            WriteArray(number, *element.p1, *inner);
    }
}

void MessageWriter::WriteArray(int number, const ProtocolType& element, const objectDictionary2& array) {
    WriteNested(number, [&] {
        // An array becomes a nested message with its keys as field numbers: values under 1 and 3
        // are written as fields 1 and 3.
        for (const auto& entry : array.list) WriteField(engine::ToInt32(entry.key), element, array, entry.key);
    });
}

void MessageWriter::WriteMap(int number, const ProtocolType& type, const objectDictionary2& map) {
    for (const auto& entry : map.list)
        WriteNested(number, [&] {
            // The key goes out before the value because the reader stores a value under the key it
            // has read so far.
            WriteMapKey(*type.p1, entry.key);
            WriteField(2, *type.p2, map, entry.key);
        });
}

void MessageWriter::WriteMapKey(const ProtocolType& type, double key) {
    if (IsNumber(type.useType))
        WriteNumber(1, type.useType, key);
    else if (type.useType == CanUseType::tSTRING)
        WriteBytes(1, engine::FormatArgument(key).Text("G15"));
    else if (type.useType == CanUseType::tBool)
        WriteNumber(1, type.useType, key == 1);
    else if (type.useType == CanUseType::tBytes)
        Logger::Error("PushCheckDataDictionaryLua3 tBytes??");
}

}  // namespace client
