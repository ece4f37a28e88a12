/*
 * Compares receiving frames through ClientBase with reading the same bytes from a plain socket.
 * Sender and receiver share one thread, so each send is given a callback that reads on the other
 * end meanwhile.
 */
#include "benchmarks/Road.h"
#include "client/net/ClientBase.h"
#include "client/net/FrameCutter.h"
#include "engine/run/Loop.h"
#include "tests/client/net/Peer.h"

using namespace client;

namespace {

/// The plain end of a connection, with buffers as small as the client's.
class RawEnd {
public:
    explicit RawEnd(int port) : mHandle(::socket(AF_INET, SOCK_STREAM, 0)) {
        // The sizes are set before connecting, because TCP settles its window scaling then.
        const int buffer = 8192;
        ::setsockopt(mHandle, SOL_SOCKET, SO_RCVBUF, &buffer, sizeof buffer);
        ::setsockopt(mHandle, SOL_SOCKET, SO_SNDBUF, &buffer, sizeof buffer);
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_port = htons(static_cast<std::uint16_t>(port));
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        ::connect(mHandle, reinterpret_cast<sockaddr*>(&address), sizeof address);
    }
    ~RawEnd() { ::close(mHandle); }

    std::size_t Receive() {
        std::size_t received = 0;
        char piece[8192];
        // Without waiting, recv gives -1 when nothing is there and 0 after the peer closed; both
        // end the loop.
        for (ssize_t count; (count = ::recv(mHandle, piece, sizeof piece, MSG_DONTWAIT)) > 0;)
            received += static_cast<std::size_t>(count);
        return received;
    }

private:
    int mHandle;
};

const Roads frames("net-frames", [] {
    engine::Loop loop;
    Peer server;
    ClientBase client;
    int seen = 0;
    client.onRecvMessage = [&](const MessageFrame&) { ++seen; };
    client.connect("127.0.0.1", server.Port());
    while (!client.isConnected() || !server.Accept()) client.update();

    Peer rawServer;
    RawEnd raw(rawServer.Port());
    while (!rawServer.Accept()) {
    }

    constexpr int amount = 20'000;
    std::string bytes;
    // Numbers the packets from 1 and joins all frames in one string, with 2,000,000 bytes of
    // payload alone.
    for (std::uint32_t i = 1; i <= amount; ++i)
        WriteFrame(bytes, {.Type = 2, .FuncId = 1003, .PacketId = i, .Data = std::string(100, 'x')}, true);

    Compare(
        "20,000 frames received through a socket", "the same bytes received raw",
        [&] {
            // The counter starts again each round; otherwise the wait below would end at once.
            seen = 0;
            // The payload is far larger than the buffers, so the client has to read while the
            // server sends.
            server.Send(bytes, [&] { client.update(); });
            while (seen < amount) client.update();
        },
        [&] {
            std::size_t received = 0;
            rawServer.Send(bytes, [&] { received += raw.Receive(); });
            while (received < bytes.size()) received += raw.Receive();
        });
});

}  // namespace
