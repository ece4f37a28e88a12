#pragma once

#include <memory>

#include "client/net/ClientBase.h"
#include "engine/object/Ref.h"

namespace client {

class NetManager;

/// The client's connection. Gives each received frame to whom it concerns: a waiting request or the scripts.
class NetClient : public ClientBase {
public:
    static std::shared_ptr<NetClient> Create(engine::Ref<NetManager> netManager);

    /// Connects the network manager's client. The actions replace those of the connection before; one of them tells
    /// the outcome.
    static void Connect(const std::string& host, int port, Action connected, Action disconnected, Action connectFault);

    void revcMessageAction(const MessageFrame& frame);
    /// Calls the script function "newRecvMessage" with the payload as a table.
    static void GiveToScripts(const MessageFrame& frame);

protected:
    void OnPingPacketBack(int milliseconds) override;

private:
    engine::Ref<NetManager> mNetManager;
};

}  // namespace client
