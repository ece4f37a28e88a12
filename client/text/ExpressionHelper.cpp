#include "client/text/ExpressionHelper.h"

#include "client/core/Logger.h"
#include "client/tables/TableHelper.h"
#include "client/text/ExpressionFunctions.h"

namespace client {
namespace {

constexpr std::string_view Begin = "#[";

/// As it stands between quotes.
engine::FormatArgument Quoted(const engine::FormatArgument& value) {
    std::string text = value.Text();
    if (value.IsMissing() || text.find('\'') == text.npos) return value;
    for (std::size_t at = 0; (at = text.find('\'', at)) != text.npos; at += 2) text.insert(at, 1, '\'');
    return text;
}

}  // namespace

std::optional<std::string> ExpressionHelper::GetExpressionString(std::string_view format,
                                                                 std::span<const engine::FormatArgument> values) {
    std::vector<engine::FormatArgument> quoted;
    quoted.reserve(values.size());
    for (const auto& value : values) quoted.push_back(Quoted(value));
    std::string text;
    bool isInside = false, isQuoted = false;
    while (!format.empty()) {
        // Up to where the values are written in another way.
        const std::size_t at = !isInside ? format.find(Begin) : format.find_first_of(isQuoted ? "'" : "']");
        const std::size_t length = at == format.npos ? format.size() : at + (isInside ? 1 : Begin.size());
        const std::string_view piece = format.substr(0, length);
        text += engine::Format(piece, isQuoted ? std::span<const engine::FormatArgument>(quoted) : values);
        format.remove_prefix(length);
        if (at == format.npos) break;
        if (!isInside)
            isInside = true;
        else if (piece.back() == ']')
            isInside = false;
        else
            isQuoted = !isQuoted;
    }
    return GetExpressionString(text);
}

std::optional<std::string> ExpressionHelper::GetExpressionString(std::string_view desc) {
    std::string text;
    for (;;) {
        const std::size_t begin = desc.find(Begin);
        text += desc.substr(0, begin);
        if (begin == desc.npos) return text;
        desc.remove_prefix(begin + Begin.size());
        // A bracket between quotes does not end it.
        std::size_t end = 0;
        bool isQuoted = false;
        while (end < desc.size() && (isQuoted || desc[end] != ']')) isQuoted ^= desc[end++] == '\'';
        if (end == desc.size()) return text += desc;
        const ExpressionValue value = Evaluate(desc.substr(0, end));
        if (value.index() == 0) return std::nullopt;
        text += ToText(value);
        desc.remove_prefix(end + 1);
    }
}

ExpressionValue ExpressionHelper::Evaluate(std::string_view expression) {
    static const Evaluator::Caller call = CallExpressionFunction;
    try {
        return Evaluator(call).Run(expression);
    } catch (const SyntaxError&) {
        return std::string();
    } catch (const EvaluationError& error) {
        Logger::Warn("expression :{2} Evaluate {0} get exception : {1}", "ExpressionHelper", error.what(), expression);
        return {};
    }
}

std::string ExpressionHelper::GetColorStr(const ExpressionValue& value) {
    if (const auto* row = std::get_if<int>(&value)) return TableHelper::GetColorString(*row);
    const auto* text = std::get_if<std::string>(&value);
    return text ? *text : std::string();
}

}  // namespace client
