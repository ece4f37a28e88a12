/*
 * Accepts clients on the loopback address and runs the given function for each on a thread of its
 * own, with blocking reads and writes. The constructor binds the port and starts the accepting
 * thread, which alone handles the client list until the destructor has joined it. A client's
 * thread only shuts its socket down and marks itself done; the handle is closed after that thread
 * has been joined, so its number cannot be reused too early.
 */
#include "demo/server/Listener.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <system_error>

#include "engine/base/Log.h"

namespace demo {

bool Connection::Read(std::string& bytes, std::size_t count) {
    bytes.clear();
    while (bytes.size() < count) {
        char piece[65536];
        // Asks for no more than is missing, so that bytes of the next message stay in the socket.
        const ssize_t got = ::recv(mHandle, piece, std::min(sizeof piece, count - bytes.size()), 0);
        if (got <= 0) return false;
        bytes.append(piece, static_cast<std::size_t>(got));
    }
    return true;
}

bool Connection::ReadTo(std::string& bytes, std::string_view mark, std::size_t most) {
    bytes.clear();
    // One byte at a time, so that nothing behind the mark is swallowed.
    for (char one; bytes.size() < most && ::recv(mHandle, &one, 1, 0) == 1;) {
        bytes.push_back(one);
        if (bytes.ends_with(mark)) return true;
    }
    return false;
}

bool Connection::Write(std::string_view bytes) {
    while (!bytes.empty()) {
        // May take only a part, hence the loop. Without the flag, writing to a client that has
        // gone would raise SIGPIPE and end the process.
        const ssize_t sent = ::send(mHandle, bytes.data(), bytes.size(), MSG_NOSIGNAL);
        if (sent <= 0) return false;
        bytes.remove_prefix(static_cast<std::size_t>(sent));
    }
    return true;
}

Listener::Listener(int port, Serve serve) : mHandle(::socket(AF_INET, SOCK_STREAM, 0)), mServe(std::move(serve)) {
    const int on = 1;
    ::setsockopt(mHandle, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(static_cast<std::uint16_t>(port));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    auto* const place = reinterpret_cast<sockaddr*>(&address);
    // With port 0 the system chooses, and getsockname writes its choice into `address`.
    if (::bind(mHandle, place, size) || ::listen(mHandle, SOMAXCONN) || ::getsockname(mHandle, place, &size)) {
        // Kept because close may change errno.
        const int error = errno;
        ::close(mHandle);
        throw std::system_error(error, std::generic_category(), "port " + std::to_string(port));
    }
    mPort = ntohs(address.sin_port);
    mThread = std::jthread([this] { Accept(); });
}

Listener::~Listener() {
    ::shutdown(mHandle, SHUT_RDWR);
    mThread.join();
    // All are shut down before the first join, so that their threads end side by side.
    for (const Client& client : mClients) ::shutdown(client.handle, SHUT_RDWR);
    for (Client& client : mClients) {
        client.thread.join();
        ::close(client.handle);
    }
    ::close(mHandle);
}

void Listener::Accept() {
    for (int handle; (handle = ::accept(mHandle, nullptr, nullptr)) >= 0;) {
        const int on = 1;
        ::setsockopt(handle, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
        ForgetDone();
        // A list never moves its elements, so the thread may keep this reference while others come
        // and go.
        Client& client = mClients.emplace_back();
        client.handle = handle;
        client.thread = std::jthread([this, &client] {
            Connection connection(client.handle);
            try {
                mServe(connection);
            } catch (...) {
                engine::LogCaught("client of port " + std::to_string(mPort));
            }
            ::shutdown(client.handle, SHUT_RDWR);
            // Has to be the last touch: from here on ForgetDone may destroy the client.
            client.isDone = true;
        });
    }
}

void Listener::ForgetDone() {
    std::erase_if(mClients, [](Client& client) {
        if (!client.isDone) return false;
        client.thread.join();
        ::close(client.handle);
        return true;
    });
}

}  // namespace demo
