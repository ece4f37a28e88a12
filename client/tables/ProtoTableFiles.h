#pragma once

#include <cstdint>
#include <filesystem>
#include <fstream>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "client/lua/objectDictionary2.h"

/// The two files of stored records: one says where each record stands in the other.
///
/// Index: count of tables; for each the length of its name, the name, the count of records; for each record its id,
/// place and length. All are signed 32-bit numbers, the high byte first.
///
/// Data: each record is a value: entries (key 16 bits, kind 8, place 8), numbers (doubles), texts (16-bit length,
/// UTF-8) and values inside it, each list after its 16-bit count. The low byte comes first.
namespace client::TableFile {

/// Where a record stands.
struct OneValue {
    std::int32_t offset;
    std::int32_t len;
};

/// The records of one table by id, in the order of the file.
class OneTable {
public:
    /// Throws for an id that is there already.
    void Add(std::int32_t id, OneValue value);
    const OneValue* Find(std::int32_t id) const;
    const std::vector<std::int32_t>& Ids() const { return mIds; }
    /// Where the last record ends in the data file.
    std::int64_t End() const { return mEnd; }

private:
    std::vector<std::int32_t> mIds;
    std::map<std::int32_t, OneValue> keys;
    std::int64_t mEnd = 0;
};

using Tables = std::map<std::string, OneTable, std::less<>>;

/// Both throw for files that are missing or damaged.
Tables ReadIndex(const std::filesystem::path& file);
std::unique_ptr<objectDictionary2> ReadValue(std::ifstream& data, OneValue value);

std::string WriteIndex(const Tables& tables);
/// Throws for a value that has more than 256 elements of one kind.
std::string WriteValue(const objectDictionary2& value);

}  // namespace client::TableFile
