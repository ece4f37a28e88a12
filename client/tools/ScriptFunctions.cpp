/*
 * Lets scripts switch debug mode: the setting is stored first, then the helper is created or
 * hidden.
 */
#include "client/tools/ScriptFunctions.h"

#include "client/core/GameSetting.h"
#include "client/lua/HostTable.h"
#include "client/tools/DebugHelper.h"

namespace client {

const HostTable ToolFunctions = {
    "EngineFunction",
    OnError::Raise,
    {
        // EngineFunction.OpenDebugMode(mode): 1 shows the developers' overlay
        {"OpenDebugMode", Quiet,
         [](int mode) {
             // Only 1 turns it on; 0 and 2 both turn it off.
             GameSetting::Instance->IsEnableDebugMode = mode == 1;
             if (mode == 1)
                 DebugHelper::CreateDebugHelper();
             else
                 DebugHelper::HideDebugHelper();
         }},
    },
    /*isLiteral=*/true,
};

}  // namespace client
