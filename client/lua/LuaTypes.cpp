/*
 * Registers LuaManager with the engine's types under an explicit text name.
 */
#include "client/lua/LuaTypes.h"

#include "client/lua/LuaManager.h"
#include "engine/object/Types.h"

namespace client {

void RegisterLuaTypes(engine::Types& types) {
    types.Add<LuaManager>("LuaManager");
}

}  // namespace client
