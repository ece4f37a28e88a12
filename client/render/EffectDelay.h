#pragma once

#include "engine/object/Component.h"

namespace client {

/// A part of an effect that shows some time after the effect began.
class EffectDelay : public engine::Component {
public:
    /// In seconds, for an effect that plays at its usual speed.
    float delayTime = 1;

    /// Hides the part and begins to wait.
    void Reset(float speed);
    /// Hides the part for good.
    void Stop();
    void DelayFunc();

private:
    BOOST_DESCRIBE_CLASS(EffectDelay, (Component), (delayTime, DelayFunc), (), ())
};

}  // namespace client
