#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace client {

/// What the directory server says of the newest version.
struct VersionReply {
    std::int32_t smallVersion = 0;
    /// The path of the resources on their servers comes first.
    std::vector<std::string> resourceUrls;
    /// 1 when the application itself must be replaced.
    std::int32_t hasNewVersion = 0;
    std::string newVersionUrl;
    /// "host:port" of the game's gate.
    std::string gateAddress;
    std::string announcementUrl;
    std::int32_t reviewState = 0;
};

/// A question to the directory server: is there a new version? Whoever answers fills it in, and sets `isDone` last.
struct VersionCheck {
    bool isDone = false;
    /// Not set after a time-out or a failed connection.
    bool hasReply = false;
    std::int32_t errorCode = 0;
    /// Missing when the reply had no content.
    std::optional<VersionReply> reply;
};

/// What the parts of the client above this one do for those below. Each may be missing.
struct GameLinks {
    std::function<std::shared_ptr<VersionCheck>(std::string language, std::string platform, std::string channel,
                                                std::string bigVersion, std::string subChannel)>
        checkVersion;
};

}  // namespace client
