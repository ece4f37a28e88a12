#pragma once

#include "engine/object/Component.h"
#include "engine/object/Types.h"
#include "engine/widget/WidgetEvents.h"

namespace engine {

class WidgetPanel;

/// Lets the player move the content of the panel on the same node. The node moves, and the clip region moves the
/// opposite way, so that the window stays where it is.
class WidgetScrollView : public Component {
public:
    enum class Movement { Horizontal, Vertical, Unrestricted, Custom };
    enum class DragEffect { Nothing, Momentum, MomentumAndSpring };
    BOOST_DESCRIBE_NESTED_ENUM(Movement, Horizontal, Vertical, Unrestricted, Custom)
    BOOST_DESCRIBE_NESTED_ENUM(DragEffect, Nothing, Momentum, MomentumAndSpring)

    Movement movement = Movement::Horizontal;
    DragEffect dragEffect = DragEffect::MomentumAndSpring;
    /// How far it follows a drag in x and in y, for custom movement.
    glm::vec2 customMovement{1, 0};
    /// Content comes back when it left the region.
    bool restrictWithinPanel = true;
    /// Content that fits into the region is not dragged.
    bool disableDragIfFits = false;

    bool CanMoveHorizontally() const;
    bool CanMoveVertically() const;
    Ref<WidgetPanel> Panel() const;
    /// The box around the content, in the panel's space.
    Bounds ContentBounds() const;

    void Press(bool pressed);
    /// In pixels of the screen.
    void Drag(glm::vec2 delta);
    /// In UI units.
    void MoveRelative(glm::vec3 offset);
    /// After the content has changed: brings it back into the region.
    void UpdatePosition() { RestrictWithinBounds(true); }
    /// False when there was nothing to do.
    bool RestrictWithinBounds(bool instant);

    /// Remembers the place of the content.
    void MoveBegin() { beginMovePos = ContentPosition(); }
    void MoveToOriginalPos(int posx);
    void MoveToPos(int posx);
    void MoveToPosImmediately(int posx);
    void ReturnToOriginalPos();
    void ReturnToOriginalPosimmediately();
    /// Does nothing; windows may name it.
    void SetEnd() {}

    glm::vec3 beginMovePos{0};

protected:
    void OnFrame() override;

private:
    glm::vec3 ContentPosition() const;
    /// Ends whatever moves the content by itself.
    void Halt();
    void Spring(glm::vec3 target);
    /// Sets the place of the content and the offset of the region in it.
    void Place(glm::vec3 position, glm::vec2 clipOffset);
    glm::vec2 Allowed(glm::vec2 move) const;

    bool mPressed = false;
    /// In UI units a second.
    glm::vec2 mMomentum{0};
    glm::vec2 mDragged{0};
    /// How long the frame before lasted.
    float mLastDelta = 0;

    BOOST_DESCRIBE_CLASS(WidgetScrollView, (Component),
                         (movement, dragEffect, customMovement, restrictWithinPanel, disableDragIfFits, beginMovePos,
                          MoveBegin, MoveToOriginalPos, MoveToPos, MoveToPosImmediately, ReturnToOriginalPos,
                          ReturnToOriginalPosimmediately, SetEnd, UpdatePosition),
                         (), ())
};

/// Stands on what is touched inside a scroll view and passes drags on to it.
class WidgetDragScrollView : public Component, public WidgetEvents {
public:
    /// The nearest one above when it is not set.
    Ref<WidgetScrollView> scrollView;

    void OnPress(bool pressed) override;
    void OnDrag(glm::vec2 delta) override;

protected:
    void OnEnable() override;
    /// When it goes under the finger, the view hears the release at once.
    void OnDestroy() override;

private:
    bool mIsPressed = false;

    BOOST_DESCRIBE_CLASS(WidgetDragScrollView, (Component), (scrollView), (), ())
};

}  // namespace engine
