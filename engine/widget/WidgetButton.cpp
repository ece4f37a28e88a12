/*
 * Shows a button's state by tinting a widget and swapping its sprite. Events lead to Show, which
 * calls Learn before Paint: Learn must first take over what others have set, as Paint overwrites
 * it and records the new looks for the next comparison.
 */
#include "engine/widget/WidgetButton.h"

#include "engine/object/Node.h"
#include "engine/widget/WidgetSprite.h"

namespace engine {

void WidgetButton::OnCreate() {
    Init();
    if (!Enabled()) Show(State::Disabled);
}

void WidgetButton::Init() {
    if (std::exchange(mReady, true)) return;
    if (!tweenTarget) tweenTarget = GetNode().Get<Widget>();
    // The sprite is sought on the target's node, which may differ from the button's own.
    mSprite = tweenTarget ? tweenTarget->GetNode().Get<WidgetSprite>() : nullptr;
    if (mSprite && !mNormalSprite.empty()) mSprite->SetSpriteName(mNormalSprite);
}

void WidgetButton::SetNormalSprite(const std::string& name) {
    Learn();
    // Set after Learn, which could otherwise replace the new name with the one on the sprite.
    mNormalSprite = name;
    Paint();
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
    // Only queues the list; WidgetCamera runs the queue in the Render phase, before panels update.
    if (!onClick.empty()) WidgetEventDelegate::ClickList.push_back(WidgetEventDelegate::Take(onClick));
}

void WidgetButton::Show(State state) {
    if (state == mState) return;
    Learn();
    mState = state;
    Paint();
}

void WidgetButton::Learn() {
    Init();
    if (tweenTarget) {
        const Color& color = tweenTarget->GetColor();
        // Each channel is compared alone, so a fade of alpha from outside does not make the
        // pressed tint part of the normal colour.
        for (float Color::*part : {&Color::r, &Color::g, &Color::b, &Color::a})
            if (color.*part != mShownColor.*part) mNormalColor.*part = color.*part;
    }
    if (mSprite && mSprite->SpriteName() != mShownSprite) mNormalSprite = mSprite->SpriteName();
}

void WidgetButton::Paint() {
    // Both arrays follow the order of State, which indexes them.
    const Color tints[] = {{}, hover, pressed, disabledColor};
    const std::string* const sprites[] = {&mNormalSprite, &hoverSprite, &pressedSprite, &disabledSprite};
    const auto index = static_cast<std::size_t>(mState);
    mShownColor = mNormalColor * tints[index];
    mShownSprite = sprites[index]->empty() ? mNormalSprite : *sprites[index];
    if (tweenTarget) tweenTarget->SetColor(mShownColor);
    if (mSprite) mSprite->SetSpriteName(mShownSprite);
}

void WidgetButton::DescribeProperties(PropertyList<WidgetButton>& list) {
    list.Add<&WidgetButton::NormalSprite, &WidgetButton::SetNormalSprite>("normalSprite");
    list.Add<&WidgetButton::isEnabled, &WidgetButton::SetIsEnabled>("isEnabled");
}

}  // namespace engine
