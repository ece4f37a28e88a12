#include "engine/render/SkinnedMeshRenderer.h"

#include <glm/matrix.hpp>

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
    mMatrices.clear();
    if (!mesh) return;

    const std::vector<Bounds>& boxes = mesh->BoneBounds();
    const std::vector<glm::mat4>& binds = mesh->Data().bindMatrices;
    mMatrices.resize(boxes.size(), glm::mat4(0));
    for (std::size_t i = 0; i < boxes.size() && i < bones.size(); ++i) {
        if (!bones[i]) continue;
        mMatrices[i] = i < binds.size() ? bones[i]->WorldMatrix() * binds[i] : bones[i]->WorldMatrix();
        if (!boxes[i].IsEmpty()) mBounds.Add(boxes[i].Transformed(mMatrices[i]));
    }
}

const Bounds& SkinnedMeshRenderer::WorldBounds() const {
    Follow();
    return mBounds;
}

const Texture* SkinnedMeshRenderer::BoneTexture() const {
    Follow();
    const int rows = (static_cast<int>(mMatrices.size()) + BonesInRow - 1) / BonesInRow;
    if (!rows) return nullptr;
    if (!mTexture || mTexture->Height() < rows) {
        mTexture = std::make_shared<Texture>(BonesInRow * 3, rows, TextureFormat::Rgba32Float);
        mUploaded = false;
    }
    if (mUploaded) return mTexture.get();
    mUploaded = true;
    // Three texels hold the rows of a matrix; the fourth row is always the same.
    std::vector<glm::vec4> texels;
    texels.reserve(mMatrices.size() * 3);
    for (const glm::mat4& matrix : mMatrices) {
        const glm::mat4 lying = glm::transpose(matrix);
        texels.insert(texels.end(), {lying[0], lying[1], lying[2]});
    }
    for (int row = 0; row < rows; ++row) {
        const std::size_t first = std::size_t(row) * BonesInRow * 3;
        const std::size_t count = std::min(texels.size() - first, std::size_t(BonesInRow) * 3);
        mTexture->WritePart(0, row, static_cast<int>(count), 1, &texels[first]);
    }
    return mTexture.get();
}

}  // namespace engine
