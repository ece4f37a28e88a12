#pragma once

#include <memory>
#include <string>

#include "client/lua/objectDictionary2.h"

struct lua_State;

namespace client {

/// The records that scripts read one by one, by table and id. They stay on disk; only their places are remembered.
class TableDataMangaer {
public:
    /// Pushes the record as a table with the names of its fields; no value when there is none. Throws for files that
    /// are missing or damaged, and leaves the stack as it was.
    static void LuaGetValues(lua_State* state, const std::string& tableName, int tableId);
    /// Gives the table on top of the stack a field of that name with the ids of all records; unless there is no such
    /// table.
    static void LuaGetKeys(lua_State* state, const std::string& tableName);
    /// The record as it is stored, or null.
    static std::unique_ptr<objectDictionary2> GetValue(const std::string& tableName, int id);

    /// Whether there are files that cannot be read, or which end before their last record.
    static bool IsDamaged();

    /// Forgets the files, which are opened again when they are next needed: an update has replaced them.
    static void Close();
};

}  // namespace client
