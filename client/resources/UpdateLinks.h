#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "client/core/Define.h"
#include "engine/object/Ref.h"

namespace engine {
class Node;
}

namespace client {

/// What the updater calls in the parts of the client above it. Each of them fills in its own at start-up. The question
/// for the version itself is Game::Links.checkVersion.
struct UpdateLinks {
    using Action = std::function<void()>;

    // The connection to the directory server. A stopped one tells nobody.
    std::function<void(const std::string& host, int port, Action connected, Action disconnected, Action fault)>
        Connect = [](auto&&, int, auto&&, auto&&, auto&& fault) { fault(); };
    Action StopConnection = [] {};

    // What the platform is told.
    std::function<void(Define::SDKLogId id, const std::vector<std::string>& keys,
                       const std::vector<std::string>& values)>
        SendGameInfoLog = [](auto&&...) {};
    std::function<void(const std::string& event)> SendCustomEvent = [](auto&&) {};

    // The line that the start-up scene shows.
    std::function<void(const std::string& text)> SetStartTip = [](auto&&) {};
    std::function<void(bool shown)> SetStartEnable = [](bool) {};
    /// Puts a new window below that scene's root and fills in its texts.
    std::function<void(engine::Ref<engine::Node> window)> PlaceWindow = [](auto&&) {};

    static UpdateLinks& Current();
};

}  // namespace client
