/*
 * Holds a slot for each LuaFunc number, with the scripts' name and function for it. Init fills the
 * slots and Do fetches one through Find. After Forget, calls are logged and refused until Init
 * runs again.
 */
#include "client/lua/LuaCall.h"

#include "client/core/Logger.h"
#include "client/lua/TarvoLua.h"
#include "engine/base/Log.h"

namespace client {

void LuaCall::Init() {
    for (std::size_t i = 0; i < szItem.size(); ++i) {
        FunItem& item = szItem[i];
        // Numbers 79 and 89 have no entry point, so they are looked up under their digits.
        item.FuncName = NameOf(static_cast<LuaFunc>(i));
        item.Func = TarvoLua::instance().GetFunction(item.FuncName);
        if (!item.Func) engine::LogError(item.FuncName + " not found in lua");
    }
    IsInit = true;
}

void LuaCall::Forget() {
    for (FunItem& item : szItem) item.Func = {};
    IsInit = false;
}

const LuaCall::FunItem* LuaCall::Find(LuaFunc funcIdx) {
    const auto index = static_cast<std::size_t>(funcIdx);
    if (IsInit && index < szItem.size()) return &szItem[index];
    Logger::Error("------n-------:{0}", static_cast<int>(funcIdx));
    return nullptr;
}

void LuaCall::CheckArguments(LuaFunc funcIdx, std::string_view kinds) {
    const EntryPoint* point = FindEntryPoint(funcIdx);
    if (!point || !point->arguments) return;
    // Tries one alternative at a time: for "fffl iiil", the kinds "iiil" differ from the first
    // word, five characters are cut off, and the rest matches.
    for (std::string_view rest = point->arguments;; rest.remove_prefix(rest.find(' ') + 1)) {
        if (rest.substr(0, rest.find(' ')) == kinds) return;
        if (rest.find(' ') == rest.npos) break;
    }
    Logger::Error("{0} is called with ({1}), the scripts expect ({2})", NameOf(funcIdx), kinds, point->arguments);
}

}  // namespace client
