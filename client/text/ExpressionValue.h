#pragma once

#include <optional>
#include <string>
#include <variant>

#include "engine/base/Format.h"

namespace client {

/// The result of an expression. Integers and reals are told apart: a colour is an integer or a text.
using ExpressionValue = std::variant<std::monostate, int, float, double, bool, std::string>;

/// Empty for nothing.
std::string ToText(const ExpressionValue& value);
/// As an argument of a format.
engine::FormatArgument ArgumentOf(const ExpressionValue& value);
/// The flag true, a whole number other than 0, and the text "true" in any letter case. Nothing else.
bool IsTrue(const ExpressionValue& value);

}  // namespace client
