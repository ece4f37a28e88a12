#include "client/net/ScriptFunctions.h"

#include "client/codec/ScriptMessages.h"
#include "client/core/Logger.h"
#include "client/lua/HostTable.h"
#include "client/net/Bytes.h"
#include "client/net/Connecting.h"
#include "client/net/NetManager.h"
#include "client/net/contracts/Contract.h"

namespace client {
namespace {

using Text = Strict<std::string>;
using Int = Strict<int>;

/// As far as the arguments could be read.
void LogFailedCall(const HostCall& call) {
    const bool hasService = lua_type(call.State(), 3) == LUA_TNUMBER;
    Logger::Error("NewNetCall Error! FuncId={0} type={1}", call.Read<unsigned>(2),
                  hasService ? call.Read<std::string>(4) : "");
}

}  // namespace

const HostTable NetFunctions = {
    "EngineFunction",
    OnError::Raise,
    {
        // EngineFunction.ConnectToGate(host, port)
        {"ConnectToGate", {.count = 2}, [](Text host, Int port) { ConnectToGate(host, port); }},
        // EngineFunction.ConnectToDirectory()
        {"ConnectToDirectory", [] { ConnectToDirectory(); }},
        // EngineFunction.ConnectToServerList()
        {"ConnectToServerList", [] { ConnectToServerList(); }},
        // EngineFunction.StopToGate()
        {"StopToGate",
         {.count = 0},
         [] {
             if (NetManager::Instance) NetManager::Instance->Stop();
         }},
        // EngineFunction.SendMessage(frame): one that came through RecvMessage
        {"SendMessage",
         {.count = 1},
         [](std::shared_ptr<MessageFrame> frame) {
             if (NetManager::Instance) NetManager::Instance->SendMessage(*frame);
         }},
        // EngineFunction.NewNetCall(packetId, functionId, serviceType, className, table): the service 2 is the game;
        // the answer has the same packetId
        {"NewNetCall",
         {.onError = OnError::Swallow, .explain = LogFailedCall},
         [](unsigned packetId, unsigned functionId, Int serviceType, std::string className, TableValue table) {
             NetManager::SendCall(packetId, functionId, serviceType, EncodeTable(className, table));
         }},
        // EngineFunction.SetLogSendServer(1): from now on errors are told to the server
        {"SetLogSendServer", Quiet, [](unsigned on) { Logger::IsSendErrorMsgToServer = on == 1; }},
        // EngineFunction.ProtoBufSerialize(className, table): calls ProtoBuftoTest(className, theSameTable)
        {"ProtoBufSerialize", Quiet,
         [](std::string className, TableValue table) {
             PushFunction2Lua("ProtoBuftoTest", className, EncodeTable(className, table));
         }},
        // EngineFunction.LuaToProtoBuff(mode, className, table): tries the encoding, with mode 1 as a list of numbers
        {"LuaToProtoBuff",
         {.count = 3},
         [](int mode, std::string className, TableValue table) {
             const std::string bytes = EncodeTable(className, table);
             if (mode == 1) Contract::Decode("Int32Array", bytes);
         }},
        // number = EngineFunction.GetInt(fourBytes)
        {"GetInt", {.count = 1}, [](Text bytes) { return BaseTypeByte::ReadInt(bytes.value, 0); }},
    },
    /*isLiteral=*/true};

}  // namespace client
