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
    explicit ColorStack(Color tint) : mColors{tint} {}
    void Apply(const Symbol& symbol);
    const Color& Top() const { return mColors.back(); }

private:
    /// The first one is the colour of the whole text.
    std::vector<Color> mColors;
};

}  // namespace engine
