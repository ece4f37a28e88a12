/*
 * Builds shapes on the processor and draws them through OpenGL ES. Edit gives a mesh a new version
 * number, and the boxes and the driver's buffers each remember the version they were made from, so
 * they are renewed only when next asked for. Draw calls Upload when that version differs; Upload
 * checks the lists with the table from AttributesOf before it hands them to the driver. The order
 * of that table gives the attribute locations.
 */
#include "engine/render/Mesh.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <cstring>

#include "engine/base/Log.h"
#include "engine/math/Space.h"
#include "engine/render/RenderDevice.h"

namespace engine {
namespace {

/// A vertex attribute as the driver reads it; the number in the row is its location in the shaders.
struct Attribute {
    /// Null where it stands in the list of the one before, after the `start` bytes of that.
    const void* data;
    // With 0 the attribute is switched off at upload.
    std::size_t count;
    std::size_t bytes;
    int parts;
    GLenum type;
    bool normalized;
    std::size_t start = 0;
};

// The rows point into the lists of `data`, so they hold only until one of those lists changes.
std::array<Attribute, 10> AttributesOf(const MeshData& data) {
    const auto row = [](const auto& list, int parts, GLenum type = GL_FLOAT) {
        return Attribute{list.data(), list.size(), sizeof list[0], parts, type, type == GL_UNSIGNED_BYTE};
    };
    // Must directly follow the row whose list it shares, because Upload reuses the start of the
    // last list it copied. BoneWeights, for example, has 8 bytes of bones and then 16 of weights:
    // both rows step by 24 bytes, the second beginning 8 bytes later.
    const auto further = [](const auto& list, int parts, std::size_t start) {
        return Attribute{nullptr, list.size(), sizeof list[0], parts, GL_FLOAT, false, start};
    };
    return {row(data.positions, 3),
            row(data.normals, 3),
            row(data.tangents, 4),
            row(data.uvs, 2),
            row(data.uvs2, 2),
            row(data.colors, 4, GL_UNSIGNED_BYTE),
            row(data.weights, 4, GL_UNSIGNED_SHORT),
            further(data.weights, 4, offsetof(BoneWeights, weights)),
            row(data.offsets, 2),
            further(data.offsets, 3, offsetof(FacingOffset, way))};
}

/// Whether the driver would read nothing beyond the ends of the lists.
bool IsWhole(const MeshData& data, const std::array<Attribute, 10>& rows) {
    const std::size_t count = data.positions.size();
    return std::ranges::all_of(rows, [&](const Attribute& row) { return !row.count || row.count == count; }) &&
           std::ranges::all_of(data.indices, [&](std::uint32_t index) { return index < count; }) &&
           std::ranges::all_of(data.parts, [&](const MeshData::Part& part) {
               // Widened before the addition, so that where std::size_t has 64 bits two large
               // numbers cannot wrap round to a small sum.
               return std::size_t(part.firstIndex) + part.indexCount <= data.indices.size();
           });
}

}  // namespace

void MeshData::Clear() {
    // Keeps the memory of the lists.
    positions.clear();
    normals.clear();
    tangents.clear();
    uvs.clear();
    uvs2.clear();
    colors.clear();
    weights.clear();
    offsets.clear();
    bindMatrices.clear();
    indices.clear();
    parts.clear();
}

// Keeps the whole quads already in the list and writes only the further ones, so the indices there
// must come from an earlier call. With 8 positions and 6 indices it starts at i = 6 and adds 4, 5,
// 6, 4, 6, 7. Positions beyond a multiple of four get no indices, and surplus indices are cut off.
void MeshData::IndexQuads() {
    const std::size_t count = positions.size() / 4 * 6;
    std::size_t i = std::min(indices.size(), count) / 6 * 6;
    indices.resize(count);
    for (; i < count; i += 6) {
        const auto first = static_cast<std::uint32_t>(i / 6 * 4);
        const std::uint32_t corners[] = {first, first + 1, first + 2, first, first + 2, first + 3};
        std::copy(std::begin(corners), std::end(corners), indices.begin() + static_cast<std::ptrdiff_t>(i));
    }
}

// Needs indices that lie within the positions; they are not checked here.
void MeshData::ComputeNormals() {
    normals.assign(positions.size(), glm::vec3(0));
    for (std::size_t i = 0; i + 2 < indices.size(); i += 3) {
        const auto a = indices[i], b = indices[i + 1], c = indices[i + 2];
        // Left at its length, which is twice the area of the triangle, so that large triangles
        // count for more in the sum at a shared corner.
        const glm::vec3 normal = glm::cross(positions[b] - positions[a], positions[c] - positions[a]);
        for (const auto corner : {a, b, c}) normals[corner] += normal;
    }
    for (glm::vec3& normal : normals) normal = Normalized(normal);
}

std::shared_ptr<Mesh> Mesh::Quad() {
    MeshData data;
    data.positions = {{-0.5f, -0.5f, 0}, {-0.5f, 0.5f, 0}, {0.5f, 0.5f, 0}, {0.5f, -0.5f, 0}};
    data.normals.assign(4, {0, 0, -1});
    data.uvs = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    data.IndexQuads();
    return std::make_shared<Mesh>(std::move(data));
}

// Turns one quad into six sides. Each side has four vertices of its own, 24 in all, because a
// shared corner could hold only one normal and the edges would look round.
std::shared_ptr<Mesh> Mesh::Cube() {
    MeshData data;
    const glm::quat sides[] = {FromEuler({0, 0, 0}),   FromEuler({0, 90, 0}), FromEuler({0, 180, 0}),
                               FromEuler({0, 270, 0}), FromEuler({90, 0, 0}), FromEuler({-90, 0, 0})};
    const auto quad = Quad();
    for (const glm::quat& side : sides)
        for (std::size_t i = 0; i < 4; ++i) {
            // Moved half a side along -z first, so that the turn about the origin carries it to
            // its place on the cube.
            data.positions.push_back(side * (quad->Data().positions[i] - glm::vec3(0, 0, 0.5f)));
            data.normals.push_back(side * glm::vec3(0, 0, -1));
            data.uvs.push_back(quad->Data().uvs[i]);
        }
    data.IndexQuads();
    return std::make_shared<Mesh>(std::move(data));
}

// The version rises at the call, not at the write. Changes made through a kept reference after a
// draw or a query of the boxes would go unnoticed.
MeshData& Mesh::Edit() {
    mVersion = ++sLastVersion;
    return mData;
}

const Bounds& Mesh::LocalBounds() const {
    // Versions begin at 1, so the 0 that each cache starts with makes the first query compute.
    if (mBoundsVersion != mVersion) {
        mBoundsVersion = mVersion;
        mBounds = Bounds();
        for (const glm::vec3 position : mData.positions) mBounds.Add(position);
    }
    return mBounds;
}

// Counts the elements in use, not the reserved memory, and leaves out the parts.
std::size_t Mesh::MemorySize() const {
    const auto bytes = [](const auto& list) { return list.size() * sizeof(list[0]); };
    return bytes(mData.positions) + bytes(mData.normals) + bytes(mData.tangents) + bytes(mData.uvs) +
           bytes(mData.uvs2) + bytes(mData.colors) + bytes(mData.weights) + bytes(mData.offsets) +
           bytes(mData.bindMatrices) + bytes(mData.indices);
}

const std::vector<Bounds>& Mesh::BoneBounds() const {
    if (mBoneBoundsVersion == mVersion) return mBoneBounds;
    mBoneBoundsVersion = mVersion;
    mBoneBounds.clear();
    for (std::size_t i = 0; i < mData.weights.size() && i < mData.positions.size(); ++i)
        for (std::size_t k = 0; k < 4; ++k) {
            // Unused places have weight 0 but still name a bone, often bone 0, whose box would
            // grow for nothing.
            if (mData.weights[i].weights[k] <= 0) continue;
            const std::size_t bone = mData.weights[i].bones[k];
            // The list ends at the highest bone with a weight; bones between that no vertex
            // follows keep a default box.
            if (bone >= mBoneBounds.size()) mBoneBounds.resize(bone + 1);
            // The bind matrices come with the pose, so these boxes are still in the space of the mesh.
            mBoneBounds[bone].Add(mData.positions[i]);
        }
    return mBoneBounds;
}

bool Mesh::Upload() const {
    // Also for a mesh that is not whole: Draw would otherwise check it again, and log it, in each frame.
    if (!mLayout.IsMade()) {
        mLayout.Make();
        mVertices.Make();
        mIndices.Make();
    }
    const auto rows = AttributesOf(mData);
    if (!IsWhole(mData, rows)) {
        LogError("The mesh " + AssetName() + " has indices without vertices or lists of different length.");
        return false;
    }

    // The vertex array has to be bound first, since it records the index buffer and the attribute
    // settings that follow.
    RenderDevice::Current().BindVertices(mLayout.Name());
    glBindBuffer(GL_ARRAY_BUFFER, mVertices.Name());
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, mIndices.Name());

    // The attributes stand one after the other in the same buffer.
    std::size_t size = 0;
    for (const Attribute& row : rows)
        if (row.data) size += row.count * row.bytes;
    // Only reserves the memory; the loop below copies each list into its stretch.
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(size), nullptr, GL_DYNAMIC_DRAW);
    std::size_t start = 0, end = 0;
    for (GLuint place = 0; place < rows.size(); ++place) {
        const Attribute& row = rows[place];
        if (!row.count) {
            glDisableVertexAttribArray(place);
            continue;
        }
        glEnableVertexAttribArray(place);
        if (row.data) {
            start = end;
            end += row.count * row.bytes;
            glBufferSubData(GL_ARRAY_BUFFER, GLintptr(start), GLsizeiptr(row.count * row.bytes), row.data);
        }
        // With a buffer bound, this pointer is read as an offset in bytes.
        const auto* first = reinterpret_cast<const void*>(start + row.start);
        // Bone numbers must reach the shader as integers; the other call would turn them into
        // floats.
        if (row.type == GL_UNSIGNED_SHORT)
            glVertexAttribIPointer(place, row.parts, row.type, GLsizei(row.bytes), first);
        else
            glVertexAttribPointer(place, row.parts, row.type, row.normalized, GLsizei(row.bytes), first);
    }
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(mData.indices.size() * sizeof(std::uint32_t)),
                 mData.indices.data(), GL_DYNAMIC_DRAW);
    return true;
}

bool Mesh::Draw(int part) const {
    if (!mLayout.IsMade() || mUploadedVersion != mVersion) {
        // Noted before the outcome is known, so a mesh that fails is tried again only after the
        // next Edit.
        mUploadedVersion = mVersion;
        mIsSound = Upload();
    }
    MeshData::Part drawn{0, static_cast<std::uint32_t>(mData.indices.size())};
    // A number past the end draws the last part, and so does a negative one, which the cast makes
    // huge.
    if (!mData.parts.empty()) drawn = mData.parts[std::min(static_cast<std::size_t>(part), mData.parts.size() - 1)];
    if (!mIsSound || !drawn.indexCount) return false;
    RenderDevice::Current().BindVertices(mLayout.Name());
    // The driver wants the start in bytes: index 6 lies at byte 24.
    glDrawElements(drawn.topology == MeshData::Topology::Lines ? GL_LINES : GL_TRIANGLES, GLsizei(drawn.indexCount),
                   GL_UNSIGNED_INT, reinterpret_cast<const void*>(drawn.firstIndex * sizeof(std::uint32_t)));
    return true;
}

}  // namespace engine
