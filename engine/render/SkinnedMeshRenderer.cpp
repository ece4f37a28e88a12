#include "engine/render/SkinnedMeshRenderer.h"

#include <glm/gtc/matrix_access.hpp>

#include "engine/object/Node.h"
#include "engine/render/Mesh.h"
#include "engine/render/Texture.h"

namespace engine {
namespace {

/// How many bones stand in a row of the texture, as the shaders count them.
constexpr int BonesInRow = 256;

}  // namespace

void SkinnedMeshRenderer::Follow() const {
    // The versions only grow, so their sum changes whenever one of them does.
    std::uint64_t pose = bones.size();
    for (const Ref<Node>& bone : bones) pose = pose * 31 + (bone ? bone->PoseVersion() + bone.Id() : 0);
    const unsigned version = mesh ? mesh->Version() : 0;
    if (pose == mPose && version == mMeshVersion) return;
    mPose = pose;
    mMeshVersion = version;
    mUploaded = false;
    mBounds = Bounds();
    mTexels.clear();
    if (!mesh) return;

    const std::vector<Bounds>& boxes = mesh->BoneBounds();
    const std::vector<glm::mat4>& binds = mesh->Data().bindMatrices;
    // Three texels hold the rows of a matrix; the fourth row is always the same.
    mTexels.resize(boxes.size() * 3, glm::vec4(0));
    for (std::size_t i = 0; i < boxes.size() && i < bones.size(); ++i) {
        if (!bones[i]) continue;
        const glm::mat4 matrix = i < binds.size() ? bones[i]->WorldMatrix() * binds[i] : bones[i]->WorldMatrix();
        for (int row = 0; row < 3; ++row) mTexels[i * 3 + std::size_t(row)] = glm::row(matrix, row);
        if (!boxes[i].IsEmpty()) mBounds.Add(boxes[i].Transformed(matrix));
    }
}

const Bounds& SkinnedMeshRenderer::WorldBounds() const {
    Follow();
    return mBounds;
}

const Texture* SkinnedMeshRenderer::BoneTexture() const {
    Follow();
    constexpr std::size_t width = BonesInRow * 3;
    const int rows = static_cast<int>((mTexels.size() + width - 1) / width);
    if (!rows) return nullptr;
    if (!mTexture || mTexture->Height() < rows) {
        mTexture = std::make_shared<Texture>(BonesInRow * 3, rows, TextureFormat::Rgba32Float);
        mUploaded = false;
    }
    if (mUploaded) return mTexture.get();
    mUploaded = true;
    for (int row = 0; row < rows; ++row) {
        const std::size_t first = std::size_t(row) * width;
        mTexture->WritePart(0, row, static_cast<int>(std::min(mTexels.size() - first, width)), 1, &mTexels[first]);
    }
    return mTexture.get();
}

}  // namespace engine
