/*
 * Checks how the fight tables' packed text cells become structured data, how actions are found by
 * name, and how skill values, texts and colours are derived. The tests parse small handwritten
 * tables into the shared static tables and then ask TableHelper, FightActionData or TTF for the
 * result. Rows must be parsed before InitDictionary, which builds the lookup by name from what the
 * action table holds at that moment. Complaints are read from the captured log.
 */
#include <gmock/gmock.h>

#include "client/tables/Table.h"
#include "client/tables/TableHelper.h"
#include "engine/run/Loop.h"
#include "tests/client/core/LogCapture.h"

using namespace client;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

namespace {

// Rows are read from behind the line that starts with Id; without these two lines a parsed text
// would give no rows.
const std::string Header = "INT\tSTRING\nId\tName\n";

/// A line of the table with these texts, by column.
std::string Row(int id, int columns, const std::map<int, std::string>& cells) {
    // Column 1 is the id, so cells are looked up from column 2 on and absent ones stay empty:
    // Row(10, 3, {{3, "x"}}) gives 10, an empty cell and x. A key outside 2 to columns is silently
    // dropped.
    std::string line = std::to_string(id);
    for (int i = 2; i <= columns; ++i) line += "\t" + (cells.contains(i) ? cells.at(i) : "");
    return line + "\n";
}

// The two functions look rows up in the shared tables, so the attack and defence rows have to be
// parsed before this call.
FightActionData Read(const FightActionRecord& row) {
    return FightActionData(
        row, false, [](int id) { return Table::FightAttAction.Get(id); },
        [](int id) { return Table::FightDefAction.Get(id); });
}

// Replaces the whole attack table by a single row 10 of 38 columns and reads an action that refers
// to it. The x behind the 10 is no number and must add nothing to the result.
FightActionData Attack(const std::map<int, std::string>& cells) {
    Table::FightAttAction.Parse(Header + Row(10, 38, cells));
    return Read({1, "a", "", "10;x", -1, -1, ""});
}

class FightActions : public testing::Test {
protected:
    // The tables and the lookup are shared by the whole process. The actions are emptied first,
    // because InitDictionary would otherwise find this test's names again and carry them into the
    // next test.
    void TearDown() override {
        Table::FightAction.Parse("");
        TableHelper::InitDictionary();
    }
    LogCapture log;
};

// One row fills many columns at once; the number before each text is its column, and the checks
// follow in roughly the same order.
TEST_F(FightActions, TakeTheAttackersTextsApart) {
    const auto data = Attack({{9, "run;1.5;;;hit;1::idle;0"},
                              {10, "attack;101;;102:attack;103:;7:only"},
                              {14, "attack;0.5"},
                              {15, "skill01;5;0.2;0.5:7;1.0;0.3#skill02;9;0;1"},
                              {16, "s;1;0.5;p;Sky;2:0;1;q"},
                              {17, "pic;3;;4#;5"},
                              {19, "hit;0.1;0.5;0.2;0.8;0.3;0.5"},
                              {21, "s;1;10,20,30;2"},
                              {22, "skill01;1.5"},
                              {24, "s;0.5;ModelA:1.0;ModelB;2.0"},
                              {26, "s;1:0:2"},
                              {29, "s;0.5;1;0.25"},
                              {31, "attack;0;0.3;4;0.2;0;1;|0.1;0.2;3;0.1;1;0;CurveA"},
                              {33, "1.5:-2"},
                              {34, "0.5;0.6;1"},
                              {35, "s;1;2;3;4;5;6;7;8"},
                              {36, "attack;1;0.1;0.2:2;0.3"},
                              {37, "skill01;1.5;2"}});
    // A double colon starts a new list and empty pieces are passed over: "run;1.5;;;hit;1::idle;0"
    // gives run and hit in the first list, idle in the second.
    EXPECT_THAT(data.attList,
                ElementsAre(ElementsAre(Pair("run", 1.5f), Pair("hit", 1)), ElementsAre(Pair("idle", 0))));
    // When a name comes twice the first entry stays, so the 103 of the second attack is dropped. A
    // missing name becomes the empty key, and a name without numbers keeps an empty list.
    EXPECT_THAT(data.attEffectList,
                ElementsAre(Pair("attack", ElementsAre(101, 102)), Pair("", ElementsAre(7)), Pair("only", IsEmpty())));
    EXPECT_THAT(data.soundHitList, ElementsAre(Pair("attack", ElementsAre(0.5f))));
    ASSERT_EQ(data.faceList.find("skill01")->size(), 2u);
    EXPECT_EQ(data.faceList.find("skill01")->at(1).id, 7);
    EXPECT_FLOAT_EQ(data.faceList.find("skill01")->at(1).duration, 0.3f);
    EXPECT_EQ(data.shieldList.find("s")->at(0).skyBoxName, "Sky");
    EXPECT_FALSE(data.shieldList.find("s")->at(1).isShield);
    // Here # parts the names, and the empty piece between 3 and 4 is skipped.
    EXPECT_THAT(data.textureList, ElementsAre(Pair("pic", ElementsAre(3, 4)), Pair("", ElementsAre(5))));
    // Six numbers behind the name make two entries of three; the second is 0.8, 0.3, 0.5, and its
    // last number is the Speed.
    ASSERT_EQ(data.slowDownList.find("hit")->size(), 2u);
    EXPECT_FLOAT_EQ(data.slowDownList.find("hit")->at(1).Speed, 0.5f);
    EXPECT_EQ(data.lightList.find("s")->at(0).Rot, glm::vec3(10, 20, 30));
    EXPECT_THAT(data.cardShowCut, ElementsAre(Pair("skill01", 1.5f)));
    EXPECT_THAT(data.archiveCut, IsEmpty());
    EXPECT_EQ(data.sceneModelDataList.find("s")->at(1).modelName, "ModelB");
    EXPECT_EQ(data.sceneModelDataList.find("s")->at(1).time, 0);
    // Just the 1 counts as true; the 2 is false like the 0.
    EXPECT_THAT(data.showMainLightList, ElementsAre(Pair("s", ElementsAre(true, false, false))));
    EXPECT_TRUE(data.acesList.find("s")->at(0).mState);
    // The bar parts the directions: horizontal first, then vertical. A third part for the field of
    // view is absent from this text, so its data stays at zero.
    const auto& shake = data.shakeList.find("attack")->at(0);
    EXPECT_EQ(shake.HorizontalShakeData.gNumber, 4);
    EXPECT_EQ(shake.VerticalShakeData.CurveName, "CurveA");
    EXPECT_FALSE(shake.VerticalShakeData.gDoubleDirection);
    EXPECT_EQ(shake.FovShakeData.gTime, 0);
    // Two numbers fill x and z, and y stays 0.
    EXPECT_EQ(data.AssistOffset, glm::vec3(1.5f, 0, -2));
    EXPECT_FLOAT_EQ(data.processGoSpeed, 0.28f);
    EXPECT_EQ(data.radialBlurList.find("s")->at(0).duration, 1);
    EXPECT_EQ(data.radialBlurList.find("s")->at(0).delay, 2);
    // The leading name is dropped, the next number becomes the key, and the rest stays one unsplit
    // text, as "0.1;0.2" under 1.
    EXPECT_THAT(data.HitDelayList, ElementsAre(Pair(1, "0.1;0.2"), Pair(2, "0.3")));
}

TEST_F(FightActions, TakeTheDefendersTextsApart) {
    Table::FightDefAction.Parse(Header +
                                Row(20, 5, {{2, "hit;1"}, {3, ":201;202::203"}, {4, "#0;1;2;3;0;1;C"}, {5, "5"}}));
    // No attack row has the id 99, which must leave the attack list empty without stopping the
    // defence row 20 from being read.
    const auto data = Read({1, "a", "", "99", 20, -1, ""});
    EXPECT_THAT(data.attList, IsEmpty());
    EXPECT_THAT(data.defList, ElementsAre(ElementsAre(Pair("hit", 1))));
    // The defender's entries are keyed by position, counted from 0, and empty positions are left
    // out: ":201;202::203" has something at 1 and 3.
    EXPECT_THAT(data.defEffectList, ElementsAre(Pair(1, ElementsAre(201, 202)), Pair(3, ElementsAre(203))));
    EXPECT_EQ(data.defShakeList.find(1)->at(0).HorizontalShakeData.CurveName, "C");
    EXPECT_THAT(data.defSoundList, ElementsAre(Pair(0, ElementsAre(5))));
}

TEST_F(FightActions, RefuseWhatCannotBeRead) {
    // Broken texts must throw instead of giving half an entry: a missing number, a word in place
    // of a number, too few pieces, a vector of two. Repeated keys are refused in columns 17 and
    // 36, unlike in column 10, where the first one wins.
    for (const auto& [column, text] : {std::pair{9, "run"},
                                       {10, "s;x"},
                                       {15, "s;1;2"},
                                       {17, "a;1#a;2"},
                                       {21, "s;1;2,3;4"},
                                       {31, "nostate"},
                                       {36, "s;1;a:1;b"}})
        EXPECT_ANY_THROW(Attack({{column, text}})) << text;
}

TEST_F(FightActions, AreFoundByNameAndKnowWhatTheyNeed) {
    // Row 10 names effect 1, bullets 1 and 2 and sound 1; row 11 names effect 2; the x in row 12
    // makes it unreadable.
    Table::FightAttAction.Parse(Header + Row(10, 38, {{10, "s;1"}, {11, "s;1;2"}, {13, "s;1"}}) +
                                Row(11, 38, {{10, "s;2"}}) + Row(12, 38, {{10, "s;x"}}));
    Table::FightEffect.Parse(Header + Row(1, 26, {{2, "Fire"}}) + Row(2, 26, {{2, "Ice"}}));
    Table::FightBullet.Parse(Header + Row(1, 26, {{2, "Ball"}, {4, "Line"}, {22, "2"}}) +
                             Row(2, 26, {{2, "Ball"}, {4, "Curve"}, {22, "-1"}}));
    Table::Sound.Parse(Header + Row(1, 14, {}));
    const auto action = [](int id, std::string name, int attack, int assist = -1) {
        return Row(id, 7, {{2, name}, {4, std::to_string(attack)}, {5, "-1"}, {6, std::to_string(assist)}});
    };
    // Drops whatever parsing has logged so far, so that the exact comparison below sees the
    // messages of InitDictionary.
    log.Take();
    Table::FightAction.Parse(Header + action(1, "Hero1_0", 11) + action(2, "xHero1", 12) +
                             action(3, "Hero10_2", 10, 11) + action(4, "Hero1_0", 10));
    // Building twice must give the same two messages. If names of the first run were kept, the
    // second would report them all as taken.
    for (int run = 0; run < 2; ++run) {
        TableHelper::InitDictionary();
        EXPECT_THAT(log.Take(),
                    ElementsAre("error [Error] FightAction[2] xHero1: FightAttAction[12] EffStr: Not a whole number: x",
                                "error [Error] FightAction[4] has the name Hero1_0 of another one"));
    }
    // The first row keeps a name used twice. An action that cannot be read has no data, and the
    // name with Assist behind it exists just for actions with an assist row, such as Hero10_2 with
    // row 11.
    EXPECT_EQ(TableHelper::GetFightActionRecord("Hero1_0")->Id, 1);
    EXPECT_FALSE(TableHelper::GetFightActionData("xHero1"));
    EXPECT_FALSE(TableHelper::GetFightActionData("Hero1_0Assist"));
    EXPECT_THAT(TableHelper::GetFightActionData("Hero10_2Assist")->attEffectList,
                ElementsAre(Pair("s", ElementsAre(2))));

    // Names are matched by their beginning, so Hero1 gathers from Hero1_0 (Ice) and from Hero10_2
    // (Fire and the bullets) too. Both bullets name Ball, which is listed once.
    const auto& resource = TableHelper::GetFightResource("Hero1");
    const auto show = [](const ResourcePaths& paths) {
        std::vector<std::string> all;
        for (const auto& entry : paths) all.push_back(entry.Path + (entry.IsAttack ? "!" : ""));
        return all;
    };
    EXPECT_THAT(show(resource.EffList), ElementsAre("Ice!", "Fire!", "Ball!"));
    EXPECT_THAT(show(resource.BulletList), ElementsAre("Curve!"));
    EXPECT_THAT(show(resource.SoundList), ElementsAre("!"));
    // The same object is handed out and filled anew at every call. Hero1_ no longer matches
    // Hero10_2, so the earlier reference now shows a single effect; read a result before asking
    // for the next.
    EXPECT_EQ(&TableHelper::GetFightResource("Hero1_"), &resource);
    EXPECT_EQ(resource.EffList.Count(), 1u);
}

TEST_F(FightActions, SkillsGrowByTheirFormulas) {
    struct Case {
        SkillUpgradingRecord row;
        int level, value;
    };
    // Type 0 takes Values[level], and the last value when the level is out of range. Type 1 is 5 +
    // 3 * 2 = 11. Type 2 is 5 * 3^(level - 1): 45 at level 3, 1.67 cut to 1 at level 0, and 3^21
    // keeps its low 32 bits, 1870418611. Type 3 reads pairs of threshold and value: level 7 has
    // reached 5 but not 10, so 100. Type 4 indexes by level minus Param[0]: 3 - 2 = 1 gives 8. An
    // unknown type gives -1.
    for (const auto& [row, level, value] : std::vector<Case>{{{1, 0, {10, 20, 30}, {}}, 1, 20},
                                                             {{1, 0, {10, 20, 30}, {}}, -1, 30},
                                                             {{1, 0, {}, {}}, 0, 0},
                                                             {{1, 1, {}, {5, 3}}, 2, 11},
                                                             {{1, 2, {}, {5, 3}}, 0, 1},
                                                             {{1, 2, {}, {5, 3}}, 3, 45},
                                                             {{1, 2, {}, {1, 3}}, 22, 1870418611},
                                                             {{1, 3, {5, 100, 10, 200}, {}}, 2, 100},
                                                             {{1, 3, {5, 100, 10, 200}, {}}, 7, 100},
                                                             {{1, 3, {5, 100, 10, 200}, {}}, 10, 200},
                                                             {{1, 3, {5}, {}}, 2, 0},
                                                             {{1, 4, {7, 8}, {2}}, 3, 8},
                                                             {{1, 4, {7, 8}, {2}}, 4, 8},
                                                             {{1, 4, {7, 8}, {-1}}, INT32_MIN, 8},
                                                             {{1, 9, {}, {}}, 1, -1}})
        EXPECT_EQ(TableHelper::GetSkillUpgradingValue(row, level), value) << row.Type << " at " << level;
    // Falling back to the last value is reported. For type 4 the message has the reduced level as
    // well: 4 - 2 = 2, past the two values.
    EXPECT_EQ(log.lines[0], "warning [Warning] SkillUpgradingRecord=[1]  Level=[-1]  is Out");
    EXPECT_EQ(log.lines[2], "warning [Warning] SkillUpgradingRecord=[1]  Level=[4] valueLevel=[2]  is Out");
}

TEST_F(FightActions, TextsAndColoursHaveTheirDefaults) {
    Table::Dictionary.Parse(Header + "10\tHello\\nyou\t0\n");
    Table::ColorBase.Parse(Header + "10\t255\t128\t0\t51\n12\t256\t-1\t0\t0\n");
    EXPECT_EQ(TTF::getLocalText(10), "Hello\nyou");
    // Each part is written in hexadecimal with at least two digits: 255, 128, 0 becomes FF8000.
    // The fourth number stays out of the text.
    EXPECT_EQ(TableHelper::GetColorString(10), "FF8000");
    EXPECT_EQ(TableHelper::GetColorString(11), "FFFFFF");
    EXPECT_EQ(TableHelper::GetColorString(12), "100FFFFFFFF00") << "longer numbers keep their digits";
    // The alpha is 51 / 255 = 0.2 here, while TTF takes the same row as opaque.
    EXPECT_FLOAT_EQ(GameUtils::GetTableColor(10).a, 0.2f);
    EXPECT_EQ(TTF::GetTableColor(10).a, 1);
    EXPECT_EQ(TTF::GetTableColor(11), engine::Color());

    engine::Loop loop;
    const auto window = engine::NewNode("window", engine::NewNode("UIRootLua"));
    EXPECT_FALSE(TTF::getLocalText(11, engine::NewNode("button", engine::NewNode("panel", window))));
    EXPECT_FALSE(TTF::getLocalText(12));
    // Colour 11 was asked for twice but is reported once. The path runs from below UIRootLua down
    // to the node that wanted the text.
    EXPECT_THAT(log.Take(), ElementsAre("error [Error] ColorBase.txt no find id:11",
                                        "error 11 Table: Dictionary not found    path = window/panel/button/",
                                        "error 12 Table: Dictionary not found "));
}

}  // namespace
