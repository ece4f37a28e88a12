/*
 * Keeps a node inactive until a delayed call switches it on; both Reset and Stop cancel a call
 * that is still pending.
 */
#include "client/render/EffectDelay.h"

#include "engine/object/Node.h"
#include "engine/run/Calls.h"

namespace client {

void EffectDelay::Reset(float speed) {
    Stop();
    // A delayTime of 1 at speed 2 waits 0.5 seconds.
    engine::CallLater(this, "DelayFunc", delayTime / speed);
}

void EffectDelay::Stop() {
    GetNode().SetActive(false);
    engine::CancelCalls(this, "DelayFunc");
}

void EffectDelay::DelayFunc() {
    GetNode().SetActive(true);
}

}  // namespace client
