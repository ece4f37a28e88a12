/*
 * Recognises square-bracket markup and keeps the colours it opens. SymbolAt judges a single place;
 * callers walk the text, skip the length of a symbol and treat kind None as ordinary characters.
 * ColorStack takes the symbols in order, and its Top colours what follows.
 */
#include "engine/text/Markup.h"

#include <charconv>

namespace engine {
namespace {

/// Other players write texts too: one full of "[" must not be searched to its end for each of them.
constexpr std::size_t LongestTag = 2048;

}  // namespace

Symbol SymbolAt(std::string_view text, std::size_t index) {
    if (text[index] != '[') return {};
    const std::size_t end = text.substr(0, index + LongestTag).find(']', index + 1);
    if (end == std::string_view::npos) return {};
    const std::string_view inside = text.substr(index + 1, end - index - 1);
    const std::size_t length = inside.size() + 2;
    if (inside == "-") return {Symbol::Kind::End, length};
    if (inside == "/url" || inside.starts_with("url=")) return {Symbol::Kind::Link, length};
    if (inside == "d") {
        // The next bracket must begin the closing tag. The length covers both tags and what is
        // between them: 9 for "[d]0.5[d]".
        const std::size_t close = text.find('[', end);
        const bool isClosed = close != std::string_view::npos && text.substr(close).starts_with("[d]");
        return isClosed ? Symbol{Symbol::Kind::Pause, close + 3 - index} : Symbol{};
    }
    if (inside.size() != 2 && inside.size() != 6 && inside.size() != 8) return {};

    std::uint32_t bits = 0;
    const auto read = std::from_chars(inside.data(), inside.data() + inside.size(), bits, 16);
    // Hex digits must fill the tag, so "[1g]" stays plain text.
    if (read.ptr != inside.data() + inside.size()) return {};
    if (inside.size() == 2) return {Symbol::Kind::Alpha, length, Color{1, 1, 1, float(bits) / 255}};
    if (inside.size() == 6) bits = bits << 8 | 0xFF;
    return {Symbol::Kind::Color, length,
            Color{float(bits >> 24) / 255, float(bits >> 16 & 255) / 255, float(bits >> 8 & 255) / 255,
                  float(bits & 255) / 255}};
}

void ColorStack::Apply(const Symbol& symbol) {
    if (symbol.kind == Symbol::Kind::Color) {
        // A colour replaces the outer one but keeps the tint's opacity, whereas [AA] multiplies:
        // [80] inside [80] leaves about a quarter.
        mRows.push_back({symbol.color * Color{1, 1, 1, mRows.front().color.a}, mRows.back().alpha});
    } else if (symbol.kind == Symbol::Kind::Alpha) {
        mRows.push_back({mRows.back().color, mRows.back().alpha * symbol.color.a});
    } else if (symbol.kind == Symbol::Kind::End && mRows.size() > 1) {
        // The first row stays, however many [-] come, since Top and front need it.
        mRows.pop_back();
    }
}

}  // namespace engine
