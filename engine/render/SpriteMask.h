#pragma once

#include "engine/render/Renderer.h"

namespace engine {

/// Cuts what stands in front of it to the shape of its picture, or leaves a hole of that shape: each renderer decides
/// by its `maskInteraction`. Its material has the shader "Mask"; without a picture it is a square. Masks of one range
/// work together.
class SpriteMask : public MeshRenderer {
public:
    SpriteMask();

    // Without a range of its own it reaches everything, otherwise only sorting orders from the back to the front one.
    bool isCustomRangeActive = false;
    int backSortingOrder = 0;
    int frontSortingOrder = 0;

    StencilState OwnStencil() const override;
    /// The bits of the stencil in which masks for this sorting order leave their marks.
    static std::uint8_t MarksFor(int sortingOrder);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    bool HasRangeOf(const SpriteMask& other) const;
    bool Reaches(int order) const;
    std::uint8_t Mark() const;

    static inline std::vector<Ref<SpriteMask>> sEnabled;

    BOOST_DESCRIBE_CLASS(SpriteMask, (MeshRenderer), (isCustomRangeActive, backSortingOrder, frontSortingOrder), (), ())
};

}  // namespace engine
