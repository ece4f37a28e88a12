#pragma once

#include <array>
#include <vector>

#include "engine/object/Node.h"
#include "engine/widget/WidgetGeometry.h"

namespace engine {

class WidgetPanel;
class WidgetRoot;

/// Ties one side of a rectangle to another object: to a place between its two sides, and so many units further.
struct WidgetAnchor {
    /// The side is free without one.
    Ref<Node> target;
    /// 0 for the target's left or bottom side, 1 for the right or top one.
    float relative = 0;
    int absolute = 0;

    BOOST_DESCRIBE_CLASS(WidgetAnchor, (), (target, relative, absolute), (), ())
};

/// The common base of widgets and panels: a rectangle that can be anchored, and an opacity that reaches everything
/// below.
class WidgetRect : public Component {
public:
    WidgetAnchor leftAnchor;
    WidgetAnchor rightAnchor;
    WidgetAnchor bottomAnchor;
    WidgetAnchor topAnchor;

    bool IsAnchored() const;
    /// Brings the anchored sides to where their targets are now. Also done when the component is enabled and when the
    /// screen changes its size.
    void ResetAndUpdateAnchors();
    /// The same for many: what others are tied to comes before them.
    static void AnchorAll(const std::vector<Ref<WidgetRect>>& rects);

    virtual float Alpha() const = 0;
    virtual void SetAlpha(float alpha) = 0;
    /// Its own opacity times those of everything above.
    float FinalAlpha();

    /// In the order of `Corner`.
    virtual std::array<glm::vec3, 4> LocalCorners() const = 0;
    std::array<glm::vec3, 4> WorldCorners() const;

    /// Called when the objects above have changed. The static form tells everything on a node and below it.
    virtual void ParentHasChanged();
    static void ParentHasChanged(Node& node);

    /// The nearest root above; remembered until the objects above change.
    Ref<WidgetRoot> Root() const;

protected:
    void OnEnable() override;
    void OnEdited() override { ResetAndUpdateAnchors(); }

    /// The rectangle that the anchors ask for, in the space of the parent node: left, bottom, right, top.
    virtual glm::vec4 AnchoredSides() const = 0;
    virtual void ApplySides(glm::vec4 sides) = 0;

private:
    friend class WidgetPanel;
    /// Where a side belongs along an axis, in the space of the parent node.
    float PlaceOf(const WidgetAnchor& anchor, int axis, float present) const;

    /// Counts the rounds of panel updates; an opacity is worked out once in each.
    static inline unsigned sRound = 1;
    Ref<WidgetRect> mParentRect;
    mutable Ref<WidgetRoot> mRoot;
    float mFinalAlpha = 1;
    unsigned mAlphaRound = 0;

    BOOST_DESCRIBE_CLASS(WidgetRect, (Component),
                         (leftAnchor, rightAnchor, bottomAnchor, topAnchor, ResetAndUpdateAnchors), (), ())
};

}  // namespace engine
