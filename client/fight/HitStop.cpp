/*
 * Sets an object and its effects to speed 0 and later back to 1, through one delayed routine and a
 * countdown that End can cut short.
 */
#include "client/fight/HitStop.h"

#include <utility>

#include "client/fight/FightAction.h"
#include "client/objects/ObjBaseEx.h"
#include "engine/run/Clock.h"

namespace client {

void HitStop::Hold(float seconds, float delay) {
    slowdownTime = seconds;
    SetSlowdownSpeed(0, true, delay);
}

void HitStop::SetSlowdownSpeed(float speed, bool bStart, float delay) {
    mAction.Order(FightAction::Until::AnyReset, StartSlowDown(mAction.shared_from_this(), speed, bStart, delay));
}

engine::Routine HitStop::StartSlowDown(std::shared_ptr<FightAction> action, float speed, bool bStart, float delay) {
    co_await engine::Seconds(delay);
    action->hitStop.bSlowdown = bStart;
    action->Wake();
    if (!action->Player()) co_return;
    action->hitStop.isHeld = bStart;
    if (!action->Player()->IsFreeze()) action->Player()->SpeedAniSpeed(speed);
    action->effects.SetSlowdownSpeed(speed);
}

void HitStop::Update() {
    // Hold(0.2, 0.1) starts the countdown after 0.1 seconds; it runs out near 0.3, and the speed
    // returns near 0.4.
    if (!bSlowdown || (slowdownTime -= engine::Time().delta) > 0) return;
    bSlowdown = false;
    SetSlowdownSpeed(1, false, 0.1f);
}

void HitStop::End() {
    bSlowdown = false;
    ObjBaseEx* player = mAction.Player();
    // isHeld outlasts bSlowdown by the 0.1 seconds of the release, so a call in that gap still
    // restores the speed.
    if (std::exchange(isHeld, false) && player && !player->IsFreeze()) player->SpeedAniSpeed(1);
}

}  // namespace client
