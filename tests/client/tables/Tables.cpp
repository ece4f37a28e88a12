/*
 * Checks the text tables themselves: which lines count as rows, how wide a line must be, which
 * column lands in which field, and how cells are converted. Parse works on a text directly and
 * throws on a bad key, while Load fetches the text from the bundles and logs the failure instead.
 * Both fill shared static tables, which keep their rows until the next parse. The fixture's bundle
 * records the paths asked for, and the last test reads the load order from them.
 */
#include <gmock/gmock.h>

#include "client/core/Logger.h"
#include "client/tables/RowReader.h"
#include "client/tables/Table.h"
#include "client/tables/TableProtocol.h"
#include "engine/base/Format.h"
#include "engine/run/Loop.h"
#include "tests/client/core/LogCapture.h"
#include "tests/client/resources/TestBundles.h"

using namespace client;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

const std::string Header = "INT\tSTRING\nId\tName\n";

// The field is a pointer to a text member of the record, so one helper serves different tables.
template <class Row, class Field>
std::vector<std::string> Show(const RowTable<Row>& table, Field field) {
    std::vector<std::string> rows;
    for (const auto& row : table.Rows()) rows.push_back(std::to_string(row->Id) + " " + (*row).*field);
    return rows;
}

/// One line with so many cells: 11, 2, 3, 4…, unless others are given.
std::string Line(std::size_t count, std::map<std::size_t, std::string> cells = {}) {
    // Apart from the first, a cell holds its own column number, so a field filled from the wrong
    // column shows by its value. Line(4, {{3, "x"}}) gives 11, 2, x, 4.
    std::string line = "11";
    for (std::size_t i = 2; i <= count; ++i) line += "\t" + (cells.contains(i) ? cells[i] : std::to_string(i));
    return line;
}

class Tables : public testing::Test {
protected:
    // The layouts live in this instance and are not read again while it exists; dropping it lets
    // the next test start without them.
    void TearDown() override { TableProtocol::DestroyInstance(); }
    engine::Loop loop;
    engine::Ref<TestBundles> bundles = engine::NewNode("Bundles")->Add<TestBundles>();
    // A reference to the bundle's own list, so it must be declared after bundles, and clearing it
    // clears the record of requests.
    std::vector<std::string>& loaded = bundles->asked;
    LogCapture log;
};

TEST_F(Tables, ReadTheRowsBehindTheHeader) {
    bundles->AddText("Table/FightAniState.txt",
                     "7\tZ\r\nINT\tSTRING\r\n#c\tx\r\nId\tName\r\n 7\tA\r\n7\tB\r\n\tq\r\nx9\tC\r\n8\tD\r\n");
    // The first 7 stands before the Id line and is ignored. Behind it, a row without an id is
    // skipped, B replaces A under the same id, and x9 ends the load: B stays, and row 8 is never
    // reached.
    Table::Load(Table::FightAniState);
    EXPECT_THAT(Show(Table::FightAniState, &FightAniStateRecord::Name), ElementsAre("7 B"));
    EXPECT_THAT(log.Take(), ElementsAre("error [Error] Not a whole number: x9",
                                        "error [Error] Not a whole number: x9 : FightAniState"));

    struct Case {
        const char* text;
        std::vector<std::string> rows;
    };
    // A repeated id takes the later text but keeps its first place. A line that is empty or has a
    // single character ends the table, while a longer line starting with # is skipped. Spaces and
    // a plus sign around an id do no harm.
    for (const auto& [text, rows] : std::vector<Case>{
             {"5\ta\n3\tb\n5\tc\n", {"5 c", "3 b"}},
             {"5\ta\n#\n3\tb", {"5 a"}},
             {"5\ta\n\n3\tb", {"5 a"}},
             {"5\ta\n船\n3\tb", {"5 a"}},
             {"+5 \ta\n \tx\n#3\tb\n-4\tc", {"5 a", "-4 c"}},
             {"", {}},
         }) {
        Table::FightAniState.Parse(Header + text);
        EXPECT_EQ(Show(Table::FightAniState, &FightAniStateRecord::Name), rows) << text;
    }
    // Without an Id line there is nothing to read, and that is no error.
    Table::FightAniState.Parse("5\ta\n3\tb\n");
    EXPECT_THAT(Table::FightAniState.Rows(), IsEmpty());
    // Behind the header a key has to be a whole 32-bit number: 2147483648 is one too many, and a
    // space before # makes it a key and not a remark.
    for (const char* key : {"4.2", "2147483648", "INT", " #4"})
        EXPECT_THROW(Table::FightAniState.Parse(Header + key + "\ta"), engine::FormatError) << key;
    // With TableEnd::Text an empty line does not end the table, so row 6 is still read, and a lone
    // carriage return ends a line as well.
    Table::FightAniState.Parse("INT\rId\r5\ta\r\r\n6\tb", TableEnd::Text);
    EXPECT_THAT(Show(Table::FightAniState, &FightAniStateRecord::Name), ElementsAre("5 a", "6 b"));
    log.Take();
    // In this mode the error is logged with the table's name and thrown on to the caller.
    EXPECT_THROW(Table::FightAniState.Parse(Header + "x\ta", TableEnd::Text), engine::FormatError);
    EXPECT_THAT(log.Take(),
                ElementsAre("error [Error] Load FightAniState Error!!", HasSubstr("Not a whole number: x")));
}

TEST_F(Tables, KeepRowsThatSomebodyHolds) {
    Table::FightAniState.Parse(Header + "5\ta\n");
    // The row is shared with its holder. Parsing again replaces the table's rows but leaves this
    // one alive and unchanged.
    const auto row = Table::FightAniState.Get(5);
    Table::FightAniState.Parse(Header + "6\tb\n");
    EXPECT_EQ(row->Name, "a");
    // A missing row is mentioned at level Info and otherwise passes silently. The level is global,
    // so it is put back for the tests that compare whole logs.
    Logger::LogLevel = Logger::LogLevelType::Info;
    EXPECT_FALSE(Table::FightAniState.Get(5));
    Logger::LogLevel = Logger::LogLevelType::Warning;
    EXPECT_THAT(log.Take(), ElementsAre("plain [Info] FightAniState[5] not find by Table"));
}

TEST_F(Tables, KnowTheWidthOfTheirLines) {
    struct Case {
        AnyTable& table;
        std::size_t columns;
        bool exact;
    };
    // A table marked false accepts more cells than it has columns; the others complain.
    for (const auto& [table, columns, exact] : std::vector<Case>{{Table::ColorBase, 5, true},
                                                                 {Table::SkillUpgrading, 8, true},
                                                                 {Table::Sound, 14, true},
                                                                 {Table::Icon, 3, true},
                                                                 {Table::Effect, 43, true},
                                                                 {Table::CombatText, 33, true},
                                                                 {Table::LuckyCardEffect, 3, true},
                                                                 {Table::AttachPoint, 2, true},
                                                                 {Table::LoadingData, 15, true},
                                                                 {Table::GMCommand, 6, true},
                                                                 {Table::FightAction, 7, false},
                                                                 {Table::FightAniState, 2, false},
                                                                 {Table::FightAttAction, 38, false},
                                                                 {Table::FightDefAction, 5, false},
                                                                 {Table::FightEffect, 26, false},
                                                                 {Table::FightBullet, 26, true},
                                                                 {Table::FightCameraEx, 7, false},
                                                                 {Table::FightTexture, 15, false},
                                                                 {Table::FightTextureAction, 7, false},
                                                                 {Table::FightSplitScreen, 7, false},
                                                                 {Table::Dictionary, 3, true}}) {
        const auto complaint = [&](std::size_t column) {
            return "error [Error] ERROR:Load table[" + table.Name() + ".txt] id=[11] column=[" +
                   std::to_string(column) + "]";
        };
        // The right width is silent and one cell fewer is reported. One cell more is reported
        // under the same number, the table's last column, when the width is exact.
        table.Parse(Header + Line(columns));
        EXPECT_THAT(log.Take(), IsEmpty()) << table.Name();
        table.Parse(Header + Line(columns - 1));
        EXPECT_THAT(log.Take(), ElementsAre(complaint(columns)));
        table.Parse(Header + Line(columns + 1));
        EXPECT_EQ(log.Take(), exact ? std::vector{complaint(columns)} : std::vector<std::string>{});
    }
    // In a layout the keys must be numbers too, and x throws.
    EXPECT_THROW(Table::Protocol.Parse(Header + "1\tA\tx\ta\tint32"), engine::FormatError);
}

TEST_F(Tables, PutTheirColumnsWhereTheyBelong) {
    Table::Effect.Parse(Header + Line(43, {{13, "1"}, {14, "2"}, {15, "0.5"}, {16, "3"}, {17, "4"}, {18, "0.9"}}));
    const auto effect = Table::Effect.Get(11);
    const auto& shake = effect->Shakes[1];
    // Columns 13 to 18 are the six values of the second shake, in this order. The extra
    // parentheses keep the commas of the braces from splitting the macro's arguments.
    EXPECT_THAT((std::vector<float>{float(shake.ShakeType), float(shake.ShakeDelayTime), shake.ShakeMagnitude,
                                    shake.ShakeCount, shake.ShakeSpeed, shake.ShakeReduction}),
                testing::Pointwise(testing::FloatEq(), std::vector<float>{1, 2, 0.5, 3, 4, 0.9}));
    EXPECT_EQ(effect->X, 31);
    EXPECT_EQ(effect->PlayLevel, 43);

    // The line stops at 12 of 15 columns: what is missing stays 0, so EffectLay is 12, 0, 0 and
    // the cells before it are still used.
    Table::FightTexture.Parse(Header + Line(12));
    const auto picture = Table::FightTexture.Get(11);
    EXPECT_EQ(picture->EffectExtra, std::pair(std::string("10"), std::string("11")));
    EXPECT_THAT(picture->EffectLay, ElementsAre(12, 0, 0));

    Table::SkillUpgrading.Parse(Header + Line(8, {{3, "10||30"}}));
    const auto skill = Table::SkillUpgrading.Get(11);
    // The empty piece ends this list, so the 30 behind it is dropped.
    EXPECT_THAT(skill->Values, ElementsAre(10));
    EXPECT_THAT(skill->Param, testing::Each(0));

    Table::Dictionary.Parse(Header + "11\ta\\nb\\c\t0");
    // A written \n becomes a line break, while a backslash before another letter stays.
    EXPECT_EQ(Table::Dictionary.Get(11)->Desc, "a\nb\\c");
    // With the default rules the same \n stays as written.
    RowTable<FullDictionaryRecord> languages{"FullDictionary", ReadRow<FullDictionaryRecord, RowRules{}>};
    languages.Parse(Header + "11\ta\\nb\tc\td\r\n");
    FullDictionaryRecord text = *languages.Get(11);
    EXPECT_EQ(text.Desc + text.ChineseContent + text.EnglishContent, "a\\nbcd");
    // Data given directly goes the other way: a real line break is turned into a written \n.
    text.OnInitByData(12, "e\r\nf", "g");
    EXPECT_EQ(text.Desc + text.ChineseContent + text.EnglishContent, "e\\nfg");
    Table::FightBullet.Parse(Header + Line(26));
    EXPECT_EQ(Table::FightBullet.Get(11)->WhichBullet, 26);
    // Two cells too many must not shift anything: column 38 still lands in its field.
    Table::FightAttAction.Parse(Header + Line(40));
    EXPECT_EQ(Table::FightAttAction.Get(11)->SecondStartDis, 38);
    EXPECT_EQ(Table::FightAttAction.Get(11)->SkillBeginPic, "28");
}

// Convert_Int and Convert_Float turn a cell that is not wholly a number into 0 instead of
// throwing. Spaces and a plus sign are accepted; 2147483648 does not fit and gives 0, and so do
// inf and nan.
TEST_F(Tables, ConvertCells) {
    for (const auto& [cell, number] :
         {std::pair{" +42 ", 42}, {"4.2", 0}, {"2147483648", 0}, {"", 0}, {"-7", -7}, {"0x5", 0}})
        EXPECT_EQ(Table_Tamplet::Convert_Int(cell), number) << cell;
    for (const auto& [cell, number] :
         {std::pair{"1.5", 1.5f}, {"3e2", 300}, {"12abc", 0}, {"inf", 0}, {"nan", 0}, {"1,5", 0}})
        EXPECT_EQ(Table_Tamplet::Convert_Float(cell), number) << cell;
    std::vector<std::vector<int>> groups;
    // The groups read before the error stay in the target, here 1, 2 and the empty group that
    // failed.
    EXPECT_THROW(Table_Tamplet::Convert_Value(groups, "1,2;"), engine::FormatError);
    EXPECT_THAT(groups, ElementsAre(ElementsAre(1, 2), IsEmpty()));
    std::vector<std::string> texts{"x"};
    // Values are added behind those already there, and an empty piece counts as a text of its own,
    // unlike in the number list of SkillUpgrading.
    Table_Tamplet::Convert_Value(texts, "a||b");
    EXPECT_THAT(texts, ElementsAre("x", "a", "", "b"));
}

TEST_F(Tables, LoadInTheirOrderWhateverIsMissing) {
    bundles->AddText("Table/ScCall.txt", Header + "9\tReply\n");
    bundles->AddText("Table/ProtocolTable.txt", Header + "5\tItem\t1|2\tid|name\tint32|string\n");
    Table::Init();
    // A missing table is logged and the next one is still asked for, so the whole order can be
    // seen although two texts exist.
    EXPECT_EQ(loaded.size(), 28u);
    EXPECT_EQ(loaded[0], "Table/ColorBase.txt");
    EXPECT_THAT(
        std::vector(loaded.end() - 4, loaded.end()),
        ElementsAre("Table/DictionaryLevel.txt", "Table/Protocol.txt", "Table/ProtocolTable.txt", "Table/ScCall.txt"));
    EXPECT_EQ(log.Take()[0], "error [Error] No text Table/ColorBase.txt : ColorBase");
    EXPECT_EQ(TarvoProtocol::Instance().GetScCall(9)->ClassName, "Reply");
    // The layout's fields are found by their key, here 2, and its name must match in case.
    EXPECT_EQ(TableProtocol::Instance().GetProtoTableType("Item")->GetIndexData(2)->Name, "name");
    EXPECT_FALSE(TableProtocol::Instance().GetProtoTableType("item"));
    // The layouts keep their first rows.
    loaded.clear();
    Table::Init();
    // One request fewer than the 28 of the first run.
    EXPECT_EQ(loaded.size(), 27u);
}

}  // namespace
