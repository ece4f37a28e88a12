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
    // Lists: the values of one kind in a table. See ToList.

    static std::vector<std::string> luaGetStringList(lua_State* state, int index) {
        return ToList<std::string>(state, index);
    }
    static std::vector<double> luaGetNumberList(lua_State* state, int index) { return ToList<double>(state, index); }
    static std::vector<float> luaGetFloatList(lua_State* state, int index) { return ToList<float>(state, index); }
    static std::vector<int> luaGetIntegerList(lua_State* state, int index) { return ToList<int>(state, index); }
    static std::vector<std::uint64_t> luaGetUlongList(lua_State* state, int index) {
        return ToList<std::uint64_t>(state, index);
    }

    // Dictionaries. Entries of other kinds are passed over.

    /// Numbers under numbers. Logs when there is no table.
    static std::map<int, int> luaGetDictionaryList(lua_State* state, int index);
    static std::map<int, ScriptScalar> luaGetDicIntObjList(lua_State* state, int index);
    static ScriptDictionary luaGetDictionaryObject2(lua_State* state, int index);

    // Each pushes one new table.

    static void LuaPushListInt(lua_State* state, const std::vector<int>& list) { PushValue(state, list); }
    static void LuaPushListString(lua_State* state, const std::vector<std::string>& list) { PushValue(state, list); }
    static void LuaPushDictionary(lua_State* state, const std::map<int, std::string>& entries) {
        PushValue(state, entries);
    }

    /// Reads a message that a script wrote as a table: field names become the numbers of the schema. Throws "gettable
    /// error" for a name that the schema lacks and for tables that never end. Without a schema only number keys can be
    /// read.
    static std::unique_ptr<objectDictionary2> luaGetTable2(lua_State* state, int index, const ProtocolRecord* schema);
};

}  // namespace client
