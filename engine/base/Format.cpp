/*
 * Writes numbers and texts into composite formats such as "{0,5:F1}". Fill copies the plain text
 * and has ReadPlaceholder take each placeholder apart; FormatArgument::Text then writes the
 * argument, and Append pads it. Numbers go through NumberText, which chooses between a specifier
 * letter and a picture of digits, and both lean on Fixed for rounding. A FormatError travels up to
 * the caller of Format, but in tolerant mode Fill catches it and leaves the placeholder standing.
 */
#include "engine/base/Format.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <mutex>
#include <optional>
#include <set>

#include "engine/base/Log.h"

namespace engine {
namespace {

/// Rounds halves away from zero, as people do, and judges them by the decimal text of the number.
std::string Fixed(double value, int decimals, int optionalDecimals = 0) {
    if (!std::isfinite(value)) return ToText(value);
    // Optional decimals are rounded together with the required ones; their trailing zeros go
    // afterwards.
    const double scale = std::pow(10.0, decimals + optionalDecimals);
    double scaled = value * scale;
    // The tolerance below grows with the number: at 1e15 it would be 0.4 and take almost any
    // fraction for a tie. Larger values are left to snprintf.
    if (std::fabs(scaled) < 1e15) {
        // 1.005 with two decimals scales to 100.49999999999999. The half is 100.5 and the
        // tolerance about 4e-14, so it counts as a tie, rounds to 101 and gives "1.01".
        const double half = std::floor(std::fabs(scaled)) + 0.5;
        // A decimal tie such as 2.675 lies a hair below the half in binary; the hair must not decide.
        if (std::fabs(std::fabs(scaled) - half) < half * 4e-16) scaled = std::copysign(half, scaled);
        scaled = std::round(scaled);
        value = scaled / scale;
    }
    char buffer[400];
    std::snprintf(buffer, sizeof buffer, "%.*f", decimals + optionalDecimals, value);
    std::string text = buffer;
    // Takes away optional zeros only: with one required and one optional decimal, 1.5 goes from
    // "1.50" to "1.5", but 1 stays "1.0".
    for (int i = 0; i < optionalDecimals && text.back() == '0'; ++i) text.pop_back();
    if (text.back() == '.') text.pop_back();
    // -0.001 with two decimals would read "-0.00"; a zero loses its sign.
    if (text.front() == '-' && text.find_first_not_of("-0.") == std::string::npos) text.erase(0, 1);
    return text;
}

std::string Padded(std::string digits, std::size_t width) {
    // The sign does not count towards the width: -5 at width 3 becomes "-005".
    const bool negative = !digits.empty() && digits[0] == '-';
    const std::size_t have = digits.size() - negative;
    if (have < width) digits.insert(negative ? 1 : 0, width - have, '0');
    return digits;
}

std::string Hexadecimal(std::uint64_t value, std::size_t width, bool upper) {
    char buffer[20];
    std::snprintf(buffer, sizeof buffer, upper ? "%llX" : "%llx", static_cast<unsigned long long>(value));
    return Padded(buffer, width);
}

/// Puts commas between the thousands.
std::string Grouped(std::string number) {
    const std::size_t first = number.starts_with('-');
    // Walks back from the point, or from the end, in threes: "-1234567.5" becomes "-1234,567.5"
    // and then "-1,234,567.5". The limit first + 3 keeps a comma from landing right behind the
    // sign, as in "-123".
    for (auto at = std::min(number.find('.'), number.size()); at > first + 3;) number.insert(at -= 3, 1, ',');
    return number;
}

/// "0.##", "#,##0", "0.0 s", "0%": the zeros before the point are a minimum width, digits behind it are required (0) or
/// optional (#), and what stands around them is text. Empty for a picture of another kind.
std::optional<std::string> Pictured(double value, std::string_view picture) {
    const auto last = picture.find_last_of("0#");
    // Sections, quoted text and escapes are not handled here; the caller logs such a picture and
    // writes the plain number.
    if (last == std::string_view::npos || picture.find_first_of(";'\"\\") != std::string_view::npos)
        return std::nullopt;
    auto first = picture.find_first_of("0#");
    // In ".00" the point stands before the first digit, yet belongs to the number and not to the
    // text around it.
    if (first > 0 && picture[first - 1] == '.') --first;
    const auto digits = picture.substr(first, last - first + 1);
    // Everything between the first and the last digit sign must be part of the number, so "0.0E+0"
    // is refused.
    if (digits.find_first_not_of("0#.,") != std::string_view::npos) return std::nullopt;
    const std::string before(picture.substr(0, first)), after(picture.substr(last + 1));
    if (after.starts_with(',')) return std::nullopt;

    const auto point = digits.find('.');
    const auto whole = digits.substr(0, point);
    const auto part = point == std::string_view::npos ? std::string_view{} : digits.substr(point + 1);
    // In "#,##0.0#" one decimal is required and one optional, the minimum width is 1, and the
    // comma asks for grouping: 1234.5 becomes "1,234.5".
    const auto required = static_cast<int>(std::count(part.begin(), part.end(), '0'));
    const auto optional = static_cast<int>(std::count(part.begin(), part.end(), '#'));
    const auto width = static_cast<std::size_t>(std::count(whole.begin(), whole.end(), '0'));
    // A percent sign in the text around the digits scales the number: 0.25 under "0%" gives "25%".
    const bool isPercent = (before + after).find('%') != std::string::npos;
    std::string text = Fixed(isPercent ? value * 100 : value, required, optional);
    // The sign is set aside so that it comes before the leading text and stays out of padding and
    // grouping: -5 under "$0" gives "-$5".
    const std::string sign = text.starts_with('-') ? "-" : "";
    text.erase(0, sign.size());
    const auto end = std::min(text.find('.'), text.size());
    std::string head = text.substr(0, end);
    // Without a 0 before the point a whole part of zero vanishes: 0.5 under "#.##" gives ".5", and
    // 0 gives an empty text.
    if (width == 0 && head == "0") head.clear();
    head = Padded(head, width);
    if (whole.find(',') != std::string_view::npos) head = Grouped(head);
    return sign + before + head + text.substr(end) + after;
}

/// Warns once for each format: a label may be written in every frame.
void TellUnknown(std::string_view format) {
    static std::mutex mutex;
    static std::set<std::string, std::less<>> told;
    const std::lock_guard lock(mutex);
    if (told.emplace(format).second) LogWarning("No number can be written as \"" + std::string(format) + "\".");
}

/// Writes so many significant digits at most, with an exponent when they don't reach the point.
std::string General(double value, int digits) {
    if (!std::isfinite(value)) return ToText(value);
    char buffer[400];
    // 1234567 with three digits gives "1.23e+06", and the exponent sign is then made a capital.
    // NumberText asks for 300 digits at most, which the buffer holds.
    const auto end = std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::general, digits).ptr;
    std::replace(buffer, end, 'e', 'E');
    return {buffer, end};
}

template <class Number>
std::string NumberText(Number value, std::string_view format) {
    const auto plain = [value] {
        if constexpr (std::is_unsigned_v<Number>)
            return std::to_string(value);
        else
            return ToText(value);
    };
    const auto real = static_cast<double>(value);
    // Must come first: the lines below look at the first character, and infinities and NaN ignore
    // their format.
    if (format.empty() || !std::isfinite(real)) return plain();
    const auto digits = ParseInteger(format.substr(1));
    // A missing length becomes 0, so the cases that have a default must ask `digits` and not
    // `width`.
    const auto width = static_cast<int>(std::clamp<std::int64_t>(digits.value_or(0), 0, 300));
    const int letter = format[0] | 32;  // in lower case
    // A letter, alone or with a length, is a specifier; all else is a picture of the number.
    const bool isSpecifier = letter >= 'a' && letter <= 'z' && (digits || format.size() == 1);
    // Format passes this error to its caller; FormatTolerant leaves the placeholder in the text.
    if (isSpecifier && (letter == 'd' || letter == 'x') && !std::is_integral_v<Number>)
        throw FormatError("Format specifier was invalid.");
    // A specifier letter without a case, such as "E2", ends at the warning below and is written
    // plainly.
    switch (isSpecifier ? letter : 0) {
        case 'f':
            return Fixed(real, digits ? width : 2);
        case 'n':
            return Grouped(Fixed(real, digits ? width : 2));
        case 'p':
            return Grouped(Fixed(real * 100, digits ? width : 2)) + "%";
        case 'g':
            // "G" and "G0" set no limit and give the plain text.
            return digits && width ? General(real, width) : plain();
        case 'd':
            return Padded(plain(), static_cast<std::size_t>(width));
        case 'x': {
            const auto whole = static_cast<std::int64_t>(value);
            // A negative number of 32 bits shows these only.
            const bool isShort = whole < 0 && whole >= INT32_MIN;
            // The case of the letter decides the case of the digits: 255 gives "00FF" under "X4"
            // and "ff" under "x". -1 gives "FFFFFFFF", not sixteen digits.
            return Hexadecimal(isShort ? static_cast<std::uint32_t>(whole) : static_cast<std::uint64_t>(whole),
                               static_cast<std::size_t>(width), format[0] == 'X');
        }
        case 0:
            if (const auto text = Pictured(real, format)) return *text;
            break;
    }
    TellUnknown(format);
    return plain();
}

struct Placeholder {
    /// Behind its brace.
    std::size_t end;
    std::size_t index = 0;
    // Positive puts the blanks before the text, negative behind it.
    int width = 0;
    // Points into the format that is being read, which must outlive the placeholder.
    std::string_view format = {};
};

/// Reads "{index,width:format}" at the start of `text`.
std::optional<Placeholder> ReadPlaceholder(std::string_view text) {
    // A short way for "{0}" to "{9}", which need no further parsing.
    if (text.size() >= 3 && text[2] == '}' && text[1] >= '0' && text[1] <= '9')
        return Placeholder{.end = 3, .index = static_cast<std::size_t>(text[1] - '0')};
    const auto close = text.find('}');
    if (close == std::string_view::npos) return std::nullopt;
    std::string_view body = text.substr(1, close - 1);
    Placeholder found{.end = close + 1};
    // The colon has to be split off before the comma is looked for: in "{0:#,##0}" the comma
    // belongs to the picture and is no width.
    if (const auto colon = body.find(':'); colon != std::string_view::npos) {
        found.format = body.substr(colon + 1);
        body = body.substr(0, colon);
    }
    if (const auto comma = body.find(','); comma != std::string_view::npos) {
        const auto width = ParseInteger(body.substr(comma + 1));
        if (!width || *width < -1000 || *width > 1000) return std::nullopt;
        found.width = static_cast<int>(*width);
        body = body.substr(0, comma);
    }
    const auto index = ParseInteger(body);
    // Only digits and blanks may make up the index; a sign is refused.
    if (!index || *index < 0 || body.find_first_not_of("0123456789 ") != std::string_view::npos) return std::nullopt;
    found.index = static_cast<std::size_t>(*index);
    return found;
}

/// The width counts characters, not their bytes.
void Append(std::string& out, std::string text, int width) {
    // Skips the continuation bytes of UTF-8: "é" has two bytes but counts once, so width 5 adds
    // four blanks.
    const auto length = static_cast<int>(std::ranges::count_if(text, [](char c) { return (c & 0xC0) != 0x80; }));
    if (length < std::abs(width))
        text.insert(width > 0 ? 0 : text.size(), static_cast<std::size_t>(std::abs(width) - length), ' ');
    out += text;
}

std::string Fill(std::string_view format, std::span<const FormatArgument> arguments, bool tolerant) {
    std::string out;
    for (std::size_t i = 0; i < format.size();) {
        const std::size_t brace = std::min(format.find_first_of("{}", i), format.size());
        out += format.substr(i, brace - i);
        i = brace;
        if (i == format.size()) break;
        const char c = format[i];
        // With 7 as argument, "{{0}}" gives "{0}" in strict mode. In tolerant mode the outer
        // braces are copied singly and the inner placeholder is filled, which gives "{7}".
        if (i + 1 < format.size() && format[i + 1] == c && !tolerant) {
            out += c;
            i += 2;
            continue;
        }
        const auto placeholder = c == '{' ? ReadPlaceholder(format.substr(i)) : std::nullopt;
        if (placeholder && placeholder->index < arguments.size()) {
            try {
                // Text may throw, but does so before Append touches `out`, so tolerant mode can go
                // on from the same brace.
                Append(out, arguments[placeholder->index].Text(placeholder->format), placeholder->width);
                i += placeholder->end;
                continue;
            } catch (const FormatError&) {
                if (!tolerant) throw;
            }
        }
        if (!tolerant) throw FormatError("Input string was not in a correct format: " + std::string(format));
        // Only the brace is copied; what follows is scanned again and may hold a real placeholder.
        out += c;
        ++i;
    }
    return out;
}

}  // namespace

std::string FormatArgument::Text(std::string_view format) const {
    return std::visit(
        [&]<class T>(const T& value) -> std::string {
            // A missing argument gives an empty text, and strings ignore the format; the width
            // still applies to both in Fill.
            if constexpr (std::is_same_v<T, std::monostate>)
                return {};
            else if constexpr (std::is_same_v<T, std::string>)
                return value;
            else
                return NumberText(value, format);
        },
        mValue);
}

std::string Format(std::string_view format, std::span<const FormatArgument> arguments) {
    return Fill(format, arguments, false);
}

std::string Format(std::string_view format, std::initializer_list<FormatArgument> arguments) {
    return Fill(format, {arguments.begin(), arguments.size()}, false);
}

std::string FormatTolerant(std::string_view format, std::span<const FormatArgument> arguments) {
    return Fill(format, arguments, true);
}

}  // namespace engine
