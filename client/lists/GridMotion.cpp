#include "client/lists/GridMotion.h"

#include <algorithm>
#include <cmath>

namespace client {

float GridMotion::Way::Next(float place, float target) const {
    const float rest = target - place;
    if (std::abs(rest) < end) return target;
    const float next = place + std::copysign(std::max(std::abs(rest) * share, least), rest);
    // Far from 0, floats are too coarse for a small step.
    return next == place ? target : next;
}

}  // namespace client
