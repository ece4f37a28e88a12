/*
 * Keeps a list of nodes with shadow sizes and rebuilds their common mesh late in the frame, only
 * after the list has changed. Moving nodes need no rebuild, since each square follows its node as
 * a bone.
 */
#include "client/render/BatchedShadowRender.h"

#include "client/render/BatchedMesh.h"
#include "engine/object/Node.h"
#include "engine/render/SkinnedMeshRenderer.h"

namespace client {

void BatchedShadowRender::OnCreate() {
    const auto renderer = GetNode().Add<engine::SkinnedMeshRenderer>();
    renderer->shadowCasting = engine::ShadowCasting::Off;
    renderer->receivesShadows = false;
    // Its mesh comes at the end of a frame, and enables it.
    renderer->SetEnabled(false);
}

void BatchedShadowRender::Add(engine::Ref<engine::Node> node, float sizeX, float sizeZ) {
    // Adding a node twice replaces its size instead of doubling its shadow; this call also marks
    // the mesh for rebuilding.
    Remove(node);
    mShadows.push_back({node, {sizeX, sizeZ}});
}

void BatchedShadowRender::Remove(engine::Ref<engine::Node> node) {
    // Entries whose node no longer exists go at the same time.
    std::erase_if(mShadows, [=](const Shadow& shadow) { return !shadow.node || shadow.node == node; });
    mNeedUpdateMesh = true;
}

void BatchedShadowRender::OnLate() {
    const auto renderer = GetNode().Get<engine::SkinnedMeshRenderer>();
    // The mark stays set while the material is missing, so the mesh is built once it arrives.
    if (!mNeedUpdateMesh || !renderer || !renderer->SharedMaterial()) return;
    mNeedUpdateMesh = false;
    // Just above the ground.
    constexpr float Height = 0.01f;
    BatchedMesh mesh(*renderer);
    for (const Shadow& shadow : mShadows) mesh.AddSquare(shadow.node, shadow.halfSize, Height, {0, 0, 1, 1});
}

}  // namespace client
