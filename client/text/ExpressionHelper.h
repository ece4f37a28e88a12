#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "client/text/ExpressionValue.h"

namespace client {

/// Fills in what stands in texts as #[…]: "#[ChangeColor({0} < 20, '{0} HP', 3, 4)]". The functions are listed in
/// ExpressionFunctions.cpp.
class ExpressionHelper {
public:
    /// Modified values of a skill's description, set by scripts.
    static inline std::optional<std::vector<int>> SkillDesModifyParas;
    /// Whether a fight is there, to which these belong.
    static inline bool IsInFight = false;
    /// Stands in texts for "{name}".
    static inline std::string MyName;

    /// No text when one of the expressions has no value. Damaged expressions are left out.
    static std::optional<std::string> GetExpressionString(std::string_view desc);
    /// Evaluates a format. A value that lands between quotes stays a text, whatever it holds; elsewhere it becomes a
    /// part of the expression.
    static std::optional<std::string> GetExpressionString(std::string_view format,
                                                          std::span<const engine::FormatArgument> values);
    /// An empty text when it is damaged, nothing when it has no value.
    static ExpressionValue Evaluate(std::string_view expression);

    static bool CheckBoolean(const ExpressionValue& value) { return IsTrue(value); }
    /// Six digits, from a row of the colours or a text.
    static std::string GetColorStr(const ExpressionValue& value);
};

}  // namespace client
