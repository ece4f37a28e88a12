/*
 * Registers one table of native functions under the name host in a bare LuaState and calls it from
 * one-line scripts. The parameter and result types of each lambda decide how values cross the
 * border, and the options of its entry decide what happens on an error. Run turns a result or an
 * error into text, so a test can compare both in the same way, while LogCapture holds what was
 * logged on the side.
 */
#include "client/lua/HostTable.h"

#include <gmock/gmock.h>

#include <numeric>

#include "client/core/Logger.h"
#include "tests/client/core/LogCapture.h"

using namespace client;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

struct Clip {
    int length;
};

/// Counts the objects that a host function held when it failed.
struct Held {
    Held() { ++alive; }
    // Copies must count as well, because each of them is destroyed and takes one off again.
    Held(const Held&) { ++alive; }
    ~Held() { --alive; }
    static inline int alive = 0;
};

// Every part ends with a semicolon, so empty texts stay visible. Text goes in as it is and the
// rest through FormatArgument, which writes a flag as True or False: Join(2, true, "a") gives
// 2;True;a;.
std::string Join(const auto&... parts) {
    std::string text;
    const auto add = [&](const auto& part) {
        if constexpr (std::is_convertible_v<decltype(part), std::string>)
            text += std::string(part) + ";";
        else
            text += engine::FormatArgument(part).Text() + ";";
    };
    (add(parts), ...);
    return text;
}

const HostTable table = {
    "host",
    OnError::Raise,
    {
        // text = host.Lenient(int, unsigned, number, id, flag, text)
        {"Lenient",
         [](int a, unsigned b, double c, std::uint64_t d, bool e, std::string f) { return Join(a, b, c, d, e, f); }},
        // text = host.Strict(int, text)
        {"Strict", [](Strict<int> number, Strict<std::string> text) { return Join(number.value, text.value); }},
        // text or nil = host.Echo([text])
        {"Echo", [](std::optional<std::string> text) { return text; }},
        // sum = host.Sum(numbers)
        {"Sum", [](std::vector<int> numbers) { return std::accumulate(numbers.begin(), numbers.end(), 0); }},
        // text = host.Ids({ids})
        {"Ids",
         [](std::vector<std::uint64_t> ids) {
             std::string all;
             for (const std::uint64_t id : ids) all += Join(id);
             return all;
         }},
        // found, x, z = host.Position(id), or nothing
        {"Position",
         [](std::uint64_t id) {
             using Place = std::tuple<bool, float, float>;
             // An empty optional of a tuple returns no values at all, whereas the empty optional
             // text of Echo returns one nil. The cases with select('#') tell the two apart.
             return id ? std::optional(Place{true, 1.5f, 2.5f}) : std::nullopt;
         }},
        // clip = host.NewClip(length)
        {"NewClip", [](int length) { return std::make_shared<Clip>(Clip{length}); }},
        // length = host.LengthOf(clip)
        {"LengthOf", [](std::shared_ptr<Clip> clip) { return clip->length; }},
        // host.Move(x, z, [y, only with three arguments])
        {"Move", [](HostCall& call, int x, int z) { return Join(x, z, call.Count() == 3 ? call.Read<int>(3) : -1); }},
        // host.Same(value)
        {"Same", [](HostCall& call, int) { return call.LastArgument(); }},
        // id = host.IdOf(idOrText)
        {"IdOf", [](std::uint64_t id) { return Id{id}; }},
        // field = host.FieldOf(table): what is no table is an error of the interpreter itself
        {"FieldOf",
         [](HostCall& call) {
             // For a value that cannot be indexed the interpreter raises its own error here,
             // before the function returns. Otherwise Pushed{1} says that one result already lies
             // on the stack.
             lua_getfield(call.State(), 1, "field");
             return Pushed{1};
         }},
        // host.Fail()
        {"Fail",
         [] {
             // Two objects with destructors are alive at the throw. A hundred characters do not
             // fit the inline buffer of the usual string implementations, so the text owns heap
             // memory that has to be released as well.
             const Held held;
             const std::string text(100, 'x');
             throw std::runtime_error("broken " + text.substr(0, 1));
         }},
        {"Quiet", {.onError = OnError::Swallow}, [](Strict<int>) { return 1; }},
        {"Answering", {.onError = OnError::Swallow, .answer = 7}, [](Strict<int>) { return 1; }},
        {"Dated",
         {.count = 1, .onError = OnError::Swallow, .onWrongCount = OnError::Raise, .log = "Dated  Ex= {0}"},
         [](Strict<double> date) { return date.value; }},
        {"Explained",
         {.explain = [](const HostCall& call) { Logger::Error("key {0}", call.Read<std::string>(1)); }},
         [](std::string, Strict<int>) {}},
    }};

class HostTables : public testing::Test {
protected:
    // The table is registered before any test body runs, and since log is declared before state,
    // it captures lines for the whole life of the state.
    HostTables() : state([](const std::string&) { return std::string(); }) { Register(state, table); }

    /// The result of the script, or its error.
    std::string Run(const std::string& script) {
        lua_State* lua = state.Current();
        const StackGuard guard(lua);
        luaL_loadstring(lua, script.c_str());
        // One value is left in either case: the first result, nil if there is none, or the error
        // message.
        lua_pcall(lua, 0, 1, 0);
        lua_getglobal(lua, "tostring");
        // Moves tostring below that value, where lua_call expects the function. The result is then
        // a string, so ToText can be dereferenced.
        lua_insert(lua, -2);
        lua_call(lua, 1, 1);
        return *ToText(lua, -1);
    }

    LogCapture log;
    LuaState state;
};

TEST_F(HostTables, ArgumentsAreReadByTheirKind) {
    // Lenient parameters never fail: 2.9 becomes 2 and -2.9 becomes -2, -1 wraps to the largest
    // unsigned value, and a missing or unsuitable argument gives 0, False or no text. Strict ones
    // still cut -3.7 to -3 and ignore surplus arguments. Sum also takes values under named keys,
    // so {1, 'a', 2.9, x = 4} gives 1 + 2 + 4 = 7. Ids keeps numbers, numeric text and id objects,
    // and skips the flag and the clip.
    const std::pair<const char*, const char*> cases[] = {
        {"host.Lenient(2.9, -1, 0.5, 12, 0, 'a')", "2;4294967295;0.5;12;True;a;"},
        {"host.Lenient()", "0;0;0;0;False;;"},
        {"host.Lenient({}, 'x', nil, {}, nil, 5)", "0;0;0;0;False;5;"},
        {"host.Lenient(-2.9, 3, 1e300, -1, false, false)", "-2;3;1e+300;18446744073709551615;False;;"},
        {"host.Strict(-3.7, 'x', 'ignored')", "-3;x;"},
        {"host.Sum({1, 'a', 2.9, x = 4})", "7"},
        {"host.Ids({host.IdOf('18446744073709551615'), 5, '7', true, host.NewClip(1), host.IdOf(9)})",
         "18446744073709551615;5;7;9;"},
        {"select('#', host.Echo())", "1"},
        {"select('#', host.Position(0))", "0"},
        {"select(3, host.Position(1))", "2.5"},
        {"host.LengthOf(host.NewClip(42))", "42"},
        {"host.Move(1, 2)", "1;2;-1;"},
        {"host.Move(1, 2, 3)", "1;2;3;"},
        {"host.Same('me')", "me"},
        {"host.IdOf('18446744073709551615')", "18446744073709551615"},
        {"select('#', host.Same())", "0"},
    };
    for (const auto& [call, result] : cases) EXPECT_EQ(Run(std::string("return ") + call), result) << call;
    EXPECT_THAT(log.Take(), IsEmpty());
}

TEST_F(HostTables, ErrorsFollowTheRulesOfTheEntry) {
    // Each case names the call, a part of what the script ends up with and a part of each logged
    // line, in order. A raised error appears as the result, while a swallowed one gives nil, or
    // the answer of the entry such as 7. Dated swallows a wrong argument but raises on a wrong
    // count, and Explained logs its key before the error.
    struct Case {
        const char* call;
        const char* result;
        std::vector<std::string> logged;
    } cases[] = {
        {"host.Strict('5', 'x')",
         "bad argument #1 to 'Strict' (number expected, got string)",
         {"bad argument #1 to 'Strict' (number expected, got string)"}},
        {"host.Strict(5)",
         "bad argument #2 to 'Strict' (string expected, got no value)",
         {"bad argument #2 to 'Strict' (string expected, got no value)"}},
        {"host.Sum(5)", "(table expected, got number)", {"(table expected"}},
        {"host.LengthOf(io.stdout)", "(native object expected, got userdata)", {"(native object expected"}},
        {"host.Fail()", "broken x", {"broken x"}},
        {"host.FieldOf(5)", "attempt to index", {"attempt to index"}},
        {"host.Quiet()", "nil", {"bad argument #1 to 'Quiet'"}},
        {"host.Answering()", "7", {"bad argument #1 to 'Answering'"}},
        {"host.Dated('x')", "nil", {"Dated  Ex= bad argument #1"}},
        {"host.Dated()", "'Dated' takes 1 arguments, got 0", {"[Error] 'Dated' takes 1 arguments, got 0"}},
        {"host.Explained('a')", "bad argument #2", {"key a", "bad argument #2"}},
    };
    for (const Case& test : cases) {
        // Passing through a local variable turns a call without results into one nil.
        EXPECT_THAT(Run(std::string("local result = ") + test.call + " return result"), HasSubstr(test.result));
        const auto lines = log.Take();
        // The counts are compared first, which keeps the loop below within both lists.
        ASSERT_EQ(lines.size(), test.logged.size()) << test.call;
        for (std::size_t i = 0; i < lines.size(); ++i) EXPECT_THAT(lines[i], HasSubstr(test.logged[i]));
    }
    // A Lua error can leave a C++ function without running destructors, so the exception must have
    // been fully unwound before it is raised in the script.
    EXPECT_EQ(Held::alive, 0);
}

// The error is raised and caught inside a coroutine, which runs on a Lua stack of its own. It
// yields false and the message, of which Run keeps the first, and the main stack must be empty
// afterwards.
TEST_F(HostTables, ScriptsCatchWhatIsRaisedAlsoInCoroutines) {
    EXPECT_EQ(Run("local run = coroutine.wrap(function() coroutine.yield(pcall(host.Fail)) end) return run()"),
              "false");
    EXPECT_EQ(lua_gettop(state.Current()), 0);
}

}  // namespace
