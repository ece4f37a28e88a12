/*
 * Holds what all bindings share: a guid, the path, format and further values copied from the node,
 * and the conversions from a script value to text, numbers and booleans. Text goes through the
 * node's format, while the static readers start from the plain TextOf. Construction ends by giving
 * the node the new guid, which retires a binding that the node still has.
 */
#include "client/ui/binding/BaseBinding.h"

#include <cmath>

#include "client/core/Logger.h"
#include "client/text/ExpressionHelper.h"
#include "client/ui/binding/LuaBindData.h"
#include "engine/base/Format.h"
#include "engine/base/Text.h"
#include "engine/object/Node.h"

namespace client {
namespace {

/// Texts are Chinese, so blanks may be wide ones.
std::string_view Trimmed(std::string_view text) {
    constexpr std::string_view blanks[] = {" ", "\t", "\r", "\n", "\u3000"};
    // Repeats until a pass removes nothing, as one blank can hide another: a tab, a wide blank and
    // a space before "x" lose the first two in pass one and the space in pass two.
    for (std::size_t before = 0; before != text.size();) {
        before = text.size();
        for (const std::string_view blank : blanks) {
            if (text.starts_with(blank)) text.remove_prefix(blank.size());
            if (text.ends_with(blank)) text.remove_suffix(blank.size());
        }
    }
    return text;
}

}  // namespace

BaseBinding::BaseBinding(LuaBindData& node)
    : mGuid(GetNextGuid()),
      mPropertyName(node.PropertyName),
      mLuaValuePath(node.GetNowPath()),
      mSubValue(node.subValue),
      mFormatStr(WithLineBreaks(Trimmed(node.formatStr))),
      mObject(node.GetNode()) {
    node.SetBindId(mGuid);
}

int BaseBinding::GetNextGuid() {
    static int nextUIguid = 1000;
    return nextUIguid++;
}

std::set<std::string> BaseBinding::SubValues() const {
    std::set<std::string> values;
    for (std::string& part : engine::Split(mSubValue, '|')) {
        // With "a| |b" the set holds "a", " ", "b" and the empty text.
        if (part == " ") values.emplace();
        values.insert(std::move(part));
    }
    return values;
}

std::string BaseBinding::GetValueString(const ScriptScalar& value) const {
    if (mFormatStr.empty()) return TextOf(value);
    const engine::FormatArgument argument = ArgumentOf(value);
    if (mFormatStr.starts_with('#'))
        return ExpressionHelper::GetExpressionString(mFormatStr, {&argument, 1}).value_or("");
    try {
        // The argument keeps its type here, so a format can still treat a number as a number.
        return engine::Format(mFormatStr, {argument});
    } catch (const engine::FormatError& error) {
        // The separate type lets Change in LuaBindManager tell a bad formatStr from other failures
        // and log it once; the path is added because the message is otherwise without its node.
        throw WrongFormat(error.what() + (mObject ? ", the formatStr of " + mObject->Path() : ""));
    }
}

ScriptScalar BaseBinding::GetValue(const ScriptScalar& value) const {
    return mFormatStr.starts_with('#') ? GetValueString(value) : value;
}

int BaseBinding::GetValueInt(const ScriptScalar& value) {
    const auto number = engine::ParseInteger(TextOf(value));
    // The cast must give the same number back, so 3000000000 counts as 0 instead of wrapping to a
    // negative one.
    return number && *number == static_cast<int>(*number) ? static_cast<int>(*number) : 0;
}

float BaseBinding::GetValueFloat(const ScriptScalar& value) {
    const auto number = static_cast<float>(engine::ParseReal(TextOf(value)).value_or(0));
    // A number too large for a float, such as 1E+39, would become infinite and counts as 0, as NaN
    // does.
    return std::isfinite(number) ? number : 0;
}

bool BaseBinding::GetValueBoolen(const ScriptScalar& value) {
    return engine::Lower(Trimmed(TextOf(value))) == "true";
}

engine::FormatArgument BaseBinding::ArgumentOf(const ScriptScalar& value) {
    // The qualified name is needed, because the member of the same name hides the free overloads
    // for the held types.
    return std::visit([](const auto& held) { return client::ArgumentOf(held); }, value);
}

std::string BaseBinding::TextOf(const ScriptScalar& value) {
    if (const auto* text = std::get_if<std::string>(&value)) return *text;
    // Fifteen digits hide the rounding noise of doubles: 0.1 + 0.2 reads as "0.3".
    return ArgumentOf(value).Text(std::holds_alternative<double>(value) ? "G15" : "");
}

void BaseBinding::LogNoComponent() const {
    if (mObject) Logger::Error("{0} has no component for its property {1}", mObject->Path(), mPropertyName);
}

void BaseBinding::LogRefusal() const {
    if (mObject)
        Logger::Error("{0} fails with this value of its property {1}; docs/properties.md says what it takes",
                      mObject->Path(), mPropertyName);
}

std::string WithLineBreaks(std::string_view text) {
    std::string broken(text);
    engine::ReplaceAll(broken, "\\n", "\n");
    return broken;
}

}  // namespace client
