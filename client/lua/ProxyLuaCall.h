#pragma once

#include "client/lua/TarvoLua.h"

namespace client {

/// Belongs to one place that calls one script function again and again: it looks the function up once, by the name of
/// the first call that finds one. Until then every call looks again and quietly gives false.
class ProxyLuaCall {
public:
    /// Off: every call goes through TarvoLua.
    static inline bool IsCacheFunc = true;

    /// True when the function ran to its end.
    template <class... Arguments>
    bool Call(const std::string& funcName, const Arguments&... arguments) {
        if (!IsCacheFunc) return TarvoLua::instance().CallLua(funcName, arguments...);
        if (!Func) Func = TarvoLua::instance().GetFunction(funcName);
        return Func && LuaManager::Call(Func, {" ProtectedLuaCall FuncName={0} ex={1}", funcName}, arguments...);
    }
    /// For a name that the template of `node` gives: one log line when the scripts have no such function.
    template <class... Arguments>
    void CallOrTell(const engine::Node* node, const std::string& funcName, const Arguments&... arguments) {
        if (!Call(funcName, arguments...)) TarvoLua::instance().TellIfMissing(funcName, node);
    }

private:
    ScriptFunction Func;
};

}  // namespace client
