#pragma once

#include <memory>
#include <vector>

#include "engine/base/Signal.h"
#include "engine/object/Roster.h"
#include "engine/object/Types.h"
#include "engine/widget/WarpCorners.h"
#include "engine/widget/WidgetRect.h"

namespace engine {

class Texture;
class Widget;
class WidgetDrawCall;

/// Draws all widgets below it down to the next panel, batched into as few draw calls as their order allows.
class WidgetPanel : public WidgetRect {
public:
    enum class Clipping { None, TextureMask, SoftClip, ConstrainButDontClip };
    /// Where the render queues of its draw calls come from.
    enum class RenderQueue {
        Automatic,  ///< after those of the panel before it
        StartAt,    ///< from startingRenderQueue on
        Explicit    ///< all are startingRenderQueue
    };
    BOOST_DESCRIBE_NESTED_ENUM(Clipping, None, TextureMask, SoftClip, ConstrainButDontClip)
    BOOST_DESCRIBE_NESTED_ENUM(RenderQueue, Automatic, StartAt, Explicit)

    float Alpha() const override { return mAlpha; }
    void SetAlpha(float alpha) override { mAlpha = alpha; }
    int Depth() const { return mDepth; }
    /// Of several panels of one depth, the one that was enabled last is drawn over the others.
    void SetDepth(int depth);
    /// Counts the panels that are drawn before it.
    int DrawPlace() const { return mDrawPlace; }

    // Clipping. Regions are (center x, center y, width, height) in the panel's own space.

    Clipping GetClipping() const { return mClipping; }
    void SetClipping(Clipping clipping) { mClipping = clipping; }
    /// Whether it hides what stands outside of its region.
    bool HasClipping() const { return mClipping == Clipping::TextureMask || mClipping == Clipping::SoftClip; }
    const glm::vec4& BaseClipRegion() const { return mClipRegion; }
    void SetBaseClipRegion(glm::vec4 region) { mClipRegion = region; }
    glm::vec2 ClipOffset() const { return mClipOffset; }
    void SetClipOffset(glm::vec2 offset) { mClipOffset = offset; }
    glm::vec2 ClipSoftness() const { return mClipSoftness; }
    void SetClipSoftness(glm::vec2 softness) { mClipSoftness = softness; }
    /// The base region moved by the offset; without a region, the window.
    glm::vec4 FinalClipRegion() const;
    /// The clip range with half the size, as shaders want it.
    glm::vec4 DrawCallClipRange() const;
    /// The clip size when there is one, else the window's.
    glm::vec2 ViewSize() const;
    /// The whole game view in UI units.
    glm::vec2 WindowSize() const;
    /// Whether a world point is inside the region.
    bool IsVisible(glm::vec3 worldPoint) const;
    /// The move that brings content back into the region, or lets larger content cover it; zero when it does.
    glm::vec2 CalculateConstrainOffset(glm::vec2 min, glm::vec2 max) const;

    std::array<glm::vec3, 4> LocalCorners() const override;
    const glm::mat4& WorldToLocal() const { return mWorldToLocal; }

    // Drawing.

    /// Whether it was drawn, or would have been had there been something to draw.
    bool WasUpdated() const { return mPoseVersion != 0; }
    /// At the next panel update.
    void RebuildAllDrawCalls() { mRebuild = true; }
    const std::vector<Ref<WidgetDrawCall>>& DrawCalls() const { return mDrawCalls; }
    /// In the order in which they are drawn; those that left since the last update are empty references.
    const std::vector<Ref<Widget>>& Widgets() const { return mWidgets.Items(); }
    void SortWidgets() { mSort = true; }
    /// Brings all panels up to date: once a frame, after everything that changes widgets.
    static void UpdateAll();
    /// For widgets whose pictures moved in a texture while the panels were updated: their geometry is made once more.
    static void UpdateAgain() { sAgain = true; }

    RenderQueue renderQueue = RenderQueue::Automatic;
    int startingRenderQueue = 3000;
    int endingRenderQueue = 3000;
    int startingRenderlayer = 0;
    int endingRenderlayer = 0;
    /// Needed by materials that are lit.
    bool generateNormals = false;
    /// The mask of Clipping::TextureMask: the panel shows where it is opaque.
    std::shared_ptr<Texture> clipTexture;

    /// Raised in a panel update when the panel has moved.
    Signal<WidgetPanel&> onTransformChange;

    // The warp: the whole screen around the panel's origin is bent to a free quadrilateral.

    bool enableBlendPoint = false;
    /// In percent of half the screen.
    glm::vec2 leftTopOffest{0};
    glm::vec2 rightTopOffest{0};
    glm::vec2 leftBottomOffest{0};
    glm::vec2 rightBottomOffest{0};
    /// All zero switch the warp off and leave the stored offsets.
    void SetPanelVertOffset(glm::vec2 leftTop, glm::vec2 rightTop, glm::vec2 leftBottom, glm::vec2 rightBottom);
    WarpCorners OnGetPanelVert(bool worldPos) const;
    void OnSetPanelVert2Drawcall() { mCorners = OnGetPanelVert(true); }
    const WarpCorners& Corners() const { return mCorners; }

    static void DescribeProperties(PropertyList<WidgetPanel>& list);

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnEdited() override;
    glm::vec4 AnchoredSides() const override;
    void ApplySides(glm::vec4 sides) override;

private:
    friend class Widget;
    friend class Roster<WidgetPanel>;
    void Join(Widget& widget);
    void Leave(Widget& widget);

    template <class Visit>
    void ForEachWidget(const Visit& visit);
    void UpdateSelf();
    void FollowNode();
    void SortNow();
    void UpdateWidget(Widget& widget);
    /// Notes what its new geometry means for the draw calls.
    void UpdateGeometry(Widget& widget, bool moved);
    void UpdateDrawCalls();
    void BuildDrawCalls();
    void DropDrawCalls(std::size_t from);
    static void AssignQueues();

    int mDepth = 0;
    int mDrawPlace = 0;
    float mAlpha = 1;
    Clipping mClipping = Clipping::None;
    glm::vec4 mClipRegion{0, 0, 300, 200};
    glm::vec2 mClipOffset{0};
    glm::vec2 mClipSoftness{4, 4};

    Roster<Widget> mWidgets;
    std::vector<Ref<WidgetDrawCall>> mDrawCalls;
    WarpCorners mCorners;
    glm::mat4 mWorldToLocal{1};
    unsigned mPoseVersion = 0;
    bool mMoved = false;
    /// The warp has changed in this update, or has ended: the colliders follow.
    bool mBendsAnew = false;
    bool mRebuild = true;
    bool mSort = true;

    static inline Roster<WidgetPanel> sPanels;
    int mRosterPlace = -1;
    static inline bool sSort = false;
    static inline bool sAgain = false;

    BOOST_DESCRIBE_CLASS(WidgetPanel, (WidgetRect),
                         (renderQueue, startingRenderQueue, generateNormals, clipTexture, leftTopOffest, rightTopOffest,
                          leftBottomOffest, rightBottomOffest, enableBlendPoint),
                         (), (mDepth, mAlpha, mClipping, mClipRegion, mClipOffset, mClipSoftness))
};

}  // namespace engine
