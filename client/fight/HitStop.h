#pragma once

#include "engine/run/Routine.h"

namespace client {

class FightAction;

/// A hit lets an object stand still for a moment, together with the effects that go with it.
class HitStop {
public:
    explicit HitStop(FightAction& action) : mAction(action) {}

    /// For so many seconds, after a delay.
    void Hold(float seconds, float delay);
    bool BSlowDown() const { return bSlowdown; }
    /// Once a frame.
    void Update();
    /// The object moves again at once.
    void End();

private:
    void SetSlowdownSpeed(float speed, bool bStart, float delay);
    static engine::Routine StartSlowDown(std::shared_ptr<FightAction> action, float speed, bool bStart, float delay);

    FightAction& mAction;
    bool bSlowdown = false;
    /// Also in the moment after that, until the animator moves again.
    bool isHeld = false;
    float slowdownTime = 0;
};

}  // namespace client
