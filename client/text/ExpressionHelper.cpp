#include "client/text/ExpressionHelper.h"

#include <unordered_map>
#include <unordered_set>

#include "client/core/Logger.h"
#include "client/tables/TableHelper.h"
#include "client/text/Expression.h"
#include "engine/base/Text.h"

namespace client {
namespace {

using Values = std::span<const engine::FormatArgument>;

constexpr std::string_view Begin = "#[";

/// Formats come from templates, but scripts may make any number of them.
constexpr std::size_t MostFormats = 1000;

/// A stretch of a text, or an expression in it.
struct Piece {
    std::string_view text;
    bool isExpression;
};

/// Once for each format: a countdown fills it with ever new values.
void Complain(std::string_view format, std::string_view source, std::string_view reason) {
    static std::unordered_set<std::string> told;
    if (told.size() >= MostFormats) told.clear();
    if (told.emplace(format).second)
        Logger::Warn("expression :{2} Evaluate {0} get exception : {1}", "ExpressionHelper", reason, source);
}

/// `desc` is the format itself, or what values have made of it.
std::vector<Piece> Split(std::string_view format, std::string_view desc) {
    std::vector<Piece> pieces;
    for (;;) {
        const std::size_t begin = desc.find(Begin);
        pieces.push_back({desc.substr(0, begin), false});
        if (begin == desc.npos) return pieces;
        desc.remove_prefix(begin + Begin.size());
        // A bracket between quotes does not end it.
        std::size_t end = 0;
        bool isQuoted = false;
        while (end < desc.size() && (isQuoted || desc[end] != ']')) isQuoted ^= desc[end++] == '\'';
        if (end == desc.size()) {
            Complain(format, desc, "its ] or a quote before it is missing");
            pieces.push_back({desc, false});
            return pieces;
        }
        pieces.push_back({desc.substr(0, end), true});
        desc.remove_prefix(end + 1);
    }
}

/// An empty text for what is damaged, nothing for what has no value.
template <class Work>
ExpressionValue Guarded(std::string_view format, std::string_view source, const Work& work) {
    try {
        return work();
    } catch (const SyntaxError& error) {
        Complain(format, source, error.what());
        return std::string();
    } catch (const EvaluationError& error) {
        Complain(format, source, error.what());
        return {};
    }
}

/// A format that was taken apart, so that only its values are new each time.
class ReadFormat {
public:
    explicit ReadFormat(std::string_view format) {
        for (const Piece& piece : Split(format, format)) {
            Part part{std::string(piece.text), piece.text.find_first_of("{}") != piece.text.npos, {}};
            if (piece.isExpression) part.expression.emplace(piece.text, Expression::Source::Format);
            mParts.push_back(std::move(part));
        }
    }

    /// Throws SourceNeeded when a value changes more than one literal.
    std::optional<std::string> Fill(Values values) const {
        std::string text;
        for (const Part& part : mParts) {
            if (part.expression) {
                auto value = Guarded(part.text, part.text, [&] { return part.expression->Run(values); });
                if (value.index() == 0) return std::nullopt;
                if (auto* whole = text.empty() ? std::get_if<std::string>(&value) : nullptr)
                    text = std::move(*whole);
                else
                    text += ToText(value);
            } else if (part.takesValues) {
                const std::string filled = engine::Format(part.text, values);
                if (filled.find(Begin) != filled.npos) throw SourceNeeded();
                text += filled;
            } else {
                text += part.text;
            }
        }
        return text;
    }

private:
    struct Part {
        std::string text;
        bool takesValues;
        std::optional<Expression> expression;
    };
    std::vector<Part> mParts;
};

/// Null for a format that must be read with its values.
const ReadFormat* Read(std::string_view format) {
    struct Hash : std::hash<std::string_view> {
        using is_transparent = void;
    };
    static std::unordered_map<std::string, std::optional<ReadFormat>, Hash, std::equal_to<>> formats;
    auto known = formats.find(format);
    if (known == formats.end()) {
        if (formats.size() >= MostFormats) formats.clear();
        known = formats.emplace(format, std::nullopt).first;
        try {
            known->second.emplace(format);
        } catch (const SyntaxError&) {
        }
    }
    return known->second ? &*known->second : nullptr;
}

/// Doubles the quotes in a value that is put between quotes.
engine::FormatArgument Quoted(const engine::FormatArgument& value) {
    std::string text = value.Text();
    if (value.IsMissing() || text.find('\'') == text.npos) return value;
    engine::ReplaceAll(text, "'", "''");
    return text;
}

/// The source with the values in it.
std::string Substitute(std::string_view format, Values values) {
    std::vector<engine::FormatArgument> quoted;
    for (const auto& value : values) quoted.push_back(Quoted(value));
    std::string text;
    bool isInside = false, isQuoted = false;
    while (!format.empty()) {
        // Up to where the values are written in another way.
        const std::size_t at = !isInside ? format.find(Begin) : format.find_first_of(isQuoted ? "'" : "']");
        const std::size_t length = at == format.npos ? format.size() : at + (isInside ? 1 : Begin.size());
        const std::string_view piece = format.substr(0, length);
        text += engine::Format(piece, isQuoted ? Values(quoted) : values);
        format.remove_prefix(length);
        if (at == format.npos) break;
        if (!isInside)
            isInside = true;
        else if (piece.back() == ']')
            isInside = false;
        else
            isQuoted = !isQuoted;
    }
    return text;
}

/// Puts the values of the expressions into `desc`, which is the format itself or what values have made of it. No text
/// when one of them has no value.
std::optional<std::string> Replace(std::string_view format, std::string_view desc) {
    std::string text;
    for (const Piece& piece : Split(format, desc)) {
        if (!piece.isExpression) {
            text += piece.text;
            continue;
        }
        const ExpressionValue value = Guarded(format, piece.text, [&] { return Expression(piece.text).Run(); });
        if (value.index() == 0) return std::nullopt;
        text += ToText(value);
    }
    return text;
}

}  // namespace

std::optional<std::string> ExpressionHelper::GetExpressionString(std::string_view format, Values values) {
    if (const ReadFormat* known = Read(format)) {
        try {
            return known->Fill(values);
        } catch (const SourceNeeded&) {
        }
    }
    return Replace(format, Substitute(format, values));
}

std::optional<std::string> ExpressionHelper::GetExpressionString(std::string_view desc) {
    return Replace(desc, desc);
}

ExpressionValue ExpressionHelper::Evaluate(std::string_view expression) {
    return Guarded(expression, expression, [&] { return Expression(expression).Run(); });
}

std::string ExpressionHelper::GetColorStr(const ExpressionValue& value) {
    if (const auto* row = std::get_if<int>(&value)) return TableHelper::GetColorString(*row);
    const auto* text = std::get_if<std::string>(&value);
    return text ? *text : std::string();
}

}  // namespace client
