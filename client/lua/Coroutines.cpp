/*
 * Wraps lua_resume in a counter shared by both replacements. Continue moves values between the two
 * stacks and reports an outcome; Resume hands that to the script as true or false plus values,
 * while Call raises the error.
 */
#include "client/lua/Coroutines.h"

#include <initializer_list>
#include <lua.hpp>

namespace client {
namespace {

constexpr int MostInside = 1000;
constexpr int Failed = -1;

int Refuse(lua_State* state, const char* why) {
    lua_pushstring(state, why);
    return Failed;
}

/// Goes on with a coroutine, which gets the values on top. Leaves its results and gives their number, or leaves its
/// error.
int Continue(lua_State* state, lua_State* coroutine, int arguments) {
    // Upvalue 1 is the counter in Resume and in Call alike. At 999 one more coroutine may start;
    // at 1000 it is refused before any value has moved.
    int& count = *static_cast<int*>(lua_touserdata(state, lua_upvalueindex(1)));
    if (count >= MostInside) return Refuse(state, "stack overflow: coroutines run each other without end");
    // A fresh coroutine has status 0 too, but its function still lies on its stack. Status 0 with
    // an empty stack means it has finished.
    if (lua_status(coroutine) == 0 && lua_gettop(coroutine) == 0) return Refuse(state, "cannot resume dead coroutine");
    if (!lua_checkstack(coroutine, arguments)) return Refuse(state, "too many arguments to resume");
    lua_xmove(state, coroutine, arguments);
    // lua_resume returns errors as a status instead of jumping out, so the decrement below is
    // reached after a failure too.
    ++count;
    const int status = lua_resume(coroutine, arguments);
    --count;
    const bool isGood = status == 0 || status == LUA_YIELD;
    const int results = isGood ? lua_gettop(coroutine) : 1;
    // One slot more than the results, for the boolean that Resume adds.
    if (!lua_checkstack(state, results + 1)) {
        lua_settop(coroutine, 0);
        return Refuse(state, "too many results to resume");
    }
    lua_xmove(coroutine, state, results);
    return isGood ? results : Failed;
}

/// coroutine.resume(coroutine, …)
int Resume(lua_State* state) {
    lua_State* coroutine = lua_tothread(state, 1);
    luaL_argcheck(state, coroutine, 1, "coroutine expected");
    const int results = Continue(state, coroutine, lua_gettop(state) - 1);
    // An error is one value.
    const int values = results == Failed ? 1 : results;
    lua_pushboolean(state, results != Failed);
    // With two results the boolean moves to -3, below both, and three values go back.
    lua_insert(state, -1 - values);
    return 1 + values;
}

/// The function that coroutine.wrap returns.
int Call(lua_State* state) {
    const int results = Continue(state, lua_tothread(state, lua_upvalueindex(2)), lua_gettop(state));
    if (results != Failed) return results;
    // Only a text can take the position in front; an error that is a table, say, goes on
    // unchanged.
    if (lua_type(state, -1) == LUA_TSTRING) {
        luaL_where(state, 1);
        lua_insert(state, -2);
        lua_concat(state, 2);
    }
    return lua_error(state);
}

/// coroutine.wrap(function)
int Wrap(lua_State* state) {
    luaL_checktype(state, 1, LUA_TFUNCTION);
    lua_settop(state, 1);
    // The counter must be pushed before the thread: Continue expects it as upvalue 1, Call the
    // thread as upvalue 2.
    lua_pushvalue(state, lua_upvalueindex(1));
    lua_State* coroutine = lua_newthread(state);
    lua_pushvalue(state, 1);
    lua_xmove(state, coroutine, 1);
    lua_pushcclosure(state, Call, 2);
    return 1;
}

}  // namespace

void LimitCoroutines(lua_State* state, int& count) {
    lua_getglobal(state, "coroutine");
    for (const auto& [name, function] : {luaL_Reg{"resume", Resume}, {"wrap", Wrap}}) {
        lua_pushlightuserdata(state, &count);
        lua_pushcclosure(state, function, 1);
        lua_setfield(state, -2, name);
    }
    lua_pop(state, 1);
}

}  // namespace client
