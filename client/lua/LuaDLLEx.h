#pragma once

#include <map>
#include <memory>
#include <string>
#include <variant>
#include <vector>

#include "client/lua/ScriptValues.h"
#include "client/lua/objectDictionary2.h"

namespace client {

class ProtocolRecord;

/// A script value that is no table.
using ScriptScalar = std::variant<bool, double, std::string>;

/// A script table copied whole. What has no place in it (functions, user data, booleans) is the whole number 0.
struct ScriptDictionary {
    using Key = std::variant<int, double, std::string>;
    using Value = std::variant<int, double, std::string, std::shared_ptr<ScriptDictionary>>;
    std::map<Key, Value> entries;
};

/// Carries tables and messages between scripts and native code.
class LuaDLLEx {
public:
    // Dictionaries. Entries of other kinds are passed over.

    /// Numbers under numbers. Logs when there is no table.
    static std::map<int, int> luaGetDictionaryList(lua_State* state, int index);
    static std::map<int, ScriptScalar> luaGetDicIntObjList(lua_State* state, int index);
    static ScriptDictionary luaGetDictionaryObject2(lua_State* state, int index);

    /// Reads a message that a script wrote as a table: field names become the numbers of the schema. Throws "gettable
    /// error" for a name that the schema lacks and for tables that never end. Without a schema only number keys can be
    /// read.
    static std::unique_ptr<objectDictionary2> luaGetTable2(lua_State* state, int index, const ProtocolRecord* schema);
};

}  // namespace client
