/*
 * Checks how Lua tables become typed messages. ProtocolType parses the text of a field type,
 * ProtocolRecord ties the keys, names and types of a message together, and LuaDLLEx walks a Lua
 * table by such a record and fills an objectDictionary2, which files values by key and kind. The
 * readers without a record, which return plain maps and lists, come last.
 */
#include <gmock/gmock.h>

#include "client/lua/LuaDLLEx.h"
#include "client/lua/LuaManager.h"
#include "client/lua/ProtocolRecord.h"
#include "engine/run/Loop.h"
#include "tests/client/core/LogCapture.h"

using namespace client;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

TEST(ProtocolTypes, AreReadFromTheirTexts) {
    LogCapture log;
    const ProtocolRecord item(1, "Item", {}, {}, {});
    // The finder hands out the address of item, and a parsed type keeps that pointer, so the
    // record has to outlive the types that refer to it.
    const ClassFinder find = [&](const std::string& name) { return name == "Item" ? &item : nullptr; };
    // Both the colon and the dot separate the parts, and each part after the first describes what
    // is inside: a list of arrays of integers.
    const ProtocolType list("List:Array.int32", find);
    EXPECT_EQ(list.useType, CanUseType::tList);
    EXPECT_EQ(list.p1->useType, CanUseType::tArray);
    EXPECT_EQ(list.p1->p1->useType, CanUseType::tINT);
    const ProtocolType map("Dic:int32:Item", find);
    EXPECT_EQ(map.p1->useType, CanUseType::tINT);
    EXPECT_EQ(map.p2->record, &item);
    // Case matters. The lowercase list is a type of its own, while Int32 is unknown and gives
    // tOther with a line in the log. A container that lacks an inner type throws.
    EXPECT_EQ(ProtocolType("list", find).useType, CanUseType::tBytes);
    EXPECT_THAT(log.Take(), IsEmpty());
    EXPECT_EQ(ProtocolType("Int32", find).useType, CanUseType::tOther);
    EXPECT_THAT(log.Take(), ElementsAre("error [Error] not find Type = Int32"));
    for (const char* text : {"List", "Array", "Dic:int32"})
        EXPECT_THROW(ProtocolType(text, find), std::runtime_error) << text;
}

TEST(FieldImage, HoldsOneValueOfOneKindUnderAKey) {
    LogCapture log;
    objectDictionary2 image;
    double number = 0;
    std::string text;
    bool flag = false;
    const objectDictionary2* inner = nullptr;

    image.PushDouble(7, 1);
    image.PushString(2, "x");
    // Pushing to a key again redirects its entry to the new value. The old one stays in
    // doubleList, which therefore holds 1 and 2.5, although a read of key 7 only gives 2.5.
    image.PushDouble(7, 2.5);
    EXPECT_TRUE(image.GetDouble(7, number));
    EXPECT_EQ(number, 2.5);
    EXPECT_THAT(image.doubleList, ElementsAre(1, 2.5));
    EXPECT_EQ(image.list.front().key, 7);
    // A number can be read as text, but not the other way round, as the read of key 2 shows below.
    EXPECT_TRUE(image.GetString(7, text));
    EXPECT_EQ(text, "2.5");
    // A key that does not exist fails silently, whereas a key that holds another kind also logs a
    // line.
    EXPECT_FALSE(image.GetDouble(8, number));
    EXPECT_THAT(log.Take(), IsEmpty());

    image.PushBoolen(3, true);
    EXPECT_FALSE(image.GetDictionary(3, inner));
    EXPECT_FALSE(image.GetDouble(2, number));
    // The variable held 2.5 before, so a failed read does not leave the old value in place.
    EXPECT_EQ(number, 0);
    // The key changes its kind: from now on 3 is a dictionary and no longer a flag.
    image.PushDictionary(3, std::make_unique<objectDictionary2>());
    EXPECT_FALSE(image.GetBoolen(3, flag));
    EXPECT_THAT(log.Take(), ElementsAre("error [Error] GetDictionaryData not find dictionary key =3",
                                        "error [Error] GetDouble not find double key =2",
                                        "error [Error] GetBoolen not find double key =3"));
}

TEST(FieldImage, ReturnsToThePoolWithAllThatItHolds) {
    auto& pool = objectDictionary2Pool::instance();
    auto outer = std::make_unique<objectDictionary2>();
    auto inner = std::make_unique<objectDictionary2>();
    inner->PushDictionary(1, std::make_unique<objectDictionary2>());
    outer->PushDictionary(1, std::move(inner));
    // The pool is shared by the whole process, so only the difference counts. Returning outer also
    // returns the two objects nested in it, which makes three.
    const std::size_t before = pool.FreeCount();
    pool.PutObject(std::move(outer));
    EXPECT_EQ(pool.FreeCount(), before + 3);
    // Objects come out of the pool emptied of what they held before.
    for (int i = 0; i < 3; ++i) EXPECT_TRUE(pool.GetObject()->list.empty());
    EXPECT_EQ(pool.FreeCount(), before);
}

class Messages : public testing::Test {
protected:
    void SetUp() override {
        manager->InitLua();
        // This is how the type List:Item in bag gets to the record item.
        const ClassFinder find = [this](const std::string& name) { return name == "Item" ? &item : nullptr; };
        item.PushIndexData(find);
        bag.PushIndexData(find);
    }

    /// Leaves what the script returns on the stack.
    lua_State* Push(const std::string& value) {
        lua_State* lua = manager->Lua()->Current();
        // The value takes a detour through a global because the test needs it on the stack, where
        // lua_getglobal leaves it. Nothing here pops it again.
        manager->Lua()->DoString("value = " + value, "test");
        lua_getglobal(lua, "value");
        return lua;
    }
    // Index -1 is the table that Push has just put on top.
    std::unique_ptr<objectDictionary2> Read(const std::string& table) {
        return LuaDLLEx::luaGetTable2(Push(table), -1, &bag);
    }

    engine::Loop loop;
    engine::Ref<LuaManager> manager = engine::NewNode("Manager")->Add<LuaManager>();
    // The three lists run in parallel: in bag the second key, 2, belongs to the name items and the
    // type List:Item.
    ProtocolRecord item{1, "Item", {1, 2}, {"id", "name"}, {"int32", "string"}};
    ProtocolRecord bag{2,
                       "Bag",
                       {1, 2, 3, 4, 5},
                       {"id", "items", "sizes", "raw", "open"},
                       {"int32", "List:Item", "Dic:int32:int32", "bytes", "bool"}};
    LogCapture log;
};

TEST_F(Messages, ATableBecomesAnImageByItsSchema) {
    // A function under an unknown name is skipped, while tables and numbers under unknown names
    // fail in the test further below. That leaves four entries: id, open, items and raw.
    const auto image =
        Read("{id = 5, open = true, items = {{id = 7, name = 'a'}, {id = 8}}, raw = {5, 1, 2}, noSuch = print}");
    double number = 0;
    bool flag = false;
    const objectDictionary2* items = nullptr;
    const objectDictionary2* raw = nullptr;
    EXPECT_TRUE(image->GetDouble(1, number) && number == 5);
    EXPECT_TRUE(image->GetBoolen(5, flag) && flag);
    ASSERT_TRUE(image->GetDictionary(2, items));
    ASSERT_EQ(items->objList.size(), 2u);
    EXPECT_TRUE(items->objList[1]->GetDouble(1, number) && number == 8);
    ASSERT_TRUE(image->GetDictionary(4, raw));
    EXPECT_THAT(raw->doubleList, ElementsAre(5, 1, 2));
    EXPECT_EQ(image->list.size(), 4u);
}

TEST_F(Messages, ListsAreReadInIndexOrder) {
    // Filling the slots out of order can put them into the hash part of the Lua table, where a
    // plain traversal need not follow the index. The reader has to return 1 to 10 all the same.
    manager->Lua()->DoString("order = {} for _, i in ipairs({4, 6, 3, 10, 2, 5, 1, 8, 7, 9}) do order[i] = i end",
                             "test");
    const auto image = Read("{raw = order}");
    EXPECT_THAT(image->objList[0]->doubleList, ElementsAre(1, 2, 3, 4, 5, 6, 7, 8, 9, 10));
}

TEST_F(Messages, UnknownNamesAndEndlessTablesFail) {
    manager->Lua()->DoString("endless = {} endless[1] = endless", "test");
    const std::pair<const char*, const char*> cases[] = {
        {"{noSuch = {}}", "netsend not find key = noSuch"},
        {"{items = {{noSuch = 1}}}", "netsend not find key = noSuch"},
        {"{sizes = {a = 1}}", "netsend not find key = a"},
        {"{endless}", ""},
    };
    for (const auto& [table, line] : cases) {
        // The height is taken with the table already pushed, so a failed read may neither leave
        // anything behind nor remove its argument. The table that contains itself must end in an
        // error as well, instead of recursing forever.
        const int top = lua_gettop(Push(table));
        EXPECT_THROW(LuaDLLEx::luaGetTable2(manager->Lua()->Current(), -1, &bag), ScriptError) << table;
        EXPECT_EQ(lua_gettop(manager->Lua()->Current()), top);
        std::string lines;
        for (const std::string& text : log.Take()) lines += text;
        EXPECT_THAT(lines, HasSubstr(line)) << table;
    }
}

TEST_F(Messages, DictionariesKeepWhatFits) {
    lua_State* lua = Push("{[3] = true, x = 1, [4] = 's', [5.5] = 2, [6] = {}}");
    // Text keys and nested tables are dropped, and the key 5.5 is cut to 5.
    const auto scalars = LuaDLLEx::luaGetDicIntObjList(lua, -1);
    EXPECT_EQ(scalars, (std::map<int, ScriptScalar>{{3, true}, {4, "s"}, {5, 2.0}}));
    // This reader keeps numbers only, so of the same table just 5 with 2 remains. Index -1 still
    // works because the call before left the stack as it was.
    EXPECT_THAT(LuaDLLEx::luaGetDictionaryList(lua, -1), ElementsAre(std::pair(5, 2)));
    // Nested tables are copied along. The key true is filed under 0, and the function, which has
    // no counterpart, reads as the integer 0.
    auto copy = LuaDLLEx::luaGetDictionaryObject2(Push("{a = {b = 2}, [true] = 'x', [1] = print}"), -1);
    EXPECT_EQ(std::get<double>(std::get<3>(copy.entries["a"])->entries["b"]), 2);
    EXPECT_EQ(std::get<std::string>(copy.entries[0]), "x");
    EXPECT_EQ(std::get<int>(copy.entries[1.0]), 0);
    // Now -1 is a number instead of a table, which gives an empty list and a line in the log
    // rather than an exception.
    lua_pushnumber(lua, 1);
    EXPECT_THAT(LuaDLLEx::luaGetDictionaryList(lua, -1), IsEmpty());
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("luaGetDictionaryList param not table! -1")));
}

}  // namespace
