#include "client/net/NetClient.h"

#include "client/core/Logger.h"
#include "client/net/NetManager.h"
#include "client/net/VoiceClips.h"

namespace client {
namespace {

constexpr std::uint32_t CheckVersionFunction = 8000;

}  // namespace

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
    client->onRecvMessage = [self = client.get()](const MessageFrame& frame) { self->revcMessageAction(frame); };
    client->connect(host, port);
}

void NetClient::revcMessageAction(const MessageFrame& frame) {
    const NetLinks& links = NetManager::Links;
    if (frame.FuncId == CheckVersionFunction || BringsVoiceClip(frame.FuncId))
        return mNetManager->ProcessReplyMessage(frame);
    if (frame.IsDamaged) return Logger::Error("message of function {0} is damaged", frame.FuncId);
    if (frame.Type == ServiceBase::Sync) {
        if (links.recvMessage) links.recvMessage(frame);
    } else if (frame.FuncId != 0 && links.newRecvMessage) {
        links.newRecvMessage(frame);
    }
}

void NetClient::OnPingPacketBack(int milliseconds) {
    if (NetManager::Links.onPingPacketBack) NetManager::Links.onPingPacketBack(milliseconds);
}

}  // namespace client
