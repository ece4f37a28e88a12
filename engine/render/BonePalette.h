#pragma once

#include <glm/vec4.hpp>
#include <memory>
#include <span>
#include <vector>

namespace engine {

class Texture;

/// The matrices of all bones that are drawn in a frame, in one texture: one upload instead of one for each part of each
/// figure.
class BonePalette {
public:
    BonePalette() { Clear(); }
    /// Begins a new frame, without bones.
    void Clear();
    /// Identifies the frame: never the same for two of them.
    unsigned Frame() const { return mFrame; }

    /// Adds bones, each with three rows of its matrix. Returns the number of the first one, as shaders count them.
    int Add(std::span<const glm::vec4> rows);
    /// The texture with all bones that were added so far.
    const Texture* Upload();

private:
    unsigned mFrame = 0;
    /// Always whole rows of the texture; only the first `mCount` texels belong to this frame.
    std::vector<glm::vec4> mTexels;
    std::size_t mCount = 0;
    /// How many texels the texture already has.
    std::size_t mUploaded = 0;
    std::shared_ptr<Texture> mTexture;
};

}  // namespace engine
