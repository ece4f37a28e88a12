/*
 * Makes the platform components known to the type registry and hands the script function tables to
 * the Lua binder; SdkObject goes in under the name "AndroidHelper", by which templates refer to
 * it.
 */
#include "client/platform/Registration.h"

#include "client/lua/LuaBinder.h"
#include "client/platform/PlatformListener.h"
#include "client/platform/ScreenShotSave.h"
#include "client/platform/ScriptFunctions.h"
#include "client/platform/SdkObject.h"
#include "engine/object/Types.h"
#include "engine/widget/WidgetTexture.h"

namespace client {

void RegisterPlatform(engine::Types& types) {
    types.Add<PlatformListener>();
    types.Add<SdkObject>("AndroidHelper");
    types.Add<ScreenShotSave>();
    types.Add<ScreenShotShare>();
    LuaBinder::Provide(PlatformFunctions);
    LuaBinder::Provide(SDKFunction);
}

}  // namespace client
