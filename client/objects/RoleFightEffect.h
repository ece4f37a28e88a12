#pragma once

#include <boost/describe/class.hpp>

#include "engine/math/Curve.h"
#include "engine/object/Component.h"

namespace client {

/// How the edges of characters flash: once when they are hit, and again and again as a warning. Stands in the scene of
/// the fight.
class RoleFightEffect : public engine::Component {
public:
    static inline engine::Ref<RoleFightEffect> instance;
    /// All warning flashes go on while it is set…
    static inline bool warningSignOnLoop = false;
    /// …and hold still while somebody is hit.
    static inline bool isPauseWarningSign = false;

    // A hit. Times are in seconds, colours go over the time of a flash.

    float totalTime = 0.5f;
    float rimPower = 0.75f;
    float colorIntensity = 1;
    engine::Gradient rimColor;

    // A warning, and the pause after it.

    float flashTime = 0;
    float flashStepTime = 0;
    float warningRimPower = 0;
    float warningColorIntensity = 1;
    engine::Gradient warningColor;

protected:
    void OnCreate() override { instance = this; }

private:
    BOOST_DESCRIBE_CLASS(RoleFightEffect, (Component),
                         (totalTime, rimPower, colorIntensity, rimColor, flashTime, flashStepTime, warningRimPower,
                          warningColorIntensity, warningColor),
                         (), ())
};

}  // namespace client
