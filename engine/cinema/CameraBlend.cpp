/*
 * Turns the seconds since a switch into the share of the next picture, by the curve of the chosen
 * style.
 */
#include "engine/cinema/CameraBlend.h"

#include "engine/math/Space.h"

namespace engine {

float CameraBlend::At(double seconds) const {
    // Also keeps a time of zero or less out of the division below.
    if (Length() == 0) return 1;
    const float t = Clamp01(static_cast<float>(seconds / time));
    const float rest = 1 - t;
    switch (style) {
        case Style::EaseInOut:
            return t * t * (3 - 2 * t);
        case Style::EaseIn:
            return t * t;
        case Style::EaseOut:
            return 1 - rest * rest;
        case Style::HardIn:
            return t * t * t;
        case Style::HardOut:
            return 1 - rest * rest * rest;
        case Style::Custom:
            // At the end the share is 1 wherever the curve ends; without keys the blend is linear.
            return t < 1 && !curve.Keys().empty() ? Clamp01(curve.At(t)) : t;
        default:
            return t;
    }
}

}  // namespace engine
