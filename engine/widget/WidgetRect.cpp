/*
 * Places anchored rectangles and works out their final opacity. Anchoring takes the present sides,
 * moves the tied ones to their targets in the space of the parent node, and leaves it to the
 * derived class to apply the result. Opacity is multiplied up a chain of parent links. These links
 * and the remembered root are only as good as the last `ParentHasChanged`, which has to follow a
 * change in the objects above.
 */
#include "engine/widget/WidgetRect.h"

#include <unordered_set>

#include "engine/widget/Widget.h"
#include "engine/widget/WidgetPanel.h"
#include "engine/widget/WidgetRoot.h"

namespace engine {
namespace {

/// A panel and a widget may share a node: then the widget stands below the panel.
Ref<WidgetRect> RectOf(const Node& node) {
    const Ref<Widget> widget = node.Get<Widget>();
    return widget ? Ref<WidgetRect>(widget) : node.Get<WidgetPanel>();
}

}  // namespace

bool WidgetRect::IsAnchored() const {
    return leftAnchor.target || rightAnchor.target || bottomAnchor.target || topAnchor.target;
}

void WidgetRect::ResetAndUpdateAnchors() {
    if (!IsAnchored()) return;
    glm::vec4 sides = AnchoredSides();
    const glm::vec4 before = sides;
    sides.x = PlaceOf(leftAnchor, 0, sides.x);
    sides.y = PlaceOf(bottomAnchor, 1, sides.y);
    sides.z = PlaceOf(rightAnchor, 0, sides.z);
    sides.w = PlaceOf(topAnchor, 1, sides.w);
    // A side alone takes the opposite one along: only two of them stretch the rectangle.
    if (!rightAnchor.target) sides.z = sides.x + before.z - before.x;
    if (!leftAnchor.target) sides.x = sides.z - (before.z - before.x);
    if (!topAnchor.target) sides.w = sides.y + before.w - before.y;
    if (!bottomAnchor.target) sides.y = sides.w - (before.w - before.y);
    ApplySides(sides);
}

void WidgetRect::AnchorAll(const std::vector<Ref<WidgetRect>>& rects) {
    std::unordered_set<const WidgetRect*> waiting;
    for (const Ref<WidgetRect>& rect : rects) waiting.insert(rect.Get());
    const std::function<void(const Ref<Node>&)> update = [&](const Ref<Node>& node) {
        const Ref<WidgetRect> nearest = node ? node->GetAbove<WidgetRect>() : nullptr;
        if (!nearest) return;
        // A panel and a widget may share the node, and both have to be in place before anything
        // that depends on it.
        for (const Ref<WidgetRect>& rect : nearest->GetNode().GetAll<WidgetRect>()) {
            // Taken out before its targets are followed, so rectangles anchored to each other end
            // the recursion instead of going round forever. One that is not waiting is neither
            // placed nor followed further.
            if (waiting.erase(rect.Get()) == 0) continue;
            update(rect->GetNode().Parent());
            for (const auto* anchor : {&rect->leftAnchor, &rect->rightAnchor, &rect->bottomAnchor, &rect->topAnchor})
                update(anchor->target);
            rect->ResetAndUpdateAnchors();
        }
    };
    for (const Ref<WidgetRect>& rect : rects)
        if (rect) update(rect->GetNode());
}

float WidgetRect::PlaceOf(const WidgetAnchor& anchor, int axis, float present) const {
    if (!anchor.target) return present;
    const Ref<Node> parent = GetNode().Parent();
    const auto toParent = [&](glm::vec3 point) { return parent ? parent->ToLocal(point) : point; };
    const Ref<WidgetRect> rect = RectOf(*anchor.target);
    // A target without a rectangle is a mere point, so `relative` has no effect.
    if (!rect) return toParent(anchor.target->Position())[axis] + float(anchor.absolute);
    const auto corners = rect->WorldCorners();
    const float low = toParent(corners[BottomLeft])[axis], high = toParent(corners[TopRight])[axis];
    // A target from 100 to 300 with a relative place of 0.5 and 10 units more gives 100 + 200 *
    // 0.5 + 10 = 210.
    return low + (high - low) * anchor.relative + float(anchor.absolute);
}

float WidgetRect::FinalAlpha() {
    // Many children ask the same parent, so the result is kept for the round; an opacity changed
    // after that counts from the next round on.
    if (mAlphaRound == sRound) return mFinalAlpha;
    mAlphaRound = sRound;
    mFinalAlpha = Alpha();
    if (WidgetRect* parent = mParentRect.Get()) mFinalAlpha *= parent->FinalAlpha();
    return mFinalAlpha;
}

std::array<glm::vec3, 4> WidgetRect::WorldCorners() const {
    auto corners = LocalCorners();
    for (glm::vec3& corner : corners) corner = GetNode().ToWorld(corner);
    return corners;
}

void WidgetRect::ParentHasChanged() {
    mRoot = nullptr;
    // A widget has the panel on its own node as parent. The panel itself would find itself here,
    // so it goes on to look further up.
    mParentRect = GetNode().Get<WidgetPanel>();
    if (mParentRect.Get() == this) mParentRect = nullptr;
    for (Ref<Node> above = GetNode().Parent(); above && !mParentRect; above = above->Parent())
        mParentRect = RectOf(*above);
}

void WidgetRect::ParentHasChanged(Node& node) {
    for (Ref<WidgetRect> rect : node.GetAllBelow<WidgetRect>(Search::All)) rect->ParentHasChanged();
}

Ref<WidgetRoot> WidgetRect::Root() const {
    // Only a root that was found is remembered; without one, the next call searches again.
    if (!mRoot) mRoot = GetNode().GetAbove<WidgetRoot>();
    return mRoot;
}

void WidgetRect::OnEnable() {
    ParentHasChanged();
    ResetAndUpdateAnchors();
}

}  // namespace engine
