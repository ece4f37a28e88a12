/*
 * Reads an expression once by recursive descent and turns it into nested closures, the work, which
 * can then be run again and again with different values. Reader splits the source into pieces and
 * holds one current piece; each reading method starts at that piece and leaves the one after its
 * part. Syntax errors therefore come up while an Expression is built, and errors of values only
 * while it runs. The closures own copies of their texts, so the source may go once the constructor
 * returns.
 */
#include "client/text/Expression.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "client/text/ExpressionFunctions.h"
#include "engine/base/Text.h"

namespace client {
namespace {

using Values = Expression::Values;
using Work = Expression::Work;

/// Deeper ones are mistakes, or were sent to exhaust the stack.
constexpr int DeepestLevel = 50;

bool IsDigit(char letter) {
    return letter >= '0' && letter <= '9';
}

/// Letters of all scripts count.
bool IsInWord(char letter) {
    // In UTF-8 the bytes of a character beyond ASCII are all 0x80 or more. The cast is needed
    // because such a byte is negative where char is signed.
    return IsDigit(letter) || (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z') || letter == '_' ||
           static_cast<unsigned char>(letter) >= 0x80;
}

// Values.

bool IsText(const ExpressionValue& value) {
    return std::holds_alternative<std::string>(value);
}

/// Texts count as the number that they write.
std::optional<double> NumberIn(const ExpressionValue& value) {
    if (const auto* whole = std::get_if<int>(&value)) return *whole;
    if (const auto* single = std::get_if<float>(&value)) return *single;
    if (const auto* real = std::get_if<double>(&value)) return *real;
    // A flag or an empty value has no number, so true + 1 fails in Calculate.
    if (const auto* text = std::get_if<std::string>(&value)) return engine::ParseReal(*text);
    return std::nullopt;
}

/// Removes rounding errors: 0.1 * 3 is shown as 0.3, and -1 * 0 without a sign.
template <class Real>
Real Shown(Real value) {
    if (value == 0) return 0;
    if (std::fabs(value) < 1e15 && std::trunc(value) == value) return value;
    // 0.30000000000000004 becomes "0.3" with 15 digits and is read back as 0.3; a float gets 7
    // digits.
    const std::string text = engine::FormatArgument(value).Text(std::is_same_v<Real, float> ? "G7" : "G15");
    return static_cast<Real>(engine::ParseReal(text).value_or(value));
}

/// A result is as exact as the less exact of its parts, and whole when both are.
ExpressionValue AsKindOf(double result, const ExpressionValue& a, const ExpressionValue& b) {
    const auto holds = [&]<class T>(T) { return std::holds_alternative<T>(a) || std::holds_alternative<T>(b); };
    if (!std::isfinite(result)) throw EvaluationError("a number that is too large");
    if (holds(0.0) || IsText(a) || IsText(b)) return result;
    if (holds(0.0f)) return static_cast<float>(result);
    // The clamp comes first because casting a double beyond the range of int is undefined. 6 / 2
    // gives the int 3, while 7 / 2 and 2147483647 + 1 differ from their cast and stay doubles.
    const auto whole = static_cast<int>(std::clamp<double>(result, INT32_MIN, INT32_MAX));
    if (whole == result) return whole;
    return result;
}

template <char Sign>
ExpressionValue Calculate(const ExpressionValue& a, const ExpressionValue& b) {
    // One text is enough to join, even if it writes a number: '1' + 2 is "12", but '3' - 1 is 2.
    if (Sign == '+' && (IsText(a) || IsText(b))) return ToText(a) + ToText(b);
    const auto left = NumberIn(a), right = NumberIn(b);
    if (!left || !right) throw EvaluationError("no number: " + ToText(left ? b : a));
    if (*right == 0 && (Sign == '/' || Sign == '%')) throw EvaluationError("a division by 0");
    switch (Sign) {
        case '+':
            return AsKindOf(*left + *right, a, b);
        case '-':
            return AsKindOf(*left - *right, a, b);
        case '*':
            return AsKindOf(*left * *right, a, b);
        case '/':
            return AsKindOf(*left / *right, a, b);
        default:
            // The result takes the sign of the left side: -7 % 3 is -1.
            return AsKindOf(std::fmod(*left, *right), a, b);
    }
}

/// Less than, equal to or greater than 0. Two texts are compared letter by letter.
int Compare(const ExpressionValue& a, const ExpressionValue& b) {
    const auto left = NumberIn(a), right = NumberIn(b);
    // '10' and 9 are compared as numbers, so '10' is greater; '10' and '9' are both texts, and
    // there '10' comes first.
    if (left && right && !(IsText(a) && IsText(b))) return *left < *right ? -1 : *left > *right;
    const std::string leftText = ToText(a), rightText = ToText(b);
    const bool areFlags = std::holds_alternative<bool>(a) || std::holds_alternative<bool>(b);
    return areFlags ? engine::Lower(leftText).compare(engine::Lower(rightText)) : leftText.compare(rightText);
}

/// An operator between two operands. The loosest level comes first.
struct Operator {
    std::string_view sign;
    int level;
    ExpressionValue (*run)(const ExpressionValue& a, const ExpressionValue& b);
};

// Must be one more than the highest level in Operators: Joined goes on to Negation at this number,
// so an operator of level 3 would not be tried.
constexpr int Levels = 3;
constexpr Operator Operators[] = {
    {"==", 0, [](const auto& a, const auto& b) -> ExpressionValue { return Compare(a, b) == 0; }},
    {"=", 0, [](const auto& a, const auto& b) -> ExpressionValue { return Compare(a, b) == 0; }},
    {"!=", 0, [](const auto& a, const auto& b) -> ExpressionValue { return Compare(a, b) != 0; }},
    {"<>", 0, [](const auto& a, const auto& b) -> ExpressionValue { return Compare(a, b) != 0; }},
    {"<", 0, [](const auto& a, const auto& b) -> ExpressionValue { return Compare(a, b) < 0; }},
    {"<=", 0, [](const auto& a, const auto& b) -> ExpressionValue { return Compare(a, b) <= 0; }},
    {">", 0, [](const auto& a, const auto& b) -> ExpressionValue { return Compare(a, b) > 0; }},
    {">=", 0, [](const auto& a, const auto& b) -> ExpressionValue { return Compare(a, b) >= 0; }},
    {"+", 1, Calculate<'+'>},
    {"-", 1, Calculate<'-'>},
    {"*", 2, Calculate<'*'>},
    {"/", 2, Calculate<'/'>},
    {"%", 2, Calculate<'%'>},
};

/// The value of a word that stands alone. The operators "and", "or" and "not" have none.
std::optional<ExpressionValue> ValueOfWord(std::string_view word) {
    const std::string lower = engine::Lower(word);
    if (lower == "true" || lower == "false") return lower == "true";
    // LiteralOf answers this with SourceNeeded, whereas Primary takes the word as a text.
    if (lower == "and" || lower == "or" || lower == "not") return std::nullopt;
    return std::string(word);
}

std::optional<ExpressionValue> ValueOfNumber(std::string_view number) {
    // Whole numbers are tried first so that 5 stays an int; 3000000000 does not fit one and
    // becomes a double.
    if (const auto whole = engine::ParseInt32(number)) return *whole;
    if (const auto real = engine::ParseReal(number)) return *real;
    return std::nullopt;
}

/// The literal that a value would be in the source.
ExpressionValue LiteralOf(const std::string& text) {
    std::optional<ExpressionValue> value;
    // Max, true and -5 can each stand for one literal. A text such as "a b" or "1+2", or an empty
    // one, leaves no value here, and the caller then has to write it into the source.
    if (!text.empty() && std::ranges::all_of(text, IsInWord) && !IsDigit(text[0]))
        value = ValueOfWord(text);
    else if (!text.empty() && (IsDigit(text[0]) || text[0] == '-') && IsDigit(text.back()))
        value = ValueOfNumber(text);
    if (!value) throw SourceNeeded();
    return *value;
}

/// A format into which values are filled. Most have a single "{0}", which needs no parsing each time.
class Filled {
public:
    explicit Filled(std::string_view format) : mBefore(format) {
        const std::size_t open = format.find_first_of("{}");
        const std::string_view place = open == format.npos ? "" : format.substr(open, 3);
        // Places such as {10} or {0:N1} are left to engine::Format, with the whole format still in
        // mBefore.
        if (place.size() < 3 || place[0] != '{' || !IsDigit(place[1]) || place[2] != '}') return;
        if (format.find_first_of("{}", open + 3) != format.npos) return;
        // Cut only after both checks have passed. "a {1} b" becomes "a ", index 1 and " b".
        mBefore.resize(open);
        mIndex = place[1] - '0';
        mAfter = format.substr(open + 3);
    }

    std::string With(Values values) const {
        if (mIndex >= 0 && static_cast<std::size_t>(mIndex) < values.size())
            return mBefore + values[static_cast<std::size_t>(mIndex)].Text() + mAfter;
        // There are too few values for the place. Like a failing Format below, this is passed on
        // as SourceNeeded rather than as an error of the expression.
        if (mIndex >= 0) throw SourceNeeded();
        try {
            return engine::Format(mBefore, values);
        } catch (const engine::FormatError&) {
            throw SourceNeeded();
        }
    }

private:
    /// The whole format, unless it has just one such place.
    std::string mBefore, mAfter;
    // -1 while mBefore holds the whole format.
    int mIndex = -1;
};

/// Turns the source into work, level by level.
class Reader {
public:
    Reader(std::string_view source, Expression::Source kind) : mRest(source), mKindOfSource(kind) { Next(); }

    Work ReadAll() {
        Work work = Or();
        if (mKind != Kind::End) throw SyntaxError("more than an expression");
        return work;
    }

private:
    enum class Kind { End, Number, Text, Word, Sign, Value };

    // The pieces of the source.

    void Next();
    void Take(Kind kind, std::size_t length);
    void ReadNumber();
    void ReadText();
    bool Takes(std::string_view sign, std::string_view word = {});
    const Operator* TakesOperator(int level);

    // From loosest to tightest: Or, And, Not, Joined from level 0 to 2, Negation, Primary. Primary
    // comes back to Or for brackets and, through Call, for arguments.
    Work Or();
    Work And();
    Work Not();
    Work Joined(int level);
    Work Negation();
    Work Primary();
    Work Call(std::string_view function);

    // What follows the current piece. Both views point into the source, which must outlive the
    // Reader.
    std::string_view mRest;
    Expression::Source mKindOfSource;
    /// The current piece.
    Kind mKind = Kind::End;
    std::string_view mPiece;
    // Filled by ReadNumber and ReadText for the current piece. Primary must move it out before
    // Next, which may fill it anew.
    ExpressionValue mLiteral;
    // Calls of Or that are still open. An exception leaves it raised, but the Reader ends with it.
    int mDepth = 0;
};

void Reader::Take(Kind kind, std::size_t length) {
    mKind = kind;
    mPiece = mRest.substr(0, length);
    mRest.remove_prefix(length);
}

void Reader::Next() {
    while (!mRest.empty() && static_cast<unsigned char>(mRest.front()) <= ' ') mRest.remove_prefix(1);
    // The end can be read any number of times: it takes nothing away.
    if (mRest.empty()) return Take(Kind::End, 0);
    const char first = mRest.front();
    if (first == '\'') return ReadText();
    // Comes before the test for words, since digits are letters of a word as well. ".5" is a
    // number, a lone "." a sign.
    if (IsDigit(first) || (first == '.' && mRest.size() > 1 && IsDigit(mRest[1]))) return ReadNumber();
    if (IsInWord(first)) {
        const auto end = std::ranges::find_if_not(mRest, IsInWord);
        return Take(Kind::Word, static_cast<std::size_t>(end - mRest.begin()));
    }
    // The place is a piece of its own, so "a{0}" is a word followed by a value, which ReadAll
    // refuses. In a plain source the brace is a sign that no level takes.
    if (first == '{' && mKindOfSource == Expression::Source::Format) {
        const std::size_t end = mRest.find('}');
        if (end == mRest.npos) throw SyntaxError("a value without end");
        return Take(Kind::Value, end + 1);
    }
    constexpr std::string_view doubles[] = {"&&", "||", "==", "!=", "<>", "<=", ">="};
    // Without the longer signs first, "<=" would be read as "<" and "=". An unknown character
    // becomes a sign, too, and fails where nothing takes it.
    Take(Kind::Sign, std::ranges::find(doubles, mRest.substr(0, 2)) != std::end(doubles) ? 2 : 1);
}

void Reader::ReadNumber() {
    std::size_t length = 0;
    // A sign belongs to the number only right after an e: "1e-5" is one piece, "1-5" is three.
    // Letters are taken along, so that "3abc" is reported as one wrong number.
    const auto isSigned = [&] { return length > 0 && (mRest[length - 1] == 'e' || mRest[length - 1] == 'E'); };
    while (length < mRest.size() && (IsInWord(mRest[length]) || mRest[length] == '.' ||
                                     (isSigned() && (mRest[length] == '-' || mRest[length] == '+'))))
        ++length;
    Take(Kind::Number, length);
    const auto number = ValueOfNumber(mPiece);
    if (!number) throw SyntaxError("no number: " + std::string(mPiece));
    mLiteral = *number;
}

void Reader::ReadText() {
    std::string text;
    std::size_t at = 1;
    // Each round copies up to the next quote and goes on only if another follows at once. For
    // 'it''s' the first round adds "it" and one quote, the second adds "s" and stops.
    for (;; ++at) {
        const std::size_t quote = mRest.find('\'', at);
        if (quote == mRest.npos) throw SyntaxError("a text without end");
        text += mRest.substr(at, quote - at);
        at = quote + 1;
        if (at >= mRest.size() || mRest[at] != '\'') break;
        text += '\'';
    }
    Take(Kind::Text, at);
    mLiteral = std::move(text);
}

bool Reader::Takes(std::string_view sign, std::string_view word) {
    // Only the piece is lowered, so `word` must be given in lower case. A quoted 'and' is of the
    // kind Text and never matches.
    const bool matches = (mKind == Kind::Sign && mPiece == sign) ||
                         (mKind == Kind::Word && !word.empty() && engine::Lower(mPiece) == word);
    if (matches) Next();
    return matches;
}

const Operator* Reader::TakesOperator(int level) {
    // The level is tested before Takes, which would otherwise use up a sign of another level. The
    // pointer stays valid for the work, since the table is constant.
    for (const Operator& known : Operators)
        if (known.level == level && Takes(known.sign)) return &known;
    return nullptr;
}

// The levels of an expression, from the loosest. Rows of parts are walked in loops, since they may be long.

/// The parts are asked one by one until one of them decides.
Work Decided(std::vector<Work> parts, bool decisive) {
    // A single part keeps its value: "5" stays 5, while "5 or x" gives true.
    if (parts.size() == 1) return std::move(parts[0]);
    return [parts = std::move(parts), decisive](Values values) -> ExpressionValue {
        // Parts after the deciding one are not run, so "false and 1 / 0 == 1" is false and not an
        // error.
        for (const Work& part : parts)
            if (IsTrue(part(values)) == decisive) return decisive;
        return !decisive;
    };
}

Work Reader::Or() {
    // Brackets and arguments nest only through here, so this one count bounds the recursion. The
    // outermost call counts as well: 49 nested brackets pass, 50 do not.
    if (++mDepth > DeepestLevel) throw SyntaxError("too many brackets");
    std::vector<Work> parts;
    do parts.push_back(And());
    while (Takes("||", "or"));
    --mDepth;
    return Decided(std::move(parts), true);
}

Work Reader::And() {
    std::vector<Work> parts;
    // Binds tighter than Or: "a or b and c" asks for a, or for both b and c.
    do parts.push_back(Not());
    while (Takes("&&", "and"));
    return Decided(std::move(parts), false);
}

Work Reader::Not() {
    bool isTurned = false, hasSign = false;
    while (Takes("!", "not")) {
        isTurned = !isTurned;
        hasSign = true;
    }
    // The whole comparison is turned, so "not 'a' == b" means that they differ. An even number of
    // signs still makes a flag: "!!5" is true.
    Work part = Joined(0);
    if (!hasSign) return part;
    return [part = std::move(part), isTurned](Values values) -> ExpressionValue {
        return IsTrue(part(values)) != isTurned;
    };
}

Work Reader::Joined(int level) {
    if (level == Levels) return Negation();
    Work first = Joined(level + 1);
    std::vector<std::pair<const Operator*, Work>> more;
    while (const Operator* found = TakesOperator(level)) more.emplace_back(found, Joined(level + 1));
    if (more.empty()) return first;
    return [first = std::move(first), more = std::move(more)](Values values) {
        ExpressionValue value = first(values);
        // Goes from left to right: 10 - 4 - 3 is 6 - 3, which is 3.
        for (const auto& [joint, part] : more) value = joint->run(value, part(values));
        return value;
    };
}

Work Reader::Negation() {
    bool isNegative = false;
    while (mKind == Kind::Sign && (mPiece == "-" || mPiece == "+")) {
        isNegative ^= mPiece == "-";
        Next();
    }
    Work part = Primary();
    if (!isNegative) return part;
    // Subtracting from the int 0 keeps the kind of a number, and makes a text fail unless it
    // writes one. A plus alone changes nothing, not even a text.
    return [part = std::move(part)](Values values) { return Calculate<'-'>(0, part(values)); };
}

Work Reader::Primary() {
    if (Takes("(")) {
        Work inner = Or();
        if (!Takes(")")) throw SyntaxError("there is no )");
        return inner;
    }
    const Kind kind = mKind;
    const std::string_view piece = mPiece;
    ExpressionValue literal = std::move(mLiteral);
    if (kind == Kind::End || kind == Kind::Sign)
        throw SyntaxError("there is no value before \"" + std::string(piece) + "\"");
    // The piece after a word decides what it is: with a "(" it names a function, otherwise it is a
    // flag or a text. Kind, piece and literal had to be saved before this.
    Next();
    if (kind == Kind::Word && Takes("(")) return Call(piece);
    if (kind == Kind::Word) literal = ValueOfWord(piece).value_or(std::string(piece));
    if (kind == Kind::Value) return [filled = Filled(piece)](Values values) { return LiteralOf(filled.With(values)); };
    // What is filled in between quotes remains a text: with the value 5, '{0}' is "5" but {0} is
    // the number 5.
    if (kind == Kind::Text && mKindOfSource == Expression::Source::Format && piece.find_first_of("{}") != piece.npos)
        return [filled = Filled(std::get<std::string>(literal))](Values values) -> ExpressionValue {
            return filled.With(values);
        };
    return [literal = std::move(literal)](Values) { return literal; };
}

Work Reader::Call(std::string_view function) {
    std::vector<Work> arguments;
    if (!Takes(")")) {
        // The "(" is already taken. The arguments are only read here; the function's work runs
        // them. "f(1,)" fails, as Or finds no value after the comma.
        do arguments.push_back(Or());
        while (Takes(","));
        if (!Takes(")")) throw SyntaxError("there is no )");
    }
    return CallExpressionFunction(function, std::move(arguments));
}

}  // namespace

std::string ToText(const ExpressionValue& value) {
    if (const auto* text = std::get_if<std::string>(&value)) return *text;
    return ArgumentOf(value).Text();
}

engine::FormatArgument ArgumentOf(const ExpressionValue& value) {
    // Rounding waits until a value leaves as text or argument, so calculations go on with all
    // their digits. An empty value becomes a null argument.
    return std::visit(
        []<class T>(const T& held) -> engine::FormatArgument {
            if constexpr (std::is_same_v<T, std::monostate>)
                return nullptr;
            else if constexpr (std::is_floating_point_v<T>)
                return Shown(held);
            else
                return held;
        },
        value);
}

// Floats, doubles and empty values are not true, whatever they hold; a text is true only if it
// says "true", in any case.
bool IsTrue(const ExpressionValue& value) {
    if (const auto* flag = std::get_if<bool>(&value)) return *flag;
    if (const auto* whole = std::get_if<int>(&value)) return *whole != 0;
    const auto* text = std::get_if<std::string>(&value);
    return text && engine::Lower(*text) == "true";
}

Expression::Expression(std::string_view source, Source kind) : mWork(Reader(source, kind).ReadAll()) {}

}  // namespace client
