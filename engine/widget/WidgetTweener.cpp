/*
 * Drives a factor between 0 and 1 over time and hands it, eased and shaped by a curve, to OnUpdate
 * of the subclass. The sign of mAmountPerDelta is the direction and its size the speed. OnFrame
 * advances the factor and Sample turns it into a value. A tween of style Once ends in Finish,
 * which disables it and tells the handlers, while the other styles run until they are disabled.
 */
#include "engine/widget/WidgetTweener.h"

#include <cmath>

#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/run/Clock.h"
#include "engine/widget/WidgetPanel.h"

namespace engine {
namespace {

constexpr float Pi = 3.14159265f;

/// Falls, and jumps up three times, each time less.
float Bounce(float value) {
    // The strength is 2.75 squared, so the fall reaches 1 at 1/2.75. At 0.5 the second jump
    // applies: 7.5625 * (0.5 - 0.5455)^2 + 0.75, about 0.766.
    constexpr float strength = 7.5625f, part = 1 / 2.75f;
    struct Jump {
        float until, middle, height;
    };
    constexpr Jump jumps[] = {{1 * part, 0, 0},
                              {2 * part, 1.5f * part, 0.75f},
                              {2.5f * part, 2.25f * part, 0.9375f},
                              {2, 2.625f * part, 0.984375f}};
    for (const Jump& jump : jumps)
        if (value < jump.until) return strength * (value - jump.middle) * (value - jump.middle) + jump.height;
    return 1;
}

}  // namespace

WidgetTweener::WidgetTweener() : animationCurve(Curve::Linear(0, 0, 1, 1)) {}

float WidgetTweener::AmountPerDelta() {
    if (duration <= 0) return std::copysign(1000.0f, mAmountPerDelta);
    // Worked out again when the duration has changed, keeping the direction: 0.25 seconds backward
    // give -4.
    if (mDuration != duration) {
        mDuration = duration;
        mAmountPerDelta = std::copysign(1 / duration, mAmountPerDelta);
    }
    return mAmountPerDelta;
}

void WidgetTweener::SetTweenFactor(float factor) {
    mFactor = Clamp01(factor);
}

void WidgetTweener::Play(bool forward) {
    mAmountPerDelta = std::copysign(AmountPerDelta(), forward ? 1.0f : -1.0f);
    SetEnabled(true);
}

void WidgetTweener::ResetToBeginning() {
    mStarted = false;
    mFactor = IsForward() ? 0 : 1;
    Sample(mFactor, false);
}

void WidgetTweener::ResetForPlay() {
    // A remembered duration of 0 makes AmountPerDelta work out the speed anew; the positive amount
    // means forward.
    mDuration = 0;
    mAmountPerDelta = 1000;
    ResetToBeginning();
}

void WidgetTweener::ResetPlay() {
    SetCurrentValueFrom();
    ResetForPlay();
    PlayForward();
}

void WidgetTweener::OnFrame() {
    const Clock& clock = Time();
    const double now = ignoreTimeScale ? clock.Real() : clock.game;
    float delta = ignoreTimeScale ? clock.unscaledDelta : clock.delta;
    if (!mStarted) {
        // The frame that draws a window for the first time is slow. It is no part of the movement.
        const Ref<WidgetPanel> panel = GetNode().GetAbove<WidgetPanel>();
        // Until the panel has been updated this repeats each frame and moves the start time along,
        // so the delay counts from the first frame after that.
        mStarted = !panel || panel->WasUpdated();
        mStartTime = now + delay;
        delta = 0;
    }
    if (now < mStartTime) return;

    mFactor += AmountPerDelta() * delta;
    if (style == Style::Once) {
        if (duration <= 0 || (IsForward() ? mFactor >= 1 : mFactor <= 0)) return Finish();
    } else if (mFactor > 1 || mFactor < 0) {
        if (style == Style::Loop) {
            // Keeps the overshoot: 1.3 goes on at 0.3, and -0.2 at 0.8.
            mFactor -= std::floor(mFactor);
        } else {
            // Reflects at the end passed: 1.2 becomes 0.8 and the direction turns. After a very
            // long frame the reflection itself may fall outside, as 3.5 becomes -1.5, hence the
            // clamp.
            mFactor = mFactor > 1 ? 2 - mFactor : -mFactor;
            mFactor = Clamp01(mFactor);
            mAmountPerDelta = -mAmountPerDelta;
        }
    }
    Sample(mFactor, false);
}

void WidgetTweener::Finish() {
    mFactor = IsForward() ? 1 : 0;
    Sample(mFactor, true);
    // Disabled before the handlers run, so that one of them may play the tween again. A handler
    // may also destroy it, which is why self is checked before members are used again.
    SetEnabled(false);
    const Ref<WidgetTweener> self = this;
    WidgetEventDelegate::Execute(onFinished);
    if (!self) return;
    CallOnFiish();
    if (eventReceiver && !callWhenFinished.empty()) eventReceiver->SendMessage(callWhenFinished);
}

void WidgetTweener::Sample(float factor, bool isFinished) {
    const float eased = Ease(Clamp01(factor));
    // The curve comes after the easing and may lead beyond 0 and 1. Without keys the eased factor
    // is used as it is.
    OnUpdate(animationCurve.Keys().empty() ? eased : animationCurve.At(eased), isFinished);
}

float WidgetTweener::Ease(float factor) const {
    switch (method) {
        case Method::Linear:
            return factor;
        case Method::EaseIn:
            return 1 - std::cos(factor * Pi / 2);
        case Method::EaseOut:
            return std::sin(factor * Pi / 2);
        case Method::EaseInOut:
            // Slow at both ends: 0.25 gives 0.25 - 1 / (2 * Pi), about 0.09, and 0.5 stays 0.5.
            return factor - std::sin(factor * 2 * Pi) / (2 * Pi);
        case Method::BounceIn:
            // The mirror image of BounceOut, with the small jumps at the beginning.
            return 1 - Bounce(1 - factor);
        case Method::BounceOut:
            return Bounce(factor);
    }
    return factor;
}

}  // namespace engine
