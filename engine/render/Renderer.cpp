/*
 * Keeps enabled renderers on one roster, hands out their materials by slot, and works out the
 * stencil test for sprite masks and the world bounds of meshes. A renderer that is disabled leaves
 * only a gap in the roster, so this may happen while the list is walked. Bounds are worked out
 * when asked for and kept until the pose or the mesh version changes.
 */
#include "engine/render/Renderer.h"

#include <algorithm>

#include "engine/object/Node.h"
#include "engine/render/Mesh.h"
#include "engine/render/SpriteMask.h"

namespace engine {

Roster<Renderer>& Renderer::All() {
    static Roster<Renderer> all;
    return all;
}

void Renderer::OnEnable() {
    All().Join(*this);
}
void Renderer::OnDisable() {
    All().Leave(*this);
}

std::shared_ptr<Material> Renderer::SharedMaterial(int slot) const {
    return slot >= 0 && slot < MaterialCount() ? materials[static_cast<std::size_t>(slot)] : nullptr;
}

void Renderer::SetSharedMaterial(std::shared_ptr<Material> material, int slot) {
    if (slot < 0) return;
    // Slots in between stay null: setting slot 3 where there was one material leaves 1 and 2
    // empty.
    if (slot >= MaterialCount()) materials.resize(static_cast<std::size_t>(slot) + 1);
    materials[static_cast<std::size_t>(slot)] = std::move(material);
}

std::shared_ptr<Material> Renderer::OwnMaterial(int slot) {
    const auto shared = SharedMaterial(slot);
    std::erase_if(mOwned, [](const auto& own) { return own.expired(); });
    // A copy made earlier sits in the slot and is still alive in mOwned, so it is returned instead
    // of being copied again.
    if (!shared || std::ranges::any_of(mOwned, [&](const auto& own) { return own.lock() == shared; })) return shared;
    auto own = std::make_shared<Material>(*shared);
    mOwned.push_back(own);
    SetSharedMaterial(own, slot);
    return own;
}

const glm::mat4& Renderer::MeshToWorld() const {
    return GetNode().WorldMatrix();
}

StencilState Renderer::OwnStencil() const {
    StencilState stencil;
    if (maskInteraction == MaskInteraction::None) return stencil;
    const bool isInside = maskInteraction == MaskInteraction::VisibleInsideMask;
    stencil.enabled = true;
    stencil.readMask = SpriteMask::MarksFor(sortingOrder);
    stencil.compare = isInside ? CompareFunction::NotEqual : CompareFunction::Equal;
    return stencil;
}

const Bounds& MeshRenderer::WorldBounds() const {
    const std::uint32_t pose = GetNode().PoseVersion();
    const unsigned version = mesh ? mesh->Version() : 0;
    if (pose != mBoundsPose || version != mBoundsMesh) {
        mBoundsPose = pose;
        mBoundsMesh = version;
        mBounds = mesh ? mesh->LocalBounds().Transformed(MeshToWorld()) : Bounds();
    }
    return mBounds;
}

}  // namespace engine
