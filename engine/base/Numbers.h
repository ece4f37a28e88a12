#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

/// Truncates and wraps through signed 64-bit; NaN and values beyond 64 bits give 0. Never undefined.
std::int64_t ToInteger(double value);
inline std::int32_t ToInt32(double value) {
    return static_cast<std::int32_t>(ToInteger(value));
}
inline std::uint32_t ToUint32(double value) {
    return static_cast<std::uint32_t>(ToInteger(value));
}

// The roundings differ in what becomes of a half, and that can be seen: each place names the one that it means. Whole
// numbers that are halved with "/ 2" go toward zero.

/// The nearest whole number, halves to the even one.
double RoundToEven(double value);
/// The nearest whole number, halves upward, also below zero.
double RoundHalfUp(double value);

/// The shortest text that reads back as the same number, with "." in every locale.
std::string ToText(double value);
std::string ToText(float value);
std::string ToText(std::int64_t value);

/// The whole text must be the number; white space around it and a leading "+" are allowed. Never follows the locale.
std::optional<std::int64_t> ParseInteger(std::string_view text);
/// Empty beyond 32 bits.
std::optional<std::int32_t> ParseInt32(std::string_view text);
/// Digits with a point and an exponent; infinity and NaN are no numbers here.
std::optional<double> ParseReal(std::string_view text);

}  // namespace engine
