/*
 * Offers Lua scripts a table through which they hand values to bound cells, for as long as an
 * object of the class exists.
 */
#pragma once

#include "client/lua/HostTable.h"
#include "client/lua/LuaBinder.h"
#include "client/ui/binding/LuaBindManager.h"

namespace client {

/// While it lives, scripts that start have EngineFunction.SetChanges {[guid] = value}.
class EngineFunction {
public:
    EngineFunction() {
        // Static, because the function given to Provide uses the table later, whenever a Lua state
        // starts.
        static const HostTable table = {
            "EngineFunction", OnError::Raise, {{"SetChanges", [](StackValue changes) {
                                                    LuaBindManager::SetChanges(
                                                        LuaDLLEx::luaGetDicIntObjList(changes.state, changes.index));
                                                }}}};
        LuaBinder::Provide(table.name, [](LuaState& state) { Register(state, table); });
    }
    ~EngineFunction() { LuaBinder::Provide("EngineFunction", nullptr); }
};

}  // namespace client
