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

void CheckDepth(int depth) {
    if (depth > MaxDepth) throw ScriptError("gettable error");
}

/// The field that the key on top of the stack, below its value, names.
const ProtocolStruct& FieldOfKey(lua_State* state, const ProtocolRecord* schema) {
    std::size_t size = 0;
    const char* text = lua_tolstring(state, -2, &size);
    const std::string_view name(text, size);
    const ProtocolStruct* field = schema ? schema->GetStrData(name) : nullptr;
    if (!field) {
        Logger::Error("netsend not find key = {0}", name);
        throw ScriptError("gettable error");
    }
    return *field;
}

/// By which schema a table in this field is read; nothing when the field holds no tables.
std::optional<const ProtocolRecord*> SchemaInside(const ProtocolType& type, const ProtocolRecord* current) {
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
    ForEachEntry(state, -1, [&] {
        const int valueType = lua_type(state, -1);
        const bool isTable = valueType == LUA_TTABLE;
        if (!isTable && valueType != LUA_TBOOLEAN && valueType != LUA_TSTRING && valueType != LUA_TNUMBER) return;

        double key = 0;
        std::optional<const ProtocolRecord*> inside = schema;
        switch (lua_type(state, -2)) {
            case LUA_TNUMBER:
                key = lua_tonumber(state, -2);
                break;
            case LUA_TBOOLEAN:
                key = lua_toboolean(state, -2);
                inside.reset();
                break;
            case LUA_TSTRING: {
                const ProtocolStruct& field = FieldOfKey(state, schema);
                key = field.Index;
                inside = SchemaInside(field.ptType, schema);
                break;
            }
            default:
                return;
        }

        switch (valueType) {
            case LUA_TTABLE:
                if (inside) image->PushDictionary(key, ReadImage(state, *inside, depth + 1));
                break;
            case LUA_TBOOLEAN:
                image->PushBoolen(key, lua_toboolean(state, -1));
                break;
            case LUA_TSTRING:
                image->PushString(key, *ToText(state, -1));
                break;
            default:
                image->PushDouble(key, lua_tonumber(state, -1));
        }
    });
    return image;
}

std::shared_ptr<ScriptDictionary> ReadDictionary(lua_State* state, int index, int depth) {
    CheckDepth(depth);
    auto dictionary = std::make_shared<ScriptDictionary>();
    ForEachEntry(state, index, [&] {
        ScriptDictionary::Key key = 0;
        if (lua_type(state, -2) == LUA_TSTRING) key = *ToText(state, -2);
        if (lua_type(state, -2) == LUA_TNUMBER) key = lua_tonumber(state, -2);

        ScriptDictionary::Value value = 0;
        if (lua_type(state, -1) == LUA_TSTRING) value = *ToText(state, -1);
        if (lua_type(state, -1) == LUA_TNUMBER) value = lua_tonumber(state, -1);
        if (lua_istable(state, -1)) {
            if (key.index() == 0) return;
            value = ReadDictionary(state, -1, depth + 1);
        }
        dictionary->entries.insert_or_assign(std::move(key), std::move(value));
    });
    return dictionary;
}

LuaState& Scripts() {
    LuaState* state = LuaManager::State();
    if (!state) throw std::runtime_error("a message came before the scripts");
    return *state;
}

}  // namespace

std::map<int, int> LuaDLLEx::luaGetDictionaryList(lua_State* state, int index) {
    std::map<int, int> entries;
    if (!lua_istable(state, index)) {
        Logger::Error("luaGetDictionaryList param not table! {0}", index);
        return entries;
    }
    ForEachEntry(state, index, [&] {
        if (lua_type(state, -2) == LUA_TNUMBER && lua_type(state, -1) == LUA_TNUMBER)
            entries[engine::ToInt32(lua_tonumber(state, -2))] = engine::ToInt32(lua_tonumber(state, -1));
    });
    return entries;
}

std::map<int, ScriptScalar> LuaDLLEx::luaGetDicIntObjList(lua_State* state, int index) {
    std::map<int, ScriptScalar> entries;
    ForEachEntry(state, index, [&] {
        if (lua_type(state, -2) != LUA_TNUMBER) return;
        const int key = engine::ToInt32(lua_tonumber(state, -2));
        switch (lua_type(state, -1)) {
            case LUA_TBOOLEAN:
                entries[key] = static_cast<bool>(lua_toboolean(state, -1));
                break;
            case LUA_TNUMBER:
                entries[key] = lua_tonumber(state, -1);
                break;
            case LUA_TSTRING:
                entries[key] = *ToText(state, -1);
                break;
        }
    });
    return entries;
}

ScriptDictionary LuaDLLEx::luaGetDictionaryObject2(lua_State* state, int index) {
    const StackGuard guard(state);
    return std::move(*ReadDictionary(state, index, 1));
}

std::unique_ptr<objectDictionary2> LuaDLLEx::luaGetTable2(lua_State* state, int index, const ProtocolRecord* schema) {
    const StackGuard guard(state);
    ReserveStack(state, 1);
    lua_pushvalue(state, index);
    return ReadImage(state, schema, 1);
}

void LuaDLLEx::NetCall2Lua(const std::string& funcName, int funcId, int msgType, int pId, int error,
                           const std::string& className, std::string_view payload) {
    try {
        Scripts().CallGlobal(funcName, [&](lua_State* state) {
            Decode(payload, state, className);
            for (const int number : {funcId, msgType, pId, error}) lua_pushnumber(state, number);
        });
    } catch (...) {
        Logger::Error("{0}", engine::CaughtText());
    }
}

void LuaDLLEx::PushFunction2Lua(const std::string& funcName, const std::string& className, std::string_view payload) {
    try {
        Scripts().CallGlobal(funcName, [&](lua_State* state) {
            PushValue(state, className);
            Decode(payload, state, className);
        });
    } catch (const ScriptError&) {
        // It is a test hook: what the script makes of the message is its own affair.
    }
}

}  // namespace client
