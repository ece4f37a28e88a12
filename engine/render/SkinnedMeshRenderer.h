#pragma once

#include <memory>
#include <vector>

#include "engine/render/Renderer.h"

namespace engine {

/// Draws a mesh whose vertices follow other nodes. Its own node's place does not matter, so that one renderer can draw
/// many things that stand anywhere. Vertices of bones that are gone disappear. A mesh without weights stands at the
/// node.
class SkinnedMeshRenderer : public Renderer {
public:
    std::shared_ptr<Mesh> mesh;
    /// In the order in which the weights of the mesh count them.
    std::vector<Ref<Node>> bones;

    const Bounds& WorldBounds() const override;
    const Mesh* ShownMesh() const override { return mesh.get(); }
    VertexForm Vertices() const override;
    int FirstBone(BonePalette& palette) const override;

private:
    /// Works out the bones' matrices when one of them has moved.
    void Follow() const;

    /// Three rows of a matrix for each bone; the fourth row is always the same.
    mutable std::vector<glm::vec4> mBoneRows;
    /// Its place in the palette, and the frame in which it has that; 0 when it has none.
    mutable int mFirstBone = 0;
    mutable unsigned mPaletteFrame = 0;
    mutable Bounds mBounds;
    mutable std::uint64_t mPose = ~std::uint64_t(0);
    mutable unsigned mMeshVersion = 0;

    BOOST_DESCRIBE_CLASS(SkinnedMeshRenderer, (Renderer), (mesh, bones), (), ())
};

}  // namespace engine
