#pragma once

#include "engine/object/Component.h"
#include "engine/run/Routine.h"

namespace engine {
class Widget;
class WidgetPanel;
}  // namespace engine

namespace client {

/// Draws the effects below a widget of the subtitles together with that widget. Checks its depth every few frames.
class TimelineEffectDepth : public engine::Component {
public:
    engine::Ref<engine::Widget> widget;

    /// Sets the render queues, once the widgets of the present frame are drawn.
    void RefleshRenderQueue() { engine::Start(this, ChangeRenderQueue()); }

protected:
    void OnFrame() override;

private:
    engine::Routine ChangeRenderQueue();

    engine::Ref<engine::WidgetPanel> panel;
    int count = 0;

    BOOST_DESCRIBE_CLASS(TimelineEffectDepth, (Component), (widget, RefleshRenderQueue), (), ())
};

}  // namespace client
