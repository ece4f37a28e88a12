/*
 * Answers one GET or HEAD per connection with a file of the folder, whole or as one range of
 * bytes. Serve reads the head, has it parsed into a Request, notes it, loads the file into memory
 * and sends head and body. Connections run on threads of their own, so the notes sit behind a lock
 * and the pending cut is an atomic.
 */
#include "demo/server/FileServer.h"

#include <algorithm>
#include <optional>
#include <regex>

#include "engine/base/Files.h"
#include "engine/base/Numbers.h"

namespace demo {
namespace {

constexpr std::size_t LongestRequest = 16384;

struct Request {
    bool isHead = false;
    std::string path;
    std::optional<std::size_t> first;
    std::optional<std::size_t> last;

    std::string Text() const {
        std::string text = (isHead ? "HEAD " : "GET ") + path;
        if (first) text += " " + std::to_string(*first) + "-";
        if (last) text += std::to_string(*last);
        return text;
    }
};

std::optional<std::size_t> ReadNumber(const std::string& text) {
    const auto number = engine::ParseInteger(text);
    return number && *number >= 0 ? std::optional(static_cast<std::size_t>(*number)) : std::nullopt;
}

// Nothing for other methods or a malformed first line. A range without a first byte, "bytes=-500",
// or a list of ranges does not match, and the whole file is sent.
std::optional<Request> ReadRequest(const std::string& head) {
    static const std::regex line(R"(^(GET|HEAD) /([^ ?]*)\S* HTTP/1\.[01]\r\n)");
    static const std::regex range(R"(\r\nRange: *bytes=(\d+)-(\d*)\r\n)", std::regex::icase);
    std::smatch found;
    if (!std::regex_search(head, found, line)) return {};
    Request request{.isHead = found[1] == "HEAD", .path = found[2]};
    // This search overwrites `found`, so method and path have to be copied out before it.
    if (std::regex_search(head, found, range)) {
        request.first = ReadNumber(found[1]);
        request.last = ReadNumber(found[2]);
    }
    return request;
}

std::string Head(const char* status, std::size_t length, const std::string& more = {}) {
    return "HTTP/1.1 " + std::string(status) + "\r\nContent-Length: " + std::to_string(length) +
           "\r\nAccept-Ranges: bytes\r\nConnection: close\r\n" + more + "\r\n";
}

}  // namespace

// The listener serves as soon as it exists: as the last member it starts after the others and ends
// before them.
FileServer::FileServer(int port, std::filesystem::path folder)
    : mFolder(std::move(folder)), mListener(port, [this](Connection& connection) { Serve(connection); }) {}

std::vector<std::string> FileServer::Requests() const {
    const std::lock_guard lock(mLock);
    return mRequests;
}

void FileServer::Serve(Connection& connection) {
    std::string head;
    if (!connection.ReadTo(head, "\r\n\r\n", LongestRequest)) return;
    const auto request = ReadRequest(head);
    if (!request) {
        connection.Write(Head("400 Bad Request", 0));
        return;
    }
    {
        const std::lock_guard lock(mLock);
        mRequests.push_back(request->Text());
    }
    const auto file = engine::PathBelow(mFolder, request->path);
    const auto content = file ? engine::ReadFile(*file) : std::nullopt;
    if (!content) {
        connection.Write(Head("404 Not Found", 0));
        return;
    }

    std::string_view part = *content;
    std::string answer;
    if (request->first) {
        const std::string size = std::to_string(content->size());
        // Catches an empty file too, so that size - 1 below cannot wrap.
        if (*request->first >= content->size()) {
            connection.Write(Head("416 Range Not Satisfiable", 0, "Content-Range: bytes */" + size + "\r\n"));
            return;
        }
        // Both ends count: of 10 bytes, "5-20" is held to 5-9 and brings 5 bytes.
        const std::size_t last = std::min(request->last.value_or(content->size()), content->size() - 1);
        part = part.substr(*request->first, last < *request->first ? 0 : last - *request->first + 1);
        answer = Head("206 Partial Content", part.size(),
                      "Content-Range: bytes " + std::to_string(*request->first) + "-" + std::to_string(last) + "/" +
                          size + "\r\n");
    } else {
        answer = Head("200 OK", part.size());
    }
    if (!connection.Write(answer) || request->isHead) return;
    // A part no longer than the cut goes out whole and leaves the cut waiting. The exchange lets
    // just one of several simultaneous downloads take it. The head has already promised the full
    // length, so the client can tell that bytes are missing.
    std::int64_t cut = mCut;
    const bool isCut = cut >= 0 && cut < std::ssize(part) && mCut.compare_exchange_strong(cut, -1);
    connection.Write(isCut ? part.substr(0, static_cast<std::size_t>(cut)) : part);
}

}  // namespace demo
