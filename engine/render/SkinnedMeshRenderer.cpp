/*
 * Keeps the bone matrices and world bounds of a skinned mesh, and works them out only when they
 * are asked for and something has changed. WorldBounds and FirstBone both go through Follow first,
 * which compares poses and mesh version with those of the last time. FirstBone then puts the rows
 * into the palette at most once a frame, unless the pose changes in between.
 */
#include "engine/render/SkinnedMeshRenderer.h"

#include <glm/gtc/matrix_access.hpp>

#include "engine/base/Log.h"
#include "engine/object/Node.h"
#include "engine/render/BonePalette.h"
#include "engine/render/Mesh.h"

namespace engine {

void SkinnedMeshRenderer::Follow() const {
    // A hash of all poses that count, which tells cheaply whether any of them has changed.
    std::uint64_t pose = GetNode().PoseVersion();
    // The factor makes the order of the bones count, and the id tells apart two bones with equal
    // versions.
    for (const Ref<Node>& bone : bones) pose = pose * 31 + (bone ? bone->PoseVersion() + bone.Id() : 0);
    const unsigned version = mesh ? mesh->Version() : 0;
    if (pose == mPose && version == mMeshVersion) return;
    mPose = pose;
    mMeshVersion = version;
    // The rows in the palette are out of date, so FirstBone has to add them again, even within the
    // same frame.
    mPaletteFrame = 0;
    mBounds = Bounds();
    mBoneRows.clear();
    if (!mesh) {
        if (SharedMaterial())
            LogError(GetNode().Path() + " has the material of a figure, but no mesh: no model has such a part");
        return;
    }

    const std::vector<Bounds>& boxes = mesh->BoneBounds();
    const std::vector<glm::mat4>& binds = mesh->Data().bindMatrices;
    // Bones that are gone keep rows of zeros, which draw all their vertices together into one
    // point.
    mBoneRows.resize(boxes.size() * 3, glm::vec4(0));
    for (std::size_t i = 0; i < boxes.size() && i < bones.size(); ++i) {
        if (!bones[i]) continue;
        const glm::mat4 matrix = i < binds.size() ? bones[i]->WorldMatrix() * binds[i] : bones[i]->WorldMatrix();
        for (int row = 0; row < 3; ++row) mBoneRows[i * 3 + std::size_t(row)] = glm::row(matrix, row);
        // A vertex between several bones lies between the places they give it, so the box around
        // all the moved boxes holds it too.
        if (!boxes[i].IsEmpty()) mBounds.Add(boxes[i].Transformed(matrix));
    }
    if (boxes.empty()) mBounds = mesh->LocalBounds().Transformed(MeshToWorld());
}

const Bounds& SkinnedMeshRenderer::WorldBounds() const {
    Follow();
    return mBounds;
}

VertexForm SkinnedMeshRenderer::Vertices() const {
    return mesh && mesh->BoneBounds().empty() ? VertexForm::Plain : VertexForm::Skinned;
}

int SkinnedMeshRenderer::FirstBone(BonePalette& palette) const {
    Follow();
    if (mBoneRows.empty()) return -1;
    if (std::exchange(mPaletteFrame, palette.Frame()) != palette.Frame()) mFirstBone = palette.Add(mBoneRows);
    return mFirstBone;
}

}  // namespace engine
