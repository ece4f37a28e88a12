#pragma once

#include "engine/widget/WidgetProgressBar.h"

namespace engine {
class WidgetLabel;
class WidgetSprite;
}  // namespace engine

namespace client {

/// Writes "30/100" on a label for a bar of 0.3. The label may be null.
void ShowAmount(const engine::Ref<engine::WidgetLabel>& label, float part, int maximum);
/// Lets a sprite reach so far from the left, or be filled so far.
void ShowPart(engine::WidgetSprite& sprite, float part);
/// How full a bar is: never more than full, and empty without a maximum.
float PartOf(int amount, int maximum);

/// A bar that knows its amounts and writes them on a label.
class UISliderNormal : public engine::WidgetSlider {
public:
    engine::Ref<engine::WidgetLabel> ScheduleLabel;

    int MaxValue() const { return mMaxValue; }
    void SetMaxValue(int maximum);
    int CurrentValue() const { return mCurrentValue; }
    void SetCurrentValue(int amount);

    /// Sets the bar, from 0 to 1. Its handlers hear of changes only.
    void SetTargetValue(float part);
    float TargetValue() const { return mTargetValue; }
    /// Tells the handlers once more in any case.
    void TellTargetValue(float part);

    // Write the amount on the label. Bound to the change event of the bar.

    void OnChangeValue();
    /// "1/3(33.3%)"
    void OnChangeValueCountAndRate();

    static void DescribeProperties(engine::PropertyList<UISliderNormal>& list);

private:
    int mMaxValue = 0;
    int mCurrentValue = 0;
    float mTargetValue = 0;

    BOOST_DESCRIBE_CLASS(UISliderNormal, (WidgetSlider), (ScheduleLabel, OnChangeValue, OnChangeValueCountAndRate), (),
                         ())
};

}  // namespace client
