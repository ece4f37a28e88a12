/*
 * Turns numbers into text and back without regard to the locale, and brings doubles down to
 * integers without undefined conversions. One template serves each direction: the parsers share
 * the trimming and the check that the whole text was used, and a float gets the shortest digits of
 * a float, not of the double it would widen to.
 */
#include "engine/base/Numbers.h"

#include <charconv>
#include <cmath>

#include "engine/base/Text.h"

namespace engine {
namespace {

template <class T>
std::optional<T> Parse(std::string_view text) {
    text = Trimmed(text);
    // std::from_chars takes no leading plus. "+-5" keeps its plus and so fails, instead of passing
    // as -5.
    if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
    T value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // "12px" stops at the p and is refused; a number too large for T comes back as an error.
    if (error != std::errc{} || end != text.data() + text.size()) return std::nullopt;
    return value;
}

template <class T>
std::string Shortest(T value) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
    const T size = std::fabs(value);
    char buffer[64];
    // Most numbers are whole, and those take a fraction of the time.
    if (size > 0 && size < T(1e15) && std::trunc(size) == size)
        return {buffer, std::to_chars(buffer, buffer + sizeof buffer, static_cast<std::int64_t>(value)).ptr};
    // 0.00001 still prints in full, smaller ones and those from 1e15 up with an exponent. Zero is
    // tested apart, as it lies below the lower bound.
    const bool plain = size == 0 || (size >= T(1e-5) && size < T(1e15));
    const auto result = std::to_chars(buffer, buffer + sizeof buffer, value,
                                      plain ? std::chars_format::fixed : std::chars_format::scientific);
    return {buffer, result.ptr};
}

}  // namespace

std::int64_t ToInteger(double value) {
    constexpr double limit = 9223372036854775808.0;
    if (value >= -limit && value < limit) return static_cast<std::int64_t>(value);
    // The upper half of the unsigned range wraps: 2^63 becomes the lowest signed value. NaN fails
    // both comparisons and ends at 0.
    if (value >= limit && value < 2 * limit) return static_cast<std::int64_t>(static_cast<std::uint64_t>(value));
    return 0;
}

double RoundToEven(double value) {
    // std::remainder measures from the nearest whole number, the even one on a tie: 2.5 leaves 0.5
    // and gives 2, 3.5 leaves -0.5 and gives 4.
    return value - std::remainder(value, 1.0);
}

double RoundHalfUp(double value) {
    // -2.5 becomes floor(-2.0), so -2.
    return std::floor(value + 0.5);
}

std::string ToText(double value) {
    return Shortest(value);
}
std::string ToText(float value) {
    return Shortest(value);
}
std::string ToText(std::int64_t value) {
    return std::to_string(value);
}

std::optional<std::int64_t> ParseInteger(std::string_view text) {
    return Parse<std::int64_t>(text);
}
std::optional<std::int32_t> ParseInt32(std::string_view text) {
    return Parse<std::int32_t>(text);
}
std::optional<double> ParseReal(std::string_view text) {
    const auto value = Parse<double>(text);
    // std::from_chars also reads "inf" and "nan", which are turned away here.
    return value && std::isfinite(*value) ? value : std::nullopt;
}

}  // namespace engine
