/*
 * Plays the directory server on a port of this machine and hands the client its version, its
 * resource paths or an error. The constructor publishes the port, Serve answers the frames of a
 * connection, and Versions builds the payload from the public fields. Tests set these before the
 * client asks, as they are read anew for each answer.
 */
#pragma once

#include <string>
#include <vector>

#include "client/core/Define.h"
#include "client/net/CheckVersion.h"
#include "demo/server/Listener.h"
#include "demo/server/Wire.h"

/// A directory server that says what the test wants. The client finds it by itself.
class Directory {
public:
    Directory() { client::Define::DirectoryPort = mListener.Port(); }

    enum class Manner { Answers, IsSilent, HangsUp };
    Manner manner = Manner::Answers;
    int smallVersion = 7;
    std::vector<std::string> resourceUrls = {"res"};
    bool hasNewVersion = false;
    /// Then there is nothing else in the answer.
    std::uint16_t error = 0;

private:
    void Serve(demo::Connection& connection) const {
        demo::FrameCodec codec;
        std::string bytes;
        // Four bytes of header tell how long the body is and whether it is compressed. The loop
        // ends when the client closes the connection.
        while (connection.Read(bytes, 4)) {
            bool isCompressed = false;
            if (!connection.Read(bytes, demo::FrameCodec::BodySize(bytes, isCompressed))) return;
            const demo::Frame asked = codec.Read(bytes, isCompressed);
            constexpr std::uint8_t reply = 2, ping = 7;
            if (asked.type == ping) {
                connection.Write(codec.Write({.type = ping, .client = asked.client}));
            } else if (asked.function == client::CheckVersionFunction) {
                // Leaving Serve gives up the connection. IsSilent instead reads on, still echoes
                // pings and leaves the question unanswered.
                if (manner == Manner::HangsUp) return;
                if (manner == Manner::Answers)
                    connection.Write(codec.Write({.type = reply,
                                                  .function = asked.function,
                                                  .packet = asked.packet,
                                                  .error = error,
                                                  .payload = error ? "" : Versions()}));
            }
        }
    }
    std::string Versions() const {
        demo::MessageWriter info;
        info.Number(1, static_cast<std::uint64_t>(smallVersion));
        for (const std::string& url : resourceUrls) info.Text(3, url);
        // Field 1 wraps the whole message. By default it holds 7 in field 1, "res" in field 3 and
        // false in field 4. Field 3 is repeated for further paths and missing if there are none.
        return demo::MessageWriter().Message(1, info.Number(4, hasNewVersion)).bytes;
    }

    // Port 0 lets the system pick a free one. Being the last member, the listener is built after
    // the fields that Serve reads and destroyed before them.
    demo::Listener mListener{0, [this](demo::Connection& connection) { Serve(connection); }};
};
