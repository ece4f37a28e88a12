#pragma once

#include <string_view>
#include <vector>

#include "client/text/Evaluator.h"

namespace client {

/// A function of the game for expressions. Throws EvaluationError when there is none, or when it gives nothing.
ExpressionValue CallExpressionFunction(std::string_view name, const std::vector<Evaluator::Argument>& arguments);

}  // namespace client
