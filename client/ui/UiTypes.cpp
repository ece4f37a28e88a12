/*
 * Enters the binding components in the engine's type registry under fixed names, with LuaBindData
 * ahead of LuaBindCell and LuaBindIndex, which derive from it.
 */
#include "client/ui/UiTypes.h"

#include "client/ui/binding/LuaBindIndex.h"
#include "client/ui/binding/LuaBindInit.h"
#include "client/ui/binding/LuaBindRoot.h"
#include "engine/object/Types.h"

namespace client {

void RegisterUiTypes(engine::Types& types) {
    types.Add<LuaBindData>("LuaBindData");
    types.Add<LuaBindCell>("LuaBindCell");
    types.Add<LuaBindIndex>("LuaBindIndex");
    types.Add<LuaBindRoot>("LuaBindRoot");
    types.Add<LuaBindInit>("LuaBindInit");
}

}  // namespace client
