#pragma once

#include <array>
#include <optional>
#include <string>
#include <utility>

#include "client/lua/LuaFunc.h"
#include "client/lua/LuaManager.h"

namespace client {

/// Calls the functions that every set of scripts defines, by number. LuaFunc.cpp lists the arguments of each.
class LuaCall {
public:
    /// Finds them all; what is missing is written to the engine's log. Again after the scripts have changed.
    static void Init();
    static inline bool IsInit = false;

    /// True when the function ran to its end. An error is logged; a function that the scripts lack is silent.
    template <class... Arguments>
    static bool Do(LuaFunc funcIdx, const Arguments&... arguments) {
        // Each list of arguments remembers the function that it was last compared with.
        static LuaFunc compared = LuaFunc::LuaFunc_Size;
        if (std::exchange(compared, funcIdx) != funcIdx) {
            const char kinds[] = {KindOf<typename Held<Arguments>::Type>()..., '\0'};
            CheckArguments(funcIdx, kinds);
        }
        const FunItem* item = Find(funcIdx);
        constexpr const char* line =
            sizeof...(Arguments) ? " ProtectedLuaCall FuncName={0} ex={1}" : " do FuncName={0} ex={1}";
        return item && LuaManager::Call(item->Func, {line, item->FuncName}, arguments...);
    }

    /// The script state goes. The names stay, since a call may be running.
    static void Forget();

private:
    struct FunItem {
        std::string FuncName;
        ScriptFunction Func;
    };
    static inline std::array<FunItem, static_cast<std::size_t>(LuaFunc::LuaFunc_Size)> szItem;

    /// Logs when there is no such function or Init has not run.
    static const FunItem* Find(LuaFunc funcIdx);

    /// Logs when the arguments are not those that the scripts expect.
    static void CheckArguments(LuaFunc funcIdx, std::string_view kinds);

    /// An argument that may be missing has the type of its value.
    template <class T>
    struct Held {
        using Type = T;
    };
    template <class T>
    struct Held<std::optional<T>> {
        using Type = T;
    };

    /// The letters of EntryPoint::arguments.
    template <class T>
    static constexpr char KindOf() {
        if constexpr (std::is_same_v<T, bool>)
            return 'b';
        else if constexpr (std::is_enum_v<T>)
            return 'e';
        else if constexpr (std::is_same_v<T, float>)
            return 'f';
        else if constexpr (std::is_same_v<T, double>)
            return 'd';
        else if constexpr (std::is_integral_v<T>)
            return sizeof(T) == 8 ? 'l' : std::is_signed_v<T> ? 'i' : 'u';
        else if constexpr (std::is_convertible_v<T, std::string_view>)
            return 's';
        else
            return 'o';
    }
};

}  // namespace client
