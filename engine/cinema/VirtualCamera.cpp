/*
 * Works out a camera's pose and lens on demand from its node and targets, and keeps cameras below
 * a list out of the global search.
 */
#include "engine/cinema/VirtualCamera.h"

#include "engine/cinema/CameraList.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"

namespace engine {

CameraView VirtualCamera::View() const {
    CameraView view{GetNode().Position(), GetNode().Rotation(), fieldOfView, nearPlane, farPlane};
    if (follow && body == Body::Follows) view.position = follow->Position() + offset;
    if (follow && body == Body::Rides) {
        view.position = follow->Position() + follow->Rotation() * offset;
        view.rotation = follow->Rotation();
    }
    // Measured from the position chosen above. A target at that very point gives no direction.
    if (lookAt && lookAt->Position() != view.position) view.rotation = LookRotation(lookAt->Position() - view.position);
    return view;
}

void VirtualCamera::OnEnable() {
    if (!GetNode().GetAbove<CameraList>()) ViewSource::OnEnable();
}

}  // namespace engine
