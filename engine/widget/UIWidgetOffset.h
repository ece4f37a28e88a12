#pragma once

#include <memory>

#include "engine/object/Component.h"
#include "engine/object/Types.h"

namespace engine {

class Material;
class Widget;
struct WarpCorners;

/// Base of whatever is drawn in step with one widget: models, particles, post effects. It asks the widget's panel to
/// leave render-queue numbers, or a rendering layer, free beside the widget's draw call, and learns where they are each
/// time that it is drawn.
class UIWidgetOffset : public Component {
public:
    Ref<Widget> BackgroundWidget;
    /// The free numbers come before the draw call, under the widget, and not after it.
    bool forward = false;
    int renderQueueOffset = 0;
    /// A rendering layer of its own right after the draw call.
    bool layerOffset = false;
    /// As they were when the widget was last drawn.
    int renderQueue = 3000;
    int renderingLayer = 0;

    void Register();
    void UnRegister();
    void SetBackgroundWidget(Ref<Widget> widget);
    void RebuildAllDrawCalls();
    /// The renderers are collected anew at the next panel update.
    void MarkAsChanged();
    void Clear();
    /// The corners of a warp that it was added to; see UIWidgetBlend::AddNeedBlendEffect.
    virtual void OnRefreshUIEffect(const WarpCorners&) {}

protected:
    /// The widget is about to be drawn, with this material and in this rendering layer.
    virtual void OnRender(const std::shared_ptr<Material>&, int /*layer*/) {}
    /// Collects the renderers; may set renderQueueOffset and layerOffset.
    virtual void OnRefreshSelf() {}
    /// Gives the renderers back their own state and forgets them.
    virtual void OnResetSelf() {}

    // Overrides call these, or do the parts that they need and set `mEnabled` themselves.
    void OnEnable() override;
    void OnDisable() override;

    /// Whether it counts as enabled for SetBackgroundWidget.
    bool mEnabled = false;

private:
    void OnUpdateWidget(Widget& widget);
    void OnRenderInternal(const std::shared_ptr<Material>& material, int layer);
    template <class Step>
    void Try(const Step& step);

    bool mChanged = false;

    BOOST_DESCRIBE_CLASS(UIWidgetOffset, (Component),
                         (BackgroundWidget, forward, renderQueueOffset, layerOffset, renderQueue, renderingLayer,
                          MarkAsChanged, Clear),
                         (), ())
};

}  // namespace engine
