/*
 * Gathers the bone matrices of a frame in memory and sends them to a texture when a draw needs
 * them. `Add` appends rows and `Upload` writes what has come since the last upload, so the two may
 * alternate within a frame. `Clear` resets the counts but keeps the memory and the texture for the
 * next frame.
 */
#include "engine/render/BonePalette.h"

#include <algorithm>
#include <bit>

#include "engine/render/Texture.h"

namespace engine {
namespace {

/// The texels in a row of the texture: 256 bones of three texels each, as `AddBone` in Shader.cpp reads them.
constexpr std::size_t Width = 256 * 3;

}  // namespace

void BonePalette::Clear() {
    static unsigned last = 0;
    mFrame = ++last;
    mCount = mUploaded = 0;
}

int BonePalette::Add(std::span<const glm::vec4> rows) {
    const std::size_t first = mCount;
    mCount += rows.size();
    // Rounds up to whole rows: 257 bones are 771 texels and take 1536.
    if (mTexels.size() < mCount) mTexels.resize((mCount + Width - 1) / Width * Width);
    std::ranges::copy(rows, mTexels.begin() + std::ptrdiff_t(first));
    return static_cast<int>(first / 3);
}

const Texture* BonePalette::Upload() {
    const std::size_t rows = std::max<std::size_t>(mTexels.size() / Width, 1);
    if (!mTexture || std::size_t(mTexture->Height()) < rows) {
        mTexture = std::make_shared<Texture>(int(Width), int(std::bit_ceil(rows)), TextureFormat::Rgba32Float);
        // A new texture holds nothing, so earlier bones are sent again.
        mUploaded = 0;
    }
    if (mUploaded < mCount) {
        // A row begun earlier is written again: from 300 to 900 texels, rows 0 and 1 go.
        const std::size_t first = mUploaded / Width, end = (mCount + Width - 1) / Width;
        mTexture->WritePart(0, int(first), int(Width), int(end - first), &mTexels[first * Width]);
        mUploaded = mCount;
    }
    return mTexture.get();
}

}  // namespace engine
