/*
 * Carries messages between Lua and protocol-buffers bytes through the shared TarvoProtocol. On the
 * way out, a table is read into an image with the help of its class record, and the image is
 * turned into bytes. On the way in, the decoded table is pushed as an argument of a global script
 * function.
 */
#include "client/codec/ScriptMessages.h"

#include "client/codec/TarvoProtocol.h"
#include "client/core/Logger.h"
#include "client/lua/LuaDLLEx.h"
#include "client/lua/LuaManager.h"
#include "client/lua/ScriptValues.h"
#include "engine/base/Log.h"

namespace client {
namespace {

LuaState& Scripts() {
    LuaState* state = LuaManager::State();
    if (!state) throw std::runtime_error("a message came before the scripts");
    return *state;
}

}  // namespace

std::string EncodeTable(const std::string& className, TableValue table) {
    const TarvoProtocol& protocol = TarvoProtocol::Instance();
    const ProtocolRecord* schema = protocol.GetProtoBufType(className);
    return protocol.TestLua3(className, LuaDLLEx::luaGetTable2(table.state, table.index, schema));
}

void NetCall2Lua(const std::string& funcName, int funcId, int msgType, int pId, int error, const std::string& className,
                 std::string_view payload) {
    // The script state is fetched inside the block too, so a message that arrives before the
    // scripts is logged like any other failure.
    try {
        Scripts().CallGlobal(funcName, [&](lua_State* state) {
            TarvoProtocol::Instance().DeserializeLua(payload, state, className);
            // The decoded table is the first argument, and these four numbers follow it in this
            // order.
            for (const int number : {funcId, msgType, pId, error}) lua_pushnumber(state, number);
        });
    } catch (...) {
        Logger::Error("{0}", engine::CaughtText());
    }
}

// Only script errors are caught, so a decoding error reaches the caller.
void PushFunction2Lua(const std::string& funcName, const std::string& className, std::string_view payload) {
    try {
        Scripts().CallGlobal(funcName, [&](lua_State* state) {
            PushValue(state, className);
            TarvoProtocol::Instance().DeserializeLua(payload, state, className);
        });
    } catch (const ScriptError&) {
        // The script is a test hook, and its errors are its own affair.
    }
}

}  // namespace client
