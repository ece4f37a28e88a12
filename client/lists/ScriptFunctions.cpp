#include "client/lists/ScriptFunctions.h"

#include "client/lists/OnDrapMap.h"
#include "client/lua/HostTable.h"

namespace client {

const HostTable MainScreenFunctions = {
    "CameraFunction",
    OnError::Raise,
    {
        // CameraFunction.ResetMainUIPos(): the background stands as at the start
        {"ResetMainUIPos",
         [] {
             if (OnDrapMap::Instance) OnDrapMap::Instance->ResetPos();
         }},
    },
};

}  // namespace client
