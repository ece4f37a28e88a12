/*
 * Supplies the functions that expressions can call by name. CallExpressionFunction looks a name up
 * in a fixed table while the expression is read, and returns work that keeps the entry and the
 * unread arguments. When that work runs, Run checks the number of arguments, evaluates them from
 * left to right and hands them to the entry's code. An exception there turns into the entry's
 * failure value, except SourceNeeded, which travels on to the caller. An empty result finally
 * becomes an EvaluationError.
 */
#include "client/text/ExpressionFunctions.h"

#include <algorithm>
#include <boost/container/small_vector.hpp>
#include <cmath>

#include "client/core/Logger.h"
#include "client/tables/Table.h"
#include "client/tables/TableHelper.h"
#include "client/tables/TableText.h"
#include "client/text/ExpressionHelper.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

namespace client {
namespace {

using Values = boost::container::small_vector<ExpressionValue, 4>;

struct GameFunction {
    std::string_view name;
    // Both bounds are allowed counts. The code of an entry reads its first `least` arguments
    // without a test, so lowering this needs a look at `run`.
    std::size_t least, most;
    /// Logged and shown when the number of arguments is another one.
    const char* wrongCount;
    /// The value when one of the arguments has none, or when the function fails. Empty for no value.
    ExpressionValue failure;
    ExpressionValue (*run)(const Values& arguments);
};

constexpr std::size_t AnyNumber = SIZE_MAX;

ExpressionValue Colored(const ExpressionValue& value, const ExpressionValue& color) {
    // An empty value is passed on, not coloured, so that the call as a whole has no value.
    if (value.index() == 0) return {};
    const std::string text = ToText(value);
    if (text.empty()) return text;
    std::string colored = "[";
    colored.reserve(text.size() + 16);
    // The text "Hi" with the colour 'FF0000' becomes "[FF0000]Hi[-]".
    return colored.append(ExpressionHelper::GetColorStr(color)).append("]").append(text).append("[-]");
}

std::string NameIn(const Values& arguments) {
    const auto* name = arguments.size() > 1 ? std::get_if<std::string>(&arguments[1]) : nullptr;
    return name ? *name : std::string();
}

std::string Filled(const std::string& format, const Values& arguments) {
    std::vector<engine::FormatArgument> values;
    // The first argument is the format or its id, so {0} stands for the second one.
    for (std::size_t i = 1; i < arguments.size(); ++i) values.push_back(ArgumentOf(arguments[i]));
    return engine::Format(format, values);
}

ExpressionValue StringFormat(const Values& arguments) {
    const auto* text = std::get_if<std::string>(&arguments[0]);
    if (!text) return std::string();
    // Braces are taken by the format in which the expression itself stands.
    std::string format = *text;
    engine::ReplaceAll(format, "#[", "{");
    engine::ReplaceAll(format, "]#", "}");
    return Filled(format, arguments);
}

ExpressionValue Dictionary(const Values& arguments) {
    const auto* id = std::get_if<int>(&arguments[0]);
    const auto text = id ? TTF::getLocalText(*id) : std::nullopt;
    if (!text) {
        Logger::Error(id ? "Dictionary eorror tbDic == null" : "Dictionary eorror tbDic == null args[0] not int ");
        return std::string();
    }
    // Copied because some values are blanked below. They keep their position, so the places after
    // them still get the right value.
    Values values = arguments;
    for (std::size_t i = 1; i < values.size(); ++i) {
        if (values[i].index() == 0) {
            Logger::Error("Dictionary eorror eva =null dicId={0}", *id);
            return std::string();
        }
        // Only whole numbers and texts are shown.
        if (!std::holds_alternative<int>(values[i]) && !std::holds_alternative<std::string>(values[i]))
            values[i] = std::string();
    }
    return Filled(*text, values);
}

ExpressionValue FightSkillDesc(const Values& arguments) {
    const auto* index = std::get_if<int>(&arguments[0]);
    const auto* cap = std::get_if<int>(&arguments[1]);
    if (!index || !cap) {
        constexpr const char* complaint = "args error !!  in Check Expression !!";
        Logger::Error(complaint);
        return std::string(complaint);
    }
    const auto& values = ExpressionHelper::SkillDesModifyParas;
    // Without a fight, without values or with an index outside them the result is 0. The test of
    // `values` must come before its size is asked.
    if (!ExpressionHelper::IsInFight || !values || *index < 0 || *index >= std::ssize(*values)) return 0;
    const int value = (*values)[static_cast<std::size_t>(*index)];
    // With a cap of 100, 120 gives 100 and 80 stays; -1 means no cap.
    return *cap == -1 ? value : std::min(value, *cap);
}

int ToInt(const ExpressionValue& value) {
    // By way of the text, so that 3 and '3' are treated alike.
    return Table_Tamplet::Convert_Int(ToText(value));
}

/// The value of a skill at a level, which counts from 1; an error text when there is no such skill.
ExpressionValue SkillParam(const Values& arguments) {
    const int id = ToInt(arguments[0]), level = ToInt(arguments[1]);
    const auto row = Table::SkillUpgrading.Get(id);
    // Returned rather than thrown, so this text is shown and not the entry's failure value.
    if (!row) return "!ERROR_Table Not find " + std::to_string(id) + "!";
    // Level 3 asks for index 2; 0 and below are handed on unchanged.
    return TableHelper::GetSkillUpgradingValue(*row, level > 0 ? level - 1 : level);
}

ExpressionValue SkillParamWithPower(const Values& arguments) {
    const ExpressionValue value = SkillParam(arguments);
    const auto* parts = std::get_if<int>(&value);
    // Not a whole number, such as the error text for a missing row: shown as it is.
    if (!parts) return value;
    // The value counts ten-thousandths: 1250 gives a rate of 0.125, shown as 12.5%, and a power of
    // 200 then gives 25.
    const float rate = static_cast<float>(*parts) / 10000;
    const float power = Table_Tamplet::Convert_Float(ToText(arguments[2]));
    return engine::Format("{0}%【{1}】", {ArgumentOf(rate * 100), std::floor(power * rate)});
}

ExpressionValue ToFloat(const Values& arguments) {
    const auto* text = std::get_if<std::string>(&arguments[0]);
    // Only a text is read. A number given without quotes yields -1, as does a text that writes
    // none.
    return static_cast<float>((text ? engine::ParseReal(*text) : std::nullopt).value_or(-1));
}

const std::vector<GameFunction>& Functions() {
    // An empty text is a value and shows nothing, whereas {} as a failure means no value and ends
    // in an EvaluationError.
    static const std::string emptyText;
    // Built at the first call and never changed afterwards, since works keep pointers to its
    // entries.
    static const std::vector<GameFunction> functions = {
        // ChangeColor(condition, value, colour if true, colour if false)
        {"ChangeColor", 4, 4, "args error !!  in ChangeColor Expression !!", emptyText,
         [](const Values& a) { return Colored(a[1], a[IsTrue(a[0]) ? 2 : 3]); }},
        // CallLua(…): always an empty text
        {"CallLua", 0, AnyNumber, "", emptyText, [](const Values&) { return ExpressionValue(emptyText); }},
        // ToFloat('2.5')
        {"ToFloat", 1, 1, "args error !!  in ToFloat Expression !!", -1, ToFloat},
        // StringColor(value, colour)
        {"StringColor", 2, 2, "args error !!  in StringColor Expression !!", emptyText,
         [](const Values& a) { return Colored(a[0], a[1]); }},
        // StringFormat('#[0]# of #[1]#', 3, 5)
        {"StringFormat", 2, AnyNumber, "args error !!  in StringFormat Expression !!", emptyText, StringFormat},
        // CheckGrey(condition, atlas): the atlas, or its grey twin
        {"CheckGrey",
         1,
         2,
         "args error !!  in Check Expression !!",
         {},
         [](const Values& a) -> ExpressionValue {
             const std::string name = NameIn(a);
             // With 'Icon' this gives "IconGrey" or "Icon"; without a name, "Grey" or "NotGrey".
             return IsTrue(a[0]) ? name + "Grey" : name.empty() ? "NotGrey" : name;
         }},
        // FightSkillDesc(index, greatest value or -1)
        {"FightSkillDesc", 2, 2, "args error !!  in Check Expression !!", {}, FightSkillDesc},
        // CheckCircleGrey(condition, atlas): the same for the round form of the icons
        {"CheckCircleGrey",
         1,
         2,
         "args error !!  in Check Expression !!",
         {},
         [](const Values& a) -> ExpressionValue {
             const std::string name = NameIn(a);
             // With 'Icon' this gives "IconCircleGrey" or "IconCircle"; without a name,
             // "CircleGrey" or "NotGrey".
             return IsTrue(a[0]) ? name + "CircleGrey" : name.empty() ? "NotGrey" : name + "Circle";
         }},
        // Dictionary(671200, values…)
        {"Dictionary", 2, AnyNumber, "args error !!  in Check Expression !!", {}, Dictionary},
        // SkillParam(row of SkillUpgrading, level)
        {"SkillParam", 2, 2, "args error !!  in SkillParam Expression !!", -1, SkillParam},
        // SkillParamWithPower(row, level, power): "12.5%【25】"
        {"SkillParamWithPower", 3, 3, "args error !!  in SkillParamWithPower Expression !!", -1, SkillParamWithPower},
        // BuffParam(base, count)
        {"BuffParam", 2, 2, "args error !!  in BuffParam Expression !!", -1,
         [](const Values& a) -> ExpressionValue {
             return Table_Tamplet::Convert_Float(ToText(a[0])) * static_cast<float>(ToInt(a[1]));
         }},
    };
    return functions;
}

ExpressionValue Run(const GameFunction& function, const std::vector<Expression::Work>& arguments,
                    Expression::Values values) {
    // Tested before any argument is run. The message becomes the value of the call, so it appears
    // in the text.
    if (arguments.size() < function.least || arguments.size() > function.most) {
        Logger::Error(function.wrongCount);
        return std::string(function.wrongCount);
    }
    try {
        Values worked;
        worked.reserve(arguments.size());
        // All arguments are run, even those that the function will not use: a failing colour
        // spoils ChangeColor whichever way its condition goes.
        for (const auto& argument : arguments) worked.push_back(argument(values));
        return function.run(worked);
    } catch (const SourceNeeded&) {
        // Not a failure of the function: ExpressionHelper has to see it in order to read the
        // format with its values written in.
        throw;
    } catch (...) {
        Logger::Debug("{0} in an expression: {1}", function.name, engine::CaughtText());
        // Errors of the arguments end here as well: ToFloat(1 / 0) is -1.
        return function.failure;
    }
}

}  // namespace

Expression::Work CallExpressionFunction(std::string_view name, std::vector<Expression::Work> arguments) {
    const auto found = std::ranges::find(Functions(), name, &GameFunction::name);
    const GameFunction* function = found == Functions().end() ? nullptr : &*found;
    // The name is copied because the view points into the source, which may be gone when the work
    // runs. An unknown function fails only then, so "false and Foo()" is simply false.
    return [function, name = std::string(name), arguments = std::move(arguments)](Expression::Values values) {
        ExpressionValue value;
        if (function) value = Run(*function, arguments, values);
        if (value.index() == 0) throw EvaluationError("There is no value for " + name);
        return value;
    };
}

}  // namespace client
