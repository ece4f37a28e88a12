#pragma once

#include <array>
#include <cstdint>
#include <glm/mat4x4.hpp>
#include <vector>

#include "engine/math/Types.h"
#include "engine/object/Asset.h"
#include "engine/object/Enlisted.h"
#include "engine/render/DriverObject.h"
#include "engine/render/Picture.h"

namespace engine {

/// By which bones a vertex moves, and how much by each. The greatest weight comes first; all add up to 1.
struct BoneWeights {
    std::array<std::uint16_t, 4> bones{};
    std::array<float, 4> weights{1, 0, 0, 0};
};

/// How a vertex stands beside its position, in a shape that faces each camera that draws it.
struct FacingOffset {
    /// To the right and up for the camera; where there is a way, across that and along it.
    glm::vec2 offset{0};
    /// In the world.
    glm::vec3 way{0};
};

/// The vertices and triangles of a mesh. Each list but the positions is empty or as long as they are.
struct MeshData {
    enum class Topology { Triangles, Lines };
    struct Part {
        std::uint32_t firstIndex = 0;
        std::uint32_t indexCount = 0;
        Topology topology = Topology::Triangles;
    };

    std::vector<glm::vec3> positions;
    std::vector<glm::vec3> normals;
    /// The fourth number is the side of the second tangent, 1 or -1.
    std::vector<glm::vec4> tangents;
    std::vector<glm::vec2> uvs;
    std::vector<glm::vec2> uvs2;
    std::vector<ByteColor> colors;
    std::vector<BoneWeights> weights;
    std::vector<FacingOffset> offsets;
    /// From the space of the mesh into that of each bone.
    std::vector<glm::mat4> bindMatrices;

    /// Triangles are clockwise as seen from their front.
    std::vector<std::uint32_t> indices;
    /// Each is drawn with a material of its own. Without any, all indices are one part.
    std::vector<Part> parts;

    void Clear();
    /// Indices for as many quads as there are positions, each of four corners that go round clockwise.
    void IndexQuads();
    /// Normals from the triangles, smooth where they share vertices.
    void ComputeNormals();
};

/// A shape. Editing it in place is as cheap as making it anew.
class Mesh : public Asset {
public:
    Mesh() = default;
    explicit Mesh(MeshData data) : mData(std::move(data)) {}
    /// A square of side 1 that faces -z, its middle at the origin.
    static std::shared_ptr<Mesh> Quad();
    static std::shared_ptr<Mesh> Cube();

    const MeshData& Data() const { return mData; }
    /// The data for editing. Each call marks the mesh as changed, so call it again for each round of changes.
    MeshData& Edit();
    /// Never the same for two meshes, nor for two states of one.
    unsigned Version() const { return mVersion; }
    const Bounds& LocalBounds() const;
    /// For each bone that the weights name, the box around the vertices that follow it, in the space of the mesh.
    const std::vector<Bounds>& BoneBounds() const;
    /// In bytes.
    std::size_t MemorySize() const;
    int PartCount() const { return mData.parts.empty() ? 1 : static_cast<int>(mData.parts.size()); }

    /// For the drawing code of this folder. Draws one part with the program in use; false when it cannot be drawn.
    bool Draw(int part) const;

private:
    bool Upload() const;

    MeshData mData;
    static inline unsigned sLastVersion = 0;
    unsigned mVersion = ++sLastVersion;
    mutable Bounds mBounds;
    mutable unsigned mBoundsVersion = 0;
    mutable std::vector<Bounds> mBoneBounds;
    mutable unsigned mBoneBoundsVersion = 0;
    mutable unsigned mUploadedVersion = 0;
    mutable bool mIsSound = false;
    mutable DriverObject mVertices{DriverObject::Kind::Buffer};
    mutable DriverObject mIndices{DriverObject::Kind::Buffer};
    mutable DriverObject mLayout{DriverObject::Kind::VertexArray};
    Enlisted<Mesh> mEnlisted{*this};
};

}  // namespace engine
