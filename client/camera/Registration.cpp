/*
 * Adds the camera components to the type table and gives the script functions for cameras to the
 * Lua binder.
 */
#include "client/camera/Registration.h"

#include "client/camera/CameraManager.h"
#include "client/camera/CameraPanel.h"
#include "client/camera/CameraShake.h"
#include "client/camera/ModelCamera.h"
#include "client/camera/ScriptFunctions.h"
#include "client/lua/LuaBinder.h"
#include "engine/cinema/CameraBrain.h"
#include "engine/object/Types.h"
#include "engine/render/Camera.h"

namespace client {

void RegisterCamera(engine::Types& types) {
    types.Add<CameraManager>();
    types.Add<CameraShake>();
    types.Add<CameraPanel>();
    types.Add<ModelCamera>();
    types.Add<DrawCamera>();
    // CameraFunction is a global table, so the binder gets the same object other code can refer
    // to.
    LuaBinder::Provide(CameraFunction);
}

}  // namespace client
