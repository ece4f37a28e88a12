/*
 * Converts stored records between value trees and bytes. ReadIndex and WriteIndex handle the
 * index, which gives for each table the ids with the offset and length of their records; ReadValue
 * uses such a place to fetch one record from the data file, and WriteValue makes its bytes. The
 * index has 32-bit big-endian numbers, while records have little-endian ones with 16-bit counts.
 * Reader and writer must change together, since the bytes carry no field names or version.
 */
#include "client/tables/ProtoTableFiles.h"

#include <algorithm>
#include <bit>
#include <boost/endian/conversion.hpp>
#include <stdexcept>

#include "engine/base/Files.h"

namespace client::TableFile {
namespace {

// Bounds the recursion of Decode, whose depth the bytes decide. The record itself has depth 0, so
// a value at depth 100 is still read and one at 101 throws.
constexpr int DeepestValue = 100;

/// Takes numbers and texts off the front; throws where the bytes end early.
class Bytes {
public:
    // Only views the bytes, as do the results of Text, so the owner must outlive them.
    explicit Bytes(std::string_view bytes) : mRest(bytes) {}

    std::string_view Text(std::size_t length) {
        if (length > mRest.size()) throw std::runtime_error("A file of stored records ends early.");
        const auto text = mRest.substr(0, length);
        mRest.remove_prefix(length);
        return text;
    }
    std::int32_t BigInt() { return boost::endian::load_big_s32(Raw(4)); }
    std::uint8_t Byte() { return *Raw(1); }
    std::uint16_t Short() { return boost::endian::load_little_u16(Raw(2)); }
    double Real() { return std::bit_cast<double>(boost::endian::load_little_u64(Raw(8))); }

private:
    // Goes through Text, so that numbers get the same check of the length as texts.
    const unsigned char* Raw(std::size_t length) { return reinterpret_cast<const unsigned char*>(Text(length).data()); }

    std::string_view mRest;
};

// Reads four sections, each after its count: entries of key, kind and index, then numbers, texts
// and nested values. A value with one number under one key takes 20 bytes: 2 + 4 for the entry, 2
// + 8 for the number, and 2 for each of the two empty sections.
std::unique_ptr<objectDictionary2> Decode(Bytes& bytes, int depth) {
    if (depth > DeepestValue) throw std::runtime_error("A stored record is too deep.");
    auto value = std::make_unique<objectDictionary2>();
    for (int count = bytes.Short(); count > 0; --count) {
        const double key = bytes.Short();
        const auto kind = static_cast<objectValueType>(bytes.Byte());
        // Braces evaluate from left to right, so the index byte is read after the kind.
        if (!value->Set({key, kind, bytes.Byte()})) throw std::runtime_error("A stored record has a key twice.");
    }
    for (int count = bytes.Short(); count > 0; --count) value->doubleList.push_back(bytes.Real());
    for (int count = bytes.Short(); count > 0; --count) value->strList.emplace_back(bytes.Text(bytes.Short()));
    // Nested values share the same reader, each starting where the one before it ended.
    for (int count = bytes.Short(); count > 0; --count) value->objList.push_back(Decode(bytes, depth + 1));
    return value;
}

void AppendBig(std::string& out, std::size_t number) {
    unsigned char bytes[4];
    // Keeps the low 32 bits, so a negative id survives the detour through size_t: -1 is stored as
    // FF FF FF FF and BigInt reads -1 again.
    boost::endian::store_big_u32(bytes, static_cast<std::uint32_t>(number));
    out.append(reinterpret_cast<const char*>(bytes), sizeof bytes);
}

void AppendShort(std::string& out, std::size_t number) {
    if (number > 0xFFFF) throw std::length_error("A stored record is too large.");
    // The low byte goes first, as Short expects: 258 becomes 02 01.
    out += static_cast<char>(number & 0xFF);
    out += static_cast<char>(number >> 8);
}

}  // namespace

void OneTable::Add(std::int32_t id, OneValue value) {
    // Throws before the other members change, so ids and keys stay in step.
    if (!keys.try_emplace(id, value).second) throw std::runtime_error("A table of stored records has an id twice.");
    mIds.push_back(id);
    // The furthest end of a record, whatever order they come in; the sum is made in 64 bits
    // because two 32-bit numbers may exceed 32.
    mEnd = std::max(mEnd, std::int64_t{value.offset} + value.len);
}

const OneValue* OneTable::Find(std::int32_t id) const {
    const auto found = keys.find(id);
    return found == keys.end() ? nullptr : &found->second;
}

Tables ReadIndex(const std::filesystem::path& file) {
    const auto content = engine::ReadFile(file);
    if (!content) throw std::runtime_error("cannot read " + file.string());
    Bytes bytes(*content);
    Tables tables;
    for (auto count = bytes.BigInt(); count > 0; --count) {
        const auto length = bytes.BigInt();
        // After a length of zero neither a name nor a count of records is read; the next table
        // follows at once.
        if (length == 0) continue;
        // A negative length turns into a huge one here, which Text refuses.
        const auto [table, isNew] = tables.try_emplace(std::string(bytes.Text(static_cast<std::size_t>(length))));
        if (!isNew) throw std::runtime_error("The stored records have a table twice: " + table->first);
        for (auto records = bytes.BigInt(); records > 0; --records) {
            // Read into locals because the order in which function arguments are evaluated is not
            // fixed.
            const auto id = bytes.BigInt();
            const auto offset = bytes.BigInt();
            table->second.Add(id, {offset, bytes.BigInt()});
        }
    }
    return tables;
}

std::unique_ptr<objectDictionary2> ReadValue(std::ifstream& data, OneValue value) {
    // An earlier read may have left the stream failed, and seeks would then do nothing.
    data.clear();
    data.seekg(0, std::ios::end);
    const std::int64_t size = data.tellg();
    // If the size could not be told it is -1, and this check throws as well.
    if (value.offset < 0 || value.len < 0 || std::int64_t{value.offset} + value.len > size)
        throw std::runtime_error("A stored record lies outside its file.");
    std::string content(static_cast<std::size_t>(value.len), '\0');
    data.seekg(value.offset);
    if (!data.read(content.data(), value.len)) throw std::runtime_error("A stored record cannot be read.");
    Bytes bytes(content);
    return Decode(bytes, 0);
}

std::string WriteIndex(const Tables& tables) {
    std::string out;
    AppendBig(out, tables.size());
    for (const auto& [name, table] : tables) {
        AppendBig(out, name.size());
        out += name;
        AppendBig(out, table.Ids().size());
        for (const auto id : table.Ids()) {
            AppendBig(out, static_cast<std::size_t>(id));
            // Find cannot give null here, as Add enters each id in both the list and the map.
            AppendBig(out, static_cast<std::size_t>(table.Find(id)->offset));
            AppendBig(out, static_cast<std::size_t>(table.Find(id)->len));
        }
    }
    return out;
}

std::string WriteValue(const objectDictionary2& value) {
    std::string out;
    AppendShort(out, value.list.size());
    for (const auto& entry : value.list) {
        // The index has one byte, so 255 is the highest; unchecked, 256 would be stored as 0 and
        // point at another element.
        if (entry.index > 0xFF) throw std::length_error("A stored value has too many elements.");
        AppendShort(out, static_cast<std::size_t>(entry.key));
        out += static_cast<char>(entry.kind);
        out += static_cast<char>(entry.index);
    }
    AppendShort(out, value.doubleList.size());
    for (const double number : value.doubleList) {
        unsigned char bytes[8];
        boost::endian::store_little_u64(bytes, std::bit_cast<std::uint64_t>(number));
        out.append(reinterpret_cast<const char*>(bytes), sizeof bytes);
    }
    AppendShort(out, value.strList.size());
    for (const std::string& text : value.strList) {
        AppendShort(out, text.size());
        out += text;
    }
    AppendShort(out, value.objList.size());
    for (const auto& inside : value.objList) out += WriteValue(*inside);
    return out;
}

}  // namespace client::TableFile
