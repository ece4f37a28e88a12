/*
 * Scrolls by moving the node of a panel and shifting its clip offset the opposite way, so the
 * content moves while the window onto it stays. Drags move the content at once and are also summed
 * up for `OnFrame`, which makes a speed of them; after the release this speed carries the content
 * on and fades. Content beyond its edge is put back at once or by a spring, depending on the drag
 * effect. A new press stops both the slide and the spring.
 */
#include "engine/widget/WidgetScrollView.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/base/Numbers.h"
#include "engine/run/Clock.h"
#include "engine/widget/WidgetCamera.h"
#include "engine/widget/WidgetCenterOnChild.h"
#include "engine/widget/WidgetPanel.h"
#include "engine/widget/WidgetRoot.h"
#include "engine/widget/WidgetSpringPanel.h"
#include "engine/widget/WidgetToolsEx.h"

namespace engine {
namespace {

constexpr float SpringStrength = 8;
/// How fast a thrown content slows down.
constexpr float Friction = 4;
/// Slower than this it stands, in UI units a second.
constexpr float LeastMomentum = 5;
/// Content that slides no faster than this looks still to whoever taps on it.
constexpr float VisibleMomentum = 50;
/// Weighs the last frames for the speed at the release.
constexpr float MomentumMix = 0.5f;
/// Content follows only so much while it is outside.
constexpr float OutsideDrag = 0.5f;
/// It rests on whole units: less than this beyond its edge, it is not outside.
constexpr float LeastOutside = 1;

}  // namespace

bool WidgetScrollView::CanMoveHorizontally() const {
    return movement == Movement::Horizontal || movement == Movement::Unrestricted ||
           (movement == Movement::Custom && customMovement.x != 0);
}

bool WidgetScrollView::CanMoveVertically() const {
    return movement == Movement::Vertical || movement == Movement::Unrestricted ||
           (movement == Movement::Custom && customMovement.y != 0);
}

Ref<WidgetPanel> WidgetScrollView::Panel() const {
    return GetNode().Get<WidgetPanel>();
}
Bounds WidgetScrollView::ContentBounds() const {
    return WidgetToolsEx::WidgetBounds(GetNode(), GetNode());
}
glm::vec3 WidgetScrollView::ContentPosition() const {
    return GetNode().LocalPosition();
}

glm::vec2 WidgetScrollView::Allowed(glm::vec2 move) const {
    // The custom movement is a factor, not just a switch: 0.5 lets the content follow at half the
    // speed.
    if (movement == Movement::Custom) return move * customMovement;
    return {CanMoveHorizontally() ? move.x : 0, CanMoveVertically() ? move.y : 0};
}

void WidgetScrollView::Press(bool pressed) {
    mPressed = pressed;
    if (pressed) {
        // Has to come before `Halt`, which clears the speed. A touch that stops a visible slide is
        // thus not a click as well.
        if (glm::length(mMomentum) > VisibleMomentum) WidgetCamera::TakeClick();
        mDragged = glm::vec2(0);
        return Halt();
    }
    if (dragEffect == DragEffect::Nothing) mMomentum = glm::vec2(0);
    // An enabled centering component decides where the content comes to rest, so the edges are not
    // looked at here. With plain momentum they are checked during the drag and the slide instead.
    const Ref<WidgetCenterOnChild> center = GetNode().GetBelow<WidgetCenterOnChild>();
    if (center && center->Enabled())
        center->Recenter();
    else if (restrictWithinPanel && dragEffect != DragEffect::Momentum)
        RestrictWithinBounds(dragEffect == DragEffect::Nothing);
}

void WidgetScrollView::Drag(glm::vec2 delta) {
    const Ref<WidgetPanel> panel = Panel();
    if (!panel || !IsRunning()) return;
    const Ref<WidgetRoot> root = panel->Root();
    // The finger moves in pixels and the content in UI units: at 0.5 units a pixel, 40 pixels move
    // it by 20.
    glm::vec2 move = Allowed(delta * (root ? root->PixelSizeAdjustment() : 1));
    const Bounds bounds = ContentBounds();
    if (!bounds.IsEmpty()) {
        const glm::vec2 size(bounds.Size()), view = panel->ViewSize();
        if (disableDragIfFits && size.x <= view.x && size.y <= view.y) return;
        // The way back inside, which is zero while the content is within its edges. Once it is a
        // unit or longer, a spring view follows at half the rate: a move of 20 becomes 10.
        const glm::vec2 back = Allowed(panel->CalculateConstrainOffset(bounds.min, bounds.max));
        const bool isOutside = glm::length(back) >= LeastOutside;
        if (isOutside && dragEffect == DragEffect::MomentumAndSpring) move *= OutsideDrag;
    }
    // Summed after the damping, so the speed at the release is that of the content and not of the
    // finger.
    mDragged += move;
    MoveRelative(glm::vec3(move, 0));
    // Without a spring the content is put back in the same call, which also clears its speed.
    if (restrictWithinPanel && dragEffect != DragEffect::MomentumAndSpring) RestrictWithinBounds(true);
}

void WidgetScrollView::MoveRelative(glm::vec3 offset) {
    const Ref<WidgetPanel> panel = Panel();
    if (panel) Place(ContentPosition() + offset, panel->ClipOffset() - glm::vec2(offset));
}

// The callers have made sure that there is a panel.
void WidgetScrollView::Place(glm::vec3 position, glm::vec2 clipOffset) {
    GetNode().SetLocalPosition(position);
    Panel()->SetClipOffset(clipOffset);
}

bool WidgetScrollView::RestrictWithinBounds(bool instant) {
    const Ref<WidgetPanel> panel = Panel();
    const Bounds bounds = ContentBounds();
    if (!panel || bounds.IsEmpty()) return false;
    glm::vec2 offset = panel->CalculateConstrainOffset(bounds.min, bounds.max);
    // The custom factors are left out on purpose here: at 0.5 they would bring the content only
    // half the way back.
    offset = {CanMoveHorizontally() ? offset.x : 0, CanMoveVertically() ? offset.y : 0};
    // Less than a tenth of a unit counts as inside. The result tells whether the content had to be
    // moved.
    if (glm::length(offset) < 0.1f) return false;
    mMomentum = glm::vec2(0);
    const glm::vec3 now = ContentPosition();
    if (instant)
        MoveRelative(glm::vec3(offset, 0));
    else
        Spring({glm::round(glm::vec2(now) + offset), now.z});
    return true;
}

void WidgetScrollView::OnFrame() {
    const float delta = Time().unscaledDelta, before = std::exchange(mLastDelta, delta);
    if (delta <= 0) return;
    // While the finger is down, the drag of the frame is mixed into the speed: 10 units in 0.02
    // seconds are 500 a second, of which half, 250, counts from rest. A finger that holds still
    // halves the speed with each frame, so content held before the release is hardly thrown.
    if (mPressed) {
        // A finger that comes and moves within one frame is seen moving in the next.
        mMomentum += (mDragged / std::max(delta, before) - mMomentum) * MomentumMix;
        mDragged = glm::vec2(0);
        return;
    }
    if (glm::length(mMomentum) < LeastMomentum) return;
    MoveRelative(glm::vec3(mMomentum * delta, 0));
    // The exponential makes the slide fade alike at any frame rate: after a quarter of a second
    // about 37 percent of the speed is left.
    mMomentum *= std::exp(-Friction * delta);
    if (glm::length(mMomentum) < LeastMomentum) mMomentum = glm::vec2(0);
    if (restrictWithinPanel) RestrictWithinBounds(dragEffect != DragEffect::MomentumAndSpring);
}

void WidgetScrollView::Halt() {
    mMomentum = glm::vec2(0);
    // A spring left running would go on pulling the content against the finger or the new
    // position.
    if (const Ref<WidgetSpringPanel> spring = GetNode().Get<WidgetSpringPanel>()) spring->SetEnabled(false);
}

void WidgetScrollView::Spring(glm::vec3 target) {
    Halt();
    WidgetSpringPanel::Begin(GetNode(), target, SpringStrength);
}

void WidgetScrollView::MoveToOriginalPos(int) {
    if (!CanMoveHorizontally()) return;
    constexpr float other = -690;
    const glm::vec3 now = ContentPosition();
    // Content to the right of `beginMovePos` goes to 0, and any other to the second place.
    Spring({now.x > beginMovePos.x ? 0 : other, now.y, now.z});
}

void WidgetScrollView::MoveToPos(int posx) {
    const glm::vec3 now = ContentPosition(), target(float(posx), now.y, now.z);
    const Ref<WidgetSpringPanel> spring = GetNode().Get<WidgetSpringPanel>();
    // A spring already on its way to this target is left to run instead of being started anew.
    if (!spring || !spring->Enabled() || spring->target != target) Spring(target);
}

void WidgetScrollView::ReturnToOriginalPos() {
    const Ref<WidgetPanel> panel = Panel();
    if (!panel || dragEffect != DragEffect::MomentumAndSpring) return;
    Halt();
    const glm::vec3 now = ContentPosition();
    glm::vec3 place = now;
    if (CanMoveHorizontally())
        place.x += panel->ClipOffset().x;
    else if (CanMoveVertically())
        place.y += panel->ClipOffset().y;
    else
        return;
    place.x = float(RoundToEven(place.x));
    place.y = float(RoundToEven(place.y));
    if (place != now) Spring(place);
}

void WidgetScrollView::ReturnToOriginalPosimmediately() {
    if (!Panel() || dragEffect != DragEffect::MomentumAndSpring) return;
    Halt();
    // Goes to zero itself, not to the sum of position and clip offset as the springing form does.
    Place(glm::vec3(0), glm::vec2(0));
}

void WidgetScrollView::MoveToPosImmediately(int posx) {
    const Ref<WidgetPanel> panel = Panel();
    if (!panel) return;
    Halt();
    // In a view that cannot move horizontally, `posx` is a place on the vertical axis.
    const int axis = CanMoveHorizontally() ? 0 : 1;
    glm::vec3 position = ContentPosition();
    glm::vec2 clipOffset = panel->ClipOffset();
    position[axis] = float(posx);
    clipOffset[axis] = float(-posx);
    Place(position, clipOffset);
    // Measured after the move, since the way back depends on the new clip offset. A place beyond
    // the edge is thus corrected in the same call.
    const Bounds bounds = ContentBounds();
    if (bounds.IsEmpty()) return;
    glm::vec3 back(0);
    back[axis] = panel->CalculateConstrainOffset(bounds.min, bounds.max)[axis];
    if (back[axis] != 0) MoveRelative(back);
}

void WidgetDragScrollView::OnEnable() {
    // A scroll view that is already set is kept.
    if (!scrollView) scrollView = GetNode().GetAbove<WidgetScrollView>();
}

void WidgetDragScrollView::OnDestroy() {
    // Without this release the scroll view would think itself pressed for good, and would no
    // longer slide.
    if (mIsPressed && scrollView && !scrollView->IsDying()) scrollView->Press(false);
}

void WidgetDragScrollView::OnPress(bool pressed) {
    mIsPressed = pressed;
    if (scrollView) scrollView->Press(pressed);
}

void WidgetDragScrollView::OnDrag(glm::vec2 delta) {
    if (scrollView) scrollView->Drag(delta);
}

}  // namespace engine
