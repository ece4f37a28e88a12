#pragma once

#include <atomic>
#include <functional>
#include <list>
#include <string>
#include <string_view>
#include <thread>

namespace demo {

/// A client's connection, on a thread of its own.
class Connection {
public:
    explicit Connection(int handle) : mHandle(handle) {}

    /// Waits for exactly so many bytes; false when the client is gone.
    bool Read(std::string& bytes, std::size_t count);
    /// Everything up to the mark and with it, at most `most` bytes; false when the client is gone or sends more.
    bool ReadTo(std::string& bytes, std::string_view mark, std::size_t most);
    bool Write(std::string_view bytes);

private:
    int mHandle;
};

/// Serves clients of this machine only.
class Listener {
public:
    using Serve = std::function<void(Connection& connection)>;

    /// Port 0 takes any that is free. Throws std::system_error when there is none.
    Listener(int port, Serve serve);
    /// Ends all connections.
    ~Listener();
    int Port() const { return mPort; }

private:
    struct Client {
        int handle;
        std::atomic<bool> isDone = false;
        std::jthread thread;
    };
    void Accept();
    void ForgetDone();

    int mHandle;
    int mPort = 0;
    Serve mServe;
    /// Touched by the accepting thread, and by the destructor after it.
    std::list<Client> mClients;
    std::jthread mThread;
};

}  // namespace demo
