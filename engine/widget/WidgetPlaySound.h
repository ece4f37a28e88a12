#pragma once

#include "engine/object/Component.h"
#include "engine/object/Types.h"
#include "engine/widget/WidgetEvents.h"

namespace engine {

/// Plays a sound when its object is touched, or comes and goes.
class WidgetPlaySound : public Component, public WidgetEvents {
public:
    enum class Trigger { OnClick, OnHoverOver, OnHoverOut, OnPress, OnRelease, Custom, OnEnable, OnDisable, OnSelect };
    BOOST_DESCRIBE_NESTED_ENUM(Trigger, OnClick, OnHoverOver, OnHoverOut, OnPress, OnRelease, Custom, OnEnable,
                               OnDisable, OnSelect)

    Trigger trigger = Trigger::OnClick;
    /// A row of the application's sound table.
    int SoundId = 0;

    /// Plays at once, whatever the trigger is.
    void Play() { PlaySoundById(SoundId); }
    void PlaySoundById(int soundId);

    void OnPress(bool pressed) override { Hear(pressed ? Trigger::OnPress : Trigger::OnRelease); }
    void OnClick() override { Hear(Trigger::OnClick); }
    void OnHover(bool isOver) override { Hear(isOver ? Trigger::OnHoverOver : Trigger::OnHoverOut); }
    void OnSelect(bool selected) override {
        if (selected) Hear(Trigger::OnSelect);
    }

protected:
    void OnEnable() override { Hear(Trigger::OnEnable); }
    void OnDisable() override { Hear(Trigger::OnDisable); }

private:
    void Hear(Trigger event) {
        if (event == trigger) Play();
    }

    BOOST_DESCRIBE_CLASS(WidgetPlaySound, (Component), (trigger, SoundId, Play, PlaySoundById), (), ())
};

}  // namespace engine
