/*
 * Runs a minimal HTTP server on a thread of its own. The constructor opens the listening socket
 * and then starts `Serve`, which reads a head, sends the answer and closes the connection; the
 * destructor ends that loop and waits for it.
 */
#pragma once

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <functional>
#include <stdexcept>
#include <string>
#include <thread>

/// Answers one request after the other on the loopback address, each with what `answer` makes of its head.
class WebServer {
public:
    explicit WebServer(std::function<std::string(const std::string& head)> answer) : mAnswer(std::move(answer)) {
        mSocket = socket(AF_INET, SOCK_STREAM, 0);
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        if (bind(mSocket, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(mSocket, 8) != 0)
            throw std::runtime_error("no test server");
        // The port was left at 0, so the system chose a free one; it is read back for `Address`.
        getsockname(mSocket, reinterpret_cast<sockaddr*>(&address), &size);
        mPort = ntohs(address.sin_port);
        mThread = std::thread([this] { Serve(); });
    }
    ~WebServer() {
        // Makes the waiting `accept` fail, which ends the loop. Closing comes after the join, so
        // the thread cannot use a number already given to another file.
        shutdown(mSocket, SHUT_RDWR);
        mThread.join();
        close(mSocket);
    }

    std::string Address(const std::string& path) const { return "http://127.0.0.1:" + std::to_string(mPort) + path; }

private:
    void Serve() {
        for (int client; (client = accept(mSocket, nullptr, nullptr)) >= 0; close(client)) {
            std::string head;
            char piece[1024];
            // Searches the whole head, as the blank line may be split between two pieces.
            while (head.find("\r\n\r\n") == std::string::npos) {
                const ssize_t size = recv(client, piece, sizeof piece, 0);
                if (size <= 0) break;
                head.append(piece, static_cast<std::size_t>(size));
            }
            const std::string answer = mAnswer(head);
            send(client, answer.data(), answer.size(), MSG_NOSIGNAL);
        }
    }

    std::function<std::string(const std::string&)> mAnswer;
    int mSocket;
    int mPort = 0;
    std::thread mThread;
};
