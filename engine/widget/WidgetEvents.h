#pragma once

#include <glm/vec2.hpp>

namespace engine {

class Node;

/// The touch events of an object. Every component of the object under the finger that derives from this hears them. The
/// one that was pressed hears the release too, wherever the finger is then and whatever became of the object.
class WidgetEvents {
public:
    virtual ~WidgetEvents() = default;

    /// True when a touch begins on it, false when that touch ends.
    virtual void OnPress(bool /*pressed*/) {}
    /// After the release of a touch that stayed on it and hardly moved.
    virtual void OnClick() {}
    /// How far the finger moved, in pixels.
    virtual void OnDrag(glm::vec2 /*delta*/) {}
    /// The finger leaves the object while it drags.
    virtual void OnDragOut() {}
    /// A mouse comes and goes.
    virtual void OnHover(bool /*isOver*/) {}
    /// The last object that was pressed is the selected one.
    virtual void OnSelect(bool /*selected*/) {}
};

/// Whether a component of the node hears touches, were there a collider that a finger finds.
bool HearsTouches(const Node& node);

}  // namespace engine
