#pragma once

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/math/Types.h"
#include "engine/object/Asset.h"

namespace engine {

class Texture;
class Types;
class AssetKinds;

enum class FontStyle { Normal, Bold, Italic, BoldAndItalic };
BOOST_DESCRIBE_ENUM(FontStyle, Normal, Bold, Italic, BoldAndItalic)

/// The picture of a character. Lengths are in pixels of the size that it was asked for.
struct Glyph {
    /// From the pen on the base line; y goes up.
    Rect place;
    /// In the font's texture, 0 to 1 from the lower left.
    Rect uv;
};

/// Where the advances and pictures of characters come from.
class Font : public DataRecord {
public:
    /// The font of texts that name none: covers Latin and Chinese.
    static const std::shared_ptr<Font>& Default();

    /// How far the pen moves, in parts of the font size; 0 for a character that the font lacks.
    virtual float Advance(char32_t character, FontStyle style) = 0;
    /// Draws the character into the texture on first use. Null for blanks and for what the font lacks.
    virtual const Glyph* Find(char32_t character, int size, FontStyle style) = 0;
    /// The base line below the top of a line, in parts of the font size.
    virtual float Baseline() = 0;
    virtual std::shared_ptr<Texture> GetTexture() = 0;
    /// The only size that it has, for fonts made of pictures; 0 for all others.
    virtual int FixedSize() const { return 0; }
    /// Changes when pictures moved in the texture: whoever shows some must ask for them again.
    virtual int Generation() const { return 0; }

    /// Logs once that the font lacks a character.
    void TellMissing(char32_t character);

private:
    std::set<char32_t> mMissing;

    BOOST_DESCRIBE_CLASS(Font, (DataRecord), (), (), ())
};

/// Fonts as assets: font files, and records such as {"BitmapFont": { … }}.
void RegisterTextAssets(AssetKinds& kinds);
void RegisterTextTypes(Types& types);

}  // namespace engine
