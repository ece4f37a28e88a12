#pragma once

#include "engine/math/Curve.h"
#include "engine/object/Component.h"
#include "engine/object/Types.h"
#include "engine/widget/WidgetEventDelegate.h"
#include "engine/widget/WidgetEvents.h"

namespace engine {

class Widget;
class WidgetBasicSprite;

/// Shows a value of 0 to 1 as the length of a widget and the place of a thumb.
class WidgetProgressBar : public Component {
public:
    enum class FillDirection { LeftToRight, RightToLeft, BottomToTop, TopToBottom };
    BOOST_DESCRIBE_NESTED_ENUM(FillDirection, LeftToRight, RightToLeft, BottomToTop, TopToBottom)

    /// The bar whose change is being told.
    static inline Ref<WidgetProgressBar> current;

    WidgetProgressBar();

    float Value() const { return mValue; }
    /// Clamped; the handlers are told only of changes.
    void SetValue(float value) { Set(value, true); }
    void Set(float value, bool notify);
    const Ref<Widget>& Foreground() const { return mForeground; }
    void SetForeground(Ref<Widget> widget);
    FillDirection GetFillDirection() const { return mFillDirection; }
    void SetFillDirection(FillDirection direction);
    bool IsHorizontal() const { return mFillDirection <= FillDirection::RightToLeft; }
    bool IsInverted() const {
        return mFillDirection == FillDirection::RightToLeft || mFillDirection == FillDirection::TopToBottom;
    }
    /// Brings the widgets in line with the value.
    virtual void ForceUpdate();

    Ref<Node> thumb;
    /// Above 1, the value has only so many steps.
    int numberOfSteps = 0;
    WidgetEventDelegate::List onChange;

    /// Shifts the thumb sideways by the curve at the value, times `Offset` units.
    bool IsOpenOffset = false;
    Curve OffsetCurve;
    int Offset = 100;

    static void DescribeProperties(PropertyList<WidgetProgressBar>& list);

protected:
    void OnStart() override { ForceUpdate(); }
    void OnEdited() override { ForceUpdate(); }
    /// Tells the handlers, whether or not there is a change.
    void Tell();
    /// Tells the handlers even when the value stays the same, and twice when it changes by less than 0.01.
    void SetAndTell(float value);
    /// Lets a sprite reach as far as a bar of that value, in the direction of this one.
    void Show(WidgetBasicSprite& sprite, float value) const;
    /// Where the thumb stands at 0 and at 1, in the world.
    std::pair<glm::vec3, glm::vec3> Track() const;

    /// Clamped and rounded to the steps, unless a template or a derived class wrote it.
    float mValue = 1;

private:
    void PlaceThumb();

    Ref<Widget> mForeground;
    FillDirection mFillDirection = FillDirection::LeftToRight;

    BOOST_DESCRIBE_CLASS(WidgetProgressBar, (Component),
                         (thumb, numberOfSteps, onChange, IsOpenOffset, OffsetCurve, Offset), (mValue),
                         (mForeground, mFillDirection))
};

/// A progress bar that the player moves, by touching it anywhere.
class WidgetSlider : public WidgetProgressBar, public WidgetEvents {
public:
    void OnPress(bool pressed) override;
    void OnDrag(glm::vec2 delta) override;

protected:
    void OnStart() override;

private:
    /// Moves to the finger.
    void Follow();

    BOOST_DESCRIBE_CLASS(WidgetSlider, (WidgetProgressBar), (), (), ())
};

}  // namespace engine
