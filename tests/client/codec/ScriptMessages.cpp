/*
 * Sends encoded messages to Lua functions by two routes and checks how each handles failure.
 * NetCall2Lua logs a script error, a broken message or a missing function and lets the caller go
 * on. PushFunction2Lua throws on a broken message and drops a script error without a log line.
 */
#include "client/codec/ScriptMessages.h"

#include <gmock/gmock.h>

#include "client/codec/TarvoProtocol.h"
#include "client/lua/LuaManager.h"
#include "engine/run/Loop.h"
#include "tests/client/core/LogCapture.h"

using namespace client;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

TEST(ScriptMessages, ReachTheScripts) {
    engine::Loop loop;
    LogCapture log;
    const auto manager = engine::NewNode("Manager")->Add<LuaManager>();
    manager->InitLua();
    // Instance is shared by the whole process, so these rows outlast the test.
    TarvoProtocol::Instance().SetRows({{1, "Bag", {1}, {"text"}, {"string"}}}, {}, {});
    TarvoProtocol::Instance().Init();
    manager->Lua()->DoString(
        "function newRecvMessage(m, f, t, p, e) got = table.concat({m.text, f, t, p, e}, ' ') if f == 2 then "
        "error('no') end end"
        " function ProtoBuftoTest(name, m) got = name .. m.text error('dropped') end",
        "test");
    log.Take();
    lua_State* lua = manager->Lua()->Current();
    const auto got = [&] {
        const StackGuard guard(lua);
        lua_getglobal(lua, "got");
        return *ToText(lua, -1);
    };
    // Both announce field 1 with a length. The second promises five bytes and brings two.
    const std::string hello = "\x0A\x02hi", cut = "\x0A\x05hi";

    // The script stores its arguments before it raises the error for f = 2, so got is set even so.
    // The cut message after it never reaches the script and leaves got as it was.
    NetCall2Lua("newRecvMessage", 2, 1, 9, 0, "Bag", hello);
    NetCall2Lua("newRecvMessage", 3, 1, 9, 0, "Bag", cut);
    EXPECT_EQ(got(), "hi 2 1 9 0");
    NetCall2Lua("newRecvMessage", 4, 1, 9, 0, "Bag", hello);
    EXPECT_EQ(got(), "hi 4 1 9 0");
    NetCall2Lua("nobody", 1, 1, 1, 0, "Bag", "");
    const auto lines = log.Take();
    ASSERT_EQ(lines.size(), 3u);
    EXPECT_THAT(lines[0], HasSubstr("no"));
    EXPECT_THAT(lines[2], HasSubstr("attempt to call a nil value"));

    PushFunction2Lua("ProtoBuftoTest", "Bag", hello);
    EXPECT_EQ(got(), "Baghi");
    EXPECT_THROW(PushFunction2Lua("ProtoBuftoTest", "Bag", cut), std::runtime_error);
    EXPECT_THAT(log.Take(), IsEmpty());
    EXPECT_EQ(lua_gettop(lua), 0);
}

}  // namespace
