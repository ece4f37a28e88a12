#pragma once

#include <functional>
#include <span>
#include <stdexcept>
#include <string_view>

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

/// A value is more than one literal: it must be written into the source, and that read again.
class SourceNeeded : public std::exception {};

/// An expression such as "Max < 20 and not 'a' == b", parsed once and evaluated any number of times. Texts stand in
/// single quotes; a doubled quote stands for one in the text. Words that mean nothing else are texts, too. Texts may be
/// joined with "+".
class Expression {
public:
    using Values = std::span<const engine::FormatArgument>;
    /// Evaluates a part of an expression. Throws EvaluationError when it has no value.
    using Work = std::function<ExpressionValue(Values)>;
    /// In a format, "{0}" and its like stand for values, between quotes and elsewhere.
    enum class Source { Plain, Format };

    /// Throws SyntaxError.
    explicit Expression(std::string_view source, Source kind = Source::Plain);
    /// Throws EvaluationError, and SourceNeeded for a format.
    ExpressionValue Run(Values values = {}) const { return mWork(values); }

private:
    Work mWork;
};

}  // namespace client
