#pragma once

#include <string>

#include "engine/object/Component.h"
#include "engine/object/Types.h"
#include "engine/widget/WidgetEventDelegate.h"
#include "engine/widget/WidgetEvents.h"

namespace engine {

class Widget;
class WidgetSprite;

/// Calls its list when it is clicked, and shows with colours and sprites what a touch would do. While it is not enabled
/// it looks so, and hears nothing.
class WidgetButton : public Component, public WidgetEvents {
public:
    enum class State { Normal, Hover, Pressed, Disabled };

    /// The widget that changes its colour; null: the one of the same node.
    Ref<Widget> tweenTarget;
    Color hover{1, 1, 1, 1};
    Color pressed{0.8f, 0.8f, 0.8f, 1};
    Color disabledColor{0.5f, 0.5f, 0.5f, 1};
    /// Empty: the normal sprite.
    std::string hoverSprite;
    std::string pressedSprite;
    std::string disabledSprite;
    WidgetEventDelegate::List onClick;

    const std::string& NormalSprite() const { return mNormalSprite; }
    void SetNormalSprite(const std::string& name);
    bool isEnabled() const { return Enabled(); }
    void SetIsEnabled(bool enabled);

    void OnPress(bool isPressed) override;
    void OnClick() override;
    void OnHover(bool isOver) override;
    void OnDragOut() override { Show(State::Normal); }

    static void DescribeProperties(PropertyList<WidgetButton>& list);

protected:
    void OnCreate() override;
    void OnEnable() override { Show(State::Normal); }
    void OnEdited() override { SetNormalSprite(std::string(mNormalSprite)); }

private:
    /// Finds what it changes. Scripts may set a button that has not been shown yet.
    void Init();
    void Show(State state);
    /// Adopts colours and sprites that others have set since the last Paint as the normal ones.
    void Learn();
    void Paint();

    /// Empty until it is set or learned from the sprite.
    std::string mNormalSprite;
    Color mNormalColor;
    /// The looks that the last Paint gave the widget.
    std::string mShownSprite;
    Color mShownColor;
    State mState = State::Normal;
    bool mReady = false;
    Ref<WidgetSprite> mSprite;

    BOOST_DESCRIBE_CLASS(WidgetButton, (Component),
                         (tweenTarget, hover, pressed, disabledColor, hoverSprite, pressedSprite, disabledSprite,
                          onClick),
                         (), (mNormalSprite))
};

}  // namespace engine
