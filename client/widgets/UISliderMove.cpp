/*
 * Turns an amount and a maximum into a share of the bar, and lets the bar run towards that share
 * frame by frame. SetMaxValue arms mIsReset, so that the next SetCurrentValue sets the bar itself;
 * the ones after it only move mTargetValue, and OnFrame covers the way.
 */
#include "client/widgets/UISliderMove.h"

#include <algorithm>

#include "client/widgets/UISliderNormal.h"
#include "engine/run/Clock.h"
#include "engine/widget/WidgetLabel.h"

namespace client {

void UISliderMove::SetMaxValue(int maximum) {
    mMaxValue = maximum;
    mTargetValue = PartOf(mCurrentValue, maximum);
    mIsReset = true;
    SetAndTell(mTargetValue);
}

void UISliderMove::SetCurrentValue(int amount) {
    mCurrentValue = amount;
    mTargetValue = PartOf(amount, mMaxValue);
    if (std::exchange(mIsReset, false)) SetValue(mTargetValue);
}

void UISliderMove::SetCurrentValueEx(int amount) {
    mCurrentValueEx = amount;
    mTargetValue = PartOf(amount, mMaxValue);
    SetValue(mTargetValue);
}

void UISliderMove::OnFrame() {
    // The target can lie outside 0 to 1, as the initial -1 does, so it is limited before the way
    // is measured. With Speed 1 and frames of 0.1 seconds, a bar at 0.2 reaches 0.5 over 0.3 and
    // 0.4.
    const float way = engine::Clamp01(mTargetValue) - Value(), step = engine::Time().delta * Speed;
    if (way != 0) SetValue(Value() + std::clamp(way, -step, step));
}

void UISliderMove::OnChangeValue() {
    // Reads the bar and not mCurrentValue, so the number counts along while the bar glides.
    ShowAmount(ScheduleLabel, Value(), mMaxValue);
}

void UISliderMove::DescribeProperties(engine::PropertyList<UISliderMove>& list) {
    list.Add<&UISliderMove::TargetValue, &UISliderMove::SetTargetValue>("TargetValue");
    list.Add<&UISliderMove::MaxValue, &UISliderMove::SetMaxValue>("MaxValue");
    list.Add<&UISliderMove::CurrentValue, &UISliderMove::SetCurrentValue>("CurrentValue");
    list.Add<&UISliderMove::CurrentValueEx, &UISliderMove::SetCurrentValueEx>("CurrentValueEx");
}

}  // namespace client
