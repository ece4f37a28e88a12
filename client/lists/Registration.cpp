#include "client/lists/Registration.h"

#include "client/lists/OnDrapMap.h"
#include "client/lists/ScriptFunctions.h"
#include "client/lua/HostTable.h"
#include "client/lua/LuaBinder.h"
#include "engine/object/Node.h"

namespace client {

void RegisterLists(engine::Types& types) {
    types.Add<DrapData>("DrapData");
    types.Add<OnDrapMap>("OnDrapMap");
    LuaBinder::Provide(MainScreenFunctions);
}

}  // namespace client
