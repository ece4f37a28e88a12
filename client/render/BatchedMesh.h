#pragma once

#include <memory>

#include "engine/object/Ref.h"
#include "engine/render/Mesh.h"

namespace engine {
class Material;
class Node;
class SkinnedMeshRenderer;
}  // namespace engine

namespace client {

/// Many small shapes in one mesh, so that one draw shows them all. Each follows a node of its own, and has its number
/// as the vertex colour: the mesh is only made anew when a shape comes or goes.
class BatchedMesh {
public:
    /// Begins the mesh of this renderer anew.
    explicit BatchedMesh(engine::SkinnedMeshRenderer& renderer);
    /// Disables the renderer when nothing was added.
    ~BatchedMesh();
    BatchedMesh(const BatchedMesh&) = delete;
    BatchedMesh& operator=(const BatchedMesh&) = delete;

    /// A level rectangle around the node, with a part of the texture.
    void AddSquare(engine::Ref<engine::Node> node, glm::vec2 halfSize, float height, const engine::Rect& uvs);
    void AddMesh(engine::Ref<engine::Node> node, const engine::MeshData& shape, const engine::Rect& uvs);

private:
    void AddVertex(glm::vec3 position, glm::vec2 uv, const engine::Rect& uvs);

    engine::SkinnedMeshRenderer& mRenderer;
    engine::MeshData& mData;
};

/// Gives the renderer of such a mesh its material, some frames later if there is no program for it yet.
void WearOnBatch(engine::Ref<engine::SkinnedMeshRenderer> renderer, std::shared_ptr<engine::Material> material);

}  // namespace client
