/*
 * Keeps the amount and the maximum of a bar, makes a share of them with PartOf, and turns the
 * share back into text for the label. Each amount setter stores its number first and then sets the
 * bar from both. The free functions serve the other sliders too.
 */
#include "client/widgets/UISliderNormal.h"

#include "engine/base/Format.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetSprite.h"

namespace client {

void ShowAmount(const engine::Ref<engine::WidgetLabel>& label, float part, int maximum) {
    if (!label) return;
    // The share is a float, so the product has to be rounded to get the whole amount back: 1 of 3
    // is kept as about 0.3333 and still gives 1.
    const auto amount = engine::ToInteger(engine::RoundHalfUp(part * static_cast<float>(maximum)));
    label->SetText(engine::Format("{0}/{1}", {amount, maximum}));
}

void ShowPart(engine::WidgetSprite& sprite, float part) {
    if (sprite.GetType() == engine::WidgetSprite::Type::Filled)
        sprite.SetFillAmount(part);
    else
        sprite.SetDrawRegion({0, 0, part, 1});
}

float PartOf(int amount, int maximum) {
    if (maximum == 0) return 0;
    // Divides as double, since a float cannot hold every int exactly. A negative amount gives a
    // negative share: -1 of 100 is -0.01.
    return amount >= maximum ? 1 : static_cast<float>(static_cast<double>(amount) / maximum);
}

void UISliderNormal::SetMaxValue(int maximum) {
    const int before = std::exchange(mMaxValue, maximum);
    // Without a maximum until now, the label is written directly, from the new maximum and the
    // share that the bar still has.
    if (before <= 0) OnChangeValue();
    SetAndTell(PartOf(mCurrentValue, maximum));
}

void UISliderNormal::SetCurrentValue(int amount) {
    mCurrentValue = amount;
    SetAndTell(PartOf(amount, mMaxValue));
}

void UISliderNormal::SetTargetValue(float part) {
    mTargetValue = part;
    SetValue(part);
}

void UISliderNormal::TellTargetValue(float part) {
    SetTargetValue(part);
    Tell();
}

void UISliderNormal::OnChangeValue() {
    ShowAmount(ScheduleLabel, Value(), mMaxValue);
}

void UISliderNormal::OnChangeValueCountAndRate() {
    if (!ScheduleLabel) return;
    // The percentage comes from the bar and not from the rounded amount: 0.125 with a maximum of 4
    // gives "1/4(12.5%)".
    const auto amount = engine::ToInteger(engine::RoundHalfUp(Value() * static_cast<float>(mMaxValue)));
    ScheduleLabel->SetText(engine::Format("{0}/{1}({2:0.#}%)", {amount, mMaxValue, Value() * 100}));
}

void UISliderNormal::DescribeProperties(engine::PropertyList<UISliderNormal>& list) {
    list.Add<&UISliderNormal::MaxValue, &UISliderNormal::SetMaxValue>("MaxValue");
    list.Add<&UISliderNormal::CurrentValue, &UISliderNormal::SetCurrentValue>("CurrentValue");
    list.Add<&UISliderNormal::TargetValue, &UISliderNormal::TellTargetValue>("TargetValue");
}

}  // namespace client
