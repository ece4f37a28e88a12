#pragma once

#include <unordered_map>
#include <vector>

#include "engine/text/Font.h"

namespace engine {

/// A font of pictures: digits of damage numbers, ornate titles. It has one size and is stretched to all others.
class BitmapFont : public Font {
public:
    struct Character {
        std::string text;
        /// In pixels of the texture, from the top left.
        Rect place;
        /// From the pen, and from the top of the line down.
        glm::vec2 offset{0};
        int advance = 0;
        BOOST_DESCRIBE_CLASS(Character, (), (text, place, offset, advance), (), ())
    };

    float Advance(char32_t character, FontStyle style) override;
    const Glyph* Find(char32_t character, int size, FontStyle style) override;
    float Baseline() override { return 1; }
    std::shared_ptr<Texture> GetTexture() override { return texture; }
    int FixedSize() const override { return size; }

    int size = 16;
    std::shared_ptr<Texture> texture;
    std::vector<Character> characters;

private:
    struct Entry {
        float advance;
        Glyph glyph;
    };
    const Entry* Look(char32_t character);

    std::unordered_map<char32_t, Entry> mEntries;

    BOOST_DESCRIBE_CLASS(BitmapFont, (Font), (size, texture, characters), (), ())
};

}  // namespace engine
