/*
 * Packs JSON records into an index and a block of bytes. Write takes the tables one by one and
 * fetches the layout of each; Check compares every record with it, then Add turns the record into
 * a value tree, serialises that and appends it to the block, noting offset and length in the
 * table. Both files are written only after the last record has passed, so a bad record leaves
 * existing files untouched. Bad contents travel as exceptions to main, which sets the content
 * folder before Write asks for layouts.
 */
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <nlohmann/json.hpp>
#include <utility>

#include "client/tables/ProtoTableFiles.h"
#include "client/tables/TableProtocol.h"
#include "engine/asset/AssetKinds.h"
#include "engine/asset/Content.h"
#include "engine/base/Files.h"

// Writes the two files of stored records from "ProtoTables.json" of a content tree:
//
//     {"Hero": [[1, "Anna", [101, 102], 1.5], …], …}
//
// Each record holds its fields in the order of its layout in the table "ProtocolTable", and is checked against it; the
// first is its id. Lists may hold numbers, texts and lists.

namespace {

using namespace client;
using Json = nlohmann::ordered_json;

/// Scripts get it as a double, which holds no larger numbers exactly.
template <class Whole>
bool IsWhole(const Json& value) {
    constexpr double Limit = std::int64_t{1} << 53;
    // The bound is tested before the conversion to int64, so that a huge unsigned number cannot
    // wrap to a negative one and pass. For int64, 9007199254740991 fits and 9007199254740992 does
    // not; -1 fails for uint32, and 1.0 fails for all whole types because JSON holds it as a
    // float.
    return value.is_number_integer() && std::abs(value.get<double>()) < Limit &&
           std::in_range<Whole>(value.get<std::int64_t>());
}

bool Fits(const Json& value, const ProtocolType& type) {
    switch (type.useType) {
        case CanUseType::tINT:
            return IsWhole<std::int32_t>(value);
        case CanUseType::tUINT:
            return IsWhole<std::uint32_t>(value);
        case CanUseType::tINT64:
            return IsWhole<std::int64_t>(value);
        case CanUseType::tUINT64:
            return IsWhole<std::uint64_t>(value);
        case CanUseType::tFloat:
            return value.is_number();
        case CanUseType::tSTRING:
            return value.is_string();
        case CanUseType::tList:
        case CanUseType::tArray:
            // An empty list fits without a look at p1. Lists of lists are checked by recursion,
            // each level against its own element type.
            return value.is_array() &&
                   std::ranges::all_of(value, [&](const Json& element) { return Fits(element, *type.p1); });
        case CanUseType::tDic:
        case CanUseType::tOther:
            return value.is_array();
        default:
            throw std::runtime_error("scripts get no " + type.Type);
    }
}

/// Throws for a record that scripts would read wrongly.
void Check(const Json& record, const ProtocolRecord& layout) {
    const auto& fields = layout.Fields();
    // Comes first, so that the index below stays within the record.
    if (record.size() != fields.size())
        throw std::runtime_error("needs " + std::to_string(fields.size()) + " fields, not " +
                                 std::to_string(record.size()));
    for (std::size_t i = 0; i < fields.size(); ++i)
        if (!Fits(record[i], fields[i]->ptType))
            throw std::runtime_error(fields[i]->Name + " must be of type " + fields[i]->ptType.Type);
}

// Keys count from 1 anew in each list: [7, "a", [8, 9]] gets a number at 1, a text at 2 and at 3 a
// dictionary with its own keys 1 and 2. An element that is no list, text or number, such as null,
// throws in the conversion to double.
std::unique_ptr<objectDictionary2> ToValue(const Json& list) {
    auto value = std::make_unique<objectDictionary2>();
    double key = 0;
    for (const Json& element : list) {
        ++key;
        if (element.is_array())
            value->PushDictionary(key, ToValue(element));
        else if (element.is_string())
            value->PushString(key, element.get_ref<const std::string&>());
        else
            value->PushDouble(key, element);
    }
    return value;
}

/// Appends the record to the data, and its place to the table.
void Add(const Json& record, TableFile::OneTable& table, std::string& data) {
    const Json& id = record.at(0);
    // Checked apart from the layout, whose first field may have another type, because the index
    // keeps ids in 32 bits.
    if (!IsWhole<std::int32_t>(id)) throw std::runtime_error("its id must be of type int32");
    const std::string bytes = TableFile::WriteValue(*ToValue(record));
    // Must precede the append, as the size so far is the record's offset: after a first record of
    // 40 bytes, the second gets offset 40. A repeated id throws here, before the data grows.
    table.Add(id, {static_cast<std::int32_t>(data.size()), static_cast<std::int32_t>(bytes.size())});
    data += bytes;
}

// False when the source cannot be read or a target cannot be written; bad contents throw instead.
bool Write(const std::filesystem::path& source, const std::filesystem::path& folder) {
    const auto text = engine::ReadFile(source);
    if (!text) return false;
    const Json all = Json::parse(*text);
    TableFile::Tables tables;
    std::string data;
    for (const auto& [name, records] : all.items()) {
        const auto layout = TableProtocol::Instance().GetProtoTableType(name);
        if (!layout) throw std::runtime_error(name + " has no layout in the table ProtocolTable");
        for (const Json& record : records) {
            try {
                Check(record, *layout);
                // The table is made with its first record, so a name with an empty list does not
                // reach the index.
                Add(record, tables[name], data);
            } catch (const std::exception& exception) {
                throw std::runtime_error(name + " " + record.dump() + ": " + exception.what());
            }
        }
    }
    return engine::WriteFile(folder / "ProtoTableDicKey.dat", TableFile::WriteIndex(tables)) &&
           engine::WriteFile(folder / "ProtoTableDicData.dat", data);
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 3) {
        std::fputs("prototables CONTENT_FOLDER TARGET_FOLDER\n", stderr);
        return 2;
    }
    const std::string source = std::string(arguments[1]) + "/ProtoTables.json";
    engine::RegisterBasicAssets(engine::AssetKinds::All());
    engine::Content::Current().SetLooseFolder(arguments[1]);
    try {
        if (Write(source, arguments[2])) return 0;
        std::fprintf(stderr, "cannot read %s or write to %s\n", source.c_str(), arguments[2]);
    } catch (const std::exception& exception) {
        std::fprintf(stderr, "%s: %s\n", source.c_str(), exception.what());
    }
    return 1;
}
