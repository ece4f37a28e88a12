/*
 * Lets masks write their shapes into the stencil, with one bit for each distinct range of sorting
 * orders. Enabled masks stand in a shared list, from which Mark works out the bit anew at each
 * call. OwnStencil writes that bit and MarksFor gathers the bits to test, so both agree only while
 * the list and the ranges stay the same.
 */
#include "engine/render/SpriteMask.h"

#include <algorithm>

#include "engine/render/Mesh.h"

namespace engine {

SpriteMask::SpriteMask() {
    mesh = Mesh::Quad();
    SetSharedMaterial(std::make_shared<Material>(Shader::BuiltIn("Mask")));
}

void SpriteMask::OnEnable() {
    MeshRenderer::OnEnable();
    sEnabled.push_back(this);
}

void SpriteMask::OnDisable() {
    std::erase(sEnabled, Ref<SpriteMask>(this));
    MeshRenderer::OnDisable();
}

bool SpriteMask::HasRangeOf(const SpriteMask& other) const {
    if (isCustomRangeActive != other.isCustomRangeActive) return false;
    return !isCustomRangeActive ||
           (backSortingOrder == other.backSortingOrder && frontSortingOrder == other.frontSortingOrder);
}

bool SpriteMask::Reaches(int order) const {
    return !isCustomRangeActive || (order >= backSortingOrder && order <= frontSortingOrder);
}

std::uint8_t SpriteMask::Mark() const {
    // Bits for the ranges; those after the eighth share the last one.
    int ranges = 0;
    // Counts the distinct ranges before the first mask with this range. With ranges A, B, A, C in
    // the list, both A get 1, B gets 2 and C gets 4.
    for (auto mask = sEnabled.begin(); mask != sEnabled.end() && !HasRangeOf(**mask); ++mask)
        if (std::none_of(sEnabled.begin(), mask, [&](const auto& before) { return (*mask)->HasRangeOf(*before); }))
            ++ranges;
    return static_cast<std::uint8_t>(1 << std::min(ranges, 7));
}

StencilState SpriteMask::OwnStencil() const {
    StencilState stencil;
    stencil.enabled = true;
    // All bits are set here, but the write mask lets only this range's bit through, so the marks
    // of other ranges survive.
    stencil.reference = 255;
    stencil.writeMask = Mark();
    stencil.pass = StencilOperation::Replace;
    return stencil;
}

std::uint8_t SpriteMask::MarksFor(int sortingOrder) {
    int marks = 0;
    for (const auto& mask : sEnabled)
        if (mask->Reaches(sortingOrder)) marks |= mask->Mark();
    return static_cast<std::uint8_t>(marks);
}

}  // namespace engine
