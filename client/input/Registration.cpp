/*
 * Enters the touch manager and the gyroscope in the given type registry, while the script
 * functions go to LuaBinder, independent of that registry.
 */
#include "client/input/Registration.h"

#include "client/input/Gyroscope.h"
#include "client/input/InputManagerEx.h"
#include "client/input/ScriptFunctions.h"
#include "client/lua/LuaBinder.h"
#include "engine/object/Types.h"

namespace client {

void RegisterInput(engine::Types& types) {
    types.Add<InputManagerEx>();
    types.Add<Gyroscope>();
    LuaBinder::Provide(TouchCameraFunction);
    LuaBinder::Provide(TouchFieldFunction);
    LuaBinder::Provide(TouchFunctions);
}

}  // namespace client
