/*
 * Runs a small HTTP server on a thread of its own, so that tests can download without a network.
 * The constructor opens the port and starts the thread; Serve then takes one connection after
 * another, reads the request up to its blank line, and sends what Answer makes of it. The test
 * fills the files beforehand and may read the requests at any time, which is why only those are
 * under the lock.
 */
#pragma once

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

/// A web server on the loopback address that serves texts from memory, also in ranges.
class FileServer {
public:
    FileServer() : mSocket(socket(AF_INET, SOCK_STREAM, 0)) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t length = sizeof address;
        bind(mSocket, reinterpret_cast<sockaddr*>(&address), length);
        listen(mSocket, 16);
        // The port was left at 0, so the system chose one, and it has to be read back for the
        // address.
        getsockname(mSocket, reinterpret_cast<sockaddr*>(&address), &length);
        base = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
        mThread = std::thread([this] { Serve(); });
    }
    ~FileServer() {
        // Wakes the thread out of accept, which then fails and ends its loop. The socket is closed
        // only after the join, so that the thread never uses a closed one.
        shutdown(mSocket, SHUT_RDWR);
        mThread.join();
        close(mSocket);
    }

    std::string base;
    /// By path. Set before the first request.
    std::map<std::string, std::string> files;
    /// Bytes after which the next answer with a body breaks off; negative for never.
    std::atomic<long> cutAfter = -1;

    /// "HEAD /a.zip", "GET /a.zip bytes=5-10".
    std::vector<std::string> Requests() {
        const std::lock_guard lock(mLock);
        // Copied under the lock, as the thread may be adding a request.
        return mRequests;
    }

private:
    void Serve() {
        // Closing stands in the loop's head so that the continue below closes the connection too.
        for (int peer; (peer = accept(mSocket, nullptr, nullptr)) >= 0; close(peer)) {
            std::string request;
            char piece[4096];
            // A request may come in several pieces. A count of 0 or less means that the peer has
            // gone.
            for (ssize_t count;
                 request.find("\r\n\r\n") == std::string::npos && (count = recv(peer, piece, sizeof piece, 0)) > 0;)
                request.append(piece, static_cast<std::size_t>(count));
            if (request.find("\r\n\r\n") == std::string::npos) continue;
            const std::string answer = Answer(request);
            // One call may take only a part of the answer.
            for (std::size_t sent = 0; sent < answer.size();) {
                // Without the flag a client that hangs up early would end the whole process with
                // SIGPIPE.
                const ssize_t count = send(peer, answer.data() + sent, answer.size() - sent, MSG_NOSIGNAL);
                if (count <= 0) break;
                sent += static_cast<std::size_t>(count);
            }
        }
    }

    std::string Answer(const std::string& request) {
        const auto method = request.substr(0, request.find(' '));
        // In "GET /a HTTP/1.1" the method has 3 characters, so the path runs from 4 up to the next
        // space.
        const auto path = request.substr(method.size() + 1, request.find(' ', method.size() + 1) - method.size() - 1);
        const auto rangeAt = request.find("Range: ");
        const auto range = rangeAt == std::string::npos
                               ? std::string()
                               : request.substr(rangeAt + 7, request.find('\r', rangeAt) - rangeAt - 7);
        {
            const std::lock_guard lock(mLock);
            mRequests.push_back(method + " " + path + (range.empty() ? "" : " " + range));
        }
        const auto file = files.find(path);
        if (file == files.end()) return "HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\nConnection: close\r\n\r\n";
        std::string body = file->second, head = "HTTP/1.1 200 OK\r\n";
        if (!range.empty()) {
            // Reads the number after "=" and stops at the dash: "bytes=4-" drops the first 4
            // bytes, which leaves 6 of 10.
            body.erase(0, std::stoul(range.substr(range.find('=') + 1)));
            head = "HTTP/1.1 206 Partial Content\r\n";
        }
        // Counted before any cut, so that a client can tell that bytes are missing.
        head += "Content-Length: " + std::to_string(body.size()) + "\r\nConnection: close\r\n\r\n";
        // Returns before the cut is looked at, so a HEAD does not use it up.
        if (method == "HEAD") return head;
        if (const long cut = cutAfter; cut >= 0 && cut < static_cast<long>(body.size())) {
            // Holds for one answer only. A cut at or beyond the body's size is kept for a longer
            // one.
            cutAfter = -1;
            body.resize(static_cast<std::size_t>(cut));
        }
        return head + body;
    }

    int mSocket;
    std::thread mThread;
    std::mutex mLock;
    std::vector<std::string> mRequests;
};
