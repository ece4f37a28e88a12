#pragma once

#include <glm/vec4.hpp>
#include <memory>
#include <span>
#include <vector>

namespace engine {

class Texture;

/// The matrices of all bones that are drawn in a frame, in one texture: the driver takes in one picture instead of one
/// for each part of each figure.
class BonePalette {
public:
    BonePalette() { Clear(); }
    /// A new frame begins, without bones.
    void Clear();
    /// Never the same for two frames.
    unsigned Frame() const { return mFrame; }

    /// Three rows for each bone. Returns the number of the first one, as shaders count them.
    int Add(std::span<const glm::vec4> rows);
    /// The texture with all bones that were added so far.
    const Texture* Upload();

private:
    unsigned mFrame = 0;
    /// In whole rows of the texture.
    std::vector<glm::vec4> mTexels;
    std::size_t mCount = 0;
    /// How many of them the texture has.
    std::size_t mUploaded = 0;
    std::shared_ptr<Texture> mTexture;
};

}  // namespace engine
