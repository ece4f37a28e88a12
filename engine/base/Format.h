#pragma once

#include <initializer_list>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>

#include "engine/base/Numbers.h"

namespace engine {

/// An argument of a composite format: a number, a text, or nothing.
class FormatArgument {
public:
    FormatArgument() = default;
    FormatArgument(std::nullptr_t) {}
    FormatArgument(const char* text) {
        if (text) mValue = std::string(text);
    }
    FormatArgument(std::string text) : mValue(std::move(text)) {}
    FormatArgument(std::string_view text) : mValue(std::string(text)) {}
    FormatArgument(bool value) : mValue(std::string(value ? "True" : "False")) {}
    FormatArgument(float value) : mValue(value) {}
    FormatArgument(double value) : mValue(value) {}
    template <class T>
    requires std::is_integral_v<T> || std::is_enum_v<T> FormatArgument(T value) {
        if constexpr (std::is_unsigned_v<T> && sizeof(T) == 8)
            mValue = static_cast<std::uint64_t>(value);
        else
            mValue = static_cast<std::int64_t>(value);
    }

    bool IsMissing() const { return mValue.index() == 0; }
    /// The text of the argument under a format such as "F1", "N0", "P1", "X2", "D3", "G15", "#,##0.## s" or "". An
    /// unknown format is logged, and the plain number written.
    std::string Text(std::string_view format = {}) const;

private:
    std::variant<std::monostate, std::int64_t, std::uint64_t, float, double, std::string> mValue;
};

class FormatError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// Fills "{0}", "{0,5}", "{0:F1}", "{0:X2}"; doubled braces stand for one. Throws FormatError for a lone brace and for
/// an index without an argument.
std::string Format(std::string_view format, std::span<const FormatArgument> arguments);
std::string Format(std::string_view format, std::initializer_list<FormatArgument> arguments);

/// Formats, but leaves braces that are no placeholder as they stand: for texts that may hold some.
std::string FormatTolerant(std::string_view format, std::span<const FormatArgument> arguments);

}  // namespace engine
