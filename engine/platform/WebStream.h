#pragma once

#include <atomic>
#include <cstdint>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

using CURL = void;
using CURLM = void;

namespace engine {

/// A request to a web server.
struct WebQuery {
    std::string address;
    /// Asks for the head of the answer alone.
    bool onlyHead = false;
    /// Bytes by their places, the last one included: "0-99", or "100-" for all from there on.
    std::string range;
    /// A longer answer is an error.
    std::size_t most = std::string::npos;
};

class WebError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// An answer, read piece by piece on whatever thread owns it. The server's certificate is checked; redirections are
/// followed; a status of 400 and above is an error.
class WebStream {
public:
    explicit WebStream(const WebQuery& query);
    WebStream(const WebStream&) = delete;
    ~WebStream();

    /// Waits for the head of the answer. Throws WebError.
    void Open();
    /// Waits for the next bytes; empty at the end. Throws WebError, also when the connection breaks before the end.
    std::string Read(std::size_t most = std::string::npos);
    /// Makes the two above throw soon. Safe from any thread.
    void Cancel();

    // Known once it is open.

    /// 206 when a range was asked for and given; a server that knows no ranges answers 200 and sends everything.
    int Status() const;
    /// By name in any letter case; empty when there is none.
    std::string Header(std::string_view name) const;
    /// How many bytes the answer has, if the server says so.
    std::optional<std::int64_t> Length() const;

private:
    static std::size_t TakeHeader(char* data, std::size_t size, std::size_t count, void* stream);
    static std::size_t TakeBody(char* data, std::size_t size, std::size_t count, void* stream);
    /// Waits until there are bytes or the end. Throws WebError when the request has failed and all its bytes are read.
    void Advance();

    CURLM* mMulti;
    CURL* mEasy;
    std::map<std::string, std::string, std::less<>> mHeaders;
    /// The received bytes, and how many of them were read.
    std::string mPending;
    std::size_t mRead = 0;
    /// Bytes that may still come.
    std::size_t mMost;
    std::string mError;
    bool mEnded = false;
    std::atomic<bool> mCancelled = false;
};

}  // namespace engine
