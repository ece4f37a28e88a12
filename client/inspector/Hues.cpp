/*
 * Converts between colours and places in the colour picker. GetColorLine and GetLineColorToY work
 * on the line of hues, ColorFieldColor and ColorFieldColorToCoord on the field of shades, and
 * GetCurrentColorMax takes a hue from a colour.
 */
#include "client/inspector/Hues.h"

#include <algorithm>

#include "client/inspector/Utility.h"

namespace client {

using engine::ByteColor;
using engine::Color;

namespace {

// Six steps lead from red back to red. The extra red at the end is read when height is 1, where
// stop is 6 and stop + 1 is 7.
constexpr Color Stops[] = {{1, 0, 0}, {1, 1, 0}, {0, 1, 0}, {0, 1, 1}, {0, 0, 1}, {1, 0, 1}, {1, 0, 0}, {1, 0, 0}};

/// Exact at both ends, and between two equal values.
float Between(float from, float to, float part) {
    return from + (to - from) * part;
}

}  // namespace

ByteColor GetCurrentColorMax(ByteColor color) {
    std::uint8_t &r = color.r, &g = color.g, &b = color.b;
    std::uint8_t& most = r >= g && r >= b ? r : g >= b ? g : b;
    most = 255;
    if (r == g && g == b) return {255, 0, 0};
    // The two channels besides the largest: the smaller is emptied and the other kept, so {200,
    // 100, 50} becomes {255, 100, 0}.
    std::uint8_t& first = &most == &r ? g : r;
    std::uint8_t& second = &most == &b ? g : b;
    (first <= second ? first : second) = 0;
    color.a = 255;
    return color;
}

ByteColor GetColorLine(float height) {
    const auto stop = static_cast<std::size_t>(6 * height);
    // A height of 0.25 gives stop 1 and part 0.5, halfway from yellow to green: {127, 255, 0}.
    const float part = 6 * height - static_cast<float>(stop);
    const Color from = Stops[stop], to = Stops[stop + 1];
    return Utility::ColorToColor32(
        {Between(from.r, to.r, part), Between(from.g, to.g, part), Between(from.b, to.b, part)});
}

float GetLineColorToY(ByteColor hue) {
    const auto [r, g, b, a] = static_cast<Color>(hue);
    // The full and the empty channel tell which sixth of the line the hue is in. Cyan gives 3, so
    // 0.5; pure red gives 0, so the top and not the bottom.
    const float fromTop = r == 1 && g == 0   ? b
                          : g == 0 && b == 1 ? 2 - r
                          : r == 0 && b == 1 ? 2 + g
                          : r == 0 && g == 1 ? 4 - b
                          : g == 1 && b == 0 ? 4 + r
                                             : 6 - g;
    return 1 - fromTop / 6;
}

ByteColor ColorFieldColor(ByteColor hue, glm::vec2 place) {
    const Color full(hue);
    // Pure hues come out exactly on the right: the bytes are truncated.
    const auto shade = [&](float channel) { return place.y * (place.x * channel + (1 - place.x)); };
    return Utility::ColorToColor32({shade(full.r), shade(full.g), shade(full.b)});
}

glm::vec2 ColorFieldColorToCoord(ByteColor color) {
    const auto [least, most] = std::minmax({color.r, color.g, color.b});
    // Greys go to the left edge. {255, 127, 127} gives an x of about 0.5 and a y of 1.
    return {least == most ? 0 : 1 - least / 255.0f, most / 255.0f};
}

}  // namespace client
