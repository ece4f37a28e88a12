/*
 * Checks the binary store of table records: an index file says where each record lies in a data
 * file, and ProtocolTable.txt gives the fields their names. The tests build both files byte by
 * byte, have a record pushed to Lua and compare it as text. Damaged input must fail cleanly and be
 * readable again once the files are whole. The store stays open between reads, so Close has to
 * come before changed data is seen.
 */
#include <gmock/gmock.h>

#include "client/lua/LuaState.h"
#include "client/tables/ProtoTableFiles.h"
#include "client/tables/Table.h"
#include "client/tables/TableDataMangaer.h"
#include "client/tables/TableProtocol.h"
#include "engine/run/Loop.h"
#include "tests/client/core/FolderOfTest.h"
#include "tests/client/core/LogCapture.h"
#include "tests/client/resources/TestBundles.h"

using namespace client;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// Bytes of the files, written out: Low({2, 5}) are two 16-bit numbers.
std::string Low(std::initializer_list<int> numbers) {
    std::string bytes;
    for (const int number : numbers) bytes += {static_cast<char>(number & 255), static_cast<char>(number >> 8)};
    return bytes;
}
// The index has 32-bit numbers with the high byte first, unlike the data file. The upper two bytes
// are fixed at zero, so this serves 0 to 65535: 300 becomes 00 00 01 2C.
std::string High(std::initializer_list<int> numbers) {
    std::string bytes;
    for (const int number : numbers)
        bytes += std::string(2, '\0') + static_cast<char>(number >> 8) + static_cast<char>(number & 255);
    return bytes;
}
// Four bytes describe a field: its key in two, its kind, and its place among the values of that
// kind. Kind 2 is a number, 3 a text, 4 a list.
std::string Entry(int key, int kind, int index) {
    return Low({key}) + static_cast<char>(kind) + static_cast<char>(index);
}
// The doubles 4.0 and 5.0 with the low byte first. A value is its count of fields, their entries,
// then the numbers, the texts with their lengths, and the lists, each group behind its own count.
const std::string Four = std::string(6, '\0') + "\x10\x40", Five = std::string(6, '\0') + "\x14\x40";

/// {4, 5, "x"} with something unknown before the last.
const std::string Inside = Low({4}) + Entry(7, 2, 0) + Entry(3, 2, 1) + Entry(4, 5, 0) + Entry(1, 3, 0) + Low({2}) +
                           Four + Five + Low({1, 1}) + "x" + Low({0});
/// Fields with the keys 5, 9 and 2: 5, "hi" and the list.
const std::string Record = Low({3}) + Entry(5, 2, 0) + Entry(9, 3, 0) + Entry(2, 4, 0) + Low({1}) + Five + Low({1, 2}) +
                           "hi" + Low({1}) + Inside;
// The three zero-based places 0, 1, 2 point into the group of lists; the counts before it say no
// numbers, no texts, three lists.
const std::string Tips =
    Low({3}) + Entry(1, 4, 0) + Entry(2, 4, 1) + Entry(3, 4, 2) + Low({0, 0, 3}) + Inside + Inside + Inside;

class StoredRecords : public testing::Test {
protected:
    void SetUp() override {
        data = Record + Tips;
        const int record = static_cast<int>(Record.size()), tips = static_cast<int>(Tips.size());
        // The leading 4 counts the tables. A table is the length of its name, the name, the number
        // of records, and id, offset and size for each. The name of length 0 has nothing behind it
        // but still counts as one of the four.
        index = High({4, 4}) + "Hero" + High({1, 300, 0, record}) + High({0, 11}) + "LordingTips" +
                High({2, 301, record, tips, 302, record, tips}) + High({5}) + "Ghost" + High({1, 1, 0, record});
        // Ghost is in the index but gets no layout here, which the first test relies on.
        engine::NewNode("Bundles")->Add<TestBundles>()->AddText(
            "Table/ProtocolTable.txt",
            "INT\nId\n1\tHero\t1|2|3\tId|Name|Skills\tint32|string|List:int32\n"
            "2\tLordingTips\t1|2|3\ta|b|c\tList:int32|List:int32|List:int32\n");
    }
    void TearDown() override {
        // Both keep their state beyond a test, and the next one writes other files.
        TableDataMangaer::Close();
        TableProtocol::DestroyInstance();
    }
    /// The record as the script sees it, or nothing when nothing was pushed.
    std::string Read(const std::string& table, int id) {
        // Writing the files does not make an open store read them again. An index that failed is
        // retried by itself; after a good one, changed data needs TableDataMangaer::Close first.
        folder.Write("files/temporaryCacheRes/ProtoTableDicKey.dat", index);
        folder.Write("files/temporaryCacheRes/ProtoTableDicData.dat", data);
        lua_State* lua = state.Current();
        const StackGuard guard(lua);
        const int top = lua_gettop(lua);
        try {
            TableDataMangaer::LuaGetValues(lua, table, id);
        } catch (const std::exception&) {
            // A failed read must leave nothing behind on the Lua stack, even when it breaks off
            // inside a nested list.
            EXPECT_EQ(lua_gettop(lua), top);
            return "failed";
        }
        if (lua_gettop(lua) == top) return "";
        lua_setglobal(lua, "record");
        // Lua's pairs promises no order, so the parts are sorted before they are joined; otherwise
        // the comparison could change from run to run.
        state.DoString(R"(
            local function show(value)
                if type(value) ~= "table" then return tostring(value) end
                local parts = {}
                for key, inside in pairs(value) do parts[#parts + 1] = key .. "=" .. show(inside) end
                table.sort(parts)
                return "{" .. table.concat(parts, " ") .. "}"
            end
            text = show(record))",
                       "show");
        lua_getglobal(lua, "text");
        return lua_tostring(lua, -1);
    }

    engine::Loop loop;
    FolderOfTest folder;
    LuaState state{[](const std::string&) { return std::string(); }};
    std::string index, data;
    LogCapture log;
};

TEST_F(StoredRecords, ReachScriptsWithTheirFieldNames) {
    // Fields get their names by position, not by key: the keys 5, 9, 2 become Id, Name, Skills. In
    // a list the unknown kind leaves a gap, hence 1, 2 and 4.
    EXPECT_EQ(Read("Hero", 300), "{Id=5 Name=hi Skills={1=4 2=5 4=x}}");
    EXPECT_EQ(Read("LordingTips", 301), "{a={1=4 2=5 4=x} b={1=4 2=5 4=x} c={1=4 2=5 4=x}}");
    // Records 301 and 302 are the same bytes, yet the third list of 302 arrives empty: this table
    // and id are a special case.
    EXPECT_EQ(Read("LordingTips", 302), "{a={1=4 2=5 4=x} b={1=4 2=5 4=x} c={}}");
    log.Take();
    // A missing id and a table name in other case push nothing and log nothing; a table without a
    // layout is reported.
    EXPECT_EQ(Read("Hero", 301) + Read("hero", 300), "");
    EXPECT_THAT(log.Take(), IsEmpty());
    EXPECT_EQ(Read("Ghost", 1), "");
    EXPECT_THAT(log.Take(), ElementsAre("error [Error] GetProtoBufType not find type=Ghost"));
}

TEST_F(StoredRecords, DamagedFilesFailAndAreTriedAgain) {
    const std::string whole = index;
    for (std::size_t length = 0; length < whole.size(); length += 3) {
        index = whole.substr(0, length);
        EXPECT_EQ(Read("Hero", 300), "failed") << length;
    }
    index = whole;
    // There is no Close in between on purpose: a broken index must not be remembered.
    EXPECT_NE(Read("Hero", 300), "failed");
    TableDataMangaer::Close();

    const std::string record = data;
    for (std::size_t length = 0; length < Record.size(); ++length) {
        data = record.substr(0, length);
        EXPECT_EQ(Read("Hero", 300), "failed") << length;
        TableDataMangaer::Close();
    }
    data = record;
    // Bytes 0 and 1 are the field count, 2 and 3 the first key, 4 its kind and 5 its place. Place
    // 1 lies outside a group with one number.
    data[5] = 1;  // the first number is said to be the second
    EXPECT_EQ(Read("Hero", 300), "failed");
}

TEST_F(StoredRecords, AreDamagedWhenTheStorageHasLostThem) {
    // Absent files, or an index without its data file, are not damage; a file that is there but
    // cannot be read is.
    EXPECT_FALSE(TableDataMangaer::IsDamaged());
    folder.Write("files/temporaryCacheRes/ProtoTableDicKey.dat", High({0}));
    EXPECT_FALSE(TableDataMangaer::IsDamaged());
    // It has the size that the index wants, but its first byte is an I/O error.
    std::filesystem::create_symlink("/proc/self/mem", folder.root / "files/temporaryCacheRes/ProtoTableDicData.dat");
    EXPECT_TRUE(TableDataMangaer::IsDamaged());
}

TEST_F(StoredRecords, AreWrittenAsTheyAreRead) {
    folder.Write("data", data);
    std::ifstream file(folder.root / "data", std::ios::binary);
    const auto value = TableFile::ReadValue(file, {0, static_cast<std::int32_t>(Record.size())});
    // The bytes must come back exactly, including the entry of unknown kind and the keys that
    // scripts never see.
    EXPECT_EQ(TableFile::WriteValue(*value), Record);
    // Id 7 stands before 3 to show that the order of the file is kept, and 600 needs more than one
    // byte.
    folder.Write("index", High({1, 4}) + "Hero" + High({2, 7, 0, 5, 3, 5, 600}));
    EXPECT_EQ(TableFile::WriteIndex(TableFile::ReadIndex(folder.root / "index")), folder.Read("index"));
}

TEST_F(StoredRecords, AreRefusedByTheirToolWhenScriptsWouldReadAnotherValue) {
    // The tool is expected beside the running test program, which is found through Linux's /proc.
    const std::string tool = std::filesystem::read_symlink("/proc/self/exe").replace_filename("prototables"),
                      content = folder.root / "content";
    // A value fits if a script gets the same one back. Numbers are stored as doubles, so 2^53 - 1
    // passes and 2^53 + 1, which has no double of its own, is refused. The first field is the
    // record's id, which the index holds in 32 bits.
    const struct {
        const char *types, *record;
        bool fits;
    } cases[] = {{"int32|int32", "[1, 5]", true},
                 {"int32|int32", "[1, 1.5]", false},
                 {"int32|int32", "[1, 5000000000]", false},
                 {"int32|uint32", "[1, -1]", false},
                 {"int32|int64", "[1, -9007199254740991]", true},
                 {"int32|int64", "[1, 9007199254740993]", false},
                 {"int32|List:int32", "[1, [1, 2]]", true},
                 {"int32|List:int32", "[1, [1, 2.5]]", false},
                 {"int32|bool", "[1, true]", false},
                 {"int64|int32", "[5000000000, 1]", false}};
    for (const auto& [types, record, fits] : cases) {
        folder.Write("content/Assets/Res/Table/ProtocolTable.txt",
                     std::string("INT\nId\n1\tHero\t1|2\tId|Value\t") + types + "\n");
        folder.Write("content/ProtoTables.json", std::string("{\"Hero\": [") + record + "]}");
        const std::string call = tool + " " + content + " " + content + " 2>" + content + "/log";
        // The shell returns 0 just when the tool succeeds. The paths are not quoted, so the test
        // folder must have no spaces in its name.
        EXPECT_EQ(std::system(call.c_str()) == 0, fits) << types << " " << record;
    }
}

}  // namespace
