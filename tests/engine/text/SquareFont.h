#pragma once

#include "engine/text/Font.h"

namespace engine {

/// Ideographs and everything else above Latin are as wide as the font size, the rest half as wide.
class SquareFont : public Font {
public:
    float Advance(char32_t character, FontStyle) override { return character < 0x100 ? 0.5f : 1; }
    const Glyph* Find(char32_t character, int size, FontStyle) override {
        mGlyph.place = {0, 0, Advance(character, FontStyle::Normal) * float(size), float(size)};
        return character > ' ' ? &mGlyph : nullptr;
    }
    float Baseline() override { return 1; }
    std::shared_ptr<Texture> GetTexture() override { return nullptr; }

private:
    Glyph mGlyph;
};

}  // namespace engine
