#pragma once

#include <sys/socket.h>

#include <atomic>
#include <memory>
#include <string>
#include <string_view>

namespace client {

/// The first address of a host name, looked up on a thread of its own. Whoever no longer wants the result drops it.
struct HostLookup {
    enum class State { Running, Found, Failed };

    /// Never throws: what cannot begin has failed.
    static std::shared_ptr<HostLookup> Begin(const std::string& host, int port);

    std::atomic<State> state = State::Running;
    /// Valid once found.
    sockaddr_storage address{};
    socklen_t size = 0;
};

/// A TCP connection that never waits.
class Socket {
public:
    Socket() = default;
    Socket(const Socket&) = delete;
    Socket& operator=(const Socket&) = delete;
    ~Socket();

    enum class Progress { Pending, Done, Failed };
    /// Small packets leave at once; the system buffers about `buffer` bytes in each direction.
    Progress Connect(const HostLookup& host, int buffer);
    Progress FinishConnecting();

    /// The result of one call. `count` is 0 without an error where nothing can move now.
    struct Transfer {
        std::size_t count = 0;
        int error = 0;
        bool peerHasClosed = false;
    };
    /// Appends some of what has arrived.
    Transfer Receive(std::string& end);
    Transfer Send(std::string_view bytes);
    void Shutdown();

    /// The symbolic name, such as "ETIMEDOUT".
    static std::string ErrorName(int error);

private:
    int mHandle = -1;
};

}  // namespace client
