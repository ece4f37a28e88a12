/*
 * Blends two views, lens included, with one factor for every field: 0.25 between fields of view of
 * 60 and 40 gives 55.
 */
#include "engine/cinema/CameraView.h"

#include "engine/math/Space.h"

namespace engine {

CameraView Mix(const CameraView& from, const CameraView& to, float factor) {
    return {Lerp(from.position, to.position, factor), Slerp(from.rotation, to.rotation, factor),
            Lerp(from.fieldOfView, to.fieldOfView, factor), Lerp(from.nearPlane, to.nearPlane, factor),
            Lerp(from.farPlane, to.farPlane, factor)};
}

}  // namespace engine
