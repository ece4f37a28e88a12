#pragma once

#include <memory>
#include <vector>

#include "engine/render/Renderer.h"

namespace engine {

/// Draws a mesh whose vertices follow other nodes. Its own node's place does not matter, so that one renderer can draw
/// many things that stand anywhere. Vertices of bones that are gone disappear.
class SkinnedMeshRenderer : public Renderer {
public:
    std::shared_ptr<Mesh> mesh;
    /// As the weights of the mesh count them.
    std::vector<Ref<Node>> bones;

    const Bounds& WorldBounds() const override;
    const Mesh* ShownMesh() const override { return mesh.get(); }
    const Texture* BoneTexture() const override;

private:
    /// Works out the bones' matrices when one of them has moved.
    void Follow() const;

    /// The matrices of the bones, as the texture holds them.
    mutable std::vector<glm::vec4> mTexels;
    mutable std::shared_ptr<Texture> mTexture;
    mutable bool mUploaded = false;
    mutable Bounds mBounds;
    mutable std::uint64_t mPose = ~std::uint64_t(0);
    mutable unsigned mMeshVersion = 0;

    BOOST_DESCRIBE_CLASS(SkinnedMeshRenderer, (Renderer), (mesh, bones), (), ())
};

}  // namespace engine
