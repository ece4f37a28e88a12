/*
 * Recomputes the wind vector of the scene once a frame, which others read through WindForce: a
 * steady push along a node's forward axis plus noise, both scaled by a gust factor.
 */
#include "client/render/WindManager.h"

#include <cmath>

#include "engine/math/Curve.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/run/Clock.h"

namespace client {

void WindManager::OnFrame() {
    if (!bWind) {
        // Fades towards zero over several frames, so switching the wind off gives no jolt.
        windForce = engine::Lerp(windForce, glm::vec3(0), engine::Time().delta);
        return;
    }
    const auto seconds = static_cast<float>(engine::Time().game);
    const float gust = std::nearbyint(engine::Noise(seconds * strengthSample, 0));
    // The sine plus one runs from 0 to 2, so this part never blows backwards while windScale is
    // positive.
    const float steady = (std::sin(seconds) + 1) * windScale;
    const glm::vec3 turbulence = noiseScale * engine::Noise(seconds * windSample, 0);
    windForce = ((windDir ? *windDir : GetNode()).Forward() * steady + turbulence) * gust;
}

}  // namespace client
