/*
 * Carries calls from scripts to native functions and turns C++ exceptions into script errors.
 * Register gives each function a closure with its Entry; Enter passes that to Run, which runs the
 * body and leaves failures to Fail. Fail either leaves a substitute answer or returns Raised, and
 * only then, with Run's objects destroyed, does Enter jump out through lua_error.
 */
#include "client/lua/HostTable.h"

#include "client/core/Logger.h"

namespace client {
namespace {

/// Marks a failed call; the error lies on the stack.
constexpr int Raised = -1;

void PushAnswer(lua_State* state, const decltype(HostRules::answer)& answer) {
    std::visit(
        [state](auto value) {
            // Without an answer nothing is pushed, so the script gets no result at all rather than
            // nil.
            if constexpr (!std::is_same_v<decltype(value), std::monostate>) PushValue(state, value);
        },
        answer);
}

/// Inside a catch block: logs, and does what the rules say.
int Fail(const HostCall& call, const HostRules& rules, const char* log, OnError onError) {
    lua_State* state = call.State();
    const std::string error = CaughtText(state);
    // Drops whatever the failed body had pushed. `explain` then finds the arguments at their
    // positions, and the subtraction below counts just the answer: 0 or 1.
    lua_settop(state, call.Count());
    if (rules.explain) rules.explain(call);
    Logger::Error(log, error);

    if (onError == OnError::Swallow) {
        PushAnswer(state, rules.answer);
        return lua_gettop(state) - call.Count();
    }
    luaL_where(state, 1);
    PushValue(state, error);
    lua_concat(state, 2);
    return Raised;
}

/// The record that the interpreter keeps beside each function.
struct Entry {
    LuaState& owner;
    const HostTable& table;
    const HostFunction& function;
};

int Run(lua_State* state, const Entry& entry) {
    const auto& [owner, table, function] = entry;
    const LuaState::Entered entered(owner, state);
    const HostRules& rules = function.rules;
    HostCall call(owner, state, function.name, table.isLiteral);
    OnError onError = rules.onError.value_or(table.onError);
    const char* log = rules.log;
    try {
        if (rules.count != HostRules::AnyCount && rules.count != call.Count()) {
            if (rules.onWrongCount) {
                // Must be set before the throw, since the catch block passes both variables on to
                // Fail.
                onError = *rules.onWrongCount;
                log = "{0}";
            }
            throw ScriptError("'" + std::string(function.name) + "' takes " + std::to_string(rules.count) +
                              " arguments, got " + std::to_string(call.Count()));
        }
        return function.run(call);
    } catch (...) {
        return Fail(call, rules, log, onError);
    }
}

/// The function that the interpreter calls. A script error jumps out of here, so no object with a destructor may stand
/// in this frame.
int Enter(lua_State* state) {
    const int results = Run(state, *static_cast<const Entry*>(lua_touserdata(state, lua_upvalueindex(1))));
    return results == Raised ? lua_error(state) : results;
}

}  // namespace

void HostCall::Refuse(int position, const char* expected) const {
    // Past the last argument a slot may hold something pushed during the call, so its type is not
    // asked for.
    throw ScriptError("bad argument #" + std::to_string(position) + " to '" + mFunction + "' (" + expected +
                      " expected, got " + (position > mCount ? "no value" : luaL_typename(mState, position)) + ")");
}

void Register(LuaState& owner, const HostTable& table) {
    lua_State* state = owner.Current();
    const StackGuard guard(state);
    lua_getglobal(state, table.name);
    // Several HostTables may share a name: a later one adds its functions to the existing table
    // and replaces those of the same name.
    if (!lua_istable(state, -1)) {
        lua_createtable(state, 0, static_cast<int>(table.functions.size()));
        lua_pushvalue(state, -1);
        lua_setglobal(state, table.name);
    }
    for (const HostFunction& function : table.functions) {
        // The closure's upvalue keeps this block alive. Entry holds only references, so the
        // collector can free it without a destructor, but `table.functions` must not change
        // afterwards.
        new (lua_newuserdata(state, sizeof(Entry))) Entry{owner, table, function};
        lua_pushcclosure(state, Enter, 1);
        lua_setfield(state, -2, function.name);
    }
}

}  // namespace client
