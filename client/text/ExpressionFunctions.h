#pragma once

#include <string_view>
#include <vector>

#include "client/text/Expression.h"

namespace client {

/// The work of calling a function of the game. It has no value when there is no such function, or when that gives
/// nothing.
Expression::Work CallExpressionFunction(std::string_view name, std::vector<Expression::Work> arguments);

}  // namespace client
