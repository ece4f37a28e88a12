/*
 * Drives its node along a path, adding speed times the frame's time to the position.
 */
#include "engine/cinema/CameraCart.h"

#include "engine/object/Node.h"
#include "engine/run/Clock.h"

namespace engine {

// An open path is over when one step further is brought back to the same position; without a path
// it is over at once.
bool CameraCart::CheckOver() const {
    return !path || (!path->IsClosed() && path->InRange(position + 1, unit) == position);
}

void CameraCart::OnFrame() {
    position += speed * Time().delta;
    Place();
}

void CameraCart::Place() {
    if (!path) return;
    position = path->InRange(position, unit);
    const CameraPath::Place place = path->At(position, unit);
    GetNode().SetPosition(place.position);
    GetNode().SetRotation(place.rotation);
}

}  // namespace engine
