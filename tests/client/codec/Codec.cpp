/*
 * Checks the translation between Lua tables and message bytes. The fixture feeds TarvoProtocol
 * rows that describe classes, some of them faulty on purpose, and Init turns them into types.
 * Write takes a Lua table literal to bytes, Read takes bytes to a Lua value and prints it through
 * the Lua function Show, so that the tests can compare plain text. Beyond the round trips, the
 * tests pin down what happens to misfit values, repeated fields, broken messages and random bytes.
 */
#include <gmock/gmock.h>

#include <lua.hpp>
#include <random>

#include "client/codec/ByteNumbers.h"
#include "client/codec/TarvoProtocol.h"
#include "client/lua/LuaDLLEx.h"
#include "client/lua/LuaState.h"
#include "engine/base/Format.h"
#include "tests/client/core/LogCapture.h"

using namespace client;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

/// "08 01" as bytes.
std::string Bytes(std::string_view hex) {
    std::string bytes;
    // Takes two digits and skips the blank after them. The condition adds to i rather than
    // subtracting from size(), which would wrap round for an empty text.
    for (std::size_t i = 0; i + 1 < hex.size(); i += 3)
        bytes += static_cast<char>(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16));
    return bytes;
}

std::string Hex(std::string_view bytes) {
    std::string hex;
    // The cast keeps bytes from 80 up from turning negative where char is signed.
    for (const char c : bytes)
        hex += (hex.empty() ? "" : " ") + engine::FormatArgument(static_cast<std::uint8_t>(c)).Text("X2");
    return hex;
}

class Codec : public testing::Test {
protected:
    void SetUp() override {
        // A row holds id, class name, field numbers, field names and types. Stray names a type
        // that does not exist, Uneven has two numbers for one name, and Again repeats the id of
        // Small. The second list holds stored classes, the third maps a message number to a class
        // name.
        codec.SetRows(
            {{1, "Small", {1, 2, 3, 4}, {"a", "b", "c", "d"}, {"int32", "string", "List:int32", "Dic:int32:string"}},
             {2,
              "Wide",
              {1, 2, 3, 4, 5, 6, 7, 8},
              {"u", "l", "m", "f", "t", "raw", "inner", "cells"},
              {"uint32", "int64", "uint64", "float", "bool", "bytes", "Small", "List:Array.int32"}},
             {3,
              "Maps",
              {1, 2, 3, 4},
              {"n", "m", "s", "t"},
              {"Dic:bool:bool", "Dic:int32:Small", "List:Small", "Dic:string:int32"}},
             {6, "Stray", {1}, {"a"}, {"List:int23"}},
             {4, "Uneven", {1, 2}, {"a"}, {"int32", "int32"}},
             {1, "Again", {1}, {"a"}, {"int32"}}},
            {{5, "Stored", {1}, {"row"}, {"Small"}}}, {{7, "Small"}});
        // Drops what SetRows logged, so that initLog holds the lines of Init alone.
        log.Take();
        codec.Init();
        initLog = log.Take();
        // Keys are sorted by their text because pairs has no fixed order, and strings are quoted
        // so that '7' and 7 stay apart.
        state.DoString(R"(
            function Show(value)
                if type(value) ~= 'table' then return type(value) == 'string' and "'" .. value .. "'" or tostring(value) end
                local keys, parts = {}, {}
                for key in pairs(value) do keys[#keys + 1] = key end
                table.sort(keys, function(a, b) return tostring(a) < tostring(b) end)
                for _, key in ipairs(keys) do parts[#parts + 1] = tostring(key) .. '=' .. Show(value[key]) end
                return '{' .. table.concat(parts, ',') .. '}'
            end)",
                       "test");
    }

    std::string Write(const std::string& className, const std::string& table) {
        lua_State* lua = state.Current();
        const StackGuard guard(lua);
        state.DoString("value = " + table, "test");
        lua_getglobal(lua, "value");
        return codec.TestLua3(className, LuaDLLEx::luaGetTable2(lua, -1, codec.GetProtoBufType(className)));
    }

    std::string Read(const std::string& className, std::string_view bytes) {
        lua_State* lua = state.Current();
        const StackGuard guard(lua);
        // The function goes on the stack before its argument, as lua_call wants it. If
        // DeserializeLua throws, the guard still takes Show off again.
        lua_getglobal(lua, "Show");
        codec.DeserializeLua(bytes, lua, className);
        lua_call(lua, 1, 1);
        return *ToText(lua, -1);
    }

    LogCapture log;
    std::vector<std::string> initLog;
    TarvoProtocol codec;
    LuaState state{[](const std::string&) { return std::string(); }};
};

TEST_F(Codec, TheRowsBecomeClasses) {
    EXPECT_THAT(initLog, ElementsAre(HasSubstr("Stray has a field of a type that does not exist"),
                                     HasSubstr("not find Type = int23"),
                                     HasSubstr("the columns of Uneven have different lengths")));
    // Ids from the second list are raised by 10000, here 5 to 10005.
    EXPECT_EQ(codec.GetProtoBufType("Stored")->Id, 10005);
    EXPECT_EQ(codec.GetProtoBufType("Stored")->GetStrData("row")->ptType.record, codec.GetProtoBufType("Small"));
    EXPECT_EQ(codec.GetScCall(7)->ClassName, "Small");
    // Number 0 is answered with null in silence, while an unknown number such as 12345 also logs
    // an error.
    EXPECT_EQ(codec.GetScCall(0), nullptr);
    EXPECT_THAT(log.Take(), IsEmpty());
    EXPECT_EQ(codec.GetScCall(12345), nullptr);
    // Its id was already taken by Small, so the row makes no class. Init logs nothing about it.
    EXPECT_EQ(codec.GetProtoBufType("Again"), nullptr);
    EXPECT_THAT(log.Take(), ElementsAre("error [Error] GetScCall not find type=12345",
                                        "error [Error] GetProtoBufType not find type=Again"));
}

TEST_F(Codec, TablesBecomeBytesAndBack) {
    const struct {
        const char* className;
        const char* table;
        // A field starts with number * 8 + wire type: 08 is field 1 as a varint, 12 is field 2
        // with a length. List entries of numbers each get their own 18, and a map entry is a small
        // message: 22 05, then key 08 01 and value 12 01 61. Keys missing from the table write
        // nothing, but a = 0 is written as 08 00.
        const char* bytes;
        // Differs from the table where a type converts: 2.5 in a string field returns as '2.5',
        // and u = -1 wraps to 4294967295. A raw value starts with its byte count, then packs four
        // bytes into a number, highest first: {5, 0x01020304, 0x05000000} is 01 02 03 04 05.
        const char* back;
    } cases[] = {
        {"Small", "{a = 0, b = 'x', c = {7, 8}, d = {[1] = 'a'}}", "08 00 12 01 78 18 07 18 08 22 05 08 01 12 01 61",
         "{a=0,b='x',c={1=7,2=8},d={1='a'}}"},
        {"Small", "{}", "", "{a=0,b='',c={},d={}}"},
        {"Small", "{a = -1}", "08 FF FF FF FF FF FF FF FF FF 01", "{a=-1,b='',c={},d={}}"},
        {"Small", "{b = 2.5, d = {'a', 7}}", "12 03 32 2E 35 22 05 08 01 12 01 61 22 05 08 02 12 01 37",
         "{a=0,b='2.5',c={},d={1='a',2='7'}}"},
        {"Wide", "{u = -1, f = 0.5, t = true, raw = {5, 0x01020304, 0x05000000}, inner = {a = 3}, cells = {{7, 8}}}",
         "08 FF FF FF FF 0F 25 00 00 00 3F 28 01 32 05 01 02 03 04 05 3A 02 08 03 42 04 08 07 10 08",
         "{cells={},f=0.5,inner={a=3,b='',c={},d={}},l=0,m=0,raw={1=5,2=16909060,3=83886080},t=true,u=4294967295}"},
        {"Wide", "{l = -2, m = -1}", "10 FE FF FF FF FF FF FF FF FF 01 18 FF FF FF FF FF FF FF FF FF 01",
         "{cells={},f=0,inner={},l=-2,m=1.844674407371e+19,raw=0,t=false,u=0}"},
        {"Maps", "{n = {[1] = true}, m = {[9] = {a = 1}}, s = {{a = 1}, {}}, t = {[5] = 6}}",
         "0A 04 08 01 10 01 12 06 08 09 12 02 08 01 1A 02 08 01 1A 00 22 05 0A 01 35 10 06",
         "{m={9={a=1,b='',c={},d={}}},n={true=true},s={1={a=1,b='',c={},d={}},2={a=0,b='',c={},d={}}},t={5=6}}"},
        {"Uneven", "{}", "", "{}"},
    };
    for (const auto& test : cases) {
        const std::string bytes = Write(test.className, test.table);
        EXPECT_EQ(Hex(bytes), test.bytes) << test.table;
        const std::string back = Read(test.className, bytes);
        EXPECT_EQ(back, test.back) << test.table;
    }
    EXPECT_EQ(lua_gettop(state.Current()), 0);
}

TEST_F(Codec, ValuesThatDontFitAreNotWritten) {
    // Each of the three misfits logs one line and is left out, so no bytes remain.
    EXPECT_EQ(Write("Wide", "{inner = 5, raw = 0, cells = {1}}"), "");
    EXPECT_EQ(log.Take().size(), 3u);
    // Nine bytes are announced, but two numbers hold only eight. The empty table below lacks even
    // the count.
    EXPECT_THROW(Write("Wide", "{raw = {9, 1, 2}}"), std::runtime_error);
    EXPECT_THROW(Write("Wide", "{raw = {}}"), std::runtime_error);
    EXPECT_EQ(codec.TestLua3("Nothing", std::make_unique<objectDictionary2>()), "");
    EXPECT_THAT(log.Take(), ElementsAre("error [Error] SerializeLua not find type=Nothing"));
}

TEST_F(Codec, RepeatedFieldsFollowTheirRuns) {
    // Field 1 interrupts the list, and the entry after it starts the list anew: 1 and 2 are lost
    // and c is {3}. For a single value the last one wins.
    EXPECT_EQ(Read("Small", Bytes("18 01 18 02 08 05 18 03 08 06")), "{a=6,b='',c={1=3},d={}}");
    // Key 1 comes twice and the later 'y' stays. An entry without a value gets '', and the empty
    // entry also gets key 0.
    EXPECT_EQ(Read("Small", Bytes("22 05 08 01 12 01 78 22 05 08 01 12 01 79 22 02 08 02 22 00")),
              "{a=0,b='',c={},d={0='',1='y',2=''}}");
    EXPECT_THAT(log.Take(), IsEmpty());
    // Field 9 of the message inside is stepped over.
    EXPECT_EQ(Read("Stored", Bytes("0A 05 48 01 4A 01 78")), "{row={a=0,b='',c={},d={}}}");
}

TEST_F(Codec, MalformedMessagesThrowAndLeaveTheStack) {
    // Besides messages cut short, these cover field 9, which is refused here but skipped inside a
    // record, a wrong wire type (0A 01 01), a list that goes from single to packed entries (18,
    // then 1A), field number 0, a length of 2^64 - 1 and a class that does not exist.
    const std::pair<const char*, const char*> cases[] = {
        {"Small", "08"},
        {"Small", "12 05 78"},
        {"Small", "48 01"},
        {"Small", "0A 01 01"},
        {"Small", "18 07 1A 02 07 08"},
        {"Small", "22 03 08 01 12"},
        {"Small", "00"},
        {"Small", "12 FF FF FF FF FF FF FF FF FF 01"},
        {"Stored", "0A 02 12 05"},
        {"Nothing", ""},
        {"Wide", "25 00 00"},
        {"Small", "0B"},
    };
    for (const auto& [className, bytes] : cases) {
        EXPECT_THROW(Read(className, Bytes(bytes)), std::runtime_error) << bytes;
        EXPECT_EQ(lua_gettop(state.Current()), 0);
    }
    // Each empty "Small" would become a table of defaults.
    std::string many;
    // Just 1 MiB of input would unfold into half a million tables, each with two more inside.
    for (int i = 0; i < 524'288; ++i) many += Bytes("1A 00");
    EXPECT_THROW(Read("Maps", many), std::runtime_error);
}

TEST_F(Codec, NoBytesBreakTheReader) {
    // Always the same bytes, unless the run is shuffled: then each repetition has its own.
    std::mt19937 random(static_cast<unsigned>(testing::UnitTest::GetInstance()->random_seed()));
    // Broken bytes may log thousands of lines. The setting outlives the test, so it is switched
    // back after the loop.
    engine::SetLogToConsole(false);
    const std::string good =
        Write("Maps", "{n = {[1] = true}, m = {[9] = {a = 1, c = {1, 2}}}, s = {{a = 1}, {}}, t = {[5] = 6}}");
    int read = 0;
    for (int i = 0; i < 20000; ++i) {
        std::string bytes = good;
        // Bytes are changed before the cut, while the size is surely not 0 and the modulo is
        // defined.
        for (int flips = 0; flips < 3; ++flips) bytes[random() % bytes.size()] = static_cast<char>(random());
        bytes.resize(random() % (bytes.size() + 1));
        try {
            Read(i % 2 ? "Maps" : "Wide", bytes);
            ++read;
        } catch (const std::runtime_error&) {
        }
    }
    engine::SetLogToConsole(true);
    // Guards the test itself: if nearly all inputs were refused, the deeper paths of the reader
    // would hardly be reached.
    EXPECT_GT(read, 100);
    EXPECT_EQ(lua_gettop(state.Current()), 0);
}

TEST(ByteNumbers, TurnIntoBytesAndBack) {
    // The first number is the count of bytes, then come signed numbers of four bytes, highest
    // first.
    EXPECT_THAT(Bytes2Int(Bytes("00 00 00 01 FF FF FF FF")), ElementsAre(8, 1, -1));
    // These lengths also leave the last number partly filled, where only the count tells which
    // bytes are real.
    for (const std::string text : {"", "a", "ab", "abc", "abcd", "abcde\xFF"}) {
        const auto numbers = Bytes2Int(text);
        EXPECT_EQ(Int2Bytes({numbers.begin(), numbers.end()}), text);
    }
    EXPECT_THROW(Int2Bytes({2e9}), std::runtime_error);
    EXPECT_THROW(Int2Bytes({-1}), std::runtime_error);
}

}  // namespace
