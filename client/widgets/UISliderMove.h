#pragma once

#include "engine/widget/WidgetProgressBar.h"

namespace engine {
class WidgetLabel;
}

namespace client {

/// A bar that glides to its value. The first one after a new maximum is there at once.
class UISliderMove : public engine::WidgetSlider {
public:
    float mTargetValue = -1;
    int mMaxValue = 0;
    /// Bar lengths in a second.
    float Speed = 1;
    engine::Ref<engine::WidgetLabel> ScheduleLabel;

    float TargetValue() const { return mTargetValue; }
    void SetTargetValue(float part) { mTargetValue = part; }
    int MaxValue() const { return mMaxValue; }
    void SetMaxValue(int maximum);
    int CurrentValue() const { return mCurrentValue; }
    void SetCurrentValue(int amount);
    int CurrentValueEx() const { return mCurrentValueEx; }
    /// Shows the amount without gliding.
    void SetCurrentValueEx(int amount);

    /// Writes the amount on the label. Bound to the change event of the bar.
    void OnChangeValue();

    static void DescribeProperties(engine::PropertyList<UISliderMove>& list);

protected:
    void OnCreate() override { SetValue(mTargetValue); }
    void OnFrame() override;

private:
    bool mIsReset = true;
    int mCurrentValue = -1;
    int mCurrentValueEx = -1;

    BOOST_DESCRIBE_CLASS(UISliderMove, (WidgetSlider), (mTargetValue, mMaxValue, Speed, ScheduleLabel, OnChangeValue),
                         (), ())
};

}  // namespace client
