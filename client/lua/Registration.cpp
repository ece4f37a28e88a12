/*
 * Makes LuaManager known to the engine's types and hands the EngineFunction rows to LuaBinder.
 */
#include "client/lua/Registration.h"

#include "client/lua/LuaBinder.h"
#include "client/lua/LuaManager.h"
#include "client/lua/ScriptFunctions.h"
#include "engine/object/Types.h"

namespace client {

void RegisterLua(engine::Types& types) {
    types.Add<LuaManager>();
    LuaBinder::Provide(ScriptRunning);
}

}  // namespace client
