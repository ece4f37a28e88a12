#include "client/lists/GridMotion.h"

#include <algorithm>
#include <cmath>

namespace client {

float GridMotion::Way::Next(float place, float target) const {
    const float rest = target - place;
    if (std::abs(rest) < end) return target;
    return place + std::copysign(std::max(std::abs(rest) * share, least), rest);
}

}  // namespace client
