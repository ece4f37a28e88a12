/*
 * Provides TCP without blocking the caller. HostLookup::Begin resolves a name on a detached
 * thread, and its owner polls the state; the address found then goes to Socket::Connect, and
 * FinishConnecting is polled while the connection is pending. After that Receive and Send move
 * what they can at once. A Socket owns its handle and closes it on destruction.
 */
#include "client/net/Socket.h"

#include <netdb.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>
#include <stdexcept>
#include <thread>

#include "engine/base/Log.h"

namespace client {
namespace {

// Runs on the lookup's own thread, because getaddrinfo can block for long.
void LookUp(HostLookup& lookup, const std::string& host, int port) {
    addrinfo wanted{};
    wanted.ai_socktype = SOCK_STREAM;
    addrinfo* found = nullptr;
    if (getaddrinfo(host.c_str(), std::to_string(port).c_str(), &wanted, &found) == 0 && found) {
        std::memcpy(&lookup.address, found->ai_addr, found->ai_addrlen);
        lookup.size = found->ai_addrlen;
        freeaddrinfo(found);
    }
    // Written last: whoever reads Found from this atomic also sees the finished address and size.
    // A size of 0 means that nothing was found.
    lookup.state = lookup.size ? HostLookup::State::Found : HostLookup::State::Failed;
}

bool IsLater(int error) {
    return error == EAGAIN || error == EWOULDBLOCK || error == EINTR;
}

}  // namespace

std::shared_ptr<HostLookup> HostLookup::Begin(const std::string& host, int port) {
    auto lookup = std::make_shared<HostLookup>();
    try {
        if (port < 1 || port > 0xFFFF) throw std::out_of_range("there is no port " + std::to_string(port));
        // The thread shares ownership of the lookup and copies the host, so the caller may drop
        // both while it runs.
        std::thread([lookup, host, port] { LookUp(*lookup, host, port); }).detach();
    } catch (const std::exception& error) {
        engine::LogError(std::string("[connect]Socket状态异常, 异常原因: ") + error.what());
        lookup->state = State::Failed;
    }
    return lookup;
}

Socket::~Socket() {
    if (mHandle >= 0) ::close(mHandle);
}

// Expects a fresh object, because the new handle replaces the stored one.
Socket::Progress Socket::Connect(const HostLookup& host, int buffer) {
    mHandle = ::socket(host.address.ss_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    if (mHandle < 0) return Progress::Failed;
    const int on = 1;
    ::setsockopt(mHandle, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    // A buffer that shrinks after the connection stands makes the peer wait for room that never comes.
    ::setsockopt(mHandle, SOL_SOCKET, SO_RCVBUF, &buffer, sizeof buffer);
    ::setsockopt(mHandle, SOL_SOCKET, SO_SNDBUF, &buffer, sizeof buffer);
    if (::connect(mHandle, reinterpret_cast<const sockaddr*>(&host.address), host.size) == 0) return Progress::Done;
    // An interrupted connect goes on in the background, so it counts as pending like EINPROGRESS.
    return errno == EINPROGRESS || errno == EINTR ? Progress::Pending : Progress::Failed;
}

Socket::Progress Socket::FinishConnecting() {
    pollfd wanted{mHandle, POLLOUT, 0};
    // A time-out of 0 makes poll return at once. The socket also becomes ready when connecting
    // fails, so SO_ERROR has to tell the outcome.
    if (::poll(&wanted, 1, 0) <= 0) return Progress::Pending;
    int error = 0;
    socklen_t size = sizeof error;
    const bool known = ::getsockopt(mHandle, SOL_SOCKET, SO_ERROR, &error, &size) == 0;
    return known && error == 0 ? Progress::Done : Progress::Failed;
}

Socket::Transfer Socket::Receive(std::string& end) {
    char piece[8192];
    // Takes at most 8192 bytes a call, so a caller that wants more calls again. As the buffer is
    // not empty, a count of 0 means that the peer has closed its side.
    const ssize_t count = ::recv(mHandle, piece, sizeof piece, 0);
    if (count < 0) return {.error = IsLater(errno) ? 0 : errno};
    end.append(piece, static_cast<std::size_t>(count));
    return {.count = static_cast<std::size_t>(count), .peerHasClosed = count == 0};
}

Socket::Transfer Socket::Send(std::string_view bytes) {
    // MSG_NOSIGNAL turns a closed connection into an error code instead of a SIGPIPE that would
    // end the process. Fewer bytes than given may go out; the caller keeps the rest.
    const ssize_t count = ::send(mHandle, bytes.data(), bytes.size(), MSG_NOSIGNAL);
    if (count >= 0) return {.count = static_cast<std::size_t>(count)};
    return {.error = IsLater(errno) ? 0 : errno};
}

// Ends traffic in both directions but keeps the handle, which the destructor closes.
void Socket::Shutdown() {
    if (mHandle >= 0) ::shutdown(mHandle, SHUT_RDWR);
}

std::string Socket::ErrorName(int error) {
    const char* name = strerrorname_np(error);
    return name ? name : std::to_string(error);
}

}  // namespace client
