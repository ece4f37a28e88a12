#include "client/platform/Registration.h"

#include "client/lua/LuaBinder.h"
#include "client/platform/PlatformListener.h"
#include "client/platform/ScriptFunctions.h"
#include "engine/object/Types.h"

namespace client {

void RegisterPlatform(engine::Types& types) {
    types.Add<PlatformListener>("PlatformListener");
    LuaBinder::Provide(PlatformFunctions);
}

}  // namespace client
