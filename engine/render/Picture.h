#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Types.h"

namespace engine {

/// A colour in four bytes, as pictures and vertices hold it.
struct ByteColor {
    std::uint8_t r = 255, g = 255, b = 255, a = 255;

    ByteColor() = default;
    ByteColor(int red, int green, int blue, int alpha = 255)
        : r(std::uint8_t(red)), g(std::uint8_t(green)), b(std::uint8_t(blue)), a(std::uint8_t(alpha)) {}
    /// Clamped and rounded.
    explicit ByteColor(Color color);
    explicit operator Color() const { return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f}; }
    bool operator==(const ByteColor&) const = default;
};

/// Pixels in memory, counted from the bottom left as on the screen.
struct Picture {
    int width = 0;
    int height = 0;
    std::vector<ByteColor> pixels;

    Picture() = default;
    Picture(int width, int height, ByteColor fill = {});
    ByteColor& At(int x, int y) { return pixels[std::size_t(y) * std::size_t(width) + std::size_t(x)]; }
    ByteColor At(int x, int y) const { return const_cast<Picture*>(this)->At(x, y); }
};

/// A PNG or JPEG file, told apart by its first bytes. Empty, after one log line, when it is damaged or too large.
std::optional<Picture> ReadPicture(std::string_view bytes, const std::string& name = "picture");
std::string WritePng(const Picture& picture);
/// `quality` is 1 to 100; the opacity is lost.
std::string WriteJpeg(const Picture& picture, int quality = 75);

}  // namespace engine
