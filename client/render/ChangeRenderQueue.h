#pragma once

#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "engine/run/Routine.h"
#include "engine/widget/UIWidgetOffset.h"

namespace engine {
class Renderer;
class WidgetPanel;
}  // namespace engine

namespace client {

/// The soft edge of a panel on the screen, for shaders that know "_UICLIP".
struct PanelEdge {
    glm::vec4 range, sharpness;

    /// Empty for a panel without one.
    static std::optional<PanelEdge> Of(engine::Ref<engine::WidgetPanel> panel);
    /// Without an edge it is shown whole.
    static void Set(engine::Material& material, const std::optional<PanelEdge>& edge);
};

/// Draws the renderers below it right after one widget, or right before it, in the order that they have among
/// themselves, and cut at the edge of the widget's panel where that has a soft one. Their materials become their own.
/// Shaders that know "_UICLIP" show nothing before the widget has been drawn.
class ChangeRenderQueue : public engine::UIWidgetOffset {
public:
    /// Bends them from the default corners by these offsets, in shaders that know "_UIBLEND".
    bool enableBlend = false;
    glm::vec2 DefaultLeftTop{0}, DefaultLeftBottom{0}, DefaultRightTop{0}, DefaultRightBottom{0};
    glm::vec2 OffsetLeftTop{0}, OffsetLeftBottom{0}, OffsetRightTop{0}, OffsetRightBottom{0};

    void OnRefreshUIEffect(const engine::WarpCorners& corners) override;

protected:
    void OnRender(const std::shared_ptr<engine::Material>& material, int layer) override;
    void OnRefreshSelf() override;
    void OnResetSelf() override;
    /// Clips moving renderers anew.
    void OnFrame() override;

private:
    void UpdateRenderQueues(int layer, int first);

    std::vector<engine::Ref<engine::Renderer>> mRenders;
    /// The materials, by the queue that they had before.
    std::map<int, std::vector<std::shared_ptr<engine::Material>>> mMaterials;
    std::uint32_t mPose = 0;

    BOOST_DESCRIBE_CLASS(ChangeRenderQueue, (UIWidgetOffset),
                         (enableBlend, DefaultLeftTop, DefaultLeftBottom, DefaultRightTop, DefaultRightBottom,
                          OffsetLeftTop, OffsetLeftBottom, OffsetRightTop, OffsetRightBottom),
                         (), ())
};

/// Draws the renderers below it on a rendering layer of their own, right after one widget.
class ChangeRenderLayermask : public engine::UIWidgetOffset {
protected:
    void OnRender(const std::shared_ptr<engine::Material>& material, int layer) override;
    void OnRefreshSelf() override;
    void OnResetSelf() override;

private:
    std::vector<engine::Ref<engine::Renderer>> mRenders;

    BOOST_DESCRIBE_CLASS(ChangeRenderLayermask, (UIWidgetOffset), (), (), ())
};

/// Draws the materials below it from the queue of a widget on, which it checks every few frames. It reserves no room.
class ChangeRenderQueueEx : public engine::Component {
public:
    engine::Ref<engine::Widget> BackgroundWidget;
    /// The queue to draw in where there is no widget.
    int CustomRenderQueue = 3025;

    /// Sets the render queues, once the widgets of the present frame are drawn.
    void RefleshRenderQueue();

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    engine::Routine Rebase();

    int mCount = 0;

    BOOST_DESCRIBE_CLASS(ChangeRenderQueueEx, (Component), (BackgroundWidget, CustomRenderQueue, RefleshRenderQueue),
                         (), ())
};

}  // namespace client
