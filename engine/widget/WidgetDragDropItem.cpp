/*
 * Lets a finger carry a node about: the first OnDrag starts the drag, each OnDrag moves the node,
 * and the release hands over the object under the finger and puts the node back.
 */
#include "engine/widget/WidgetDragDropItem.h"

#include "engine/object/Node.h"
#include "engine/physics/Collider.h"
#include "engine/widget/WidgetCamera.h"
#include "engine/widget/WidgetGrid.h"
#include "engine/widget/WidgetRoot.h"

namespace engine {

void WidgetDragDropItem::OnPress(bool pressed) {
    // A press, or a release without any drag before it, changes nothing.
    if (pressed || !mDragging) return;
    mDragging = false;
    OnDragDropRelease(WidgetCamera::CurrentTouch().current);
}

void WidgetDragDropItem::OnDrag(glm::vec2 delta) {
    if (!mDragging) {
        mDragging = true;
        OnDragDropStart();
    }
    const Ref<WidgetRoot> root = GetNode().GetAbove<WidgetRoot>();
    // Pixels become UI units here; without a root above, one pixel counts as one unit.
    OnDragDropMove(delta * (root ? root->PixelSizeAdjustment() : 1));
}

void WidgetDragDropItem::SetColliders(bool on) {
    for (Ref<Collider> collider : GetNode().GetAllBelow<Collider>()) collider->SetEnabled(on);
}

void WidgetDragDropItem::OnDragDropStart() {
    mStart = GetNode().LocalPosition();
    SetColliders(false);
}

void WidgetDragDropItem::OnDragDropMove(glm::vec2 delta) {
    GetNode().SetLocalPosition(GetNode().LocalPosition() + glm::vec3(delta, 0));
}

void WidgetDragDropItem::OnDragDropRelease(Ref<Node>) {
    SetColliders(true);
    GetNode().SetLocalPosition(mStart);
    const Ref<Node> parent = GetNode().Parent();
    // A grid or table above may have changed meanwhile, so it is asked to lay out its children
    // again.
    if (const Ref<WidgetArrangement> places = parent ? parent->Get<WidgetArrangement>() : nullptr)
        places->MarkForReposition();
}

}  // namespace engine
