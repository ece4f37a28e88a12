/*
 * Adds the tool classes to the type registry and hands ToolFunctions to the Lua binder. Console
 * gets an explicit name of two parts, which TakeType can find by joining a path's first two names.
 */
#include "client/tools/Registration.h"

#include "client/lua/LuaBinder.h"
#include "client/tools/Console.h"
#include "client/tools/DebugHelper.h"
#include "client/tools/GmDeBug.h"
#include "client/tools/Gmlogic.h"
#include "client/tools/ScriptFunctions.h"
#include "engine/object/Types.h"
#include "engine/widget/WidgetGrid.h"
#include "engine/widget/WidgetInput.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetProgressBar.h"

namespace client {

void RegisterTools(engine::Types& types) {
    types.Add<Console>("Halvik.Console");
    types.Add<DebugHelper>();
    types.Add<GmDeBug>();
    types.Add<Gmlogic>();
    LuaBinder::Provide(ToolFunctions);
}

}  // namespace client
