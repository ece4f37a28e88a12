/*
 * Adds the network manager to the engine's types and gives the network functions to the script
 * binder.
 */
#include "client/net/Registration.h"

#include "client/lua/LuaBinder.h"
#include "client/net/NetManager.h"
#include "client/net/ScriptFunctions.h"
#include "engine/object/Types.h"

namespace client {

void RegisterNet(engine::Types& types) {
    types.Add<NetManager>();
    LuaBinder::Provide(NetFunctions);
}

}  // namespace client
