/*
 * Carries ids, enumeration values and shared native objects through Lua as userdata, and reads
 * script values back. Each kind has one metatable in the registry, found by the address of a
 * static char, and Find compares with it before ToId or ToObject read the bytes. Ids and
 * enumeration values are interned: while a script holds one, pushing an equal value gives the same
 * userdata, so == and table keys work on them. Objects get a new userdata at each push, which
 * shares ownership until it is collected.
 */
#include "client/lua/ScriptValues.h"

#include <charconv>

#include "engine/base/Numbers.h"

namespace client {
namespace {

// Addresses of these are keys of the registry.
char idKind, objectKind, enumerationKind;

struct Object {
    std::shared_ptr<void> object;
    std::type_index type;
};

struct Enumeration {
    std::int64_t value;
    std::type_index type;
};

int IdToText(lua_State* state) {
    lua_pushstring(state, std::to_string(ToId(state, 1)).c_str());
    return 1;
}

/// Either side may be the id.
int JoinId(lua_State* state) {
    for (int side : {1, 2}) {
        // An id becomes its text in its own slot, so the operands keep their order; a string or
        // number stays for lua_concat.
        if (lua_type(state, side) != LUA_TUSERDATA) continue;
        lua_pushstring(state, std::to_string(ToId(state, side)).c_str());
        lua_replace(state, side);
    }
    lua_settop(state, 2);
    lua_concat(state, 2);
    return 1;
}

int EnumerationToText(lua_State* state) {
    lua_pushnumber(state, static_cast<double>(static_cast<Enumeration*>(lua_touserdata(state, 1))->value));
    lua_tostring(state, -1);
    return 1;
}

// Runs as __gc: Lua frees the block itself, so only the destructor is called, which gives up the
// share in the object.
int DropObject(lua_State* state) {
    static_cast<Object*>(lua_touserdata(state, 1))->~Object();
    return 0;
}

/// Pushes the metatable of a kind; its first use makes it. Field 1 is the weak table of interned values.
void PushKind(lua_State* state, char& kind, std::initializer_list<luaL_Reg> functions) {
    lua_pushlightuserdata(state, &kind);
    lua_rawget(state, LUA_REGISTRYINDEX);
    if (lua_istable(state, -1)) return;
    lua_pop(state, 1);

    lua_newtable(state);
    for (const luaL_Reg& function : functions) {
        lua_pushcfunction(state, function.func);
        lua_setfield(state, -2, function.name);
    }
    // Scripts get false from getmetatable and an error from setmetatable, so they cannot reach or
    // swap the handlers.
    lua_pushboolean(state, false);
    lua_setfield(state, -2, "__metatable");

    lua_newtable(state);
    lua_newtable(state);
    // Weak values: interning alone keeps nothing alive, and a collected value is made anew at the
    // next push.
    lua_pushliteral(state, "v");
    lua_setfield(state, -2, "__mode");
    lua_setmetatable(state, -2);
    lua_rawseti(state, -2, 1);

    lua_pushlightuserdata(state, &kind);
    lua_pushvalue(state, -2);
    lua_rawset(state, LUA_REGISTRYINDEX);
}

/// With the kind on top: pushes the interned value of these bytes, made by a copy when there is none yet.
template <class T>
void PushInterned(lua_State* state, const T& value, std::string_view key) {
    lua_rawgeti(state, -1, 1);
    lua_pushlstring(state, key.data(), key.size());
    lua_rawget(state, -2);
    if (!lua_isnil(state, -1)) return;
    lua_pop(state, 1);

    // The kinds interned here have no __gc, so T must need no destructor.
    new (lua_newuserdata(state, sizeof(T))) T(value);
    lua_pushvalue(state, -3);
    lua_setmetatable(state, -2);
    lua_pushlstring(state, key.data(), key.size());
    lua_pushvalue(state, -2);
    lua_rawset(state, -4);
}

/// The bytes of a user-data value of that kind, or nothing.
void* Find(lua_State* state, int index, char& kind) {
    void* data = lua_touserdata(state, index);
    // Uses index before anything is pushed, so a negative one still holds. A kind not made yet
    // reads as nil below and matches nothing.
    if (!data || !lua_getmetatable(state, index)) return nullptr;
    lua_pushlightuserdata(state, &kind);
    lua_rawget(state, LUA_REGISTRYINDEX);
    const bool same = lua_rawequal(state, -1, -2);
    lua_pop(state, 2);
    return same ? data : nullptr;
}

template <class T>
std::string_view BytesOf(const T& value) {
    return {reinterpret_cast<const char*>(&value), sizeof value};
}

}  // namespace

// The whole text must be decimal digits that fit 64 bits: empty text, "-1", "12a" and
// "18446744073709551616" give nothing.
std::optional<std::uint64_t> ParseId(std::string_view text) {
    std::uint64_t id = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), id);
    return error == std::errc{} && end == text.data() + text.size() ? std::optional(id) : std::nullopt;
}

void PushId(lua_State* state, std::uint64_t id) {
    ReserveStack(state, 8);
    const int result = lua_gettop(state) + 1;
    PushKind(state, idKind, {{"__tostring", IdToText}, {"__concat", JoinId}});
    PushInterned(state, id, BytesOf(id));
    // With n values before, kind, table and id lie at n+1 to n+3; the id moves to n+1 and the rest
    // is cut off.
    lua_replace(state, result);
    lua_settop(state, result);
}

std::uint64_t ToId(lua_State* state, int index) {
    if (const void* data = Find(state, index, idKind)) return *static_cast<const std::uint64_t*>(data);
    // As a number a text would lose its last digits.
    if (lua_type(state, index) == LUA_TSTRING)
        if (const auto id = ParseId(TextView(state, index))) return *id;
    // Text such as "1e3" is read here as 1000, and what is no number as 0.
    return static_cast<std::uint64_t>(engine::ToInteger(lua_tonumber(state, index)));
}

std::optional<std::string> ToText(lua_State* state, int index) {
    if (lua_type(state, index) == LUA_TSTRING) return std::string(TextView(state, index));
    if (lua_type(state, index) != LUA_TNUMBER) return std::nullopt;
    // Lua turns the number on the stack into a text, so it gets a copy.
    ReserveStack(state, 1);
    lua_pushvalue(state, index);
    std::string text = lua_tostring(state, -1);
    lua_pop(state, 1);
    return text;
}

// Entries of an unfitting type are skipped, numbers in a string list too; an id list throws for
// text that is no id.
template <class T>
std::vector<T> ToList(lua_State* state, int index) {
    const StackGuard guard(state);
    std::vector<T> list;
    ForEachEntry(state, index, [&](const TableKey&) {
        const int type = lua_type(state, -1);
        if constexpr (std::is_same_v<T, std::string>) {
            if (type == LUA_TSTRING) list.emplace_back(TextView(state, -1));
        } else if constexpr (std::is_same_v<T, std::uint64_t>) {
            if (type == LUA_TSTRING && !ParseId(TextView(state, -1)))
                throw ScriptError("no id: " + std::string(TextView(state, -1)));
            if (type == LUA_TSTRING || type == LUA_TNUMBER || Find(state, -1, idKind)) list.push_back(ToId(state, -1));
        } else if (type == LUA_TNUMBER) {
            const double number = lua_tonumber(state, -1);
            list.push_back(std::is_integral_v<T> ? static_cast<T>(engine::ToInteger(number)) : static_cast<T>(number));
        }
    });
    return list;
}
template std::vector<int> ToList(lua_State*, int);
template std::vector<float> ToList(lua_State*, int);
template std::vector<double> ToList(lua_State*, int);
template std::vector<std::string> ToList(lua_State*, int);
template std::vector<std::uint64_t> ToList(lua_State*, int);

void PushObject(lua_State* state, std::shared_ptr<void> object, std::type_index type) {
    ReserveStack(state, 8);
    new (lua_newuserdata(state, sizeof(Object))) Object{std::move(object), type};
    PushKind(state, objectKind, {{"__gc", DropObject}});
    // Set only after the Object is built, so the collector cannot run DropObject on raw memory.
    lua_setmetatable(state, -2);
}

std::shared_ptr<void> ToObject(lua_State* state, int index, std::type_index type) {
    const auto* found = static_cast<const Object*>(Find(state, index, objectKind));
    // The match is exact: an object pushed as a derived type is not found as its base.
    return found && found->type == type ? found->object : nullptr;
}

void PushEnumeration(lua_State* state, std::int64_t value, std::type_index type) {
    ReserveStack(state, 8);
    const int result = lua_gettop(state) + 1;
    PushKind(state, enumerationKind, {{"__tostring", EnumerationToText}});
    // The type name in the key keeps equal numbers of two types apart.
    PushInterned(state, Enumeration{value, type}, type.name() + std::to_string(value));
    lua_replace(state, result);
    lua_settop(state, result);
}

}  // namespace client
