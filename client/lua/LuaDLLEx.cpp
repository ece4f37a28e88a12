/*
 * Copies Lua tables into native containers, walking each with ForEachEntry, whose callback finds
 * the value at index -1. Two readers take flat tables with int keys and drop what doesn't fit. The
 * other two recurse: ReadDictionary keeps names as text, while ReadImage turns them into field
 * numbers and carries the schema of the current level down.
 */
#include "client/lua/LuaDLLEx.h"

#include "client/core/Logger.h"
#include "client/lua/LuaManager.h"
#include "client/lua/ProtocolRecord.h"
#include "engine/base/Log.h"
#include "engine/base/Numbers.h"

namespace client {
namespace {

/// A table that holds itself would never end.
constexpr int MaxDepth = 100;

// Both recursive readers start at depth 1, so 100 nested levels pass and the 101st throws.
void CheckDepth(int depth) {
    if (depth > MaxDepth) throw ScriptError("gettable error");
}

const ProtocolStruct& FieldOf(std::string_view name, const ProtocolRecord* schema) {
    const ProtocolStruct* field = schema ? schema->GetStrData(name) : nullptr;
    if (!field) {
        Logger::Error("netsend not find key = {0}", name);
        throw ScriptError("gettable error");
    }
    return *field;
}

/// By which schema a table in this field is read; nothing when the field holds no tables.
std::optional<const ProtocolRecord*> SchemaInside(const ProtocolType& type, const ProtocolRecord* current) {
    // An empty optional makes ReadImage drop the table. A null record still lets it be read, but
    // then a text key in it throws.
    switch (type.useType) {
        case CanUseType::tList:
            return type.p1->record;
        case CanUseType::tDic:
            return type.p2->record;
        case CanUseType::tOther:
            return type.record;
        case CanUseType::tBytes:
            return current;
        default:
            return std::nullopt;
    }
}

/// Reads the table on top of the stack.
std::unique_ptr<objectDictionary2> ReadImage(lua_State* state, const ProtocolRecord* schema, int depth) {
    CheckDepth(depth);
    auto image = objectDictionary2Pool::instance().GetObject();
    ForEachEntry(state, -1, [&](const TableKey& key) {
        const int type = lua_type(state, -1);
        // This filter comes before the name lookup, so a function under an unknown name is
        // skipped, while a number under it throws.
        if (type != LUA_TNUMBER && type != LUA_TSTRING && type != LUA_TTABLE && type != LUA_TBOOLEAN) return;
        if (key.type != LUA_TNUMBER && key.type != LUA_TSTRING && key.type != LUA_TBOOLEAN) return;

        const ProtocolStruct* field = key.type == LUA_TSTRING ? &FieldOf(key.text, schema) : nullptr;
        const double number = field ? field->Index : key.number;
        if (type == LUA_TNUMBER) {
            image->PushDouble(number, lua_tonumber(state, -1));
        } else if (type == LUA_TSTRING) {
            image->PushString(number, TextView(state, -1));
        } else if (type == LUA_TBOOLEAN) {
            image->PushBoolen(number, lua_toboolean(state, -1));
        } else if (key.type != LUA_TBOOLEAN) {
            // A number key keeps the schema of its level: the table of a tList field is read with
            // p1->record, and so is a table at entry 1 inside it. Tables under boolean keys are
            // dropped.
            const auto inside = field ? SchemaInside(field->ptType, schema) : schema;
            if (inside) image->PushDictionary(number, ReadImage(state, *inside, depth + 1));
        }
    });
    return image;
}

std::shared_ptr<ScriptDictionary> ReadDictionary(lua_State* state, int index, int depth) {
    CheckDepth(depth);
    auto dictionary = std::make_shared<ScriptDictionary>();
    ForEachEntry(state, index, [&](const TableKey& tableKey) {
        // The int alternative marks a key that is neither text nor number. Script numbers are
        // stored as double, so the number 0 stays apart from this mark. Several such keys share
        // one entry, and the last one visited stays.
        ScriptDictionary::Key key = 0;
        if (tableKey.type == LUA_TSTRING) key = std::string(tableKey.text);
        if (tableKey.type == LUA_TNUMBER) key = tableKey.number;

        ScriptDictionary::Value value = 0;
        if (lua_type(state, -1) == LUA_TSTRING) value = std::string(TextView(state, -1));
        if (lua_type(state, -1) == LUA_TNUMBER) value = lua_tonumber(state, -1);
        if (lua_istable(state, -1)) {
            // A table under a marked key is left out before any descent.
            if (key.index() == 0) return;
            value = ReadDictionary(state, -1, depth + 1);
        }
        dictionary->entries.insert_or_assign(std::move(key), std::move(value));
    });
    return dictionary;
}

}  // namespace

std::map<int, int> LuaDLLEx::luaGetDictionaryList(lua_State* state, int index) {
    std::map<int, int> entries;
    if (!lua_istable(state, index)) {
        Logger::Error("luaGetDictionaryList param not table! {0}", index);
        return entries;
    }
    ForEachEntry(state, index, [&](const TableKey& key) {
        // lua_type keeps text out, where lua_isnumber would also accept the text "5". Keys that
        // give the same int overwrite each other.
        if (key.type == LUA_TNUMBER && lua_type(state, -1) == LUA_TNUMBER)
            entries[engine::ToInt32(key.number)] = engine::ToInt32(lua_tonumber(state, -1));
    });
    return entries;
}

std::map<int, ScriptScalar> LuaDLLEx::luaGetDicIntObjList(lua_State* state, int index) {
    std::map<int, ScriptScalar> entries;
    ForEachEntry(state, index, [&](const TableKey& key) {
        if (key.type != LUA_TNUMBER) return;
        const int number = engine::ToInt32(key.number);
        switch (lua_type(state, -1)) {
            case LUA_TBOOLEAN:
                // lua_toboolean returns an int; the cast selects the bool of the variant.
                entries[number] = static_cast<bool>(lua_toboolean(state, -1));
                break;
            case LUA_TNUMBER:
                entries[number] = lua_tonumber(state, -1);
                break;
            case LUA_TSTRING:
                entries[number] = std::string(TextView(state, -1));
                break;
        }
    });
    return entries;
}

ScriptDictionary LuaDLLEx::luaGetDictionaryObject2(lua_State* state, int index) {
    const StackGuard guard(state);
    // The outer dictionary has no other owner, so its entries can be moved out; nested ones stay
    // behind their shared pointers.
    return std::move(*ReadDictionary(state, index, 1));
}

std::unique_ptr<objectDictionary2> LuaDLLEx::luaGetTable2(lua_State* state, int index, const ProtocolRecord* schema) {
    const StackGuard guard(state);
    ReserveStack(state, 1);
    // ReadImage reads at -1, so the table is pushed to the top, whatever index it has. Nothing
    // here pops it; that is left to the guard.
    lua_pushvalue(state, index);
    return ReadImage(state, schema, 1);
}

}  // namespace client
