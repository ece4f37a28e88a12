/*
 * Builds one skinned mesh out of many shapes, binding each to its node as a bone. The constructor
 * empties the renderer's mesh and bones, the Add methods append to both, and the destructor
 * switches the renderer on or off. The object should therefore live just as long as the building
 * takes.
 */
#include "client/render/BatchedMesh.h"

#include "engine/object/Node.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "engine/render/WarmUp.h"

namespace client {
namespace {

engine::MeshData& BeginMesh(engine::SkinnedMeshRenderer& renderer) {
    if (!renderer.mesh) renderer.mesh = std::make_shared<engine::Mesh>();
    return renderer.mesh->Edit();
}

}  // namespace

BatchedMesh::BatchedMesh(engine::SkinnedMeshRenderer& renderer) : mRenderer(renderer), mData(BeginMesh(renderer)) {
    mData.Clear();
    mRenderer.bones.clear();
}

BatchedMesh::~BatchedMesh() {
    mRenderer.SetEnabled(!mData.positions.empty());
}

void BatchedMesh::AddVertex(glm::vec3 position, glm::vec2 uv, const engine::Rect& uvs) {
    // The shape's node must already be the last bone, which is why AddSquare and AddMesh push it
    // before any vertex.
    const std::size_t bone = mRenderer.bones.size() - 1;
    // Colours tell apart only bones 0 to 255, while the weight's index has 16 bits.
    const auto number = static_cast<std::uint8_t>(bone);
    mData.positions.push_back(position);
    // Maps the shape's 0 to 1 range into its part of the texture: corner (1, 1) in a part at (0.5,
    // 0) sized 0.25 by 0.5 becomes (0.75, 0.5).
    mData.uvs.push_back(glm::vec2(uvs.x, uvs.y) + uv * glm::vec2(uvs.width, uvs.height));
    mData.colors.push_back({number, number, number, number});
    mData.weights.push_back({{static_cast<std::uint16_t>(bone)}});
}

void BatchedMesh::AddSquare(engine::Ref<engine::Node> node, glm::vec2 halfSize, float height, const engine::Rect& uvs) {
    const auto first = static_cast<std::uint32_t>(mData.positions.size());
    mRenderer.bones.push_back(node);
    for (const glm::vec2 corner : {glm::vec2(1, 1), {1, 0}, {0, 1}, {0, 0}}) {
        // Corner (1, 0) with half sizes (2, 3) lands at x 2, z -3.
        const glm::vec2 place = (corner * 2.0f - 1.0f) * halfSize;
        AddVertex({place.x, height, place.y}, corner, uvs);
    }
    // Two triangles share the edge between corners 1 and 2. Indices count from the square's first
    // vertex, so a second square gets 4, 5, 6, 6, 5, 7.
    for (const std::uint32_t corner : {0, 1, 2, 2, 1, 3}) mData.indices.push_back(first + corner);
}

void BatchedMesh::AddMesh(engine::Ref<engine::Node> node, const engine::MeshData& shape, const engine::Rect& uvs) {
    const auto first = static_cast<std::uint32_t>(mData.positions.size());
    mRenderer.bones.push_back(node);
    for (std::size_t i = 0; i < shape.positions.size(); ++i)
        AddVertex(shape.positions[i], shape.uvs.empty() ? glm::vec2(0) : shape.uvs[i], uvs);
    for (const std::uint32_t index : shape.indices) mData.indices.push_back(first + index);
}

void WearOnBatch(engine::Ref<engine::SkinnedMeshRenderer> renderer, std::shared_ptr<engine::Material> material) {
    // The renderer may be gone when the warm-up ends, so it is checked again then.
    engine::WarmUpLater({{material, engine::VertexForm::Skinned}})->WhenDone([=] {
        if (renderer) renderer->SetSharedMaterial(material);
    });
}

}  // namespace client
