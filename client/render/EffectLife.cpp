/*
 * Counts the time of a life and turns it into a stage, a progress and from that a colour and a
 * scale for the node.
 */
#include "client/render/EffectLife.h"

#include "engine/object/Node.h"
#include "engine/run/Clock.h"

namespace client {

void EffectLife::BeginLife() {
    const glm::vec3 scale = GetNode().LocalScale();
    // A scale equal to mAppliedScale is left over from the curve; taking it as the start would
    // multiply the curve in again with each new life.
    if (scale != mAppliedScale) mStartScale = scale;
    mLifeTime = 0;
    mCurrentColor = StartColor;
}

EffectLife::Stage EffectLife::Advance() {
    mLifeTime += engine::Time().delta;
    if (mLifeTime < StartDelay) return Stage::Waiting;
    if (mLifeTime <= StartDelay + StartLifetime) return Stage::Living;
    // The delay runs again before each further round, since the time counts from 0.
    if (Loop) mLifeTime = 0;
    return Stage::Over;
}

float EffectLife::Progress() const {
    return StartLifetime > 0 ? (mLifeTime - StartDelay) / StartLifetime : 1;
}

void EffectLife::Apply(float progress) {
    if (UseColorOverLifetime) mCurrentColor = ColorOverLifetime.At(progress);
    if (!UseSizeOverLifetime) return;
    mAppliedScale = mStartScale * SizeOverLifetime.At(progress);
    GetNode().SetLocalScale(*mAppliedScale);
}

}  // namespace client
