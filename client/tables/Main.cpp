#include <cstdio>
#include <nlohmann/json.hpp>

#include "client/tables/ProtoTableFiles.h"
#include "engine/base/Files.h"

// Writes the two files of stored records from a text that authors can read:
//
//     {"Hero": [[1, "Anna", [101, 102], 1.5], …], …}
//
// Each record holds its fields in the order of its layout in the table "ProtocolTable"; the first is its id. Lists may
// hold numbers, texts and lists.

namespace {

using namespace client;
using Json = nlohmann::ordered_json;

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
    const std::string bytes = TableFile::WriteValue(*ToValue(record));
    table.Add(record.at(0), {static_cast<std::int32_t>(data.size()), static_cast<std::int32_t>(bytes.size())});
    data += bytes;
}

bool Write(const std::filesystem::path& source, const std::filesystem::path& folder) {
    const auto text = engine::ReadFile(source);
    if (!text) return false;
    const Json all = Json::parse(*text);
    TableFile::Tables tables;
    std::string data;
    for (const auto& [name, records] : all.items()) {
        for (const Json& record : records) {
            try {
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
        std::fputs("prototables SOURCE.json FOLDER\n", stderr);
        return 2;
    }
    try {
        if (Write(arguments[1], arguments[2])) return 0;
        std::fprintf(stderr, "cannot read %s or write to %s\n", arguments[1], arguments[2]);
    } catch (const std::exception& exception) {
        std::fprintf(stderr, "%s: %s\n", arguments[1], exception.what());
    }
    return 1;
}
