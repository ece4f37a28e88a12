/*
 * Registers the network manager with the engine's types under an explicit name.
 */
#include "client/net/NetTypes.h"

#include "client/net/NetManager.h"
#include "engine/object/Types.h"

namespace client {

void RegisterNetTypes(engine::Types& types) {
    types.Add<NetManager>("NetManager");
}

}  // namespace client
