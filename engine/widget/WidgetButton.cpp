#include "engine/widget/WidgetButton.h"

#include "engine/object/Node.h"
#include "engine/widget/WidgetSprite.h"

namespace engine {

void WidgetButton::OnCreate() {
    if (!tweenTarget) tweenTarget = GetNode().Get<Widget>();
    mSprite = tweenTarget ? tweenTarget->GetNode().Get<WidgetSprite>() : nullptr;
    if (mSprite && !mNormalSprite.empty()) mSprite->SetSpriteName(mNormalSprite);
    if (!Enabled()) Show(State::Disabled);
}

void WidgetButton::SetNormalSprite(const std::string& name) {
    mNormalSprite = name;
    if (mSprite && mState == State::Normal) mSprite->SetSpriteName(name);
}

void WidgetButton::SetIsEnabled(bool enabled) {
    SetEnabled(enabled);
    Show(enabled ? State::Normal : State::Disabled);
}

void WidgetButton::OnPress(bool isPressed) {
    Show(isPressed ? State::Pressed : State::Normal);
}
void WidgetButton::OnHover(bool isOver) {
    Show(isOver ? State::Hover : State::Normal);
}

void WidgetButton::OnClick() {
    if (!onClick.empty()) WidgetEventDelegate::ClickList.push_back(onClick);
}

void WidgetButton::Show(State state) {
    if (state == mState) return;
    // Others may have changed the widget while it looked normal.
    if (mState == State::Normal) {
        if (tweenTarget) mNormalColor = tweenTarget->GetColor();
        if (mSprite) mNormalSprite = mSprite->SpriteName();
    }
    mState = state;
    const Color tints[] = {{}, hover, pressed, disabledColor};
    const std::string* const sprites[] = {&mNormalSprite, &hoverSprite, &pressedSprite, &disabledSprite};
    const auto index = static_cast<std::size_t>(state);
    if (tweenTarget) tweenTarget->SetColor(mNormalColor * tints[index]);
    if (mSprite) mSprite->SetSpriteName(sprites[index]->empty() ? mNormalSprite : *sprites[index]);
}

void WidgetButton::DescribeProperties(PropertyList<WidgetButton>& list) {
    list.Add<&WidgetButton::NormalSprite, &WidgetButton::SetNormalSprite>("normalSprite");
    list.Add<&WidgetButton::isEnabled, &WidgetButton::SetIsEnabled>("isEnabled");
}

}  // namespace engine
