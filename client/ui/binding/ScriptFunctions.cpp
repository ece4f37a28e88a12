/*
 * Defines the table through which Lua hands new values to LuaBindManager and asks it to log a
 * binding.
 */
#include "client/ui/binding/ScriptFunctions.h"

#include "client/lua/HostTable.h"
#include "client/ui/binding/LuaBindManager.h"

namespace client {

const HostTable BindingFunctions = {
    "EngineFunction",
    OnError::Raise,
    {
        // EngineFunction.SetChanges({[bindingId] = value, …})
        {"SetChanges", Quiet,
         [](TableValue changes) {
             // The table is read from its place on the Lua stack into a dictionary, so one call
             // can change many bindings.
             LuaBindManager::SetChanges(LuaDLLEx::luaGetDicIntObjList(changes.state, changes.index));
         }},
        // EngineFunction.LuaBindErrors(bindingId): logs what is known of it
        {"LuaBindErrors", Quiet, [](Strict<int> bindingId) { LuaBindManager::PushLogGuid(bindingId); }},
    },
    /*isLiteral=*/true};

}  // namespace client
