#pragma once

#include <functional>
#include <span>
#include <stdexcept>
#include <string_view>
#include <vector>

#include "client/text/ExpressionValue.h"

namespace client {

/// The source is no expression.
class SyntaxError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// An expression was read but has no value.
class EvaluationError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// Works out expressions such as "Max < 20 and not 'a' == b". Texts stand in single quotes, and two of them are one
/// that is meant. Words that mean nothing else are texts, too. Texts may be joined with "+".
///
/// It evaluates while it reads: nothing is kept of an expression, since its values are written into its source.
class Evaluator {
public:
    /// The value of an argument, or why it has none.
    struct Argument {
        ExpressionValue value;
        std::string error;
    };
    /// Throws EvaluationError for a function that does not exist, or that has no value.
    using Caller = std::function<ExpressionValue(std::string_view function, const std::vector<Argument>& arguments)>;

    explicit Evaluator(const Caller& call) : mCall(call) {}
    /// Throws SyntaxError or EvaluationError. Errors of the syntax come first, wherever they stand.
    ExpressionValue Run(std::string_view source);

private:
    enum class Kind { End, Number, Text, Word, Sign };

    void Next();
    void ReadNumber();
    void ReadText();
    bool Takes(std::string_view sign, std::string_view word = {});
    void Expect(std::string_view sign);

    Argument Or();
    Argument And();
    Argument Not();
    Argument Comparison();
    Argument Sum();
    Argument Product();
    Argument Negation();
    Argument Primary();
    Argument Call(std::string_view function);

    const Caller& mCall;
    std::string_view mRest;
    /// The present piece of the source.
    Kind mKind = Kind::End;
    std::string_view mPiece;
    ExpressionValue mLiteral;
    int mDepth = 0;
    /// Above 0, the value of what is read does not matter any more.
    int mSkips = 0;
};

}  // namespace client
