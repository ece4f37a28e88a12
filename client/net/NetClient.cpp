/*
 * Sorts received frames by function and type and passes them to NetManager, to the script receiver
 * as a whole frame, or to the script function that takes a decoded message. Connect works on the
 * one client held in NetManager and hooks revcMessageAction into it before it connects.
 * GiveToScripts is static because NetManager calls it too, after it has dealt with a voice clip.
 */
#include "client/net/NetClient.h"

#include "client/codec/ScriptMessages.h"
#include "client/codec/TarvoProtocol.h"
#include "client/core/Logger.h"
#include "client/lua/LuaCall.h"
#include "client/net/CheckVersion.h"
#include "client/net/NetManager.h"
#include "client/net/VoiceClips.h"

namespace client {

std::shared_ptr<NetClient> NetClient::Create(engine::Ref<NetManager> netManager) {
    auto client = std::make_shared<NetClient>();
    client->mNetManager = netManager;
    return client;
}

void NetClient::Connect(const std::string& host, int port, Action connected, Action disconnected, Action connectFault) {
    const std::shared_ptr<NetClient> client = NetManager::client;
    if (!client) throw std::logic_error("There is no network manager.");
    client->onConnectedAction = std::move(connected);
    client->onDisconnectedAction = std::move(disconnected);
    client->onConnectFaultAction = std::move(connectFault);
    // The raw pointer keeps the client from owning itself through its own callback.
    client->onRecvMessage = [self = client.get()](const MessageFrame& frame) { self->revcMessageAction(frame); };
    client->connect(host, port);
}

void NetClient::revcMessageAction(const MessageFrame& frame) {
    // This test comes before the one for damage: a damaged reply must still reach the waiting
    // request, which Answer then ends as an error instead of leaving it to time out.
    if (frame.FuncId == CheckVersionFunction || BringsVoiceClip(frame.FuncId))
        mNetManager->ProcessReplyMessage(frame);
    else if (frame.IsDamaged)
        Logger::Error("message of function {0} is damaged", frame.FuncId);
    else if (frame.Type == ServiceBase::Sync)
        LuaCall::Do(LuaFunc::RecvMessage, std::make_shared<MessageFrame>(frame));
    else
        GiveToScripts(frame);
}

void NetClient::GiveToScripts(const MessageFrame& frame) {
    if (frame.FuncId == 0) return;
    const TarvoProtocol& protocol = TarvoProtocol::Instance();
    const auto funcId = static_cast<int>(frame.FuncId);
    // Both lookups must succeed, or the frame is logged and dropped; function 0 is dropped without
    // a log.
    const ScCallRecord* call = protocol.GetScCall(funcId);
    if (!call) return Logger::Error("not find funcId ={0}", frame.FuncId);
    if (!protocol.GetProtoBufType(call->ClassName))
        return Logger::Error("not find GetProtoBufType ={0}", call->ClassName);
    NetCall2Lua("newRecvMessage", funcId, frame.Type, static_cast<int>(frame.PacketId), static_cast<int>(frame.Error),
                call->ClassName, frame.Data);
}

void NetClient::OnPingPacketBack(int milliseconds) {
    if (LuaCall::IsInit) LuaCall::Do(LuaFunc::OnPingPacketBack, milliseconds);
}

}  // namespace client
