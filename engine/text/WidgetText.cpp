/*
 * Measures, wraps and places texts with markup, and turns them into textured quads. Measuring and
 * printing read the shared WidgetText::settings, so a caller fills those first. WrapText lets
 * Breaker find the lines and joins them with newlines; Lay gives each character of a text its
 * line, pen position and colour, from which PrintedSize and Print work. Breaker and Lay have to
 * agree on advances, tolerance and CheckIsNeedChangeLine, or Lay would break wrapped lines once
 * more. Lay and WrapText keep their results in static buffers, so nothing here may run on two
 * threads at once.
 */
#include "engine/text/WidgetText.h"

#include <algorithm>
#include <cmath>

#include "engine/text/Characters.h"
#include "engine/text/Markup.h"

namespace engine {
namespace {

/// Sums of advances may miss a width that was measured before by this much.
constexpr float Tolerance = 0.01f;

// Spacing goes only to characters that move the pen, so marks and missing characters take no room.
// The font must not be null; Lay and WrapText check that before.
float AdvanceOf(char32_t character) {
    const TextSettings& settings = WidgetText::settings;
    const float advance = settings.font->Advance(character, settings.fontStyle) * float(settings.fontSize);
    return advance > 0 ? advance + float(settings.spacingX) : 0;
}

Symbol SymbolIn(std::string_view text, std::size_t index) {
    return WidgetText::settings.encoding ? SymbolAt(text, index) : Symbol{};
}

/// A line of the text, and where the next one begins.
struct Line {
    std::size_t begin;
    // What lies between end and next, a newline or the blanks at a break, is left out. Both are
    // equal where a word is cut.
    std::size_t end;
    std::size_t next;
};

/// Finds the places where a text is broken.
class Breaker {
public:
    Breaker(std::string_view text, bool keepBlanks, float laterWidth)
        : mText(text),
          mKeepBlanks(keepBlanks),
          mWidth(float(WidgetText::settings.regionWidth)),
          mLaterWidth(laterWidth > 0 ? laterWidth : mWidth) {}

    // Fills each line as far as it goes and falls back to the last noted break. With width 4 and
    // advances of 1, "aa bb" overflows at the last b; the break at the blank gives {0, 2, 3}, and
    // reading resumes at byte 3.
    void Run(std::vector<Line>& lines) {
        std::size_t index = 0;
        while (index < mText.size()) {
            if (const Symbol symbol = SymbolIn(mText, index); symbol.kind != Symbol::Kind::None) {
                index += symbol.length;
                continue;
            }
            const auto [character, length] = CharacterAt(mText, index);
            if (character == '\n') {
                lines.push_back({mBegin, index, index + length});
                index = Restart(index + length);
                continue;
            }
            const float advance = AdvanceOf(character);
            // NoteBreak has to run first, and for characters that fit too, because it records the
            // breaks. It refuses the first character of a line, so each line takes at least one
            // and the loop moves on even in a tiny width.
            if (NoteBreak(character, index, length) && mUsed + advance > mWidth + Tolerance) {
                // A word that is longer than a line is broken where the line ends.
                if (mBreak.next == mBegin) {
                    mBreak = {mBegin, index, index};
                    brokeWord = true;
                }
                lines.push_back(mBreak);
                index = Restart(mBreak.next);
                continue;
            }
            mUsed += advance;
            mPrevious = character;
            index += length;
        }
        // Added even when empty, so an empty text has one line and a final newline opens another.
        lines.push_back({mBegin, mText.size(), mText.size()});
    }

    bool brokeWord = false;

private:
    /// Notes where the line may end because of a character. False for one that may stand past the edge, as blanks may.
    bool NoteBreak(char32_t character, std::size_t index, std::size_t length) {
        if (character == ' ') {
            // In a run of blanks the end stays at the first, so the break drops them all. With
            // mKeepBlanks only the last is dropped, and the newline takes its place.
            const bool goesOn = mPrevious == ' ' && !mKeepBlanks;
            mBreak = {mBegin, goesOn ? mBreak.end : index, index + length};
            return false;
        }
        // The first character of a line, or a mark tied to the one before it, may hang over the
        // edge.
        if (!mPrevious || WidgetText::CheckIsNeedChangeLine(character, mPrevious)) return false;
        // After a blank its own break is kept, as that one also drops the blank.
        if (mPrevious != ' ' && (StandsAlone(character) || StandsAlone(mPrevious))) mBreak = {mBegin, index, index};
        return true;
    }

    std::size_t Restart(std::size_t begin) {
        mBegin = begin;
        mBreak = {begin, begin, begin};
        mWidth = mLaterWidth;
        mUsed = 0;
        mPrevious = 0;
        return begin;
    }

    std::string_view mText;
    bool mKeepBlanks;
    float mWidth;
    float mLaterWidth;
    std::size_t mBegin = 0;
    /// The last place where the present line may end.
    Line mBreak{0, 0, 0};
    float mUsed = 0;
    char32_t mPrevious = 0;
};

/// Cuts so much off the end of a line that "..." has room there.
void AddEllipsis(std::string& line, float width) {
    // Width 10 with advances of 1 leaves room for 7 characters before the dots. The cut falls on a
    // character's first byte, so no UTF-8 sequence is split; if not even the dots fit, they stand
    // alone.
    float room = width + Tolerance - 3 * AdvanceOf('.');
    for (const PlacedCharacter& character : WidgetText::Lay(line).characters) {
        room -= character.advance;
        if (room >= 0) continue;
        line.resize(character.index);
        break;
    }
    line += "...";
}

int LinesThatFit() {
    const TextSettings& settings = WidgetText::settings;
    // The last line needs no spacing below it: height 68, spacing 4 and a line height of 24 give
    // 72 / 24 = 3 lines, not 2.
    const int fit = (settings.regionHeight + settings.spacingY) / std::max(settings.LineHeight(), 1);
    return settings.maxLines > 0 ? std::min(fit, settings.maxLines) : fit;
}

/// The tags of the colours that are still open at the end of a line.
class OpenTags {
public:
    void Read(std::string_view text) {
        for (std::size_t at = text.find('['); at != std::string_view::npos; at = text.find('[', at + 1)) {
            const Symbol symbol = SymbolIn(text, at);
            if (symbol.kind == Symbol::Kind::Color || symbol.kind == Symbol::Kind::Alpha)
                mTags.push_back(text.substr(at, symbol.length));
            else if (symbol.kind == Symbol::Kind::End && !mTags.empty())
                mTags.pop_back();
        }
    }
    // With Reopen this lets each line carry its own colours: "[FF0000]aa bb" becomes
    // "[FF0000]aa[-]", a newline and "[FF0000]bb". Tags reopen outermost first, which keeps their
    // nesting.
    void Close(std::string& text) const {
        for (std::size_t i = 0; i < mTags.size(); ++i) text += "[-]";
    }
    void Reopen(std::string& text) const {
        for (std::string_view tag : mTags) text += tag;
    }

private:
    // These point into the text given to Read, which has to outlive them.
    std::vector<std::string_view> mTags;
};

void PrintOnce(std::string_view text, std::vector<GlyphQuad>& quads) {
    const TextSettings& settings = WidgetText::settings;
    const float density = settings.pixelDensity;
    const int fixed = settings.font->FixedSize();
    // Density is the size of a pixel in units of the text: font size 20 at 0.5 is drawn with 40
    // pixels and scaled by 0.5.
    const int pixels = fixed > 0 ? fixed : std::max(1, int(std::lround(float(settings.fontSize) / density)));
    // Drawn pixel by pixel, and on whole ones, the pictures of the characters stay sharp.
    const float scale = fixed > 0 ? float(settings.fontSize) / float(fixed) : density;
    const auto snap = [density](float value) { return std::round(value / density) * density; };
    const float baseline = settings.font->Baseline() * float(settings.fontSize);

    for (const PlacedCharacter& placed : WidgetText::Lay(text).characters) {
        const Glyph* glyph = settings.font->Find(placed.code, pixels, settings.fontStyle);
        if (!glyph) {
            // Blanks have no picture either, but they have an advance; newlines are excluded by
            // their code.
            if (placed.advance == 0 && placed.code > ' ') settings.font->TellMissing(placed.code);
            continue;
        }
        const glm::vec2 pen(snap(placed.x), snap(-float(placed.line) * float(settings.LineHeight()) - baseline));
        const Rect place{pen.x + glyph->place.x * scale, pen.y + glyph->place.y * scale, glyph->place.width * scale,
                         glyph->place.height * scale};
        // The uv is copied, since a later Find may invalidate the glyph.
        quads.push_back(
            {place, glyph->uv, placed.color * settings.gradientTop, placed.color * settings.gradientBottom});
    }
}

}  // namespace

// Works whatever settings.encoding says. A pause goes together with the text between its tags.
std::string WidgetText::StripSymbols(std::string_view text) {
    std::string plain;
    for (std::size_t index = 0; index < text.size();) {
        const Symbol symbol = SymbolAt(text, index);
        if (symbol.kind == Symbol::Kind::None) plain += text[index++];
        index += symbol.length;
    }
    return plain;
}

// Unlike AdvanceOf this leaves out spacingX, and markup is skipped even with encoding off. Colours
// are appended to what the list already holds; [AA] adds none.
float WidgetText::GetGlyphWidthString(const std::shared_ptr<Font>& font, std::string_view text,
                                      std::vector<Color>& colors) {
    if (!font) return 0;
    float width = 0;
    for (std::size_t index = 0; index < text.size();) {
        const Symbol symbol = SymbolAt(text, index);
        if (symbol.kind == Symbol::Kind::Color) colors.push_back(symbol.color);
        if (symbol.kind != Symbol::Kind::None) {
            index += symbol.length;
            continue;
        }
        const auto [character, length] = CharacterAt(text, index);
        width += font->Advance(character, settings.fontStyle) * float(settings.fontSize);
        index += length;
    }
    return width;
}

// True when the character has to stay on the line of the previous one. That holds for the second
// half of a doubled ellipsis or dash and for a mark right after a non-mark, such as a comma after
// a word. Openers may begin a line, and so may a second mark in a row.
bool WidgetText::CheckIsNeedChangeLine(char32_t character, char32_t previous) {
    if (character == previous && (character == U'…' || character == U'—')) return true;
    constexpr std::u32string_view openers = U"…—[\"{【“";
    if (openers.find(character) != std::u32string_view::npos) return false;
    return IsPunctuation(character) && !IsPunctuation(previous);
}

// True only if the whole text fits without cutting a word. With no font or no room the result is
// false and finalText is empty.
bool WidgetText::WrapText(std::string_view text, std::string& finalText, bool keepCharCount, bool wrapLineColors,
                          bool useEllipsis, float newLineWidth) {
    // The text must not be a view of finalText, which is emptied before the text is read.
    finalText.clear();
    const int most = LinesThatFit();
    if (!settings.font || settings.regionWidth < 1 || most < 1) return false;

    static std::vector<Line> lines;
    lines.clear();
    Breaker breaker(text, keepCharCount, newLineWidth);
    breaker.Run(lines);
    const std::size_t count = std::min(lines.size(), std::size_t(most));
    const bool isCut = count < lines.size();

    OpenTags open;
    for (std::size_t i = 0; i < count; ++i) {
        const Line& line = lines[i];
        if (isCut && useEllipsis && i + 1 == count) {
            std::string last(text.substr(line.begin, line.end - line.begin));
            // The same widths that Breaker used: the region's for the first line, newLineWidth for
            // later ones if it is given.
            AddEllipsis(last, i > 0 && newLineWidth > 0 ? newLineWidth : float(settings.regionWidth));
            finalText += last;
        } else {
            finalText += text.substr(line.begin, line.end - line.begin);
        }
        if (wrapLineColors) {
            open.Read(text.substr(line.begin, line.next - line.begin));
            // A cut text also gets its last line closed, because the closing tags may be in the
            // part left out.
            if (i + 1 < lines.size()) open.Close(finalText);
        }
        if (i + 1 == count) break;
        finalText += '\n';
        if (wrapLineColors) open.Reopen(finalText);
    }
    return !isCut && !breaker.brokeWord;
}

// The result is overwritten by the next call, also by one through PrintedSize, Print or WrapText.
// It has at least one line, even for an empty text.
const TextLayout& WidgetText::Lay(std::string_view text) {
    static TextLayout layout;
    layout.characters.clear();
    layout.lineWidths.assign(1, 0);
    layout.lineStarts.assign(1, 0);
    if (!settings.font) return layout;

    ColorStack colors(settings.tint);
    const float width = float(settings.regionWidth);
    char32_t previous = 0;
    for (std::size_t index = 0; index < text.size();) {
        if (const Symbol symbol = SymbolIn(text, index); symbol.kind != Symbol::Kind::None) {
            colors.Apply(symbol);
            index += symbol.length;
            continue;
        }
        const auto [character, length] = CharacterAt(text, index);
        const float advance = character == '\n' ? 0 : AdvanceOf(character);
        const bool passesEdge = advance > 0 && layout.lineWidths.back() + advance > width + Tolerance;
        // Breaks between characters, not words; keeping words whole is up to WrapText. The first
        // character of a line stays however wide it is.
        if (passesEdge && previous && character != ' ' && !CheckIsNeedChangeLine(character, previous))
            layout.lineWidths.push_back(0);
        // Taken after the line may have been added, since push_back can move the widths.
        float& used = layout.lineWidths.back();
        layout.characters.push_back({index, character, int(layout.lineWidths.size()) - 1, used, advance, colors.Top()});
        used += advance;
        previous = character;
        if (character == '\n') {
            layout.lineWidths.push_back(0);
            previous = 0;
        }
        index += length;
    }
    layout.lineStarts.resize(layout.lineWidths.size());
    if (settings.alignment == TextAlignment::Center || settings.alignment == TextAlignment::Right) {
        // With width 100 and a line of 60, centred text starts at 20 and right-aligned text at 40.
        // Other alignments keep the start at 0.
        const float part = settings.alignment == TextAlignment::Center ? 0.5f : 1;
        for (std::size_t line = 0; line < layout.lineStarts.size(); ++line)
            layout.lineStarts[line] = (width - layout.lineWidths[line]) * part;
        for (PlacedCharacter& placed : layout.characters) placed.x += layout.lineStarts[std::size_t(placed.line)];
    }
    return layout;
}

glm::vec2 WidgetText::PrintedSize(std::string_view text) {
    if (text.empty()) return {0, 0};
    const TextLayout& layout = Lay(text);
    return {*std::max_element(layout.lineWidths.begin(), layout.lineWidths.end()),
            float(layout.lineWidths.size()) * float(settings.LineHeight()) - float(settings.spacingY)};
}

void WidgetText::Print(std::string_view text, std::vector<GlyphQuad>& quads) {
    if (!settings.font) return;
    const std::size_t before = quads.size();
    const int generation = settings.font->Generation();
    PrintOnce(text, quads);
    if (settings.font->Generation() == generation) return;
    // The font's texture grew for the last characters, which moved the first ones.
    quads.erase(quads.begin() + std::ptrdiff_t(before), quads.end());
    // Only the quads of this call are renewed. Whoever keeps older ones has to compare Generation,
    // as SceneText does.
    PrintOnce(text, quads);
}

}  // namespace engine
