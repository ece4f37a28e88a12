#pragma once

#include <string>

#include "demo/server/Listener.h"

namespace demo {

/// The versions that the server offers.
struct Versions {
    int small = 0;
    /// The program itself is out of date.
    bool isProgramOld = false;
    /// Below the update hosts.
    std::string resourcePath = "demo";
};

/// Directory server, server list and game server in one: answers the version check, the server list, logins, echoes and
/// chat. After a login payloads are enciphered, and the player's profile is pushed. Every answer arrives in pieces.
class GameServer {
public:
    explicit GameServer(int port, Versions versions = {});
    int Port() const { return mListener.Port(); }

private:
    void Serve(Connection& connection) const;

    Versions mVersions;
    Listener mListener;
};

}  // namespace demo
