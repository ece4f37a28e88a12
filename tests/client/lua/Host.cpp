/*
 * Runs Lua states behind LuaManager and checks both directions of the bridge: scripts are found
 * and loaded, native code calls Lua by number, by name or through a proxy, and Lua calls native
 * tables. Functions called by number are looked up once by LuaCall::Init, so a script has to
 * define them between InitLua and Init. The last tests cover calls that nest without end and a
 * script that destroys the state it runs in.
 */
#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>

#include "client/core/GameSetting.h"
#include "client/core/Logger.h"
#include "client/lua/HostTable.h"
#include "client/lua/LuaBinder.h"
#include "client/lua/LuaCall.h"
#include "client/lua/ProxyLuaCall.h"
#include "engine/base/DateTime.h"
#include "engine/base/Files.h"
#include "engine/run/Loop.h"
#include "tests/client/core/LogCapture.h"
#include "tests/client/resources/TestBundles.h"

using namespace client;
using testing::Contains;
using testing::ElementsAre;
using testing::Eq;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class Host : public testing::Test {
protected:
    void SetUp() override {
        manager = engine::NewNode("Manager")->Add<LuaManager>();
        engine::SetLogToConsole(false);
    }
    void TearDown() override { engine::SetLogToConsole(true); }

    // The script runs before LuaCall::Init because Init looks up the numbered functions by name at
    // that moment. It logs each one that is missing, so the log is emptied afterwards and a test
    // sees only its own lines.
    void Start(const std::string& script) {
        manager->InitLua();
        manager->Lua()->DoString(script, "test");
        LuaCall::Init();
        log.Take();
    }
    // Booleans are spelled out here, and a value for which ToText has no text reads as nil. The
    // guard takes the pushed global off the stack again after the result has been built.
    std::string Global(const char* name) {
        lua_State* lua = manager->Lua()->Current();
        const StackGuard guard(lua);
        lua_getglobal(lua, name);
        return lua_isboolean(lua, -1) ? (lua_toboolean(lua, -1) ? "true" : "false") : ToText(lua, -1).value_or("nil");
    }

    // Declared first, the loop exists before the nodes below are made and is destroyed after them.
    engine::Loop loop;
    engine::Ref<LuaManager> manager;
    engine::Ref<TestBundles> bundles = engine::NewNode("Bundles")->Add<TestBundles>();
    LogCapture log;
};

TEST_F(Host, ScriptsComeFromBundlesByTheirNames) {
    bundles->AddText("Lua/Global/Main.lua.bytes", "main = (main or 0) + 1");
    bundles->AddText("Lua/empty.lua.bytes", "");
    manager->InitLua();
    // A backslash or a missing extension makes no difference: both calls ask for the same bundle
    // file, and the script runs each time, which brings main to 2.
    manager->Lua()->DoFile("Global\\Main.lua");
    manager->Lua()->DoFile("Global/Main");
    EXPECT_EQ(Global("main"), "2");
    // The ending .lua is added only to a name that does not contain it yet. So a.b becomes
    // a.b.lua.bytes, while x.lua.bak becomes x.lua.bak.bytes.
    for (const char* name : {"a.b", "x.lua.bak", "empty"}) TarvoLua::instance().IncludeLua(name, false);
    EXPECT_THAT(bundles->asked, ElementsAre("Lua/Global/Main.lua.bytes", "Lua/Global/Main.lua.bytes",
                                            "Lua/a.b.lua.bytes", "Lua/x.lua.bak.bytes", "Lua/empty.lua.bytes"));
    const auto lines = log.Take();
    ASSERT_EQ(lines.size(), 3u);
    EXPECT_THAT(lines[0], HasSubstr("IncludeLua Faild =a.b\n ex=Lua File:a.b.luanot found"));
    EXPECT_THAT(lines[2], HasSubstr("cannot open empty.lua: No such file or directory"));
}

TEST_F(Host, ScriptsComeFromTheWorkingFolderWithoutBundles) {
    const engine::Folders before = engine::AppFolders();
    engine::Folders folders = before;
    // The process id keeps test runs that share the temporary folder apart.
    folders.working = std::filesystem::path(testing::TempDir()) / ("lua-content-" + std::to_string(getpid()));
    engine::SetAppFolders(folders);
    engine::WriteFile(folders.working / "Assets/Lua/Global/Main.lua", "from = 'slash'");
    engine::NewNode("settings")->Add<GameSetting>()->assetBundleMode = false;

    manager->InitLua();
    manager->Lua()->DoFile("Global\\Main.lua");
    EXPECT_EQ(Global("from"), "slash");
    // On this platform a backslash is an ordinary character in a file name, so this is a second
    // file beside the folder Global. The name as written wins if such a file exists; only
    // otherwise is the backslash taken for a slash, as in the first call.
    engine::WriteFile(folders.working / "Assets/Lua/Global\\Main.lua", "from = 'backslash'");
    manager->Lua()->DoFile("Global\\Main");
    EXPECT_EQ(Global("from"), "backslash");
    try {
        manager->Lua()->DoFile("none");
        // Reports the missing exception without leaving the test, so that the folders below are
        // still put back and removed.
        ADD_FAILURE();
    } catch (const ScriptError& error) {
        EXPECT_THAT(error.what(), HasSubstr("Assets/Lua/none.lua: No such file or directory"));
    }

    engine::SetAppFolders(before);
    std::filesystem::remove_all(folders.working);
}

TEST_F(Host, SeveralRoomsGiveRowsToOneTable) {
    static const HostTable one = {"soundfunction", OnError::Raise, {{"One", [] { return 1; }}}};
    static const HostTable two = {"soundfunction", OnError::Raise, {{"Two", [] { return 2; }}}};
    static const HostTable other = {"SoundFunction", OnError::Raise, {}};
    // Tables of one name are merged, and giving the same table twice is allowed. A name that
    // differs only in case is refused.
    for (const HostTable* rows : {&one, &two, &one}) LuaBinder::Provide(*rows);
    EXPECT_THROW(LuaBinder::Provide(other), std::invalid_argument);
    manager->InitLua();
    manager->Lua()->DoString("sum = soundfunction.One() + soundfunction.Two()", "test");
    EXPECT_EQ(Global("sum"), "3");
    // A match in lpeg returns the position after the matched text, which is 2 for one character.
    manager->Lua()->DoString("assert(require('lpeg').P('a'):match('a') == 2 and lpeg)", "test");
}

TEST_F(Host, EveryFrameIsToldToTheScriptsOnceTheyAreReady) {
    // This step comes before there is a state, but its time still counts: 0.125 + 0.125 + 0.25
    // gives the 0.5 that the script gets as its first argument.
    loop.Step(0.125f);
    manager->InitLua();
    manager->Lua()->DoString("function GameUpdata(...) calls = (calls or 0) + 1 arguments = {...} end", "test");
    loop.Step(0.125f);
    EXPECT_EQ(Global("calls"), "nil");
    LuaCall::Init();
    // A fixed clock makes the sixth argument predictable. The offset of 19800 seconds must not
    // show up in it, since the script compares it with the plain value.
    engine::SetDateSource({[] { return engine::DateTime(638355968000000000); }, [](auto) { return 19800; }});
    loop.Step(0.25f);
    engine::SetDateSource(engine::MachineDates());
    EXPECT_EQ(Global("calls"), "1");
    // The fourth argument is overwritten because it is not checked here, and the sixth is compared
    // as a number and then removed, so that the joined text covers the first five.
    manager->Lua()->DoString(
        "now = arguments[6] arguments[4] = 0 arguments[6] = nil "
        "text = table.concat(arguments, ' ') same = now == 638355968000000000",
        "test");
    EXPECT_EQ(Global("text"), "0.5 0 0 0 0");
    EXPECT_EQ(Global("same"), "true");
}

TEST_F(Host, NumberedFunctionsAreFoundOnce) {
    EXPECT_FALSE(LuaCall::Do(LuaFunc::GameStart));
    EXPECT_THAT(log.Take(), ElementsAre("error [Error] ------n-------:1"));
    manager->InitLua();
    manager->Lua()->DoString(
        "function ObjLoadOver(id) seen = tostring(id) if fail then error('no') end return 1, 2 end", "t");
    LuaCall::Init();
    const auto misses = log.Take();
    // LuaFunc_Size is 94, as the last message of this test shows, and the script defines one
    // function, so 93 are missing. A number without a name is reported by its digits, like 79.
    EXPECT_EQ(misses.size(), 93u);
    EXPECT_THAT(misses, Contains("error OnGiveName not found in lua"));
    EXPECT_THAT(misses, Contains("error 79 not found in lua"));

    // Init keeps the function itself, so removing the global does not affect later calls.
    manager->Lua()->DoString("ObjLoadOver = nil", "test");
    // An id above the signed range that a double would round: 2^63 + 1 has to arrive with its last
    // digit intact.
    const std::uint64_t id = (1ull << 63) + 1;
    EXPECT_TRUE(LuaCall::Do(LuaFunc::ObjLoadOver, id));
    EXPECT_EQ(Global("seen"), "9223372036854775809");
    // A function that Init did not find fails without another line in the log, since Init has
    // reported it already.
    EXPECT_FALSE(LuaCall::Do(LuaFunc::OnGiveName));
    EXPECT_THAT(log.Take(), IsEmpty());

    manager->Lua()->DoString("fail = true", "test");
    EXPECT_FALSE(LuaCall::Do(LuaFunc::ObjLoadOver, id));
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr(" ProtectedLuaCall FuncName=ObjLoadOver ex=")));
    EXPECT_FALSE(LuaCall::Do(LuaFunc::LuaFunc_Size));
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("------n-------:94")));
    // Neither the two results of ObjLoadOver nor the failed calls may leave anything on the stack.
    EXPECT_EQ(lua_gettop(manager->Lua()->Current()), 0);
}

TEST_F(Host, WrongArgumentsOfANumberedFunctionAreReported) {
    Start("function DragCellEnd() end function AnimationOver() end");
    const std::uint64_t id = 5;
    EXPECT_TRUE(LuaCall::Do(LuaFunc::DragCellEnd, 1.0f, 2.0f, 3.0f, id));
    // Whole numbers are accepted where the first call passes floats.
    EXPECT_TRUE(LuaCall::Do(LuaFunc::DragCellEnd, -1, -1, -1, id));
    EXPECT_THAT(log.Take(), IsEmpty());
    // A wrong kind of argument is only reported; the call still goes ahead and succeeds. In the
    // message l stands for the id, b for the flag and i for the integer expected.
    EXPECT_TRUE(LuaCall::Do(LuaFunc::AnimationOver, id, true));
    EXPECT_THAT(log.Take(), ElementsAre("error [Error] AnimationOver is called with (lb), the scripts expect (li)"));
}

TEST_F(Host, FunctionsAreCalledByName) {
    Start("UI_Main = {ScrollMsgOver = function(text) got = text end, Count = 5}");
    TarvoLua& lua = TarvoLua::instance();
    EXPECT_TRUE(lua.CallLua("UI_Main.ScrollMsgOver", "a"));
    EXPECT_EQ(Global("got"), "a");
    // A failed lookup is not remembered: once the script defines Later, the same name is found and
    // its error is the one reported.
    EXPECT_FALSE(lua.CallLua("Later", 1));
    EXPECT_FALSE(lua.CallLua("UI_Main.Count"));
    const auto lines = log.Take();
    ASSERT_EQ(lines.size(), 2u);
    EXPECT_THAT(lines[0], Eq("error [Error] Later Lua Func is invalid "));
    manager->Lua()->DoString("function Later() error('late') end", "test");
    EXPECT_FALSE(lua.CallLua("Later"));
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("LuaCall FuncName=Later ex=")));
}

// The first name that is found binds the proxy, and later names only appear in messages. Call("B",
// true) therefore runs A, which counts to 2 before it fails, and the last call makes 3 while B
// never runs. A name that is not found binds nothing and logs nothing.
TEST_F(Host, AProxyKeepsItsFirstFunction) {
    Start("function A(fail) a = (a or 0) + 1 if fail then error('x') end end function B() b = true end");
    ProxyLuaCall proxy;
    EXPECT_FALSE(proxy.Call("Missing"));
    EXPECT_THAT(log.Take(), IsEmpty());
    EXPECT_TRUE(proxy.Call("A"));
    EXPECT_FALSE(proxy.Call("B", true));
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr(" ProtectedLuaCall FuncName=B ex=")));
    EXPECT_TRUE(proxy.Call("A"));
    EXPECT_EQ(Global("a"), "3");
    EXPECT_EQ(Global("b"), "nil");
}

const HostTable echoTable = {"host",
                             OnError::Raise,
                             {{"Again", [] { LuaCall::Do(LuaFunc::GameStart); }},
                              {"Run", [](HostCall& call, std::string text) { call.Owner().DoString(text, "text"); }}}};

// Each GameStart calls itself through the host until the stack overflows. LuaCall::Do turns that
// into a logged failure, which Again ignores, so the outer calls carry on and the outermost one
// reaches its end. DoString throws instead, so the overflow in host.Run passes through every level
// up to pcall.
TEST_F(Host, CallsThatNeverEndFail) {
    Start("function GameStart() host.Again() ended = true end");
    Register(*manager->Lua(), echoTable);
    EXPECT_TRUE(LuaCall::Do(LuaFunc::GameStart));
    EXPECT_EQ(Global("ended"), "true");
    EXPECT_THAT(log.Take(), Contains(HasSubstr("overflow")));
    manager->Lua()->DoString("text = 'host.Run(text)' good = pcall(host.Run, text)", "test");
    EXPECT_EQ(Global("good"), "false");
}

// A script may ask for the restart that ends its own state.
const HostTable restartTable = {
    "host", OnError::Raise, {{"Restart", [] { engine::DestroyNow(LuaManager::Instance->GetNode()); }}}};

// The manager's node is destroyed while its script is still running, yet the call that led there
// reports success. Afterwards numbered calls, the proxy and lookups by name must all find nothing.
// The second run uses the same proxy, which has to bind to Kept of the new state instead of
// holding on to the old one.
TEST_F(Host, AScriptCanCauseTheEndOfItsState) {
    ProxyLuaCall proxy;
    for (int run = 1; run <= 2; ++run) {
        Start("function GameStart() host.Restart() after = 1 end function Kept(n) kept = n end");
        Register(*manager->Lua(), restartTable);
        EXPECT_TRUE(proxy.Call("Kept", run));
        EXPECT_EQ(Global("kept"), std::to_string(run));
        EXPECT_TRUE(LuaCall::Do(LuaFunc::GameStart));
        EXPECT_FALSE(LuaCall::IsInit);
        EXPECT_FALSE(proxy.Call("Kept", 0));
        EXPECT_FALSE(TarvoLua::instance().GetFunction("Kept"));
        loop.Step();
        manager = engine::NewNode("Manager")->Add<LuaManager>();
    }
}

}  // namespace
