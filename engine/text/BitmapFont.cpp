/*
 * Turns a list of pictures in a texture into glyphs that can be looked up by character. The table
 * is built on the first look-up that finds a texture and a positive size; once filled, it ignores
 * later changes to those fields.
 */
#include "engine/text/BitmapFont.h"

#include "engine/render/Texture.h"
#include "engine/text/Characters.h"

namespace engine {

const BitmapFont::Entry* BitmapFont::Look(char32_t character) {
    if (mEntries.empty() && texture && size > 0) {
        const float width = float(texture->Width()), height = float(texture->Height());
        for (const Character& row : characters) {
            if (row.text.empty()) continue;
            const Rect& place = row.place;
            Entry entry;
            entry.advance = float(row.advance) / float(size);
            // Flips y to count upwards: with size 16, offset 2 and height 10, the bottom edge lies
            // at 4.
            entry.glyph.place = {row.offset.x, float(size) - row.offset.y - place.height, place.width, place.height};
            // Also flipped: a 16 pixel picture at the top of a 64 pixel texture starts at 0.75.
            entry.glyph.uv = {place.x / width, 1 - (place.y + place.height) / height, place.width / width,
                              place.height / height};
            mEntries[CharacterAt(row.text, 0).code] = entry;
        }
    }
    const auto found = mEntries.find(character);
    return found == mEntries.end() ? nullptr : &found->second;
}

float BitmapFont::Advance(char32_t character, FontStyle) {
    const Entry* entry = Look(character);
    return entry ? entry->advance : 0;
}

const Glyph* BitmapFont::Find(char32_t character, int, FontStyle) {
    const Entry* entry = Look(character);
    return entry ? &entry->glyph : nullptr;
}

}  // namespace engine
