#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/text/Font.h"

namespace engine {

/// A font of outlines, drawn without hinting: texts have the same proportions at every size. Characters that the first
/// family lacks come from the next ones.
class DynamicFont : public Font {
public:
    DynamicFont();
    /// Out of the bytes of a font file.
    explicit DynamicFont(std::string bytes);
    ~DynamicFont() override;

    float Advance(char32_t character, FontStyle style) override;
    const Glyph* Find(char32_t character, int size, FontStyle style) override;
    float Baseline() override;
    std::shared_ptr<Texture> GetTexture() override;
    int Generation() const override { return mGeneration; }

    /// Names of installed fonts; for those that come without a file.
    std::vector<std::string> families;

private:
    struct Face;
    using AdvancePage = std::array<float, 256>;

    const std::vector<std::unique_ptr<Face>>& Faces();
    /// The first face that has the character.
    Face* FaceOf(char32_t character);
    float ReadAdvance(char32_t character);
    Glyph Draw(char32_t character, int size, FontStyle style);
    /// Where a picture of that size goes; grows the texture, and begins it anew once it is at its largest.
    glm::ivec2 Reserve(int width, int height);
    /// Makes the texture at its first size, unless there is one.
    void Start();
    void Resize(int side);

    std::string mBytes;
    std::vector<std::unique_ptr<Face>> mFaces;
    bool mOpened = false;
    /// By the upper bits of the character.
    std::vector<std::unique_ptr<AdvancePage>> mAdvances;

    std::unordered_map<std::uint64_t, Glyph> mGlyphs;
    /// How opaque each pixel of the texture is, lowest row first.
    std::vector<std::uint8_t> mPixels;
    int mSide = 0;
    /// Where the next character goes in the row that is being filled.
    glm::ivec2 mPen{0};
    int mRowHeight = 0;
    std::shared_ptr<Texture> mTexture;
    /// The rows that the texture lacks, from the first up to the second.
    glm::ivec2 mNewRows{0};
    unsigned mDevice = 0;
    int mGeneration = 0;

    BOOST_DESCRIBE_CLASS(DynamicFont, (Font), (families), (), ())
};

}  // namespace engine
