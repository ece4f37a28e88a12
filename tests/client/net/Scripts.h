#pragma once

#include <lua.hpp>

#include "client/codec/TarvoProtocol.h"
#include "client/lua/LuaCall.h"
#include "client/lua/LuaDLLEx.h"
#include "client/lua/LuaManager.h"
#include "engine/base/Log.h"
#include "engine/object/Node.h"

/// Scripts that note what the network tells them. Needs a loop.
class Scripts {
public:
    explicit Scripts(const std::string& text) : mManager(engine::NewNode("scripts")->Add<client::LuaManager>()) {
        mManager->InitLua();
        mManager->Lua()->DoString("heard = {}\n" + text, "scripts");
        // Most entry points are missing here.
        engine::SetLogToConsole(false);
        client::LuaCall::Init();
        engine::SetLogToConsole(true);
    }

    /// The value of an expression as text.
    std::string Get(const std::string& expression) {
        lua_State* lua = mManager->Lua()->Current();
        mManager->Lua()->DoString("result = tostring(" + expression + ")", "test");
        lua_getglobal(lua, "result");
        const std::string text = lua_tostring(lua, -1);
        lua_pop(lua, 1);
        return text;
    }
    /// Notes since the last call.
    std::string Heard() {
        const std::string text = Get("table.concat(heard, ', ')");
        mManager->Lua()->DoString("heard = {}", "test");
        return text;
    }
    /// The bytes that the scripts would send for a table.
    std::string Encode(const std::string& className, const std::string& table) {
        const auto& protocol = client::TarvoProtocol::Instance();
        lua_State* lua = mManager->Lua()->Current();
        mManager->Lua()->DoString("message = " + table, "test");
        lua_getglobal(lua, "message");
        auto image = client::LuaDLLEx::luaGetTable2(lua, -1, protocol.GetProtoBufType(className));
        lua_pop(lua, 1);
        return protocol.TestLua3(className, std::move(image));
    }

private:
    engine::Ref<client::LuaManager> mManager;
};
