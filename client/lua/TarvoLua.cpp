/*
 * Finds script functions by name and keeps the ones it found, so that a later call of the same
 * name needs no search in the script state. A hit is returned without a look at that state, which
 * is why Forget has to run when the state goes.
 */
#include "client/lua/TarvoLua.h"

#include "client/core/Logger.h"
#include "engine/object/Node.h"

namespace client {

TarvoLua& TarvoLua::instance() {
    static TarvoLua caller;
    return caller;
}

ScriptFunction TarvoLua::GetFunction(const std::string& funcName) {
    if (const auto found = funcs.find(funcName); found != funcs.end()) return found->second;
    LuaState* state = LuaManager::State();
    const ScriptFunction function = state ? state->FindFunction(funcName) : ScriptFunction();
    // Only hits are stored, so a function that a later script file defines is found at the next
    // call.
    if (function) funcs.emplace(funcName, function);
    return function;
}

void TarvoLua::LogInvalid(const std::string& funcName) {
    Logger::Error("{0} Lua Func is invalid ", funcName);
}

void TarvoLua::TellIfMissing(const std::string& funcName, const engine::Node* node) {
    // The insert stands last: a name counts as told only after a state was there and the lookup
    // failed.
    if (!funcName.empty() && LuaManager::State() && !GetFunction(funcName) && mToldMissing.insert(funcName).second)
        Logger::Error("The scripts have no function {0}{1}", funcName,
                      node ? ", which " + node->Path() + " calls" : "");
}

void TarvoLua::IncludeLua(const std::string& fileName, bool) {
    try {
        LuaState* state = LuaManager::State();
        if (!state) throw ScriptError("there is no script state");
        state->DoFile(fileName);
    } catch (...) {
        Logger::Error("IncludeLua Faild ={0}\n ex={1}", fileName, engine::CaughtText());
    }
}

}  // namespace client
