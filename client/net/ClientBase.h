#pragma once

#include <functional>
#include <memory>
#include <string>

#include "client/net/MessageFrame.h"

namespace client {

enum class SocketState { None = 0, DnsResolving = 1, Connecting = 2, Connected = 3 };

/// The connection to one server at a time. Everything happens in `update`, once a frame, on the main thread: it never
/// waits, and calls the actions. These may close the connection or begin another one.
class ClientBase {
public:
    using Action = std::function<void()>;

    ClientBase();
    virtual ~ClientBase();

    /// Drops what there was and begins to connect. The outcome, whatever it is, comes through the actions.
    void connect(const std::string& host, int port);
    void update();
    /// Queues a frame; it leaves with the next update. Dropped unless connected.
    void sendMessage(const MessageFrame& frame);
    /// Without calling an action.
    void close();
    /// Ends the connection from this side, and tells.
    void disconnectActive();
    /// Forgets a connection that has ended, and tells.
    void disconnectPassive();
    bool isConnected() const { return mState == SocketState::Connected; }
    SocketState GetState() const { return mState; }
    /// Queued, and not yet taken by the system.
    std::size_t WaitingBytes() const;

    /// Longer bodies are wrapped.
    bool mCompress = true;
    /// Logs how long the server takes for each heartbeat, and tells OnPingPacketBack.
    bool isPrintPing = true;
    Action onConnectedAction;
    Action onConnectFaultAction;
    Action onDisconnectedAction;
    std::function<void(const MessageFrame&)> onRecvMessage;

protected:
    virtual void OnPingPacketBack(int /*milliseconds*/) {}

private:
    /// The state of one connection. After calling out, compare it with the current one: it may have been replaced.
    struct Connection;
    using ConnectionRef = std::shared_ptr<Connection>;

    void StartConnecting(Connection& connection);
    void FinishConnecting(Connection& connection);
    void OnConnected(ConnectionRef connection);
    void OnConnectFault();
    void Exchange(const ConnectionRef& connection);
    void Receive(const ConnectionRef& connection);
    void DeliverFrames(const ConnectionRef& connection);
    void Deliver(Connection& connection, const MessageFrame& frame);
    void Send(Connection& connection);
    void KeepAlive(Connection& connection);
    void SendPing(Connection& connection);

    SocketState mState = SocketState::None;
    ConnectionRef mConnection;
};

}  // namespace client
