#include "engine/widget/UIWidgetOffset.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/object/Node.h"
#include "engine/render/Material.h"
#include "engine/widget/Widget.h"
#include "engine/widget/WidgetPanel.h"

namespace engine {

/// Failures are logged, and the component stays as it was.
template <class Step>
void UIWidgetOffset::Try(const Step& step) {
    try {
        step();
    } catch (const std::exception& failure) {
        std::string path = GetNode().Path();
        std::replace(path.begin(), path.end(), '/', '\\');
        LogError("The widget cannot be followed: " + path + ":" + failure.what());
    }
}

void UIWidgetOffset::OnEnable() {
    RebuildAllDrawCalls();
    mChanged = true;
    Register();
    mEnabled = true;
}

void UIWidgetOffset::OnDisable() {
    mEnabled = false;
    UnRegister();
    OnResetSelf();
}

void UIWidgetOffset::Register() {
    if (!BackgroundWidget) return;
    Try([&] {
        // Adding a key again replaces what was there.
        BackgroundWidget->onUpdateWidget.Add(this, [this](Widget& widget) { OnUpdateWidget(widget); });
        BackgroundWidget->onRender.Add(
            this, [this](const std::shared_ptr<Material>& material, int layer) { OnRenderInternal(material, layer); });
        RebuildAllDrawCalls();
    });
}

void UIWidgetOffset::UnRegister() {
    if (!BackgroundWidget) return;
    Try([&] {
        BackgroundWidget->onUpdateWidget.Remove(this);
        BackgroundWidget->onRender.Remove(this);
        RebuildAllDrawCalls();
    });
}

void UIWidgetOffset::SetBackgroundWidget(Ref<Widget> widget) {
    if (!mEnabled) {
        BackgroundWidget = widget;
        return;
    }
    UnRegister();
    BackgroundWidget = widget;
    RebuildAllDrawCalls();
    mChanged = true;
    Register();
}

void UIWidgetOffset::RebuildAllDrawCalls() {
    if (!BackgroundWidget) return;
    BackgroundWidget->MarkAsChanged();
    if (const Ref<WidgetPanel> panel = BackgroundWidget->Panel()) panel->RebuildAllDrawCalls();
}

void UIWidgetOffset::MarkAsChanged() {
    RebuildAllDrawCalls();
    mChanged = true;
}

void UIWidgetOffset::Clear() {
    OnResetSelf();
    mChanged = true;
}

void UIWidgetOffset::OnUpdateWidget(Widget& widget) {
    if (mChanged) {
        OnResetSelf();
        OnRefreshSelf();
        mChanged = false;
    }
    if (renderQueueOffset > 0) {
        int& room = forward ? widget.skippedRenderQueue : widget.reserveRenderQueue;
        room = std::max(room, renderQueueOffset);
    }
    if (layerOffset) {
        widget.reserveRenderQueue = std::max(widget.reserveRenderQueue, 1);
        widget.layerOffset = true;
    }
}

void UIWidgetOffset::OnRenderInternal(const std::shared_ptr<Material>& material, int layer) {
    renderQueue = material->Queue();
    renderingLayer = layer;
    OnRender(material, layer);
}

}  // namespace engine
