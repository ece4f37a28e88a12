#pragma once

#include <cstdint>
#include <lua.hpp>
#include <map>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeindex>
#include <vector>

namespace client {

/// A script failed, or handed over a value that native code cannot take.
class ScriptError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// Puts the stack back to the height that it had, whatever happens in between.
class StackGuard {
public:
    explicit StackGuard(lua_State* state) : mState(state), mTop(lua_gettop(state)) {}
    ~StackGuard() { lua_settop(mState, mTop); }
    StackGuard(const StackGuard&) = delete;
    StackGuard& operator=(const StackGuard&) = delete;

private:
    lua_State* mState;
    int mTop;
};

/// Makes room for more values, or throws.
inline void ReserveStack(lua_State* state, int count) {
    if (!lua_checkstack(state, count)) throw ScriptError("the script stack is full");
}

// Ids. A script number holds 53 bits, so 64-bit ids are values of their own: equal ids are the same value, so they
// compare and work as table keys; tostring and .. give the plain decimal text.

void PushId(lua_State* state, std::uint64_t id);
/// Also takes a number; 0 for anything else.
std::uint64_t ToId(lua_State* state, int index);
/// From the plain decimal text; nothing for any other.
std::optional<std::uint64_t> ParseId(std::string_view text);

// Tables and texts.

/// A view of a text on the stack, valid as long as that is there.
inline std::string_view TextView(lua_State* state, int index) {
    std::size_t size = 0;
    const char* text = lua_tolstring(state, index, &size);
    return {text, size};
}

/// A text, or a number as text; empty for anything else. The value on the stack stays what it is.
std::optional<std::string> ToText(lua_State* state, int index);

/// The key of a table's entry.
struct TableKey {
    TableKey(lua_State* state, int index) : type(lua_type(state, index)) {
        if (type == LUA_TSTRING)
            text = TextView(state, index);
        else if (type == LUA_TNUMBER)
            number = lua_tonumber(state, index);
        else if (type == LUA_TBOOLEAN)
            number = lua_toboolean(state, index);
    }
    explicit TableKey(int place) : type(LUA_TNUMBER), number(place) {}

    /// A type of the interpreter, such as LUA_TNUMBER.
    int type;
    /// 1 or 0 for a flag.
    double number = 0;
    /// Valid while the table holds the entry.
    std::string_view text;
};

/// Calls visit with each key, the value on top of the stack: those at 1, 2, 3 … in that order, then the others.
template <class Visit>
void ForEachEntry(lua_State* state, int index, const Visit& visit) {
    ReserveStack(state, LUA_MINSTACK);
    if (index < 0) index += lua_gettop(state) + 1;
    int length = 0;
    bool inOrder = true;
    for (lua_pushnil(state); lua_next(state, index); lua_pop(state, 1)) {
        const TableKey key(state, -2);
        if (inOrder && key.number == length + 1 && key.type == LUA_TNUMBER) {
            ++length;
            visit(key);
            continue;
        }
        // A table does not always walk its sequence in order: the rest of it is fetched by index, once.
        while (inOrder) {
            lua_rawgeti(state, index, length + 1);
            inOrder = !lua_isnil(state, -1);
            if (inOrder) visit(TableKey(++length));
            lua_pop(state, 1);
        }
        const bool isVisited = key.type == LUA_TNUMBER && key.number >= 1 && key.number <= length &&
                               key.number == static_cast<int>(key.number);
        if (!isVisited) visit(key);
    }
}

/// The values of a table that are of that kind: int, float, double, std::string or std::uint64_t; others are passed
/// over. The last takes ids, numbers and decimal texts, and throws for another text.
template <class T>
std::vector<T> ToList(lua_State* state, int index);

// Native objects. A script can keep one and hand it back, and nothing more; it lives as long as the script holds it.

void PushObject(lua_State* state, std::shared_ptr<void> object, std::type_index type);
/// Null when there is no object of exactly that type.
std::shared_ptr<void> ToObject(lua_State* state, int index, std::type_index type);
template <class T>
std::shared_ptr<T> ToObject(lua_State* state, int index) {
    return std::static_pointer_cast<T>(ToObject(state, index, typeid(T)));
}

/// A member of a native enumeration: equal members are the same value; tostring gives the number.
void PushEnumeration(lua_State* state, std::int64_t value, std::type_index type);

// Overloads of PushValue for everything that crosses into scripts. Numbers of up to 32 bits and floats arrive as
// numbers, unsigned 64-bit ones as ids, missing values as nil.

inline void PushValue(lua_State* state, std::nullptr_t) {
    lua_pushnil(state);
}
inline void PushValue(lua_State* state, std::string_view text) {
    lua_pushlstring(state, text.data(), text.size());
}
inline void PushValue(lua_State* state, const std::string& text) {
    PushValue(state, std::string_view(text));
}
inline void PushValue(lua_State* state, const char* text) {
    lua_pushstring(state, text);
}

template <class T>
requires std::is_arithmetic_v<T> || std::is_enum_v<T>
void PushValue(lua_State* state, T value) {
    if constexpr (std::is_enum_v<T>) {
        PushEnumeration(state, static_cast<std::int64_t>(value), typeid(T));
    } else if constexpr (std::is_same_v<T, bool>) {
        lua_pushboolean(state, value);
    } else if constexpr (std::is_integral_v<T> && sizeof(T) == 8) {
        static_assert(std::is_unsigned_v<T>, "say which the script shall get: a double, or an unsigned id");
        PushId(state, value);
    } else {
        lua_pushnumber(state, value);
    }
}

template <class T>
void PushValue(lua_State* state, const std::shared_ptr<T>& object) {
    if (object)
        PushObject(state, object, typeid(T));
    else
        lua_pushnil(state);
}

/// A new table with the elements at 1, 2, 3 …
template <class T>
void PushValue(lua_State* state, const std::vector<T>& list) {
    ReserveStack(state, 4);
    lua_createtable(state, static_cast<int>(list.size()), 0);
    for (std::size_t i = 0; i < list.size(); ++i) {
        PushValue(state, static_cast<const T&>(list[i]));
        lua_rawseti(state, -2, static_cast<int>(i + 1));
    }
}

template <class Key, class T>
void PushValue(lua_State* state, const std::map<Key, T>& entries) {
    ReserveStack(state, 4);
    lua_createtable(state, 0, static_cast<int>(entries.size()));
    for (const auto& [key, value] : entries) {
        PushValue(state, key);
        PushValue(state, value);
        lua_rawset(state, -3);
    }
}

template <class T>
void PushValue(lua_State* state, const std::optional<T>& value) {
    if (value)
        PushValue(state, *value);
    else
        lua_pushnil(state);
}

}  // namespace client
