/*
 * Shifts the layers of a background by different shares of one movement, which gives it depth.
 * OnStart has to come first, since it stores the places that ResetPos puts back and derives the
 * vertical rate. Each operation trims the change with Fit, then moves the layers by what fitted.
 */
#include "client/lists/OnDrapMap.h"

#include <algorithm>
#include <cmath>

#include "engine/object/Node.h"

namespace client {
namespace {

/// Moves `place` by `change` times `rate` within the limits, and answers with the part of the change that fitted.
float Fit(float& place, float change, float rate, float low, float high) {
    if (rate == 0) return change;
    const float wanted = place + rate * change;
    place = std::clamp(wanted, low, std::max(low, high));
    // From 19 with a change of 4, a rate of 0.5 and a limit of 20, 21 is wanted and 20 kept, so 4
    // - 1 / 0.5 = 2 is answered.
    return wanted == place ? change : change - (wanted - place) / rate;
}

}  // namespace

void OnDrapMap::OnStart() {
    Instance = *this;
    for (DrapData& layer : drapDatas)
        if (layer.item) layer.startPos = layer.item->LocalPosition();
    targetYPercent = targetXPercent * posYPercent;
}

void OnDrapMap::OnDrapMapOperation(float changeX, float changeY) {
    if (!std::isfinite(changeX) || !std::isfinite(changeY)) return;
    changeX = Fit(curXDis, changeX, targetXPercent * posXSpeed, minXDis, maxXDis);
    changeY = Fit(curYDis, changeY, targetYPercent * posXSpeed, minYDis, maxYDis);
    for (const DrapData& layer : drapDatas) {
        if (!layer.item) continue;
        const float share = layer.percent * posXSpeed;
        layer.item->SetLocalPosition(layer.item->LocalPosition() +
                                     glm::vec3(changeX * share, changeY * share * posYPercent, 0));
    }
}

void OnDrapMap::ResetPos() {
    curXDis = curYDis = 0;
    for (const DrapData& layer : drapDatas)
        if (layer.item) layer.item->SetLocalPosition(layer.startPos);
}

}  // namespace client
