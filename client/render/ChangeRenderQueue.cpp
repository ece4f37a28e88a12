/*
 * Fits 3D renderers between the widgets of a UI by rewriting the queues and rendering layers of
 * their materials. In the first two components a refresh gathers the renderers, OnRender places
 * them beside the widget whose material and layer it is given, and a reset puts the old values
 * back. The first also keeps materials grouped by their former queue, so that their order survives
 * the move, and hands them the panel's soft edge and the corner offsets. The last component has no
 * such calls and instead reads the widget's queue from a routine that it starts again at
 * intervals.
 */
#include "client/render/ChangeRenderQueue.h"

#include "client/core/GameUtils.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/render/RenderingLayers.h"
#include "engine/render/SpriteMask.h"
#include "engine/run/Routine.h"
#include "engine/widget/WarpCorners.h"
#include "engine/widget/Widget.h"
#include "engine/widget/WidgetCamera.h"
#include "engine/widget/WidgetDrawCall.h"
#include "engine/widget/WidgetPanel.h"

namespace client {
namespace {

// Returns the first camera in the engine's list that shows the widget, or null when there is none,
// which PanelEdge::Of treats as having no edge.
const engine::Camera* FindUICamera(const engine::Node& widget) {
    for (const auto& camera : engine::Camera::All().Items())
        if (camera && engine::WidgetCamera::Shows(*camera, widget)) return camera.Get();
    return nullptr;
}

// Renderers that have gone since they were gathered are skipped. The resets pass layer 0 to take
// the additional layer away again.
void SetLayer(const std::vector<engine::Ref<engine::Renderer>>& renders, int layer) {
    for (const auto& renderer : renders)
        if (renderer)
            renderer->renderingLayerMask = engine::SetAdditionalRenderlayerMask(renderer->renderingLayerMask, layer);
}

}  // namespace

// Only stores the corners; they reach the materials the next time UpdateRenderQueues runs.
void ChangeRenderQueue::OnRefreshUIEffect(const engine::WarpCorners& corners) {
    enableBlend = true;
    DefaultLeftTop = corners.DefaultLeftTop;
    DefaultLeftBottom = corners.DefaultLeftBottom;
    DefaultRightTop = corners.DefaultRightTop;
    DefaultRightBottom = corners.DefaultRightBottom;
    OffsetLeftTop = corners.OffsetLeftTop;
    OffsetLeftBottom = corners.OffsetLeftBottom;
    OffsetRightTop = corners.OffsetRightTop;
    OffsetRightBottom = corners.OffsetRightBottom;
}

std::optional<PanelEdge> PanelEdge::Of(engine::Ref<engine::WidgetPanel> panel) {
    if (!panel || panel->GetClipping() != engine::WidgetPanel::Clipping::SoftClip) return std::nullopt;
    const engine::Camera* camera = FindUICamera(panel->GetNode());
    if (!camera) return std::nullopt;
    const auto corners = panel->WorldCorners();
    const glm::vec2 low(camera->WorldToViewport(corners[0])), high(camera->WorldToViewport(corners[2]));
    const glm::vec4 region = panel->DrawCallClipRange();
    const glm::vec2 softness = panel->ClipSoftness();
    // Adding the first half of the range and multiplying by the second takes the panel to -1..1 on
    // both axes. With viewport corners 0.25 and 0.75 that is -0.5 and 4: (0.25 - 0.5) * 4 = -1 and
    // (0.75 - 0.5) * 4 = 1. Sharpness is size over softness, so 400 wide with a softness of 20
    // gives 20; a softness of 0 would divide by zero and gets 1000.
    return PanelEdge{.range = {-(low + high) * 0.5f, 2.0f / (high - low)},
                     .sharpness = {softness.x > 0 ? region.z / softness.x : 1000,
                                   softness.y > 0 ? region.w / softness.y : 1000, 0, 0}};
}

void PanelEdge::Set(engine::Material& material, const std::optional<PanelEdge>& edge) {
    material.SetKeyword("_UICLIP", edge.has_value());
    if (!edge) return;
    material.SetVector("_UIClipRange", edge->range);
    material.SetVector("_UIClipSharpness", edge->sharpness);
}

void ChangeRenderQueue::OnRefreshSelf() {
    for (const auto& mask : GetNode().GetAllBelow<engine::SpriteMask>(engine::Search::All)) {
        mask->isCustomRangeActive = true;
        mask->backSortingOrder = mask->sortingOrder;
        mask->frontSortingOrder = mask->sortingOrder + 1;
        // Before whatever it cuts.
        if (const auto material = mask->OwnMaterial()) material->SetQueue(2000);
    }
    // The materials are appended to the map below under their present queue, so OnResetSelf has to
    // run before a second refresh; otherwise they would be listed twice, the second time under a
    // queue that was assigned here.
    mRenders = GetNode().GetAllBelow<engine::Renderer>(engine::Search::All);
    for (const auto& renderer : mRenders)
        for (int slot = 0; slot < renderer->MaterialCount(); ++slot)
            if (const auto material = renderer->OwnMaterial(slot)) mMaterials[material->Queue()].push_back(material);
    // Cut away until the widget is drawn, such as in a window that fades in.
    for (const auto& [queue, materials] : mMaterials)
        for (const auto& material : materials) {
            material->SetKeyword("_UICLIP", true);
            // By the mapping in PanelEdge::Of, a viewport point of 0.5 lands at 5000 and so far
            // outside -1..1. UpdateRenderQueues later replaces the range or switches the keyword
            // off.
            material->SetVector("_UIClipRange", {0, 0, 10000, 10000});
        }
    // Counts distinct queues, not materials: queues 3000, 3000 and 3001 need a room of 2.
    renderQueueOffset = static_cast<int>(mMaterials.size());
}

// The map's keys are the only record of the former queues, so they are written back before it is
// cleared.
void ChangeRenderQueue::OnResetSelf() {
    for (const auto& [queue, materials] : mMaterials)
        for (const auto& material : materials) {
            material->SetQueue(queue);
            for (const char* keyword : {"_UICLIP", "_UIBLEND"}) material->SetKeyword(keyword, false);
        }
    mMaterials.clear();
    SetLayer(mRenders, 0);
    mRenders.clear();
}

void ChangeRenderQueue::OnRender(const std::shared_ptr<engine::Material>& material, int layer) {
    // With the widget at 3010 and two groups, forward gives 3008 and 3009, just before it;
    // otherwise they get 3011 and 3012.
    UpdateRenderQueues(layer, forward ? material->Queue() - renderQueueOffset : material->Queue() + 1);
}

void ChangeRenderQueue::UpdateRenderQueues(int layer, int first) {
    SetLayer(mRenders, layer);
    const auto edge = PanelEdge::Of(BackgroundWidget ? BackgroundWidget->Panel() : nullptr);
    // The map runs in ascending order of the former queues, and one new queue is used per group,
    // so groups keep their order and materials that shared a queue still share one.
    for (const auto& [before, materials] : mMaterials) {
        for (const auto& material : materials) {
            material->SetQueue(first);
            PanelEdge::Set(*material, edge);
            material->SetKeyword("_UIBLEND", enableBlend);
            if (enableBlend) {
                material->SetVector("_PanelDefaultPos1", {DefaultLeftTop, DefaultLeftBottom});
                material->SetVector("_PanelDefaultPos2", {DefaultRightTop, DefaultRightBottom});
                material->SetVector("_PanelOffsetPos1", {OffsetLeftTop, OffsetLeftBottom});
                material->SetVector("_PanelOffsetPos2", {OffsetRightTop, OffsetRightBottom});
            }
        }
        ++first;
    }
}

void ChangeRenderQueue::OnFrame() {
    if (BackgroundWidget && std::exchange(mPose, GetNode().PoseVersion()) != mPose) BackgroundWidget->MarkAsChanged();
}

void ChangeRenderLayermask::OnRefreshSelf() {
    mRenders = GetNode().GetAllBelow<engine::Renderer>(engine::Search::All);
    // Becomes 1 when there is something to draw and 0 otherwise, matching the single layer after
    // the widget's that OnRender takes.
    layerOffset = !mRenders.empty();
}

void ChangeRenderLayermask::OnResetSelf() {
    SetLayer(mRenders, 0);
    mRenders.clear();
}

void ChangeRenderLayermask::OnRender(const std::shared_ptr<engine::Material>&, int layer) {
    SetLayer(mRenders, layer + 1);
}

void ChangeRenderQueueEx::OnCreate() {
    if (BackgroundWidget)
        RefleshRenderQueue();
    else
        GameObjectExtension::SetRenderQueue(GetNode(), CustomRenderQueue);
}

void ChangeRenderQueueEx::OnFrame() {
    // Ten frames pass and the eleventh refreshes, after which the count starts over.
    if (++mCount < 11) return;
    mCount = 0;
    RefleshRenderQueue();
}

void ChangeRenderQueueEx::RefleshRenderQueue() {
    engine::Start(this, Rebase());
}

engine::Routine ChangeRenderQueueEx::Rebase() {
    co_await engine::EndOfFrame();
    co_await engine::EndOfFrame();
    int queue = CustomRenderQueue;
    // The widget is looked at after the waits, not when the routine was started. One without a
    // draw call gives queue 0, while CustomRenderQueue serves where there is no widget.
    if (BackgroundWidget) {
        const auto drawCall = BackgroundWidget->DrawCall();
        queue = drawCall ? drawCall->RenderQueue() : 0;
    }
    GameObjectExtension::SetRenderQueue(GetNode(), queue);
}

}  // namespace client
