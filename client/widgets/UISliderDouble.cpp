/*
 * Glides one layer of a two-layer bar while the other goes to the target at once. Change picks the
 * layer by direction, and OnFrame moves FromValue to ToValue at Speed. The first target after a
 * new maximum skips the glide.
 */
#include "client/widgets/UISliderDouble.h"

#include <algorithm>

#include "client/widgets/UISliderNormal.h"
#include "engine/run/Clock.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetSprite.h"

namespace client {

void UISliderDouble::SetMaxValue(int maximum) {
    if (maximum == mMaxValue) return;
    mMaxValue = maximum;
    mIsReset = 1;
    Tell();
}

void UISliderDouble::SetTargetValue(float part) {
    part = engine::Clamp01(part);
    if (std::exchange(mIsReset, 0) == 0) return Change(FromValue, part);
    // Before Tell, because the label is written from ToValue.
    Jump(part);
    Tell();
}

void UISliderDouble::Change(float from, float to) {
    if (from == to) {
        // On its way to another value, it has arrived.
        if (ToValue != to) Jump(to);
        return;
    }
    FromValue = from;
    ToValue = to;
    // From 0.8 to 0.5 the bar drops at once and the layer behind follows; from 0.5 to 0.8 the
    // layer behind leads. At a Speed of 1 either takes 0.3 seconds.
    mRise = from > to;
    if (mRise)
        RefreshFore(to);
    else
        RefreshMask(to);
}

void UISliderDouble::Jump(float part) {
    FromValue = ToValue = part;
    RefreshMask(part);
    RefreshFore(part);
}

void UISliderDouble::OnFrame() {
    if (FromValue == ToValue) return;
    const float step = engine::Time().delta * Speed;
    if (mRise) {
        // The bound makes FromValue land exactly on ToValue, and that equality ends the glide.
        FromValue = std::max(FromValue - step, ToValue);
        RefreshMask(FromValue);
    } else {
        FromValue = std::min(FromValue + step, ToValue);
        RefreshFore(FromValue);
    }
}

void UISliderDouble::RefreshMask(float part) {
    if (MaskGround) Show(*MaskGround, part);
}

void UISliderDouble::OnChangeTargetValue() {
    ShowAmount(ScheduleLabel, ToValue, mMaxValue);
}

void UISliderDouble::DescribeProperties(engine::PropertyList<UISliderDouble>& list) {
    list.Add<&UISliderDouble::MaxValue, &UISliderDouble::SetMaxValue>("MaxValue");
    list.Add<&UISliderDouble::TargetValue, &UISliderDouble::SetTargetValue>("TargetValue");
    list.Add<&UISliderDouble::IsReset, &UISliderDouble::SetIsReset>("IsReset");
}

}  // namespace client
