/*
 * Pulls an answer out of curl piece by piece and blocks the caller until bytes or the end arrive.
 * `Open` and `Read` both go through `Advance`, which drives the transfer; curl then calls
 * `TakeHeader` and `TakeBody` on that same thread, and they fill the headers and the pending
 * bytes. The loop stops as soon as something is pending, so a slow reader holds the transfer back.
 * A failure is thrown after the bytes that came before it have been read.
 */
#include "engine/platform/WebStream.h"

#include <curl/curl.h>

#include <utility>

#include "engine/base/Numbers.h"
#include "engine/base/Text.h"

namespace engine {
namespace {

constexpr long ConnectSeconds = 30;
/// An answer that brings nothing for so long is given up.
constexpr long SilentSeconds = 60;

}  // namespace

WebStream::WebStream(const WebQuery& query) : mMost(query.most) {
    // A local static is initialized once, even when several threads create their first streams
    // together.
    static const CURLcode started = curl_global_init(CURL_GLOBAL_DEFAULT);
    mMulti = curl_multi_init();
    mEasy = curl_easy_init();
    if (started != CURLE_OK || !mMulti || !mEasy) throw WebError("The web library does not start.");

    curl_easy_setopt(mEasy, CURLOPT_URL, query.address.c_str());
    curl_easy_setopt(mEasy, CURLOPT_PROTOCOLS_STR, "http,https,ftp,file");
    // Requests over TLS are not redirected to a server without it.
    curl_easy_setopt(mEasy, CURLOPT_REDIR_PROTOCOLS_STR,
                     Lower(query.address).starts_with("https:") ? "https" : "http,https");
    curl_easy_setopt(mEasy, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(mEasy, CURLOPT_MAXREDIRS, 10L);
    curl_easy_setopt(mEasy, CURLOPT_FAILONERROR, 1L);
    // Curl must not use signals for its timeouts, as streams also run on worker threads.
    curl_easy_setopt(mEasy, CURLOPT_NOSIGNAL, 1L);
    // A cancelled request does not wait for a slow name server.
    curl_easy_setopt(mEasy, CURLOPT_QUICK_EXIT, 1L);
    curl_easy_setopt(mEasy, CURLOPT_CONNECTTIMEOUT, ConnectSeconds);
    // Together with the next option: less than one byte per second, for `SilentSeconds` on end,
    // fails the transfer.
    curl_easy_setopt(mEasy, CURLOPT_LOW_SPEED_LIMIT, 1L);
    curl_easy_setopt(mEasy, CURLOPT_LOW_SPEED_TIME, SilentSeconds);
    if (query.onlyHead) curl_easy_setopt(mEasy, CURLOPT_NOBODY, 1L);
    if (!query.range.empty()) curl_easy_setopt(mEasy, CURLOPT_RANGE, query.range.c_str());
    curl_easy_setopt(mEasy, CURLOPT_HEADERFUNCTION, &TakeHeader);
    curl_easy_setopt(mEasy, CURLOPT_HEADERDATA, this);
    curl_easy_setopt(mEasy, CURLOPT_WRITEFUNCTION, &TakeBody);
    curl_easy_setopt(mEasy, CURLOPT_WRITEDATA, this);
    curl_multi_add_handle(mMulti, mEasy);
}

WebStream::~WebStream() {
    curl_multi_remove_handle(mMulti, mEasy);
    curl_easy_cleanup(mEasy);
    curl_multi_cleanup(mMulti);
}

void WebStream::Open() {
    // The bytes that ended the wait stay pending for the first `Read`.
    Advance();
}

std::string WebStream::Read(std::size_t most) {
    Advance();
    // An untouched buffer that fits is moved out whole. Otherwise `mRead` walks through it: ten
    // pending bytes read with `most` 4 come as 4, 4 and 2, and then the buffer is emptied.
    if (mRead == 0 && mPending.size() <= most) return std::exchange(mPending, {});
    std::string piece = mPending.substr(mRead, most);
    mRead += piece.size();
    if (mRead == mPending.size()) {
        mPending.clear();
        mRead = 0;
    }
    return piece;
}

void WebStream::Cancel() {
    mCancelled = true;
    // The flag is set before the wakeup, so the woken loop finds it instead of polling again.
    curl_multi_wakeup(mMulti);
}

void WebStream::Advance() {
    while (mPending.empty() && !mEnded) {
        if (mCancelled) throw WebError("cancelled");
        int running = 0;
        curl_multi_perform(mMulti, &running);
        if (running) {
            // Skipped when the call above has just brought bytes, which would otherwise wait up to
            // a second for more.
            if (mPending.empty()) curl_multi_poll(mMulti, nullptr, 0, 1000, nullptr);
            continue;
        }
        mEnded = true;
        int left = 0;
        const CURLMsg* message = curl_multi_info_read(mMulti, &left);
        if (!message)
            mError = "The web library lost the request.";
        else if (message->data.result == CURLE_HTTP_RETURNED_ERROR)
            mError = "HTTP status " + std::to_string(Status());
        else if (message->data.result != CURLE_OK && mError.empty())
            mError = curl_easy_strerror(message->data.result);
    }
    if (mPending.empty() && !mError.empty()) throw WebError(mError);
}

std::size_t WebStream::TakeHeader(char* data, std::size_t size, std::size_t count, void* stream) {
    auto& headers = static_cast<WebStream*>(stream)->mHeaders;
    const std::string_view line(data, size * count);
    // The blank line that ends a head has no colon and is passed over. A name that comes twice
    // keeps its last value.
    const auto colon = line.find(':');
    // After a redirection a new head begins.
    if (line.starts_with("HTTP/"))
        headers.clear();
    else if (colon != std::string_view::npos)
        headers[Lower(line.substr(0, colon))] = Trimmed(line.substr(colon + 1));
    return line.size();
}

std::size_t WebStream::TakeBody(char* data, std::size_t size, std::size_t count, void* stream) {
    auto& own = *static_cast<WebStream*>(stream);
    const std::size_t length = size * count;
    if (length > own.mMost) {
        own.mError = "The answer is too long.";
        // Taking fewer bytes than offered makes curl abort. `Advance` keeps the text set here,
        // because it fills in curl's own only when there is none.
        return 0;
    }
    own.mMost -= length;
    own.mPending.append(data, length);
    return length;
}

int WebStream::Status() const {
    long status = 0;
    curl_easy_getinfo(mEasy, CURLINFO_RESPONSE_CODE, &status);
    return static_cast<int>(status);
}

std::string WebStream::Header(std::string_view name) const {
    const auto found = mHeaders.find(Lower(name));
    return found == mHeaders.end() ? std::string() : found->second;
}

std::optional<std::int64_t> WebStream::Length() const {
    return ParseInteger(Header("Content-Length"));
}

}  // namespace engine
