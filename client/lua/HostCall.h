#pragma once

#include "client/lua/LuaState.h"
#include "engine/base/Numbers.h"

namespace client {

template <class T>
concept Number = std::is_arithmetic_v<T>;

/// As a parameter of a host function: refuses whatever is not of that kind.
template <class T>
struct Strict {
    T value;
    operator const T&() const { return value; }
};

/// As a parameter: whatever stands there, to be read by other means.
struct StackValue {
    lua_State* state;
    int index;
};

/// As a parameter: a table, which must be there, to be read by other means.
struct TableValue : StackValue {};

/// As a result: an id, see PushId.
struct Id {
    std::uint64_t value;
};
inline void PushValue(lua_State* state, Id id) {
    PushId(state, id.value);
}

/// As a result: values that the function has pushed itself.
struct Pushed {
    int count;
};

/// A call from a script with its arguments.
class HostCall {
public:
    /// See HostTable::isLiteral.
    HostCall(LuaState& owner, lua_State* state, const char* function, bool isLiteral)
        : mOwner(owner), mState(state), mFunction(function), mCount(lua_gettop(state)), mIsLiteral(isLiteral) {}

    LuaState& Owner() const { return mOwner; }
    lua_State* State() const { return mState; }
    int Count() const { return mCount; }

    /// The argument at a position, counted from 1. T says how it is read:
    ///
    ///     int, unsigned, double …       a number, cut to a whole one; 0 when there is none
    ///     std::uint64_t                 an id or a number; 0 when there is none
    ///     bool                          false for nil and false, else true
    ///     std::string                   a text or a number; empty when there is none
    ///     std::optional<std::string>    the same, but no value when there is none
    ///     std::vector<T>                the values of that kind in a table, which must be there
    ///     std::shared_ptr<T>            a native object of exactly that type, which must be there
    ///     Strict<T>                     a value of just that kind, which must be there
    ///     StackValue, TableValue        anything; any table
    template <class T>
    T Read(int position) const {
        return Read(position, static_cast<T*>(nullptr));
    }

    /// As a result: the last argument, unchanged.
    Pushed LastArgument() const { return {mCount > 0 ? 1 : 0}; }

    /// Throws "bad argument #2 to 'ShowUI' (number expected, got string)".
    [[noreturn]] void Refuse(int position, const char* expected) const;

private:
    // The second parameter only names the type.
    bool Read(int position, bool*) const { return lua_toboolean(mState, position); }
    std::uint64_t Read(int position, std::uint64_t*) const { return ToId(mState, position); }
    std::string Read(int position, std::string*) const {
        return Read<std::optional<std::string>>(position).value_or("");
    }
    std::optional<std::string> Read(int position, std::optional<std::string>*) const {
        return IsTakenAs(LUA_TSTRING, position) ? ToText(mState, position) : std::nullopt;
    }
    StackValue Read(int position, StackValue*) const { return {mState, position}; }
    TableValue Read(int position, TableValue*) const {
        if (!lua_istable(mState, position)) Refuse(position, "table");
        return {{mState, position}};
    }

    template <Number T>
    T Read(int position, T*) const {
        const double number = IsTakenAs(LUA_TNUMBER, position) ? lua_tonumber(mState, position) : 0;
        if constexpr (std::is_integral_v<T>)
            return static_cast<T>(engine::ToInteger(number));
        else
            return static_cast<T>(number);
    }

    template <class T>
    std::vector<T> Read(int position, std::vector<T>*) const {
        return ToList<T>(mState, Read<TableValue>(position).index);
    }

    template <class T>
    std::shared_ptr<T> Read(int position, std::shared_ptr<T>*) const {
        auto object = ToObject<T>(mState, position);
        if (!object) Refuse(position, "native object");
        return object;
    }

    template <class T>
    Strict<T> Read(int position, Strict<T>*) const {
        constexpr bool number = Number<T>;
        if (lua_type(mState, position) != (number ? LUA_TNUMBER : LUA_TSTRING))
            Refuse(position, number ? "number" : "string");
        return {Read<T>(position)};
    }

    bool IsTakenAs(int type, int position) const { return !mIsLiteral || lua_type(mState, position) == type; }

    LuaState& mOwner;
    lua_State* mState;
    const char* mFunction;
    int mCount;
    bool mIsLiteral;
};

}  // namespace client
