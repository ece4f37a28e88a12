/*
 * Runs Lua scripts through a LuaState and checks what crosses the border between C++ and Lua in
 * both directions. A test loads script text, calls functions it finds by name and reads the
 * outcome back from globals, since those outlast the call. The scripts that require, dofile and
 * loadfile ask for come from a map in the fixture. Many tests end by asking for an empty Lua
 * stack, because a value left behind by a call or a lookup would pile up over time.
 */
#include <gmock/gmock.h>

#include <map>

#include "client/lua/LuaState.h"
#include "tests/client/core/LogCapture.h"

using namespace client;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// The value is negative so that the test shows the sign surviving the way into Lua.
enum class Colour { Red = -1 };

class Scripts : public testing::Test {
protected:
    // The loader looks in here at each request, so a test may fill it after the state exists. It
    // is declared before the state and so outlives it.
    std::map<std::string, std::string> files;
    LogCapture log;
    // A missing script is an exception here, which a script sees as an error it can catch with
    // pcall.
    LuaState state{[this](const std::string& name) {
        const auto file = files.find(name);
        if (file == files.end()) throw ScriptError("no script " + name);
        return file->second;
    }};

    /// The text of a global.
    std::string Global(const char* name) {
        // lua_getglobal pushes a value, and the guard takes it off again on return. Without it the
        // checks for an empty stack would fail after each look at a global.
        const StackGuard guard(state.Current());
        lua_getglobal(state.Current(), name);
        // A global for which ToText has no result reads as "nil". Scripts therefore put booleans
        // through tostring before a test looks at them.
        return ToText(state.Current(), -1).value_or("nil");
    }
};

TEST_F(Scripts, NativeValuesArriveByTheirType) {
    // Counts with select('#', ...), as the length of a table would not reliably include the nils
    // at the end. The three results are there to show that Call clears away what a function
    // returns.
    state.DoString(R"(
        function Take(...)
            got = select('#', ...) .. ':'
            for i = 1, select('#', ...) do
                local value = select(i, ...)
                got = got .. ' ' .. type(value) .. '=' .. tostring(value)
            end
            return 1, 2, 3
        end)",
                   "test");
    const ScriptFunction take = state.FindFunction("Take");
    const FailureLine line{"{0} {1}", "Take"};
    const char* missing = nullptr;
    // The null pointer and the empty optional both arrive as nil but keep their places, hence
    // seven arguments and not five.
    EXPECT_TRUE(state.Call(take, line, true, -5, 4000000000u, 0.5f, std::string("a"), missing, std::optional<int>()));
    EXPECT_EQ(Global("got"), "7: boolean=true number=-5 number=4000000000 number=0.5 string=a nil=nil nil=nil");
    // The number is 2^63 + 1. A double would round it to 9223372036854775808, so 64-bit ids travel
    // as userdata that keeps each digit.
    EXPECT_TRUE(state.Call(take, line, std::uint64_t{1} << 63 | 1, Colour::Red));
    EXPECT_EQ(Global("got"), "2: userdata=9223372036854775809 userdata=-1");
    // Spread passes the elements as separate arguments: two numbers and one text make three, not
    // two lists.
    EXPECT_TRUE(state.Call(take, line, Spread(std::vector{1, 2}), Spread(std::vector<std::string>{"x"})));
    EXPECT_EQ(Global("got"), "3: number=1 number=2 string=x");
    EXPECT_EQ(lua_gettop(state.Current()), 0);
}

TEST_F(Scripts, IdsCompareAndServeAsKeys) {
    // Each call brings the id anew, so the count reaches 3 only if equal ids lead to the same key
    // of the table. Count also collects garbage between the marks, which the entry has to survive.
    state.DoString(
        "seen = {} function Mark(id) seen[id] = (seen[id] or 0) + 1 last = 'id ' .. id end "
        "function Count(id) count = seen[id] collectgarbage() end",
        "test");
    // The largest 64-bit value, 2^64 - 1, which no double holds exactly.
    const std::uint64_t id = 18446744073709551615u;
    for (int i = 0; i < 3; ++i) {
        state.Call(state.FindFunction("Mark"), {"", ""}, id);
        state.Call(state.FindFunction("Count"), {"", ""}, id);
    }
    EXPECT_EQ(Global("count"), "3");
    EXPECT_EQ(Global("last"), "id 18446744073709551615");
}

TEST_F(Scripts, ObjectsLiveAsLongAsAScriptHoldsThem) {
    auto object = std::make_shared<int>(7);
    state.DoString("function Keep(object) kept = object end function Drop() kept = nil collectgarbage() end", "test");
    state.Call(state.FindFunction("Keep"), {"", ""}, object);
    {
        const StackGuard guard(state.Current());
        lua_getglobal(state.Current(), "kept");
        // The type has to match the one the object came with: asking for another gives null, not a
        // pointer to misread memory.
        EXPECT_EQ(ToObject<int>(state.Current(), -1), object);
        EXPECT_EQ(ToObject<double>(state.Current(), -1), nullptr);
    }
    // One owner is the local variable, the other the script's global. The pointer that ToObject
    // returned is gone by now.
    EXPECT_EQ(object.use_count(), 2);
    // Setting the global to nil is not enough: the object is released when Lua collects its
    // holder, so Drop forces a collection to make the count exact.
    state.Call(state.FindFunction("Drop"), {"", ""});
    EXPECT_EQ(object.use_count(), 1);
}

TEST_F(Scripts, AFailedCallIsLoggedWithItsNameAndTrace) {
    // The '=' makes Lua use the rest of the name as it stands, so that messages begin with
    // "test:1:" instead of quoting the source.
    state.DoString("function Inner() error('deep') end function Outer() Inner() end function Odd() error({}) end",
                   "=test");
    EXPECT_FALSE(state.Call(state.FindFunction("Outer"), {"do {0} ex={1}", "Outer"}, 1, 2));
    EXPECT_FALSE(state.Call(state.FindFunction("Odd"), {"do {0} ex={1}", "Odd"}));
    const auto lines = log.Take();
    ASSERT_EQ(lines.size(), 2u);
    EXPECT_THAT(lines[0], testing::AllOf(HasSubstr("do Outer ex=test:1: deep"), HasSubstr("in function 'Inner'")));
    // error({}) raises a table without any text, so the log line carries a description of the
    // error value in place of a message.
    EXPECT_THAT(lines[1], HasSubstr("do Odd ex=(error object"));
    EXPECT_EQ(lua_gettop(state.Current()), 0);
}

TEST_F(Scripts, FunctionsAreFoundByDottedNames) {
    // The global whose own name is 'A.x' must not be found, because a dot always separates steps.
    // The __index that raises an error shows that a missing member of A ends the search quietly.
    state.DoString(
        "A = {B = {f = print}, n = 1} _G['A.x'] = print setmetatable(A, {__index = function() error('no') end})", "t");
    const std::pair<const char*, bool> cases[] = {{"A.B.f", true}, {"print", true},     {"A", false},
                                                  {"A.n", false},  {"A.x", false},      {"A.y.z", false},
                                                  {"", false},     {"Nothing.f", false}};
    for (const auto& [name, found] : cases) EXPECT_EQ(bool(state.FindFunction(name)), found) << name;
    // Neither a hit nor a search that stops halfway may leave tables on the stack.
    EXPECT_EQ(lua_gettop(state.Current()), 0);
}

TEST_F(Scripts, FunctionsOfAClosedStateAreAbsent) {
    ScriptFunction old;
    {
        LuaState before([](const std::string&) { return std::string(); });
        old = before.FindFunction("print");
        EXPECT_TRUE(old);
        EXPECT_FALSE(state.Call(old, {"", ""})) << "it belongs to another state";
    }
    // The handle outlives its state and has to notice that, or a call would reach into a closed
    // Lua state.
    EXPECT_FALSE(old);
    EXPECT_FALSE(state.Call(old, {"", ""}));
    // A call refused because of a foreign or closed state returns false without a log line, unlike
    // a script that fails.
    EXPECT_THAT(log.Take(), IsEmpty());
}

TEST_F(Scripts, ScriptsLoadScriptsThroughTheLoader) {
    // The script "a.b" returns its own argument, which shows that require hands a script its name.
    // "bad" does not compile, and "fails" compiles but raises an error when run.
    files = {{"a.b", "return {name = ...}"}, {"bad", "x ="}, {"two", "return 1, 2"}, {"fails", "error('inside')"}};
    // A script that does not compile is reported by a result: loadfile gives two values, the
    // second being the message, and dofile gives the message itself. A name the loader does not
    // know raises an error instead, hence the pcall around it.
    const std::pair<const char*, const char*> cases[] = {
        {"require('a.b').name", "a.b"},
        {"select('#', dofile('two'))", "2"},
        {"dofile('bad')", "near '<eof>'"},
        {"select('#', loadfile('bad'))", "2"},
        {"select(2, loadfile('bad'))", "near '<eof>'"},
        {"select(2, loadfile('two')())", "2"},
        {"select(2, pcall(require, 'bad'))", "near '<eof>'"},
        {"select(2, pcall(require, 'none'))", "no script none"},
        {"select(2, pcall(loadfile, 'none'))", "no script none"},
        {"select(2, pcall(dofile, 'fails'))", "inside"},
        {"select(2, pcall(dofile))", "name of a script"},
    };
    for (const auto& [expression, result] : cases) {
        state.DoString(std::string("result = ") + expression, "test");
        EXPECT_THAT(Global("result"), HasSubstr(result)) << expression;
    }
    // Called from C++, both a script that does not compile and one that fails while running end in
    // an exception.
    EXPECT_THROW(state.DoFile("bad"), ScriptError);
    EXPECT_THROW(state.DoFile("fails"), ScriptError);
    EXPECT_EQ(lua_gettop(state.Current()), 0);
}

TEST_F(Scripts, CallsWithoutEndAreAnError) {
    // Three ways to recurse through native code: a gsub callback, a wrapped coroutine and a
    // resumed one. Each has to end in a Lua error that pcall catches, before the native stack runs
    // out.
    const char* const functions[] = {
        "function f() string.gsub('a', 'a', f) end",
        "function f() return coroutine.wrap(f)() end",
        "function f() local good, error = coroutine.resume(coroutine.create(f)) assert(good, error) end",
    };
    for (const char* function : functions) {
        state.DoString(std::string(function) + " good, text = pcall(f) result = tostring(good) .. tostring(text)", "t");
        EXPECT_THAT(Global("result"), testing::AllOf(HasSubstr("false"), HasSubstr("stack overflow"))) << function;
    }
}

TEST_F(Scripts, CoroutinesHandValuesBackAndForth) {
    // The raw string starts with a line break, so the line that raises 'broken' is the fourth, as
    // the expected "t:4:" says. The extra parentheses around select cut its results down to one.
    state.DoString(R"(
        local function Work(a, b)
            local c = coroutine.yield(a + b, 'first')
            if c == 'fail' then error('broken') end
            return c
        end
        local texts = {}
        local function Note(...) for i = 1, select('#', ...) do texts[#texts + 1] = tostring((select(i, ...))) end end
        local one = coroutine.create(Work)
        Note(coroutine.resume(one, 1, 2)) Note(coroutine.status(one)) Note(coroutine.resume(one, 'last'))
        Note(coroutine.resume(one))
        local two = coroutine.wrap(Work)
        Note(two(3, 4)) Note(pcall(two, 'fail'))
        result = table.concat(texts, ' '))",
                   "=t");
    // The first resume yields 1 + 2 and 'first', the second returns 'last', and the third finds
    // the coroutine finished. The wrapped one gives 3 + 4 without a leading true, and its error
    // passes through to pcall.
    EXPECT_EQ(Global("result"),
              "true 3 first suspended true last false cannot resume dead coroutine 7 first false t:4: broken");
}

TEST_F(Scripts, ListsKeepTheirIndexOrder) {
    lua_State* lua = state.Current();
    // Filling the list out of order may put its entries where Lua's own traversal does not follow
    // the index. ToList must still give 1 to 10 in order and leave out the key 'x'.
    state.DoString("list = {} for _, i in ipairs({4, 6, 3, 10, 2, 5, 1, 8, 7, 9}) do list[i] = i end list.x = 'no'",
                   "test");
    lua_getglobal(lua, "list");
    EXPECT_THAT(ToList<int>(lua, -1), ElementsAre(1, 2, 3, 4, 5, 6, 7, 8, 9, 10));
    state.DoString("list = {'18446744073709551615', -1, 2.9} mixed = {'a', 5, 'b', true}", "test");
    lua_getglobal(lua, "list");
    // Text is read as a full 64-bit number, -1 wraps around to the largest value, and 2.9 loses
    // its fraction.
    EXPECT_THAT(ToList<std::uint64_t>(lua, -1), ElementsAre(~0ull, ~0ull, 2));
    lua_getglobal(lua, "mixed");
    // A list of texts passes over the number and the boolean, while the same table read as numbers
    // is refused as a whole.
    EXPECT_THAT(ToList<std::string>(lua, -1), ElementsAre("a", "b"));
    EXPECT_THROW(ToList<std::uint64_t>(lua, -1), ScriptError);
}

}  // namespace
