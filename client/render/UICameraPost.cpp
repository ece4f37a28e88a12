/*
 * Registers a blur with the camera stack while enabled, and answers for which cameras it applies
 * and at which layer.
 */
#include "client/render/UICameraPost.h"

#include <algorithm>

#include "client/render/CameraStackManager.h"
#include "engine/object/Node.h"
#include "engine/render/Camera.h"
#include "engine/widget/Widget.h"
#include "engine/widget/WidgetCamera.h"
#include "engine/widget/WidgetDrawCall.h"
#include "engine/widget/WidgetPanel.h"

namespace client {

bool UICameraPost::IsActive(const engine::Camera& camera) const {
    // The panel of a closed window that is kept is transparent.
    const auto panel = BackgroundWidget ? BackgroundWidget->Panel() : nullptr;
    // The panel came from BackgroundWidget, so a panel that is not null also proves the widget
    // used in the last test.
    return IsRunning() && panel && panel->FinalAlpha() > 0 &&
           engine::WidgetCamera::Shows(camera, BackgroundWidget->GetNode());
}

int UICameraPost::Layer() const {
    const auto drawCall = BackgroundWidget ? BackgroundWidget->DrawCall() : nullptr;
    // One above the widget's draw call, 6 for 5; until there is one, the component's own layer
    // counts.
    return (drawCall ? drawCall->RenderingLayer() : renderingLayer) + 1;
}

void UICameraPost::OnEnable() {
    // Limits are applied before the stack gets to know this post: an Iteration of 10 becomes 8.
    Iteration = std::clamp(Iteration, 2, 8);
    RTDownScaling = std::clamp(RTDownScaling, 2.0f, 10.0f);
    layerOffset = true;
    UIWidgetOffset::OnEnable();
    if (CameraStackManager::Instance) CameraStackManager::Instance->AddPost(*this);
}

void UICameraPost::OnDisable() {
    layerOffset = false;
    // Undoes OnEnable backwards, leaving the stack before the base class shuts down.
    if (CameraStackManager::Instance) CameraStackManager::Instance->RemovePost(*this);
    UIWidgetOffset::OnDisable();
}

}  // namespace client
