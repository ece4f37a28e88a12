#include "client/field/ScriptFunctions.h"

#include "client/field/VirCamManager.h"
#include "client/lua/HostTable.h"

namespace client {

const HostTable FightCameraFunction = {"CameraFunction",
                                       OnError::Raise,
                                       {
                                           // CameraFunction.CloseLastHit(): the view of the last hit ends
                                           {"CloseLastHit",
                                            [] {
                                                if (VirCamManager::Instance) VirCamManager::Instance->CloseLastHit();
                                            }},
                                       }};

}  // namespace client
