#pragma once

#include <optional>
#include <tuple>
#include <variant>
#include <vector>

#include "client/lua/HostCall.h"

namespace client {

// Tables of native functions that scripts call. An entry is the call as a script writes it, its arguments, one native
// call and the result; everything else about it is data:
//
//     static const HostTable table = {"soundfunction", OnError::Raise, {
//         // soundfunction.StopBGM(seconds)
//         {"StopBGM", [](float seconds) { SoundManager::Instance->StopBGM(seconds); }},
//         // soundfunction.SetBGM(on)
//         {"SetBGM", {.count = 1}, [](int on) { SoundManager::Instance->SetEnableBGM(on == 1); }},
//         // tag = soundfunction.PlaySound(id, [object])
//         {"PlaySound", [](HostCall& call, int id) {
//              const std::uint64_t object = call.Count() == 2 ? call.Read<std::uint64_t>(2) : 0;
//              return SoundManager::Instance->PlaySound(id, object);
//          }},
//     }};
//
// The types of the parameters say how the arguments are read (see HostCall::Read). A first parameter HostCall& takes
// none: it knows how many there are and reads what depends on that.
//
// A result is whatever PushValue takes: a vector becomes an array, an empty optional nil. A std::tuple is several
// results, an empty std::optional<std::tuple<…>> none at all.

enum class OnError {
    Raise,   ///< the script gets the error
    Swallow  ///< the script goes on without results
};

/// Special rules for calls of a host function. Every error is logged, whatever follows.
struct HostRules {
    static constexpr int AnyCount = -1;

    /// The script must pass exactly so many arguments.
    int count = AnyCount;
    /// Else what the table says.
    std::optional<OnError> onError = {};
    /// For a wrong number of arguments, where that differs; it is then logged plainly.
    std::optional<OnError> onWrongCount = {};
    /// The line of the log; {0} is the error.
    const char* log = "{0}";
    /// The result for the script when the error is swallowed.
    std::variant<std::monostate, int, const char*> answer = {};
    /// Writes a line of its own before the error is logged.
    void (*explain)(const HostCall& call) = nullptr;
};

/// For entries whose errors are none of the script's business.
inline constexpr HostRules Quiet{.onError = OnError::Swallow};

class HostFunction {
public:
    template <class Body>
    HostFunction(const char* name, Body body) : HostFunction(name, HostRules{}, body) {}
    template <class Body>
    HostFunction(const char* name, HostRules rules, Body) : name(name), rules(rules), run(&Run<Body>) {
        static_assert(std::is_empty_v<Body>, "an entry captures nothing: it is called for as long as the scripts run");
    }

    const char* name;
    HostRules rules;
    /// Leaves the results on the stack and gives their number.
    int (*run)(HostCall& call);

private:
    template <class Body>
    static int Run(HostCall& call) {
        return Call(call, &Body::operator());
    }

    template <class Body, class Result, class... Parameters>
    static int Call(HostCall& call, Result (Body::*)(HostCall&, Parameters...) const) {
        return CallWith<Result, std::decay_t<Parameters>...>(
            call, [&](auto&&... arguments) { return Body{}(call, std::forward<decltype(arguments)>(arguments)...); });
    }
    template <class Body, class Result, class... Parameters>
    static int Call(HostCall& call, Result (Body::*)(Parameters...) const) {
        return CallWith<Result, std::decay_t<Parameters>...>(call, Body{});
    }

    template <class Result, class... Arguments, class Function>
    static int CallWith(HostCall& call, const Function& function) {
        auto arguments = ReadAll<Arguments...>(call, std::index_sequence_for<Arguments...>());
        if constexpr (std::is_void_v<Result>) {
            std::apply(function, std::move(arguments));
            return 0;
        } else {
            return PushResult(call.State(), std::apply(function, std::move(arguments)));
        }
    }

    template <class... Arguments, std::size_t... Index>
    static std::tuple<Arguments...> ReadAll(HostCall& call, std::index_sequence<Index...>) {
        return std::tuple<Arguments...>{call.Read<Arguments>(Index + 1)...};
    }

    template <class T>
    static int PushResult(lua_State* state, const T& value) {
        static_assert(!std::is_same_v<T, std::size_t>, "scripts cannot count with ids: return an int, or an Id");
        PushValue(state, value);
        return 1;
    }
    static int PushResult(lua_State*, Pushed pushed) { return pushed.count; }
    template <class... T>
    static int PushResult(lua_State* state, const std::tuple<T...>& values) {
        std::apply([&](const auto&... value) { (PushResult(state, value), ...); }, values);
        return sizeof...(T);
    }
    template <class... T>
    static int PushResult(lua_State* state, const std::optional<std::tuple<T...>>& values) {
        return values ? PushResult(state, *values) : 0;
    }
};

struct HostTable {
    const char* name;
    /// For entries that do not say it themselves.
    OnError onError;
    std::vector<HostFunction> functions;
    /// A number is never read as a text, nor a text as a number: the argument counts as missing.
    bool isLiteral = false;
};

/// Makes the global table, or adds to it. The table must live as long as the state.
void Register(LuaState& state, const HostTable& table);

}  // namespace client
