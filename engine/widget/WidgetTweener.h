#pragma once

#include <string>

#include "engine/math/Curve.h"
#include "engine/object/Component.h"
#include "engine/object/Types.h"
#include "engine/widget/WidgetEventDelegate.h"

namespace engine {

/// Moves some value of its object from one end to the other while it is enabled.
class WidgetTweener : public Component {
public:
    enum class Style { Once, Loop, PingPong };
    enum class Method { Linear, EaseIn, EaseOut, EaseInOut, BounceIn, BounceOut };
    BOOST_DESCRIBE_NESTED_ENUM(Style, Once, Loop, PingPong)
    BOOST_DESCRIBE_NESTED_ENUM(Method, Linear, EaseIn, EaseOut, EaseInOut, BounceIn, BounceOut)

    WidgetTweener();

    Method method = Method::Linear;
    Style style = Style::Once;
    /// Applied to the eased factor.
    Curve animationCurve;
    bool ignoreTimeScale = true;
    float delay = 0;
    float duration = 1;
    /// Tweens of an object with the same number are meant to be played together.
    int tweenGroup = 0;
    WidgetEventDelegate::List onFinished;
    /// Gets the message `callWhenFinished`.
    Ref<Node> eventReceiver;
    std::string callWhenFinished;

    /// The progress between its ends, 0 to 1.
    float TweenFactor() const { return mFactor; }
    void SetTweenFactor(float factor);
    bool IsForward() const { return mAmountPerDelta >= 0; }
    /// Goes on from where it is.
    void Play(bool forward);
    void PlayForward() { Play(true); }
    void PlayReverse() { Play(false); }
    void Toggle() { Play(!IsForward() || mFactor <= 0); }
    /// Goes to the end at which its direction begins, without playing. The direction stays.
    void ResetToBeginning();
    /// Sets the value as it is at a factor.
    void Sample(float factor, bool isFinished);
    /// Jumps to its end and tells the handlers, as if it had played.
    void Finish();

    /// Whether it stands at the end of a forward run, or has no duration. False at the end of a backward run.
    bool IsPlayOver() const { return duration == 0 || mFactor >= 0.99f; }
    /// Faces forward and stands at its beginning, whatever it did last.
    void ResetForPlay();
    /// Plays forward from the start value.
    void ResetPlay();
    void TestPlay() { ResetPlay(); }

    /// Called after the handlers of onFinished.
    virtual void CallOnFiish() {}
    virtual void SetStartToCurrentValue() {}
    virtual void SetEndToCurrentValue() {}
    virtual void SetCurrentValueFrom() {}
    virtual void SetCurrentValueTo() {}

protected:
    void OnFrame() override;
    void OnDisable() override { mStarted = false; }
    virtual void OnUpdate(float factor, bool isFinished) = 0;

private:
    /// How much the factor changes in a second.
    float AmountPerDelta();
    float Ease(float factor) const;

    float mFactor = 0;
    float mAmountPerDelta = 1000;
    /// The duration that the amount was worked out for.
    float mDuration = 0;
    bool mStarted = false;
    double mStartTime = 0;

    BOOST_DESCRIBE_CLASS(WidgetTweener, (Component),
                         (method, style, animationCurve, ignoreTimeScale, delay, duration, tweenGroup, onFinished,
                          eventReceiver, callWhenFinished, PlayForward, PlayReverse, Toggle, ResetToBeginning,
                          ResetForPlay, ResetPlay, TestPlay),
                         (), ())
};

}  // namespace engine
