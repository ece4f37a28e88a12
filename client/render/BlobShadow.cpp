/*
 * Gathers the shadows of all BlobShadow components on one layer into a single render, made on
 * first need and kept in a shared map. A component joins its layer's render when enabled and
 * leaves it when disabled. The material loads separately, and shadows added before it arrives wait
 * in the render's list.
 */
#include "client/render/BlobShadow.h"

#include <string>
#include <utility>

#include "client/render/BatchedMesh.h"
#include "engine/base/Log.h"
#include "engine/object/Layers.h"
#include "engine/object/World.h"
#include "engine/render/SkinnedMeshRenderer.h"

namespace client {

void BatchedBlobShadowRender::OnCreate() {
    BatchedShadowRender::OnCreate();
    constexpr const char* Path = "Material/BlobShadow.mat";
    mMaterial = LoadTicket(Path, [this](const std::shared_ptr<engine::Asset>& asset) {
        if (!asset) return engine::LogError("BlobShadowLoad resObj is null ; bundle:" + std::string(Path));
        const auto material = std::dynamic_pointer_cast<engine::Material>(asset);
        if (!material) return engine::LogError("mat is null");
        WearOnBatch(GetNode().Get<engine::SkinnedMeshRenderer>(), material);
    });
}

engine::Ref<BatchedBlobShadowRender> BlobShadow::RenderOf(int layer) {
    // The lookup adds an empty entry for a new layer, and the reference lets the last line fill
    // it. A render that was destroyed is replaced the same way.
    engine::Ref<BatchedBlobShadowRender>& render = batchedBlobShadowRenders[layer];
    if (render) return render;
    const std::string name = "BatchedBlobShadowRender_" + std::to_string(layer) + "_" + engine::LayerName(layer);
    const auto node = engine::NewNode(name, goParent ? goParent : nullptr);
    node->SetLayer(layer);
    return render = node->Add<BatchedBlobShadowRender>();
}

void BlobShadow::OnEnable() {
    mRender = RenderOf(GetNode().Layer());
    mRender->Add(GetNode(), size, size);
    // OnDisable switches off a render left without shadows, so it must be woken here. This also
    // undoes an earlier Show(layer, false).
    mRender->GetNode().SetActive(true);
}

void BlobShadow::OnFrame() {
    // After Clear the render is gone, and the component joins a new one on its next frame.
    if (!mRender) OnEnable();
}

void BlobShadow::OnDisable() {
    // Leaves the render it joined, even if the node's layer has changed since then.
    const auto render = std::exchange(mRender, nullptr);
    if (!render) return;
    render->Remove(GetNode());
    if (render->IsEmpty()) render->GetNode().SetActive(false);
}

void BlobShadow::Clear() {
    // The map is emptied before the nodes are destroyed, so RenderOf cannot find a render that is
    // on its way out.
    for (const auto& [layer, render] : std::exchange(batchedBlobShadowRenders, {}))
        if (render) engine::DestroyNow(render->GetNode());
}

void BlobShadow::Show(int nLayer, bool isShow) {
    // Uses find so that an unknown layer adds no entry, which also keeps the map unchanged while
    // ActiveAllRenders walks it.
    const auto render = batchedBlobShadowRenders.find(nLayer);
    if (render != batchedBlobShadowRenders.end() && render->second) render->second->GetNode().SetActive(isShow);
}

void BlobShadow::ActiveAllRenders(bool act) {
    for (const auto& [layer, render] : batchedBlobShadowRenders) Show(layer, act);
}

void BlobShadow::ResetParentNode(engine::Ref<engine::Node> parent) {
    // Remembered for renders made later; the loop moves those that exist already.
    goParent = parent;
    for (const auto& [layer, render] : batchedBlobShadowRenders)
        if (render) render->GetNode().SetParent(parent);
}

}  // namespace client
