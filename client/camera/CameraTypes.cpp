/*
 * Registers CameraManager and CameraShake in the type table under explicit names that match their
 * class names.
 */
#include "client/camera/CameraTypes.h"

#include "client/camera/CameraManager.h"
#include "client/camera/CameraShake.h"
#include "engine/object/Types.h"
#include "engine/render/Camera.h"

namespace client {

void RegisterCameraTypes(engine::Types& types) {
    types.Add<CameraManager>("CameraManager");
    types.Add<CameraShake>("CameraShake");
}

}  // namespace client
