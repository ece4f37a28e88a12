#include "client/camera/Registration.h"

#include "client/camera/CameraManager.h"
#include "client/camera/CameraShake.h"
#include "engine/object/Types.h"
#include "engine/render/Camera.h"

namespace client {

void RegisterCamera(engine::Types& types) {
    types.Add<CameraManager>("CameraManager");
    types.Add<CameraShake>("CameraShake");
}

}  // namespace client
