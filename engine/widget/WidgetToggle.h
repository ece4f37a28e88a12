#pragma once

#include <functional>
#include <string>

#include "engine/object/Component.h"
#include "engine/object/Roster.h"
#include "engine/object/Types.h"
#include "engine/widget/WidgetEventDelegate.h"
#include "engine/widget/WidgetEvents.h"

namespace engine {

class Widget;
class WidgetTweener;

/// Is on or off. Of those in one group at most one is on.
class WidgetToggle : public Component, public WidgetEvents {
public:
    /// The toggle whose change is being told.
    static inline Ref<WidgetToggle> current;

    /// 0 for none.
    int group = 0;
    /// Seen while the toggle is on.
    Ref<Widget> activeSprite;
    bool startsActive = false;
    /// Whether the last one of a group may be switched off.
    bool optionCanBeNone = false;
    /// The sprite appears and disappears at once instead of fading.
    bool instantTween = false;
    WidgetEventDelegate::List onChange;
    /// Gets the message `functionName` with the state while `onChange` is empty.
    Ref<Node> eventReceiver;
    std::string functionName;
    /// Returns false to refuse a state.
    std::function<bool(bool)> validator;
    /// An animation that shows the change.
    Ref<WidgetTweener> aa;

    bool Value() const { return mStarted ? mIsActive : startsActive; }
    void SetValue(bool value);
    bool IsStarted() const { return mStarted; }
    /// Fades the sprite, unless `instantTween` is set; the handlers are told on request.
    void Set(bool state, bool notify = true);

    /// The value again; setting it this way shows it without animation.
    bool valueEx() const { return Value(); }
    void SetValueEx(bool value);
    void SetEx(bool state);

    void OnClick() override { SetValue(!Value()); }

    static void DescribeProperties(PropertyList<WidgetToggle>& list);

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnStart() override;

private:
    bool MayBecome(bool state) const { return group == 0 || state || optionCanBeNone; }
    /// Stores the state and switches the others of the group off; true when there is a change to show.
    bool Take(bool state);
    void SwitchOthersOff();
    void Notify();

    friend class Roster<WidgetToggle>;

    static inline Roster<WidgetToggle> sAll;
    int mRosterPlace = -1;
    bool mIsActive = true;
    bool mStarted = false;

    BOOST_DESCRIBE_CLASS(WidgetToggle, (Component),
                         (group, activeSprite, startsActive, optionCanBeNone, instantTween, onChange, eventReceiver,
                          functionName, aa),
                         (), ())
};

}  // namespace engine
