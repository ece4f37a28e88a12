#pragma once

#include "engine/base/Signal.h"
#include "engine/object/Component.h"
#include "engine/widget/WidgetEventDelegate.h"
#include "engine/widget/WidgetEvents.h"

namespace engine {

/// Passes the touch events of its object on as signals.
class WidgetEventListener : public Component, public WidgetEvents {
public:
    /// The listener of an object, added when it is missing.
    static Ref<WidgetEventListener> Get(Node& node);

    Signal<bool> onPress;
    Signal<> onClick;
    Signal<glm::vec2> onDrag;
    Signal<> onDragOut;
    Signal<bool> onHover;
    Signal<bool> onSelect;

    void OnPress(bool pressed) override { onPress(pressed); }
    void OnClick() override { onClick(); }
    void OnDrag(glm::vec2 delta) override { onDrag(delta); }
    void OnDragOut() override { onDragOut(); }
    void OnHover(bool isOver) override { onHover(isOver); }
    void OnSelect(bool selected) override { onSelect(selected); }

private:
    BOOST_DESCRIBE_CLASS(WidgetEventListener, (Component), (), (), ())
};

/// Listens for templates: each event has a list of operations to call.
class WidgetEventTrigger : public Component, public WidgetEvents {
public:
    WidgetEventDelegate::List onPress;
    WidgetEventDelegate::List onRelease;
    WidgetEventDelegate::List onClick;
    /// Called with the movement in x and in y.
    WidgetEventDelegate::List onDrag;
    WidgetEventDelegate::List onDragOut;
    WidgetEventDelegate::List onHoverOver;
    WidgetEventDelegate::List onHoverOut;
    WidgetEventDelegate::List onSelect;
    WidgetEventDelegate::List onDeselect;

    void OnPress(bool pressed) override { WidgetEventDelegate::Execute(pressed ? onPress : onRelease); }
    void OnClick() override { WidgetEventDelegate::Execute(onClick); }
    void OnDrag(glm::vec2 delta) override;
    void OnDragOut() override { WidgetEventDelegate::Execute(onDragOut); }
    void OnHover(bool isOver) override { WidgetEventDelegate::Execute(isOver ? onHoverOver : onHoverOut); }
    void OnSelect(bool selected) override { WidgetEventDelegate::Execute(selected ? onSelect : onDeselect); }

private:
    BOOST_DESCRIBE_CLASS(WidgetEventTrigger, (Component),
                         (onPress, onRelease, onClick, onDrag, onDragOut, onHoverOver, onHoverOut, onSelect,
                          onDeselect),
                         (), ())
};

}  // namespace engine
