/*
 * Writes the product of three speed factors to the engine's clock at each change through a setter:
 * 2, 0.5 and 1 give 1.
 */
#include "client/core/TimeScaleMgr.h"

#include "engine/run/Clock.h"

namespace client {

TimeScaleMgr TimeScaleMgr::Instance;

void TimeScaleMgr::SetGameScale(float value) {
    gameScale = value;
    SetTimeScale();
}

void TimeScaleMgr::SetFightScale(float value) {
    fightScale = value;
    SetTimeScale();
}

void TimeScaleMgr::SetFightTextureScale(float value) {
    fightTextureScale = value;
    SetTimeScale();
}

void TimeScaleMgr::SetTimeScale() {
    engine::Time().scale = gameScale * fightScale * fightTextureScale;
}

void TimeScaleMgr::RevertScale() {
    gameScale = 1;
    fightScale = 1;
    // Set directly, because SetTimeScale() would multiply by the fightTextureScale that is kept.
    engine::Time().scale = 1;
}

}  // namespace client
