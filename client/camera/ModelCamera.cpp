/*
 * Picks the first set camera with an active node from a list, and publishes the DrawCamera when it
 * starts.
 */
#include "client/camera/ModelCamera.h"

#include "engine/object/Node.h"
#include "engine/render/Camera.h"

namespace client {

engine::Ref<engine::Camera> ModelCamera::GetCamara() const {
    for (const auto camera : caCameraList)
        if (camera && camera->GetNode().Active()) return camera;
    return nullptr;
}

void DrawCamera::OnStart() {
    Instance = this;
    mainCamera = GetNode().Get<engine::Camera>();
}

}  // namespace client
