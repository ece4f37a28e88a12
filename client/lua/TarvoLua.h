#pragma once

#include <string>
#include <unordered_map>
#include <unordered_set>

#include "client/lua/LuaManager.h"

namespace client {

/// Calls script functions by their global names, such as "GameInit" or "UI_Main.ScrollMsgOver", and remembers what it
/// found.
class TarvoLua {
public:
    static TarvoLua& instance();

    /// Absent when the scripts don't define it. A miss is not remembered.
    ScriptFunction GetFunction(const std::string& funcName);

    /// True when the function ran to its end. Anything else is logged.
    template <class... Arguments>
    bool CallLua(const std::string& funcName, const Arguments&... arguments) {
        const ScriptFunction function = GetFunction(funcName);
        if (function) return LuaManager::Call(function, {"LuaCall FuncName={0} ex={1}", funcName}, arguments...);
        LogInvalid(funcName);
        return false;
    }

    /// For a name that a template gives: one line when the scripts don't define it, however often it is asked for, with
    /// the place of the node that first asked.
    void TellIfMissing(const std::string& funcName, const engine::Node* node = nullptr);

    /// Runs a script file. A failure is logged. The flag is there for the callers that pass it.
    void IncludeLua(const std::string& fileName, bool bForceLoad);

    /// The script state goes: nothing found in it counts any more.
    void Forget() {
        funcs.clear();
        mToldMissing.clear();
    }

private:
    static void LogInvalid(const std::string& funcName);

    std::unordered_map<std::string, ScriptFunction> funcs;
    std::unordered_set<std::string> mToldMissing;
};

}  // namespace client
