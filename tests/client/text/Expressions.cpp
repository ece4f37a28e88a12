/*
 * Checks what a text becomes when the expressions between #[ and ] are replaced by their values.
 * Read hands over a finished text, Fill a format whose values are put in first, and both turn a
 * missing result into the word null. The fixture loads small tables for the functions that look up
 * colours, texts and skill values. Failures show in the returned text and in the captured log, so
 * some tests look at both.
 */
#include <gmock/gmock.h>

#include "client/tables/Table.h"
#include "client/text/ExpressionHelper.h"
#include "tests/client/core/LogCapture.h"

using namespace client;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class Expressions : public testing::Test {
protected:
    Expressions() {
        engine::SetLogToConsole(false);
        Table::ColorBase.Parse(
            "INT\tINT\tINT\tINT\tINT\nId\tRed\tGreen\tBlue\tAlpha\n3\t255\t0\t0\t255\n4\t0\t255\t0\t9\n");
        Table::Dictionary.Parse("INT\tSTRING\tINT\nId\tDesc\tX\n7\t{0} of {1}{2}\t0\n");
        // The list holds 1000, 1250 and 9, and the tests count it from 1: SkillParam(1, 0) still
        // gets the first value, SkillParam('1', 3) the 9.
        Table::SkillUpgrading.Parse(
            "INT\tINT\tINT|\tINT\tINT\tINT\tINT\tINT\nId\tType\tValues\tA\tB\tC\tD\tE\n1\t0\t1000|1250|"
            "9\t0\t0\t0\t0\t0\n");
        log.Take();
    }
    /// "null" for nothing.
    static std::string Read(const std::string& text) {
        return ExpressionHelper::GetExpressionString(text).value_or("null");
    }
    static std::string Fill(const std::string& format, std::vector<engine::FormatArgument> values) {
        return ExpressionHelper::GetExpressionString(format, values).value_or("null");
    }

    LogCapture log;
};

TEST_F(Expressions, AreReplacedByTheirValue) {
    // Faulty syntax leaves nothing in its place, so x#[1 +]y is xy, while an error during
    // evaluation, such as 1 / 0 or an unknown function, voids the whole text. Two texts compare as
    // texts, hence '10' > '9' is False, but a number on one side makes both numbers. The right
    // side of "or" and "and" is skipped once the left one decides.
    const std::pair<const char*, const char*> cases[] = {
        {"no expression [-]", "no expression [-]"},
        {"x#[Kiel]y", "xKiely"},
        {"x#['a]b']y#[1]", "xa]by1"},
        {"x#[1 +]y", "xy"},
        {"x#[]y", "xy"},
        {"x#[Nope(1)]y", "null"},
        {"a #[1 + 2", "a 1 + 2"},
        // Values
        {"#[1 + 2 * 3 - -4]", "11"},
        {"#[7 / 2] #[6 / 2] #[7 % 4] #[0.5 + 1]", "3.5 3 3 1.5"},
        {"#[(1 + 2) * 3]", "9"},
        {"#[0.1 * 3] #[100 * 1.1] #[StringFormat('#[0]#', 0.1 + 0.2)]", "0.3 110 0.3"},
        {"#['O''Neil' + 1]", "O'Neil1"},
        {"#[2147483647 + 1]", "2147483648"},
        {"#[1 / 0]", "null"},
        {"#['a' - 1]", "null"},
        // Conditions
        {"#[1 < 2 and not (2 <= 1) && 1 <> 2]", "True"},
        {"#[10 > 9 == true] #['10' > '9'] #['10' > 9]", "True False True"},
        {"#[1 or Nope()] #[0 and Nope()] #[!1]", "True False False"},
        {"#[0 or Nope()]", "null"},
        {"#[Kiel == 'Kiel'] #[海 == 海]", "True True"},
    };
    for (const auto& [text, value] : cases) EXPECT_EQ(Read(text), value) << text;
    EXPECT_THAT(log.Take(), testing::Each(HasSubstr("get exception")));
    // Depth is limited: 2000 brackets give an empty text, as faulty syntax does, while 40 are
    // still evaluated.
    EXPECT_EQ(Read("#[" + std::string(2000, '(') + "1" + std::string(2000, ')') + "]"), "");
    EXPECT_EQ(Read("#[" + std::string(40, '(') + "1" + std::string(40, ')') + "]"), "1");
}

TEST_F(Expressions, FunctionsOfTheGame) {
    ExpressionHelper::SkillDesModifyParas = {{5, 80}};
    ExpressionHelper::IsInFight = true;
    // In SkillParamWithPower the second value of the list, 1250, reads as 12.5%, and a power of
    // 200 doubles it to 25.
    const std::pair<const char*, const char*> cases[] = {
        {"ChangeColor(5 < 20, '5 HP', 3, 4)", "[FF0000]5 HP[-]"},
        {"ChangeColor(false, 'a', 3, 'ABCDEF')", "[ABCDEF]a[-]"},
        {"ChangeColor(1, '', 3, 4)", ""},
        {"ChangeColor(1, Nope(), 3, 4)", ""},
        {"ChangeColor(1)", "args error !!  in ChangeColor Expression !!"},
        {"CallLua('x', 1)", ""},
        {"ToFloat('2.5') + ToFloat(2)", "1.5"},
        {"StringColor(3, 4)", "[00FF00]3[-]"},
        {"StringFormat('#[0]#/#[1]#', 3, 'b')", "3/b"},
        {"StringFormat('#[5]#', 3)", ""},
        {"CheckGrey(1, Common) + CheckGrey(0, Common) + CheckGrey(0)", "CommonGreyCommonNotGrey"},
        {"CheckCircleGrey('true', Common) + CheckCircleGrey(0, Common)", "CommonCircleGreyCommonCircle"},
        {"FightSkillDesc(1, -1)", "80"},
        {"FightSkillDesc(1, 60)", "60"},
        {"FightSkillDesc(2, -1)", "0"},
        {"Dictionary(7, 1, 'b', 2.5)", "1 of b"},
        {"Dictionary(8, 1)", ""},
        {"Dictionary(7, Nope())", "null"},
        {"SkillParam(1, 0)", "1000"},
        {"SkillParam('1', 3)", "9"},
        {"SkillParam(2, 3)", "!ERROR_Table Not find 2!"},
        {"SkillParamWithPower(1, 2, 200)", "12.5%【25】"},
        {"BuffParam(1.1, 3)", "3.3"},
    };
    for (const auto& [text, value] : cases) EXPECT_EQ(Read("#[" + std::string(text) + "]"), value) << text;
    ExpressionHelper::IsInFight = false;
    EXPECT_EQ(Read("#[FightSkillDesc(1, -1)]"), "0");
}

TEST_F(Expressions, ValuesBetweenQuotesStayTexts) {
    const std::string colored = "#[StringColor('{0}', 'FF0000')]";
    EXPECT_EQ(Fill(colored, {"O'Neil"}), "[FF0000]O'Neil[-]");
    // A quote or bracket inside the value must neither end the literal nor start a call.
    EXPECT_EQ(Fill(colored, {"', 1) + Nope('"}), "[FF0000]', 1) + Nope('[-]");
    EXPECT_EQ(Fill(colored, {"a]b"}), "[FF0000]a]b[-]");
    EXPECT_EQ(Fill("{0}'s #[ChangeColor({1} < 20, '{1} HP', 3, 4)] {{}}", {"O'Neil", 25}),
              "O'Neil's [00FF00]25 HP[-] {}");
    // Elsewhere they are a part of the expression.
    const std::pair<engine::FormatArgument, const char*> cases[] = {
        {1, "2"}, {-2.5, "-1.5"}, {"2 * 3", "7"}, {"Kiel", "Kiel1"}, {"'a'", "a1"}, {"x] #[1", "x 2"}, {"1 /", "1"}};
    // Without quotes the value is read as source: "x] #[1" closes one expression and opens
    // another, so x and 1 + 1 give "x 2".
    for (const auto& [value, text] : cases) EXPECT_EQ(Fill("#[{0} + 1]", {value}), text) << value.Text();
    EXPECT_EQ(Fill("{0}", {"#[1 + 1]"}), "2");
    EXPECT_THAT(log.Take(), IsEmpty());
}

TEST_F(Expressions, DamagedFormatsAreToldOnce) {
    const std::pair<const char*, const char*> cases[] = {{"#['{0} HP]", "'{0} HP]"},
                                                         {"#[{0} +]", "9 +"},
                                                         {"#['{0} s' - 1]", "no number: 9 s"},
                                                         {"#[Nope('{0}')]", "Nope"}};
    // The format counts here, not the filled text: 9, 8 and 7 make three different texts, yet a
    // single line is logged, the one about 9.
    for (const auto& [format, line] : cases) {
        for (const int seconds : {9, 8, 7}) Fill(format, {seconds});
        EXPECT_THAT(log.Take(), ElementsAre(HasSubstr(line))) << format;
    }
    // The open quote takes in the bracket, so no expression ends here and the text stays, without
    // its #[.
    EXPECT_EQ(Fill("#['{0} HP]", {5}), "'5 HP]");
    for (int i = 0; i < 2; ++i) EXPECT_EQ(ExpressionHelper::GetExpressionString("#[1 + 2"), "1 + 2");
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("1 + 2")));
}

}  // namespace
