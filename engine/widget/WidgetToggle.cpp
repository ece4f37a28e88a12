/*
 * Keeps an on/off state, shows it on a sprite and tells handlers about changes. Set and SetEx both
 * pass through Take, which asks the validator, stores the state and switches off the rest of the
 * group; they differ in whether the sprite may fade. Before OnStart a value is only remembered in
 * startsActive, and OnStart then applies it as a first change.
 */
#include "engine/widget/WidgetToggle.h"

#include "engine/object/Node.h"
#include "engine/widget/Widget.h"
#include "engine/widget/WidgetTweens.h"

namespace engine {
namespace {

constexpr float FadeTime = 0.15f;
/// Of a mark that was switched off without animation.
constexpr glm::vec3 OffScale{0.01f, 0.01f, 1};

/// Ends a fade that still runs.
void ShowAtOnce(Widget& mark, bool isShown) {
    // A running fade would overwrite the alpha in its next frame.
    if (const Ref<WidgetTweenAlpha> fade = mark.GetNode().Get<WidgetTweenAlpha>()) fade->SetEnabled(false);
    mark.SetAlpha(isShown ? 1 : 0);
}

}  // namespace

void WidgetToggle::OnEnable() {
    sAll.Join(*this);
}
void WidgetToggle::OnDisable() {
    sAll.Leave(*this);
}

void WidgetToggle::OnStart() {
    // The first state counts as a change, so that what it opens is open.
    mStarted = true;
    // Set ignores a state that is already there, so the opposite is stored first. The sprite then
    // shows the first state without a fade.
    mIsActive = !startsActive;
    const bool isInstant = std::exchange(instantTween, true);
    Set(startsActive);
    instantTween = isInstant;
}

void WidgetToggle::SetValue(bool value) {
    if (!mStarted)
        startsActive = value;
    else if (MayBecome(value))
        Set(value);
}

void WidgetToggle::Set(bool state, bool notify) {
    if (!Take(state)) return;
    if (activeSprite) {
        Node& sprite = activeSprite->GetNode();
        // SetEx leaves the sprite shrunk to OffScale when switching off; fading in at that scale
        // would show next to nothing.
        if (state && sprite.LocalScale() == OffScale) sprite.SetLocalScale(glm::vec3(1));
        if (instantTween || !sprite.ActiveInHierarchy())
            ShowAtOnce(*activeSprite, state);
        else
            WidgetTweenAlpha::Begin(sprite, FadeTime, state ? 1 : 0);
    }
    if (notify) Notify();
}

void WidgetToggle::SetValueEx(bool value) {
    if (!mStarted)
        startsActive = value;
    else if (MayBecome(value))
        SetEx(value);
}

void WidgetToggle::SetEx(bool state) {
    if (!Take(state)) return;
    // Jumps a running animation to its end, which also calls its finish handlers before this
    // toggle tells its own.
    if (aa && aa->Enabled()) aa->Finish();
    if (activeSprite) {
        ShowAtOnce(*activeSprite, state);
        activeSprite->GetNode().SetLocalScale(state ? glm::vec3(1) : OffScale);
    }
    Notify();
}

bool WidgetToggle::Take(bool state) {
    if (validator && !validator(state)) return false;
    if (!mStarted) {
        // Before the start both fields take the state, and false keeps the callers from fading or
        // notifying.
        mIsActive = startsActive = state;
        if (activeSprite) activeSprite->SetAlpha(state ? 1 : 0);
        return false;
    }
    if (state == mIsActive) return false;
    // The others go off first, so their handlers run while this toggle still reads as off.
    if (group != 0 && state) SwitchOthersOff();
    mIsActive = state;
    return true;
}

void WidgetToggle::SwitchOthersOff() {
    const auto switchOff = [this](WidgetToggle& toggle) {
        // Set skips MayBecome, which would refuse to switch off a group's toggle when
        // optionCanBeNone is false.
        if (&toggle != this && toggle.group == group) toggle.Set(false);
    };
    // The roster holds just the enabled toggles, as they join and leave with OnEnable and
    // OnDisable.
    sAll.ForEach(switchOff);
    // Scripts may choose a tab while its page is hidden: then the others are hidden with it.
    for (Ref<Node> node = GetNode(); node; node = node->Parent())
        if (!node->Active())
            for (const Ref<WidgetToggle>& toggle : node->GetAllBelow<WidgetToggle>(Search::All)) switchOff(*toggle);
}

void WidgetToggle::Notify() {
    // A handler that changes this same toggle is not called again from within itself. The previous
    // toggle is put back afterwards, so nested changes of different toggles each see their own.
    if (current.Get() == this) return;
    const Ref<WidgetToggle> before = std::exchange(current, Ref<WidgetToggle>(this));
    if (!onChange.empty())
        WidgetEventDelegate::Execute(onChange);
    else if (eventReceiver && !functionName.empty())
        eventReceiver->SendMessage(functionName, mIsActive ? "True" : "False");
    current = before;
}

void WidgetToggle::DescribeProperties(PropertyList<WidgetToggle>& list) {
    list.Add<&WidgetToggle::Value, &WidgetToggle::SetValue>("value");
    list.Add<&WidgetToggle::valueEx, &WidgetToggle::SetValueEx>("valueEx");
}

}  // namespace engine
