#pragma once

#include <glm/vec3.hpp>

#include "engine/object/Component.h"
#include "engine/object/Types.h"
#include "engine/widget/WidgetEvents.h"

namespace engine {

/// Can be dragged out of its place and dropped on something. Derived classes decide what a drop does; this one puts the
/// item back.
class WidgetDragDropItem : public Component, public WidgetEvents {
public:
    void OnPress(bool pressed) override;
    void OnDrag(glm::vec2 delta) override;

protected:
    /// Its colliders let touches through from here on, so that they find what is below it.
    virtual void OnDragDropStart();
    /// In UI units.
    virtual void OnDragDropMove(glm::vec2 delta);
    /// `surface` is what is under the finger, if anything.
    virtual void OnDragDropRelease(Ref<Node> surface);

private:
    void SetColliders(bool on);

    bool mDragging = false;
    glm::vec3 mStart{0};

    BOOST_DESCRIBE_CLASS(WidgetDragDropItem, (Component), (), (), ())
};

}  // namespace engine
