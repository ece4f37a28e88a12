#include "client/platform/Registration.h"

#include "client/lua/LuaBinder.h"
#include "client/platform/PlatformListener.h"
#include "client/platform/ScreenShotSave.h"
#include "client/platform/ScriptFunctions.h"
#include "engine/object/Types.h"
#include "engine/widget/WidgetTexture.h"

namespace client {

void RegisterPlatform(engine::Types& types) {
    types.Add<PlatformListener>("PlatformListener");
    types.Add<ScreenShotSave>("ScreenShotSave");
    types.Add<ScreenShotShare>("ScreenShotShare");
    LuaBinder::Provide(PlatformFunctions);
    LuaBinder::Provide(SDKFunction);
}

}  // namespace client
