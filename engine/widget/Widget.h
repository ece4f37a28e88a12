#pragma once

#include <memory>

#include "engine/base/Signal.h"
#include "engine/object/Roster.h"
#include "engine/object/Types.h"
#include "engine/widget/WidgetRect.h"

namespace engine {

class BoxCollider;
class Material;
class Texture;
class WidgetDrawCall;
struct WarpCorners;

/// The point of a widget that stands on its node.
enum class WidgetPivot { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };
BOOST_DESCRIBE_ENUM(WidgetPivot, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight)

/// The pivot as a point of the rectangle, from 0, 0 for the bottom left to 1, 1.
glm::vec2 OffsetOf(WidgetPivot pivot);

/// A rectangle of the UI, and the base of everything that is drawn there. Of itself it draws nothing: as a plain one it
/// gives a size or a place to touch.
class Widget : public WidgetRect {
public:
    int Width() const { return mWidth; }
    int Height() const { return mHeight; }
    int Depth() const { return mDepth; }
    const Color& GetColor() const { return mColor; }
    WidgetPivot Pivot() const { return mPivot; }
    float Alpha() const override { return mColor.a; }
    /// Resizes about the pivot.
    void SetWidth(int width) { SetSize(width, mHeight); }
    void SetHeight(int height) { SetSize(mWidth, height); }
    void SetSize(int width, int height);
    /// The place among the widgets of its panel, for drawing and for touches.
    void SetDepth(int depth);
    void SetColor(Color color);
    void SetAlpha(float alpha) override;
    /// The rectangle stays where it is: the node moves.
    void SetPivot(WidgetPivot pivot);

    glm::vec2 PivotOffset() const { return OffsetOf(mPivot); }
    std::array<glm::vec3, 4> LocalCorners() const override;

    /// The panel that draws it: the nearest one above.
    Ref<WidgetPanel> Panel() const { return mPanel; }
    Ref<WidgetDrawCall> DrawCall() const { return mDrawCall; }
    void ParentHasChanged() override;
    /// Its geometry is made anew at the next panel update.
    void MarkAsChanged() { mChanged = true; }
    bool IsVisible() const { return mIsVisible; }
    /// Open to effects that bend the vertices.
    WidgetGeometry& Geometry() { return mGeometry; }

    /// The collider on the same node; null without one.
    Ref<BoxCollider> Collider();
    /// Makes the collider as large as the widget.
    void ResizeCollider();
    /// Puts the collider where the warp shows the widget.
    void OnRefreshChildBox(const WarpCorners& corners);
    /// The middle of its rectangle, in its own space.
    glm::vec3 LocalMiddle() const;

    bool autoResizeBoxCollider = false;

    // Render-queue numbers and a rendering layer that are left free beside its draw call. The panel clears them each
    // frame; who needs them asks again in onUpdateWidget.

    int skippedRenderQueue = 0;
    int reserveRenderQueue = 0;
    bool layerOffset = false;

    /// Raised each frame, after its geometry is up to date.
    Signal<Widget&> onUpdateWidget;
    /// Raised when a camera is about to draw its draw call, with the material and the rendering layer.
    Signal<const std::shared_ptr<Material>&, int> onRender;
    /// Raised when the size has changed.
    Signal<> onChange;
    /// Replaces the plain transform of its vertices into the panel's space when somebody listens.
    Signal<Widget&, const glm::mat4&, bool> onGeometryApplyTransform;

    static void DescribeProperties(PropertyList<Widget>& list);

protected:
    friend class WidgetPanel;

    /// Null for widgets that draw nothing.
    virtual std::shared_ptr<Material> GetMaterial() const { return nullptr; }
    virtual std::shared_ptr<Texture> GetTexture() const { return nullptr; }
    /// Writes the vertices; `color` has the final opacity.
    virtual void OnFill(WidgetGeometry&, Color /*color*/) {}
    /// Whether something else than the widget itself has made its geometry old.
    virtual bool IsGeometryOld() { return false; }
    virtual void OnSizeChanged() {}
    /// The whole rectangle from its pivot, as x, y, width and height.
    Rect LocalRect() const;

    void OnEnable() override;
    void OnDisable() override;
    void OnStart() override;
    void OnEdited() override;
    glm::vec4 AnchoredSides() const override;
    void ApplySides(glm::vec4 sides) override;

    int mWidth = 100;
    int mHeight = 100;
    int mDepth = 0;
    Color mColor;
    WidgetPivot mPivot = WidgetPivot::Center;

private:
    friend class Roster<Widget>;
    void LeavePanel();
    void TakeSize();
    /// Follows the node; true when the widget has another place in its panel than before.
    bool UpdateTransform(const glm::mat4& worldToPanel, bool panelMoved);
    /// True when there is something else to draw than before.
    bool UpdateGeometry(const WidgetPanel& panel, bool moved);

    Ref<WidgetPanel> mPanel;
    Ref<WidgetDrawCall> mDrawCall;
    Ref<BoxCollider> mCollider;
    WidgetGeometry mGeometry;
    glm::mat4 mToPanel{0};
    unsigned mPoseVersion = 0;
    /// The opacity that the geometry was made with.
    float mShownAlpha = 0;
    int mOrder = 0;
    int mRosterPlace = -1;
    bool mChanged = true;
    bool mIsVisible = false;

    BOOST_DESCRIBE_CLASS(Widget, (WidgetRect), (autoResizeBoxCollider, MarkAsChanged),
                         (mWidth, mHeight, mDepth, mColor, mPivot), ())
};

}  // namespace engine
