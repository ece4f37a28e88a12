/*
 * Drives one connection through name lookup, connecting and exchange, one step per update. While
 * connected, an update reads and delivers frames, then sends what is queued, then looks after the
 * heartbeat. The state of a connection lives in a shared record to which update holds a reference,
 * so the record outlives an action that closes or replaces the connection. Steps that go on after
 * calling out compare the record with mConnection first. A failure closes the connection before
 * its action is called.
 */
#include "client/net/ClientBase.h"

#include <algorithm>
#include <cerrno>
#include <cmath>

#include "client/core/Logger.h"
#include "client/net/Cipher.h"
#include "client/net/FrameCutter.h"
#include "client/net/Socket.h"
#include "engine/base/DateTime.h"
#include "engine/base/Log.h"
#include "engine/run/Clock.h"

namespace client {
namespace {

/// Bytes that the system buffers in each direction.
constexpr int SocketBuffer = 8192;
/// Limits the reading in one frame, so that a flood does not stop the game.
constexpr std::size_t MostReceivedAtOnce = 0x100000;
// Once this many bytes wait, sendMessage ends the connection.
constexpr std::size_t MaxSendLength = 0x100000;
// In seconds, counted from the last answer and not from the last heartbeat sent.
constexpr double PingPause = 5;
constexpr double PingTimeout = 10;
/// Servers answer a heartbeat with its own type or with this one.
constexpr std::uint8_t PingReply = 14;
constexpr std::size_t NotableFrame = 512;

double Now() {
    return engine::Time().Real();
}

/// The action may replace itself while it runs.
void Call(ClientBase::Action action) {
    if (action) action();
}

bool IsReset(int error) {
    return error == ECONNRESET || error == ECONNABORTED;
}

void LogFailure(int error, const char* reset, const char* other) {
    engine::LogError(IsReset(error) ? reset : other + Socket::ErrorName(error));
}

}  // namespace

struct ClientBase::Connection {
    std::shared_ptr<HostLookup> host;
    Socket socket;
    FrameCutter received;
    ByteQueue waiting;
    /// When the heartbeat left; while it waits, when the last bytes before it did.
    double pingSent = 0;
    // Not looked at before the first answer, because OnConnected sends a heartbeat at once and
    // KeepAlive then waits for its reply.
    double pingAnswered = 0;
    bool isPingAwaited = false;
    /// Bytes up to the end of the heartbeat that are still to leave.
    std::size_t beforePing = 0;
    /// There may be more to read at once, also the answer to the heartbeat.
    bool hasMore = false;
};

ClientBase::ClientBase() = default;
ClientBase::~ClientBase() = default;

void ClientBase::connect(const std::string& host, int port) {
    engine::LogInfo("[ClientBase] connect host:" + host + ",port:" + std::to_string(port));
    // This calls no action, so nobody is told that the former connection ended.
    close();
    mConnection = std::make_shared<Connection>();
    mConnection->host = HostLookup::Begin(host, port);
    mState = SocketState::DnsResolving;
}

void ClientBase::update() {
    // The copy keeps the record alive when an action drops mConnection during the step. It may be
    // null in the None state, which does not use it.
    const ConnectionRef connection = mConnection;
    switch (mState) {
        case SocketState::None:
            return;
        case SocketState::DnsResolving:
            return StartConnecting(*connection);
        case SocketState::Connecting:
            return FinishConnecting(*connection);
        case SocketState::Connected:
            return Exchange(connection);
    }
}

void ClientBase::StartConnecting(Connection& connection) {
    const HostLookup::State state = connection.host->state;
    if (state == HostLookup::State::Running) return;
    if (state == HostLookup::State::Failed) {
        engine::LogInfo("[ClientBase] DNS Reslove failed");
        return OnConnectFault();
    }
    engine::LogInfo("[ClientBase] DNS Resloved");
    mState = SocketState::Connecting;
    // Any other outcome is picked up by FinishConnecting in the next update.
    if (connection.socket.Connect(*connection.host, SocketBuffer) == Socket::Progress::Failed) OnConnectFault();
}

void ClientBase::FinishConnecting(Connection& connection) {
    const Socket::Progress progress = connection.socket.FinishConnecting();
    if (progress == Socket::Progress::Done)
        OnConnected(mConnection);
    else if (progress == Socket::Progress::Failed)
        OnConnectFault();
}

// The pointer is taken by value: through a reference to mConnection, the comparison after the
// action would hold even for a new connection.
void ClientBase::OnConnected(ConnectionRef connection) {
    engine::LogInfo("[ClientBase] onConnected");
    mState = SocketState::Connected;
    // A key from the former connection must go before the action can queue a frame, which would
    // otherwise be enciphered with it.
    CBCKeyChain::Clear();
    Call(onConnectedAction);
    if (mConnection == connection) SendPing(*connection);
}

void ClientBase::OnConnectFault() {
    engine::LogInfo("[ClientBase] onConnectFault 服务器链接失败");
    // The state is None before the action runs, so a new connection begun by the action is not
    // undone afterwards.
    close();
    Call(onConnectFaultAction);
}

void ClientBase::Exchange(const ConnectionRef& connection) {
    try {
        Receive(connection);
        if (mConnection == connection) Send(*connection);
        // Unread bytes may hold the answer to the heartbeat, so no time-out is judged before the
        // socket has been read empty.
        if (mConnection == connection && !connection->hasMore) KeepAlive(*connection);
    } catch (const std::exception& error) {
        engine::LogError(std::string("[disconnect]Socket状态异常, 异常原因: ") + error.what());
        // An exception from the action that reported the end lands here too; the comparison keeps
        // that end from being told twice.
        if (mConnection == connection) disconnectPassive();
    }
}

void ClientBase::Receive(const ConnectionRef& connection) {
    Socket::Transfer transfer;
    std::size_t received = 0;
    do {
        transfer = connection->socket.Receive(connection->received.End());
        received += transfer.count;
    } while (transfer.count && received < MostReceivedAtOnce);
    // The loop stops at an empty read or at the limit, and only the limit leaves a count.
    connection->hasMore = transfer.count > 0;

    // What arrived before an error or a close is still delivered, and only then is the end
    // handled.
    if (received) DeliverFrames(connection);
    if (mConnection != connection || (!transfer.error && !transfer.peerHasClosed)) return;
    if (transfer.peerHasClosed)
        engine::LogInfo("[disconnect]远程主机断开链接");
    else
        LogFailure(transfer.error, "[disconnect]数据接收失败，失败原因: ConnectionReset或者ConnectionAborted",
                   "网络接收错误: ");
    disconnectPassive();
}

void ClientBase::DeliverFrames(const ConnectionRef& connection) {
    while (const auto body = connection->received.Next()) {
        const std::size_t size = body->length + sizeof(std::uint32_t);
        const auto frame = ReadFrame(*body);
        // A damaged wrapped body costs only itself, since its prefix already told where the next
        // one begins.
        if (!frame) continue;
        Deliver(*connection, *frame);
        // The remaining bytes came from a connection that the receiver has dropped, so they are
        // not delivered.
        if (mConnection != connection) return;
        if (size > NotableFrame)
            engine::LogWarning("onProtocol FuncID: " + std::to_string(frame->FuncId) +
                               " Length: " + std::to_string(size));
    }
}

void ClientBase::Deliver(Connection& connection, const MessageFrame& frame) {
    // A copy, since the receiver may replace onRecvMessage while it runs.
    const auto receive = onRecvMessage;
    if (!receive) return;
    // A message that fails does not cost the connection.
    try {
        if (connection.isPingAwaited && (frame.Type == ServiceBase::Ping || frame.Type == PingReply)) {
            // Whole milliseconds, rounded down: 0.0427 seconds give 42.
            const int delay = static_cast<int>(std::floor((Now() - connection.pingSent) * 1000));
            connection.pingAnswered = Now();
            connection.isPingAwaited = false;
            if (isPrintPing) {
                engine::LogInfo("[ClientBase] Ping Delay: " + std::to_string(delay) + " 毫秒");
                OnPingPacketBack(delay);
            }
        }
        // OnPingPacketBack may have closed the connection. Otherwise the answer to a heartbeat is
        // passed on like other frames.
        if (mConnection.get() == &connection) receive(frame);
    } catch (...) {
        Logger::Error("message of function {0}: {1}", frame.FuncId, engine::CaughtText());
    }
}

void ClientBase::Send(Connection& connection) {
    if (connection.waiting.IsEmpty()) return;
    const Socket::Transfer transfer = connection.socket.Send(connection.waiting.Waiting());
    connection.waiting.Drop(transfer.count);
    // Each partial send restarts the clock until the heartbeat itself has left. With 320 bytes up
    // to its end, sends of 200 and 150 leave 120 and then 0, and later sends no longer count. A
    // send that moves nothing does not extend the wait.
    if (connection.beforePing && transfer.count) {
        connection.pingSent = Now();
        connection.beforePing -= std::min(connection.beforePing, transfer.count);
    }
    if (!transfer.error) return;
    LogFailure(transfer.error, "[disconnect]数据发送失败，失败原因: ConnectionReset或者ConnectionAborted",
               "网络发送错误: ");
    disconnectPassive();
}

void ClientBase::KeepAlive(Connection& connection) {
    if (connection.isPingAwaited && Now() - connection.pingSent >= PingTimeout)
        disconnectActive();
    else if (!connection.isPingAwaited && Now() - connection.pingAnswered > PingPause)
        SendPing(connection);
}

// Needs the current connection, because sendMessage queues on mConnection.
void ClientBase::SendPing(Connection& connection) {
    connection.isPingAwaited = true;
    connection.pingSent = Now();
    MessageFrame ping;
    ping.Type = ServiceBase::Ping;
    ping.ClientId = static_cast<std::uint64_t>(engine::DateTime::Now().ToBinary());
    sendMessage(ping);
    // The heartbeat was queued last, so the size of the queue marks its end. Should sendMessage
    // have ended the connection, the caller's reference still keeps this record valid.
    connection.beforePing = connection.waiting.Size();
}

void ClientBase::sendMessage(const MessageFrame& frame) {
    if (!isConnected()) return;
    ByteQueue& waiting = mConnection->waiting;
    WriteFrame(waiting.End(), frame, mCompress);
    if (waiting.Size() < MaxSendLength) return;
    engine::LogError("[disconnect]发送缓冲溢出，一般发生在Socket底层发送缓冲没有真正发送导致程序的发送缓冲得不到释放");
    disconnectActive();
}

std::size_t ClientBase::WaitingBytes() const {
    return mConnection ? mConnection->waiting.Size() : 0;
}

void ClientBase::close() {
    if (mConnection) engine::LogInfo("--------------close");
    mConnection.reset();
    mState = SocketState::None;
}

void ClientBase::disconnectActive() {
    engine::LogInfo("[ClientBase] onDisconnected 主动触发");
    // This must come before close, which lets go of the record with the socket.
    if (isConnected()) mConnection->socket.Shutdown();
    close();
    Call(onDisconnectedAction);
}

void ClientBase::disconnectPassive() {
    engine::LogInfo("[ClientBase] onDisconnected 被动触发");
    close();
    Call(onDisconnectedAction);
}

}  // namespace client
