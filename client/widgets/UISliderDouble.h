#pragma once

#include "engine/widget/WidgetProgressBar.h"

namespace engine {
class WidgetLabel;
class WidgetSprite;
}  // namespace engine

namespace client {

/// A bar of two layers, which show a change: a loss leaves the one behind for a while, a gain lets it go ahead.
class UISliderDouble : public engine::WidgetSlider {
public:
    /// The layer behind.
    engine::Ref<engine::WidgetSprite> MaskGround;
    /// Bar lengths in a second.
    float Speed = 1;
    engine::Ref<engine::WidgetLabel> ScheduleLabel;

    int MaxValue() const { return mMaxValue; }
    /// After a change of the maximum the next target jumps.
    void SetMaxValue(int maximum);
    int IsReset() const { return mIsReset; }
    void SetIsReset(int isReset) { mIsReset = isReset; }
    float TargetValue() const { return ToValue; }
    void SetTargetValue(float part);
    void Change(float from, float to);

    // Write the amount that the bar moves to, and the maximum. Bound to the change event of the bar.

    void OnChangeTargetValue();
    void OnChangeTargetFixValue() { OnChangeTargetValue(); }

    static void DescribeProperties(engine::PropertyList<UISliderDouble>& list);

protected:
    void OnCreate() override { FromValue = ToValue = Value(); }
    void OnFrame() override;

private:
    void RefreshMask(float part);
    void RefreshFore(float part) { SetValue(part); }
    /// Moves both layers at once.
    void Jump(float part);

    float FromValue = 1;
    float ToValue = 1;
    /// Set after a loss: the layer behind glides down. Otherwise the bar glides up.
    bool mRise = false;
    int mMaxValue = 0;
    int mIsReset = 1;

    BOOST_DESCRIBE_CLASS(UISliderDouble, (WidgetSlider),
                         (MaskGround, Speed, ScheduleLabel, OnChangeTargetValue, OnChangeTargetFixValue), (), ())
};

}  // namespace client
