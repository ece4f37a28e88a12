#include "client/text/Evaluator.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Text.h"

namespace client {
namespace {

using Argument = Evaluator::Argument;

/// Deeper ones are mistakes, or were sent to exhaust the stack.
constexpr int DeepestLevel = 50;

bool IsDigit(char letter) {
    return letter >= '0' && letter <= '9';
}

/// Letters of all scripts count.
bool IsInWord(char letter) {
    return IsDigit(letter) || (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z') || letter == '_' ||
           static_cast<unsigned char>(letter) >= 0x80;
}

bool IsText(const ExpressionValue& value) {
    return std::holds_alternative<std::string>(value);
}

/// Texts count as the number that they write.
std::optional<double> NumberIn(const ExpressionValue& value) {
    if (const auto* whole = std::get_if<int>(&value)) return *whole;
    if (const auto* single = std::get_if<float>(&value)) return *single;
    if (const auto* real = std::get_if<double>(&value)) return *real;
    if (const auto* text = std::get_if<std::string>(&value)) return engine::ParseReal(*text);
    return std::nullopt;
}

/// A result is as exact as the less exact of its parts, and whole when both are.
ExpressionValue AsKindOf(double result, const ExpressionValue& a, const ExpressionValue& b) {
    const auto holds = [&]<class T>(T) { return std::holds_alternative<T>(a) || std::holds_alternative<T>(b); };
    if (!std::isfinite(result)) throw EvaluationError("a number that is too large");
    if (holds(0.0) || IsText(a) || IsText(b)) return result;
    if (holds(0.0f)) return static_cast<float>(result);
    const auto whole = static_cast<int>(std::clamp<double>(result, INT32_MIN, INT32_MAX));
    if (whole == result) return whole;
    return result;
}

ExpressionValue Calculate(char sign, const ExpressionValue& a, const ExpressionValue& b) {
    if (sign == '+' && (IsText(a) || IsText(b))) return ToText(a) + ToText(b);
    const auto left = NumberIn(a), right = NumberIn(b);
    if (!left || !right) throw EvaluationError("no number: " + ToText(left ? b : a));
    if (*right == 0 && (sign == '/' || sign == '%')) throw EvaluationError("a division by 0");
    switch (sign) {
        case '+':
            return AsKindOf(*left + *right, a, b);
        case '-':
            return AsKindOf(*left - *right, a, b);
        case '*':
            return AsKindOf(*left * *right, a, b);
        case '/':
            return AsKindOf(*left / *right, a, b);
        default:
            return AsKindOf(std::fmod(*left, *right), a, b);
    }
}

/// Below, above or at 0. Two texts are compared letter by letter.
int Compare(const ExpressionValue& a, const ExpressionValue& b) {
    const auto left = NumberIn(a), right = NumberIn(b);
    if (left && right && !(IsText(a) && IsText(b))) return *left < *right ? -1 : *left > *right;
    const std::string leftText = ToText(a), rightText = ToText(b);
    const bool areFlags = std::holds_alternative<bool>(a) || std::holds_alternative<bool>(b);
    return areFlags ? engine::Lower(leftText).compare(engine::Lower(rightText)) : leftText.compare(rightText);
}

/// An operation on parts that have values; an error of one is the whole one's.
template <class Work>
Argument Combine(const Argument& a, const Argument& b, const Work& work) {
    if (!a.error.empty()) return a;
    if (!b.error.empty()) return b;
    try {
        return {work(a.value, b.value), {}};
    } catch (const EvaluationError& error) {
        return {{}, error.what()};
    }
}

}  // namespace

std::string ToText(const ExpressionValue& value) {
    if (const auto* text = std::get_if<std::string>(&value)) return *text;
    return ArgumentOf(value).Text();
}

engine::FormatArgument ArgumentOf(const ExpressionValue& value) {
    return std::visit(
        [](const auto& held) -> engine::FormatArgument {
            if constexpr (std::is_same_v<decltype(held), const std::monostate&>)
                return nullptr;
            else
                return held;
        },
        value);
}

bool IsTrue(const ExpressionValue& value) {
    if (const auto* flag = std::get_if<bool>(&value)) return *flag;
    if (const auto* whole = std::get_if<int>(&value)) return *whole != 0;
    const auto* text = std::get_if<std::string>(&value);
    return text && engine::Lower(*text) == "true";
}

ExpressionValue Evaluator::Run(std::string_view source) {
    mRest = source;
    mDepth = mSkips = 0;
    Next();
    const Argument result = Or();
    if (mKind != Kind::End) throw SyntaxError("more than an expression");
    if (!result.error.empty()) throw EvaluationError(result.error);
    return result.value;
}

// The pieces of the source.

void Evaluator::Next() {
    while (!mRest.empty() && static_cast<unsigned char>(mRest.front()) <= ' ') mRest.remove_prefix(1);
    if (mRest.empty()) {
        mKind = Kind::End;
        mPiece = {};
        return;
    }
    const char first = mRest.front();
    if (first == '\'') return ReadText();
    if (IsDigit(first) || (first == '.' && mRest.size() > 1 && IsDigit(mRest[1]))) return ReadNumber();
    std::size_t length = 1;
    if (IsInWord(first)) {
        mKind = Kind::Word;
        while (length < mRest.size() && IsInWord(mRest[length])) ++length;
    } else {
        mKind = Kind::Sign;
        constexpr std::string_view doubles[] = {"&&", "||", "==", "!=", "<>", "<=", ">="};
        if (std::ranges::find(doubles, mRest.substr(0, 2)) != std::end(doubles)) length = 2;
    }
    mPiece = mRest.substr(0, length);
    mRest.remove_prefix(length);
}

void Evaluator::ReadNumber() {
    std::size_t length = 0;
    const auto isSigned = [&] { return length > 0 && (mRest[length - 1] == 'e' || mRest[length - 1] == 'E'); };
    while (length < mRest.size() && (IsInWord(mRest[length]) || mRest[length] == '.' ||
                                     (isSigned() && (mRest[length] == '-' || mRest[length] == '+'))))
        ++length;
    mKind = Kind::Number;
    mPiece = mRest.substr(0, length);
    mRest.remove_prefix(length);
    if (const auto whole = engine::ParseInt32(mPiece)) {
        mLiteral = *whole;
    } else {
        const auto real = engine::ParseReal(mPiece);
        if (!real) throw SyntaxError("no number: " + std::string(mPiece));
        mLiteral = *real;
    }
}

void Evaluator::ReadText() {
    std::string text;
    for (std::size_t at = 1;; ++at) {
        const std::size_t quote = mRest.find('\'', at);
        if (quote == mRest.npos) throw SyntaxError("a text without end");
        text += mRest.substr(at, quote - at);
        at = quote + 1;
        if (at >= mRest.size() || mRest[at] != '\'') {
            mKind = Kind::Text;
            mPiece = {};
            mLiteral = std::move(text);
            mRest.remove_prefix(at);
            return;
        }
        text += '\'';
    }
}

bool Evaluator::Takes(std::string_view sign, std::string_view word) {
    const bool isIt = (mKind == Kind::Sign && mPiece == sign) ||
                      (mKind == Kind::Word && !word.empty() && engine::Lower(mPiece) == word);
    if (isIt) Next();
    return isIt;
}

void Evaluator::Expect(std::string_view sign) {
    if (!Takes(sign)) throw SyntaxError("there is no " + std::string(sign));
}

// The levels of an expression, from the loosest.

Argument Evaluator::Or() {
    if (++mDepth > DeepestLevel) throw SyntaxError("too many brackets");
    Argument left = And();
    while (Takes("||", "or")) {
        const bool isDecided = !left.error.empty() || IsTrue(left.value);
        mSkips += isDecided;
        const Argument right = And();
        mSkips -= isDecided;
        if (!isDecided && !right.error.empty())
            left = right;
        else if (left.error.empty())
            left.value = isDecided || IsTrue(right.value);
    }
    --mDepth;
    return left;
}

Argument Evaluator::And() {
    Argument left = Not();
    while (Takes("&&", "and")) {
        const bool isDecided = !left.error.empty() || !IsTrue(left.value);
        mSkips += isDecided;
        const Argument right = Not();
        mSkips -= isDecided;
        if (!isDecided && !right.error.empty())
            left = right;
        else if (left.error.empty())
            left.value = !isDecided && IsTrue(right.value);
    }
    return left;
}

Argument Evaluator::Not() {
    bool isTurned = false, hasSign = false;
    while (Takes("!", "not")) {
        isTurned = !isTurned;
        hasSign = true;
    }
    Argument value = Comparison();
    if (hasSign && value.error.empty()) value.value = IsTrue(value.value) != isTurned;
    return value;
}

Argument Evaluator::Comparison() {
    Argument left = Sum();
    for (;;) {
        const std::string_view sign = mKind == Kind::Sign ? mPiece : std::string_view();
        bool (*holds)(int) = nullptr;
        if (sign == "==" || sign == "=") holds = [](int order) { return order == 0; };
        if (sign == "!=" || sign == "<>") holds = [](int order) { return order != 0; };
        if (sign == "<") holds = [](int order) { return order < 0; };
        if (sign == "<=") holds = [](int order) { return order <= 0; };
        if (sign == ">") holds = [](int order) { return order > 0; };
        if (sign == ">=") holds = [](int order) { return order >= 0; };
        if (!holds) return left;
        Next();
        left = Combine(left, Sum(), [&](const auto& a, const auto& b) { return holds(Compare(a, b)); });
    }
}

Argument Evaluator::Sum() {
    Argument left = Product();
    while (mKind == Kind::Sign && (mPiece == "+" || mPiece == "-")) {
        const char sign = mPiece[0];
        Next();
        left = Combine(left, Product(), [&](const auto& a, const auto& b) { return Calculate(sign, a, b); });
    }
    return left;
}

Argument Evaluator::Product() {
    Argument left = Negation();
    while (mKind == Kind::Sign && (mPiece == "*" || mPiece == "/" || mPiece == "%")) {
        const char sign = mPiece[0];
        Next();
        left = Combine(left, Negation(), [&](const auto& a, const auto& b) { return Calculate(sign, a, b); });
    }
    return left;
}

Argument Evaluator::Negation() {
    bool isNegative = false;
    while (mKind == Kind::Sign && (mPiece == "-" || mPiece == "+")) {
        isNegative ^= mPiece == "-";
        Next();
    }
    const Argument value = Primary();
    if (!isNegative) return value;
    return Combine({0, {}}, value, [](const auto& zero, const auto& b) { return Calculate('-', zero, b); });
}

Argument Evaluator::Primary() {
    if (Takes("(")) {
        Argument inner = Or();
        Expect(")");
        return inner;
    }
    const std::string_view piece = mPiece;
    switch (mKind) {
        case Kind::Number:
        case Kind::Text: {
            ExpressionValue literal = std::move(mLiteral);
            Next();
            return {std::move(literal), {}};
        }
        case Kind::Word: {
            Next();
            if (Takes("(")) return Call(piece);
            const std::string word = engine::Lower(piece);
            if (word == "true" || word == "false") return {word == "true", {}};
            return {std::string(piece), {}};
        }
        default:
            throw SyntaxError("there is no value before \"" + std::string(piece) + "\"");
    }
}

Argument Evaluator::Call(std::string_view function) {
    std::vector<Argument> arguments;
    if (!Takes(")")) {
        do arguments.push_back(Or());
        while (Takes(","));
        Expect(")");
    }
    if (mSkips > 0) return {};
    try {
        return {mCall(function, arguments), {}};
    } catch (const EvaluationError& error) {
        return {{}, error.what()};
    }
}

}  // namespace client
