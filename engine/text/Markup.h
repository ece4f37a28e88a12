#pragma once

#include <string_view>
#include <vector>

#include "engine/math/Types.h"

namespace engine {

/// A piece of markup at some place of a text.
struct Symbol {
    enum class Kind { None, Color, Alpha, End, Link, Pause };
    Kind kind = Kind::None;
    std::size_t length = 0;
    Color color;
};

Symbol SymbolAt(std::string_view text, std::size_t index);

/// The colours that are open at a place of a text.
class ColorStack {
public:
    explicit ColorStack(Color tint) : mRows{{tint, 1}} {}
    void Apply(const Symbol& symbol);
    Color Top() const { return mRows.back().color * Color{1, 1, 1, mRows.back().alpha}; }

private:
    struct Row {
        Color color;
        /// The opacity that [AA] has left; colours inside of it do not end it.
        float alpha;
    };
    /// The first one is that of the whole text.
    std::vector<Row> mRows;
};

}  // namespace engine
