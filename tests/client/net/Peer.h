/*
 * Plays a TCP server on the loopback address within the test's own thread. The constructor binds
 * and listens, the client connects to Port(), and Accept() takes that connection, on which the
 * other methods then act. Accept and Receive first poll without waiting, so a test can call them
 * in turn with the client's loop.
 */
#pragma once

#include <arpa/inet.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <functional>
#include <string>
#include <string_view>

/// The far end of a connection, of which the test writes and reads every byte.
class Peer {
public:
    Peer() {
        mListener = ::socket(AF_INET, SOCK_STREAM, 0);
        // The port stays 0, so the system picks a free one, which getsockname reads back.
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        ::bind(mListener, reinterpret_cast<sockaddr*>(&address), size);
        ::listen(mListener, 8);
        ::getsockname(mListener, reinterpret_cast<sockaddr*>(&address), &size);
        mPort = ntohs(address.sin_port);
    }
    ~Peer() {
        Close();
        ::close(mListener);
    }
    int Port() const { return mPort; }

    /// Takes the connection that waits, if one does.
    bool Accept() {
        if (!IsReadable(mListener)) return false;
        // One client at a time: a new connection closes the one before.
        Close();
        mClient = ::accept(mListener, nullptr, nullptr);
        return true;
    }
    /// Sends while `idle` keeps the other end reading.
    void Send(std::string_view bytes, const std::function<void()>& idle = {}) {
        while (!bytes.empty()) {
            // With `idle` a full buffer fails at once and `idle` can drain it; without it the call
            // blocks. MSG_NOSIGNAL makes a broken connection an error instead of SIGPIPE.
            const ssize_t sent = ::send(mClient, bytes.data(), bytes.size(), MSG_NOSIGNAL | (idle ? MSG_DONTWAIT : 0));
            if (sent > 0)
                bytes.remove_prefix(static_cast<std::size_t>(sent));
            else if (idle)
                idle();
            else
                return;
        }
    }
    /// Everything that has arrived.
    std::string Receive() {
        std::string bytes;
        char piece[4096];
        while (IsReadable(mClient)) {
            const ssize_t count = ::recv(mClient, piece, sizeof piece, 0);
            // 0 is the other side's orderly end, which poll reports as readable too.
            if (count <= 0) break;
            bytes.append(piece, static_cast<std::size_t>(count));
        }
        return bytes;
    }
    void Close() {
        if (mClient >= 0) ::close(mClient);
        mClient = -1;
    }
    /// Ends the connection without the usual farewell.
    void Reset() {
        // Lingering for zero seconds makes close send RST instead of FIN.
        const linger now{1, 0};
        ::setsockopt(mClient, SOL_SOCKET, SO_LINGER, &now, sizeof now);
        Close();
    }

private:
    static bool IsReadable(int handle) {
        pollfd wanted{handle, POLLIN, 0};
        return ::poll(&wanted, 1, 0) > 0;
    }
    int mListener = -1;
    int mClient = -1;
    int mPort = 0;
};
