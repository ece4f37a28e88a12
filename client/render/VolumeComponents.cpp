/*
 * Packs the fog's settings into one vector.
 */
#include "client/render/VolumeComponents.h"

namespace client {

glm::vec4 Fog::GetFogParam() const {
    const float top = fogHeightTop.value, bottom = fogHeightBottom.value;
    glm::vec4 parameters(fogStartDistance.value, fogIntensity.value, 0, 0);
    if (top != bottom) {
        // Top 10 and bottom 0 give -0.1 and 1.
        parameters.z = 1 / (bottom - top);
        parameters.w = top / (top - bottom);
    }
    return parameters;
}

}  // namespace client
