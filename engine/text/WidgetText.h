#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Types.h"
#include "engine/text/Font.h"

namespace engine {

enum class TextAlignment { Automatic, Left, Center, Right };
BOOST_DESCRIBE_ENUM(TextAlignment, Automatic, Left, Center, Right)

/// How texts are measured, wrapped and drawn. Lengths are in UI units.
struct TextSettings {
    /// The limit of the size and both spacings: larger ones are mistakes, and sums of them must not overflow.
    static constexpr int Largest = 10'000;
    /// The width or height of a region without an end.
    static constexpr int Endless = 1'000'000;

    std::shared_ptr<Font> font;
    int fontSize = 16;
    FontStyle fontStyle = FontStyle::Normal;
    /// UI units in one pixel of the screen: characters are drawn as fine as they are seen.
    float pixelDensity = 1;
    int spacingX = 0;
    int spacingY = 0;
    int regionWidth = Endless;
    int regionHeight = Endless;
    /// 0 for any number.
    int maxLines = 0;
    /// Whether the text may hold markup.
    bool encoding = true;
    TextAlignment alignment = TextAlignment::Left;
    Color tint;
    Color gradientTop;
    Color gradientBottom;

    int LineHeight() const { return fontSize + spacingY; }
};

/// A character of a laid-out text.
struct PlacedCharacter {
    /// The byte at which it stands.
    std::size_t index;
    char32_t code;
    int line;
    /// From the left edge of the region.
    float x;
    float advance;
    Color color;
};

struct TextLayout {
    std::vector<PlacedCharacter> characters;
    std::vector<float> lineWidths;
    /// Where each line begins, from the left edge of the region.
    std::vector<float> lineStarts;
};

/// The picture of one character, from the top left corner of the region; y goes up.
struct GlyphQuad {
    Rect place;
    Rect uv;
    Color top;
    Color bottom;
};

/// The text engine that labels, inputs and all others share: each sets `settings` anew before it uses the rest. The
/// markup is [RRGGBB], [RRGGBBAA] and [AA] for colours, each until its [-]. Passed over are [url=…] and [/url], and
/// what only typewriters heed: [d]SECONDS[d].
class WidgetText {
public:
    static inline TextSettings settings;

    static std::string StripSymbols(std::string_view text);
    /// The width of a text without line breaks, which markup does not add to. Appends the colours that the text names.
    static float GetGlyphWidthString(const std::shared_ptr<Font>& font, std::string_view text,
                                     std::vector<Color>& colors);
    /// Whether `character` may not begin a line after `previous`.
    static bool CheckIsNeedChangeLine(char32_t character, char32_t previous);

    /// Breaks a text into lines that fit the region. False when it had to be cut, or a word to be broken.
    static bool WrapText(std::string_view text, std::string& finalText, bool wrapLineColors = false) {
        return WrapText(text, finalText, false, wrapLineColors, false, -1);
    }
    /// `keepCharCount`: a line break takes the place of one blank, and no other blank is lost. `wrapLineColors`:
    /// colours end with each line and begin anew. `useEllipsis`: what is cut ends in "...". `newLineWidth`: for all
    /// lines but the first, when it is above 0.
    static bool WrapText(std::string_view text, std::string& finalText, bool keepCharCount, bool wrapLineColors,
                         bool useEllipsis, float newLineWidth);

    /// Places a text that was wrapped before. Stays valid until the next text is laid out.
    static const TextLayout& Lay(std::string_view text);
    static glm::vec2 PrintedSize(std::string_view text);
    static void Print(std::string_view text, std::vector<GlyphQuad>& quads);
};

}  // namespace engine
