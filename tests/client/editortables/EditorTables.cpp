/*
 * Tests the reader of the editor's tab-separated tables and the program that checks them. The
 * first tests fill single rows from numbered cells to fix the column order and the strictness of
 * the conversions. The EditorTables fixture then writes small projects into a folder of its own,
 * points TalbeHelper at it, and loads, reloads and searches them. Its last tests run CheckTables
 * and PrintNeeds on damaged projects and compare the printed text. The final test runs both on the
 * demo project.
 */
#include <gmock/gmock.h>

#include <map>

#include "client/editortables/EditorTable.h"
#include "client/editortables/TableCheck.h"
#include "tests/client/core/FolderOfTest.h"
#include "tests/client/core/LogCapture.h"

using namespace client;
using namespace client::DataTableEditor;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

/// A line of cells that hold their own numbers.
struct Numbers {
    explicit Numbers(std::size_t count) {
        for (std::size_t i = 0; i < count; ++i) texts.push_back(std::to_string(i));
        // Done in a second loop, when texts no longer grows, so that a cell may refer to its text.
        for (const std::string& text : texts) cells.push_back(text);
    }
    std::vector<std::string> texts;
    TableCells cells;
};

// Fills a row with cells that hold 0, 1, 2 and so on, and expects a fault at column faultAt. Fault
// columns count from 1, so 0 stands for no fault.
template <class Row>
Row Fill(std::size_t count, std::size_t faultAt = 0) {
    Row row;
    const Numbers line(count);
    const auto fault = FillRow<DataTableEditor::Table_Tamplet>(row, line.cells, LayoutOf<Row>.rules);
    EXPECT_EQ(fault ? fault->column : 0, faultAt) << LayoutOf<Row>.name << ": " << (fault ? fault->reason : "");
    return row;
}

/// Of all columns; tables that check their width tell of one too many, and all of one that is missing.
template <class Row>
Row FillWhole(std::size_t width) {
    // With one cell too many, a table of exact width names its last proper column, and others
    // ignore the extra cell. With one too few, the fault is the column that is not there, which
    // again is number width.
    Fill<Row>(width + 1, LayoutOf<Row>.rules.exactWidth ? width : 0);
    Fill<Row>(width - 1, width);
    return Fill<Row>(width);
}

TEST(EditorRows, HaveTheirColumnsInTheOrderOfTheFiles) {
    // Each cell holds its own position counted from 0, so the expected number is the place of the
    // field in the file: RotateY, the last of 11 columns, holds 10. A column added or moved in the
    // layout shifts the numbers behind it.
    EXPECT_EQ(FillWhole<CreateTimelineRecord>(11).RotateY, 10);
    EXPECT_EQ(FillWhole<TimelineDialogueRecord>(10).NameBoard, 9);
    EXPECT_EQ(FillWhole<SoundRecord>(14).Priority, 13);
    EXPECT_EQ(FillWhole<FaceRecord>(2).Name, "1");
    EXPECT_EQ(FillWhole<IconRecord>(3).Sprite, "2");
    EXPECT_EQ(FillWhole<LoadingDataRecord>(15).FightPosY, 14);
    EXPECT_EQ(FillWhole<AnimationRecord>(33).HideParts[2].HideModelTime, 32);
    EXPECT_EQ(FillWhole<FightActionRecord>(7).AssistIDGroup, "6");
    EXPECT_EQ(FillWhole<FightAttActionRecord>(38).SecondStartDis, 37);
    EXPECT_EQ(FillWhole<FightDefActionRecord>(5).HitSound, "4");
    EXPECT_EQ(FillWhole<FightEffectRecord>(26).LightningChainGap, 25);
    EXPECT_EQ(FillWhole<FightBulletRecord>(26).WhichBullet, 25);
    EXPECT_EQ(FillWhole<FightCameraExRecord>(7).IsMoreScreen, 6);
    EXPECT_EQ(FillWhole<FightTextureRecord>(15).Icon1, "14");
    EXPECT_EQ(FillWhole<CharacterBaseRecord>(34).Fade2DCardIcon, 33);
    EXPECT_EQ(FillWhole<CavalierDressRecord>(23).Exdata64TimeType, 22);
    EXPECT_EQ(FillWhole<PhotoFrameRecord>(13).Exdata, 12);
    EXPECT_EQ(FillWhole<EffectRecord>(43).PlayLevel, 42);
    EXPECT_EQ(FillWhole<EpisodelPositionRecord>(9).LineRotate, "8");

    const auto voice = FillWhole<CharacterVoiceRecord>(182);
    EXPECT_EQ(voice.PartCounts[4].PartCount, 44);
    EXPECT_EQ(voice.Level, 74);
    // A list field reads its cell as a list of one entry.
    EXPECT_THAT(voice.ActivityDialogueGroup[0], ElementsAre("117"));
    EXPECT_EQ(voice.Thanks[3].GiftThank, 152);
    EXPECT_EQ(voice.WrongAnswers[1].AnswerWrongTime, 173);
    EXPECT_EQ(voice.FashionVoice, 181);
    const auto buff = FillWhole<BuffRecord>(87);
    EXPECT_EQ(buff.BeforeDisappear, 32);
    EXPECT_EQ(buff.Parts[1].effectparam[0], 44);
    // Parts[5].effectparam[0] stands at 80 and Parts[1].effectparam[0] at 44, so one part takes
    // (80 - 44) / 4 = 9 columns.
    EXPECT_EQ(buff.Parts[5].effectparam[6], 86);
    const auto area = FillWhole<SkillArea2Record>(130);
    EXPECT_THAT(area.CellSortParam, ElementsAre(9));
    EXPECT_EQ(area.Areas[19].EffectDelay, 129);
    const auto fight = FillWhole<FightRecord>(93);
    EXPECT_THAT(fight.pos[15], ElementsAre(43));
    EXPECT_THAT(fight.FightMIdPos, ElementsAre(87));
    EXPECT_EQ(fight.IsSaveVideo, 92);
    const auto model = FillWhole<CharModelRecord>(41);
    EXPECT_EQ(model.EffectScale, 14);
    EXPECT_THAT(model.FightInPoint, ElementsAre("40"));
    const auto look = FillWhole<LookBackSublistRecord>(54);
    EXPECT_EQ(look.PicPos, "27");
    EXPECT_EQ(look.TitleCenterPos, 47);
    EXPECT_EQ(look.FlagId3IsWithFlagId, 53);
}

TEST(EditorCells, AreReadStrictly) {
    using Cells = DataTableEditor::Table_Tamplet;
    // Spaces around a number are ignored, but a fraction or an empty cell is refused, and the
    // message repeats the cell.
    EXPECT_EQ(Cells::Convert_Int(" 42 "), 42);
    const std::map<std::string, std::string> faults{{"4.2", "Convert_Int Error!  4.2"}, {"", "Convert_Int Error!  "}};
    for (const auto& [cell, fault] : faults) {
        const auto convert = [&, cell = cell] { Cells::Convert_Int(cell); };
        EXPECT_THAT(convert, testing::ThrowsMessage<engine::FormatError>(fault));
    }
    // No float holds it.
    EXPECT_THROW(Cells::Convert_Float("1e39"), engine::FormatError);
    std::vector<float> reals;
    EXPECT_THROW(Cells::Convert_Value(reals, "1.5|1e39"), engine::FormatError);
    // Entries before the bad one stay in the list, so a failed conversion leaves a part of the new
    // values behind.
    EXPECT_THAT(reals, ElementsAre(1.5));
    std::vector<int> list{9};
    // An empty cell leaves the list as it was. Reloading a table relies on the same rule.
    Cells::Convert_Value(list, "");
    EXPECT_THAT(list, ElementsAre(9));
    // An empty entry between two separators is refused. The old 9 is already gone by then, and the
    // 1 has been stored.
    EXPECT_THROW(Cells::Convert_Value(list, "1||3"), engine::FormatError);
    EXPECT_THAT(list, ElementsAre(1));
    std::vector<std::vector<int>> groups{{9}};
    // Semicolons separate the groups and commas the numbers within them. The old group is
    // replaced.
    Cells::Convert_Value(groups, "1,2;3");
    EXPECT_THAT(groups, ElementsAre(ElementsAre(1, 2), ElementsAre(3)));
}

/// A line with these cells, and the same text in all others.
std::string Line(int width, const std::map<int, std::string>& cells, const std::string& others = "0") {
    std::string line;
    for (int i = 0; i < width; ++i) {
        const auto cell = cells.find(i);
        line += (i > 0 ? "\t" : "") + (cell == cells.end() ? others : cell->second);
    }
    return line + "\n";
}

/// A project in a folder of its own.
class EditorTables : public testing::Test {
protected:
    // The body runs after the members are built, so the folder already exists here.
    EditorTables() { TalbeHelper::SetDataPath((folder.root / "Client/Assets").string()); }

    std::string Write(const std::string& file, const std::string& text) const {
        folder.Write(file, text);
        return (folder.root / file).string();
    }
    std::string WriteGame(const std::string& name, const std::string& rows) const {
        // Puts two header lines in front of the rows, which is why the rows given by the tests
        // begin with data.
        return Write("Client/Assets/Res/Table/" + name + ".txt", "INT\nId\tName\tThird\n" + rows);
    }

    FolderOfTest folder;
    LogCapture log;
};

TEST_F(EditorTables, LoadUntilAnIdIsNoNumber) {
    // Mixes what the reader has to accept: a title, a comment line, blank lines, an id with spaces
    // around it, and a lone carriage return as a line end. Id 7 comes twice, and "1.5" is no id.
    const std::string file = Write("Face.txt",
                                   "Title\r\nINT\tSTRING\r\n\r\n#c\tx\r\nId\tName\r\n 7 \tA\r\n\r\n8\tB\r7\tC\r\n"
                                   "1.5\tD\r\n9\tE");
    KeyedRows<int, FaceRecord> faces;
    EXPECT_ANY_THROW(TableInit<FaceRecord>::Table_Init(file, faces));
    ASSERT_EQ(faces.Rows().size(), 2u);
    // The second row with id 7 gave its content to the first one's place, so C stands before B.
    // The row with id 9 lies behind the bad id and is never read.
    EXPECT_EQ(faces.Rows()[0]->Name, "C");
    EXPECT_EQ(faces.Rows()[1]->Name, "B");
    EXPECT_THAT(log.Take(),
                ElementsAre(HasSubstr("ERROR:Load table[Face.txt] id=[1.5] column=[1]"), HasSubstr("Load " + file)));
    EXPECT_ANY_THROW(TableInit<FaceRecord>::Table_Init(file + "x", faces));
    // A file that cannot be opened still empties the table, so no old rows are left to be taken
    // for new ones.
    EXPECT_THAT(faces.Rows(), IsEmpty());
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("Load " + file + "x Error!! ")));
}

TEST_F(EditorTables, KeepTheirRowsWhenTheyAreReadAnew) {
    using Init = TableInit<SkillArea2Record>;
    const auto line = [](const std::string& id, const std::string& name, const std::string& list) {
        return Line(130, {{0, id}, {1, name}, {9, list}});
    };
    Init::Table areas;
    Init::Table_Init(WriteGame("SkillArea2", line("1", "A", "5") + line("2", "B", "6")), areas);
    const auto second = areas.Find(2);
    // The new file has no row 1, leaves the list of row 2 empty and brings a row 3.
    Init::Table_Reload(WriteGame("SkillArea2", line("2", "New", "") + line("3", "C", "")), areas);
    EXPECT_EQ(areas.Rows().size(), 3u);
    // The row object is the same one, so whoever holds it sees the new name.
    EXPECT_EQ(areas.Find(2), second);
    EXPECT_EQ(second->Name, "New");
    // The empty cell did not overwrite the list of the first load. Row 1 also stays, which makes
    // the three rows counted above.
    EXPECT_THAT(second->CellSortParam, ElementsAre(6));
    EXPECT_THAT(log.lines, IsEmpty());
}

TEST_F(EditorTables, ADamagedStepOfACutSceneEndsItsTable) {
    // Cell 7 of the second row is no number. The first row is kept, and the third is not reached.
    Write("CreateTimelineTable/CreateTimeline.txt",
          "INT\nId\n" + Line(11, {{0, "1"}}) + Line(11, {{0, "2"}, {7, "x"}}) + Line(11, {{0, "3"}}));
    // An empty table, so that a file that is not there cannot be the cause of the exception.
    WriteGame("CharModel", "");
    EXPECT_ANY_THROW(EditorTable::InitTimelineTable());
    EXPECT_EQ(EditorTable::RowsOf<CreateTimelineRecord>.Rows().size(), 1u);
    TalbeHelper::SetDataPath("/w/Client/Assets/");
    // The time line tables lie beside Client, two folders above the data path. A trailing slash
    // changes nothing.
    EXPECT_EQ(TalbeHelper::GetCreateTimelineLoadPath("A"), "/w/CreateTimelineTable/A.txt");
    EXPECT_EQ(TalbeHelper::GetCreateTimelineLoadPath(""), "/w/CreateTimelineTable");
    // With no Client folder in the path there is no place to derive, and the result is empty.
    TalbeHelper::SetDataPath("/w/Assets");
    EXPECT_EQ(TalbeHelper::GetCreateTimelineLoadPath("A"), "");
}

TEST_F(EditorTables, LinesOfDialoguesAreFoundByTheirStep) {
    WriteGame("Sound", "");
    // Both rows have the same 5 and 2, so they compete for one step. The later row wins there,
    // while the first can still be found by its id.
    WriteGame("TimelineDialogue", Line(10, {{0, "1"}, {1, "5"}, {2, "2"}}) + Line(10, {{0, "2"}, {1, "5"}, {2, "2"}}));
    EditorTable::InitTimelineDialogueAndSound();
    EXPECT_EQ(EditorTable::GetTimelineDialogue(5, 2)->Id, 2);
    EXPECT_EQ(EditorTable::GetTimelineDialogue(1)->Id, 1);
    EXPECT_FALSE(EditorTable::GetTimelineDialogue(5, 3));
    WriteGame("TimelineDialogue", "");
    EditorTable::InitTimelineDialogueAndSound();
    // Reading the empty table removed the rows from the search by id, but the search by step keeps
    // what it had.
    EXPECT_EQ(EditorTable::GetTimelineDialogue(5, 2)->Id, 2);
    EXPECT_FALSE(EditorTable::GetTimelineDialogue(2));
}

TEST_F(EditorTables, ModelsAreFoundByTheirFiles) {
    const auto line = [](const std::string& id, const std::string& path, const std::string& picture) {
        return Line(41, {{0, id}, {4, path}, {10, "A.png"}, {11, picture}});
    };
    // Two models share the file name Anna. The second repeats A.png and has an empty second
    // picture.
    WriteGame("CharModel", line("1", "Model/Anna.prefab", "B.png") + line("2", "Old/Anna.prefab", ""));
    // Runs twice to show that a repeated call does not list a picture twice.
    for (int i = 0; i < 2; ++i) EditorTable::InitFileName2DataTable();
    EXPECT_THAT(EditorTable::GetCardTextureByModelName("Anna"),
                ElementsAre("Res/Texture/Card/A.png", "Res/Texture/Card/B.png"));
    EXPECT_EQ(EditorTable::GetCharModelPath(2), "Old/Anna.prefab");
    EXPECT_THAT(log.Take(), IsEmpty());
    EXPECT_FALSE(EditorTable::GetCharModelTimelineAnimPath(3));
    EXPECT_THAT(log.Take(), ElementsAre("error Error : GetCharModelTimelineAnimPath    tbCharModel  have not data"));

    int visited = 0;
    // Returning false ends the walk, so one of the two rows is visited.
    EditorTable::ForeachCharModel([&](CharModelRecord&) { return ++visited, false; });
    EXPECT_EQ(visited, 1);
    EditorTable::ForeachCharModel(nullptr);
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("Foreach CharModel act is null")));
}

TEST_F(EditorTables, TheProgramNamesEachFaultOnce) {
    // Row 2 has a third cell, and this table checks its width.
    WriteGame("Face", "1\tCalm\n\n2\tSad\tx\n");
    // The second row follows a blank line. The program counts both rows, but reports that the game
    // reads just the first.
    WriteGame("Icon", "1\tA\tB\n\n2\tA\tB\n");
    WriteGame("Sound", "x\n");
    Write("Client/Assets/Res/Table/Buff.txt", "nothing");
    // A folder in place of the file, so it exists but cannot be read as a table.
    std::filesystem::create_directories(folder.root / "Client/Assets/Res/Table/Effect.txt");
    WriteGame("DictionaryItem", "");
    // Builds an attack row with empty cells, except for the columns that must hold a number.
    const auto attack = [](const std::string& id, const std::string& effects) {
        std::map<int, std::string> cells{{0, id}, {9, effects}};
        for (const int number : {1, 2, 3, 4, 5, 6, 7, 19, 26, 29, 31, 37}) cells[number] = "0";
        return Line(38, cells, "");
    };
    WriteGame("FightAction", "1\tAnna1\t\t1\t-1\t-1\t\n2\tBen1\t\t2\t-1\t-1\t\n3\tBen2\t\t3\t-1\t-1\t\n");
    // The effect cell holds a name and then effect ids, where -1 asks for no effect. Effect 7
    // exists and 8 does not. The x and the y are no numbers and are reported with the fight action
    // that leads to them.
    WriteGame("FightAttAction", attack("1", "a;7;8;-1") + attack("2", "a;x") + attack("3", "a;y"));
    WriteGame("FightEffect", Line(26, {{0, "7"}, {1, "Slash"}}));

    std::ostringstream out;
    EXPECT_FALSE(CheckTables(out));
    const std::string text = out.str();
    EXPECT_THAT(text, HasSubstr("Face.txt: 2 rows, 1 fault\n  Face[2] column 2 Name, \"Sad\": column count error,"));
    EXPECT_THAT(text, HasSubstr("Icon.txt: 2 rows, 1 fault\n  Icon: the game reads only 1 row:"));
    EXPECT_THAT(text, HasSubstr("Sound.txt: 0 rows, 1 fault\n  Sound[x] column 1 Id, \"x\": "));
    EXPECT_THAT(text, HasSubstr("Buff.txt: 0 rows, 1 fault\n"));
    EXPECT_THAT(text, HasSubstr("Effect.txt: 0 rows, 1 fault\n"));
    EXPECT_THAT(text, HasSubstr("FightAction[2] Ben1: FightAttAction[2] EffStr: Not a whole number: x\n"));
    EXPECT_THAT(text, HasSubstr("FightAction[3] Ben2: FightAttAction[3] EffStr: Not a whole number: y\n"));
    EXPECT_THAT(text, HasSubstr("Not checked: DictionaryItem\n"));

    std::ostringstream needs;
    // "Anna" finds the action Anna1 and follows it through its attack to the effects. Row 8 does
    // not exist, and row 7 names a prefab that has not been written yet.
    EXPECT_FALSE(PrintNeeds("Anna", needs));
    EXPECT_EQ(needs.str(),
              "FightEffect[8]: there is no such row\nRes/Effect_/Skill/Slash.prefab: there is no such file\n");
    Write("Client/Assets/Res/Effect_/Skill/Slash.prefab", "");
    // Empties the stream so that the next text stands alone.
    needs.str("");
    EXPECT_FALSE(PrintNeeds("Ben", needs));
    EXPECT_THAT(needs.str(), HasSubstr("No fight action with \"Ben\""));
}

TEST_F(EditorTables, TheProgramFollowsTheNamesInFightActions) {
    // The animator knows the parameters skillid and exit. The attack below writes skilid, which
    // must be noticed.
    Write("Client/Assets/Res/Model/Anna.controller", R"({"parameters": {"skillid": 0, "exit": "trigger"}})");
    Write("Client/Assets/Res/Table/BezierData/Arc.txt", "");
    // Steps and effects are groups separated by colons, with their fields separated by semicolons.
    const auto attack = [](const std::string& id, const std::string& steps, const std::string& effects,
                           const std::string& pictures) {
        // The bullet may be the one that begins with a tab.
        std::map<int, std::string> cells{{0, id},           {8, steps},     {9, effects},
                                         {10, "Skill01;5"}, {16, pictures}, {27, "Cut"}};
        for (const int number : {1, 2, 3, 4, 5, 6, 7, 19, 26, 29, 31, 37}) cells[number] = "0";
        return Line(38, cells, "");
    };
    const auto bullet = [](const std::string& id, const std::string& route, const std::string& speed,
                           const std::string& end, const std::string& sound) {
        return Line(26, {{0, id}, {3, route}, {11, speed}, {21, end}, {22, sound}});
    };
    WriteGame("FightAniState", "1\tSkill01\n");
    // Action 2 points to attack 3, defence 5 and assistant 4, none of which exists; its assistant
    // 2 does. Action 3 has text where a number belongs. A -1 refers to nothing and is not
    // reported.
    WriteGame(
        "FightAction",
        "1\tAnna01\t\t1\t-1\t-1\t\n2\tAnna02\t\t3\t5\t-1\t2|4\n3\tAnna03\t\t2\tx\t-1\t\n4\tAnna04\t\t1\t-1\t-1\t\n");
    WriteGame("FightAttAction", attack("1", "skilid;1;inplace;1:exit;1", "Skill01;1:Skil01;1", "Cut;-1") +
                                    attack("2", "skillid;1", "Skill01;9", ""));
    WriteGame("FightDefAction", "");
    WriteGame("FightEffect", Line(26, {{0, "1"}, {6, "5"}}));
    // Bullet 4 also names the end effect 2, which does not exist, but its unreadable speed is the
    // one thing reported, since a damaged row is not followed further. Bullet 1 comes twice. Of
    // the two rows that begin with a tab, the empty one is passed over in silence.
    WriteGame("FightBullet", bullet("1", "Line", "1", "-1", "0") + bullet("2", "Arc.txt", "1", "1", "7") +
                                 bullet("3", "Ark.txt", "1", "2", "0") + bullet("4", "Line", "fast", "2", "7") +
                                 bullet("1", "Line", "1", "-1", "0") + "\tBolt\n\t\t\n");
    // Sound 7 lies behind the row with the bad id and is still found, so the check reads on where
    // the game's loader would stop.
    WriteGame("Sound", Line(14, {{0, "8"}}) + "x\n" + Line(14, {{0, "7"}}));
    WriteGame("AttachPoint", "0\tHand\n");
    // Five numbers follow Side where six are needed.
    WriteGame("FightCameraEx", Line(7, {{0, "1"}, {3, "Side;1;1;2;1;1"}}));
    WriteGame("FightTexture", Line(15, {{0, "1"}, {8, "9"}}));
    std::ostringstream out;
    EXPECT_FALSE(CheckTables(out));
    std::vector<std::string> faults;
    // Adds an empty entry and reads a line into it. Lines without the two leading spaces are
    // headings and are taken out again, which leaves the faults in their order.
    for (std::istringstream lines(out.str()); faults.emplace_back(), std::getline(lines, faults.back());)
        if (!faults.back().starts_with("  ")) faults.pop_back();
    // The last read failed at the end of the text and left an empty entry behind.
    faults.pop_back();
    EXPECT_THAT(faults,
                ElementsAre("  FightAction[3] column 5, \"x\": Convert_Int Error!  x",
                            "  FightBullet[4] column 12, \"fast\": Convert_Float Error!  fast",
                            "  FightBullet[1]: another row before has this id",
                            "  FightBullet: the row with \"Bolt\" begins with a tab, so nobody reads it",
                            HasSubstr("  Sound[x] column 1 Id"), "  FightAction[2] AttStr: FightAttAction has no row 3",
                            "  FightAction[2] DefId: FightDefAction has no row 5",
                            "  FightAction[2] AssistIDGroup: FightAttAction has no row 4",
                            "  FightAttAction[1] ActStr: no animator has the parameter skilid",
                            "  FightAttAction[1] EffStr: FightAniState has no state Skil01",
                            "  FightAttAction[2] EffStr: FightEffect has no row 9",
                            "  FightEffect[1] Mount: AttachPoint has no row 5",
                            "  FightBullet[3] EndEffect: FightEffect has no row 2",
                            "  FightBullet[3] BulletName: there is no route \"Ark.txt\" in Table/BezierData",
                            "  FightCameraEx[1] BindParam: six whole numbers belong behind Side",
                            "  FightTexture[1] Display: FightTextureAction has no row 9"));

    // The state stands in a row whose id is no number. That is a fault of its own, but the name no
    // longer counts as unknown.
    WriteGame("FightAniState", "1\tSkill01\nx\tSkil01\n");
    out.str("");
    EXPECT_FALSE(CheckTables(out));
    EXPECT_THAT(out.str(), Not(HasSubstr("has no state")));
}

TEST_F(EditorTables, TheProgramFindsTextsThatCutScenesLack) {
    WriteGame("Dictionary", "1\tAhoy\t0\n");
    // Of the four shots, the one with dicId 2 asks for a text that is not there. A dicId of -1 and
    // a shot with its text written out need no dictionary row.
    Write("Client/Assets/Res/Timeline/CG/Storm.prefab", R"({"name": "Storm", "children": [{"components": [
        {"Track": {}}, {"ConversationShot": {"dicId": 1}}, {"ConversationShot": {"dicId": 2}},
        {"ConversationShot": {"dicId": -1}}, {"ConversationShot": {"dialogStr": "Ahoy"}}]}]})");
    std::ostringstream out;
    EXPECT_FALSE(CheckTables(out));
    // The table itself has no faults. The gap is listed below it, and CheckTables still returns
    // false.
    EXPECT_THAT(out.str(), HasSubstr("1 row, 0 faults\n  Res/Timeline/CG/Storm.prefab: Dictionary has no row 2\n"));
}

TEST_F(EditorTables, TheProgramTellsWhatTheGameCannotRead) {
    const std::string text = "INT\nId\n" + Line(7, {});
    std::string wide = "\xFF\xFE";
    // Makes UTF-16 of the plain ASCII text by putting a zero byte behind each character, after the
    // byte order mark. The program can read that and the game cannot.
    for (const char c : text) wide += {c, '\0'};
    Write("Client/Assets/Res/Table/FightCameraEx.txt", wide);
    // In UTF-8 0xC4 opens a pair whose second byte must lie between 0x80 and 0xBF, so 0xE3 behind
    // it is not valid.
    WriteGame("FightDefAction", Line(5, {{0, "1"}}) + Line(5, {{0, "2"}, {1, "\xC4\xE3"}}));
    const auto looped = folder.root / "Client/Assets/Res/Table/LoadingData.txt";
    // A link to itself can never be resolved, so opening it fails although the folder lists it.
    std::filesystem::create_symlink(looped, looped);
    std::ostringstream out;
    EXPECT_FALSE(CheckTables(out));
    EXPECT_THAT(out.str(),
                HasSubstr("FightCameraEx.txt: 1 row, 1 fault\n  FightCameraEx: the game reads only 0 rows:"));
    EXPECT_THAT(out.str(), HasSubstr("2 rows, 1 fault\n  FightDefAction[2]: here begins text that is not UTF-8\n"));
    EXPECT_THAT(out.str(), HasSubstr("LoadingData: The file cannot be read.\n"));
}

/// Fails when a table of the demo is damaged.
TEST(DemoProject, HasNoFaults) {
    // A relative path, so the test has to run in the folder that holds demo.
    TalbeHelper::SetDataPath("demo/Client/Assets");
    std::ostringstream out;
    EXPECT_TRUE(CheckTables(out)) << out.str();
    // Shows that rows were really read, since a check that found no tables could also end without
    // faults.
    EXPECT_THAT(out.str(), HasSubstr("CreateTimeline.txt: 2 rows, 0 faults"));
    std::ostringstream needs;
    EXPECT_TRUE(PrintNeeds("Anna", needs)) << needs.str();
    EXPECT_THAT(needs.str(), HasSubstr("Res/Texture/Card/AnnaCutIn.png\n"));
}

}  // namespace
