#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "client/net/OutMessage.h"

namespace client {

constexpr std::uint32_t CheckVersionFunction = 8000;

/// The answer of the directory server about the newest version.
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

/// Asks the directory server which versions are current.
class CheckVersionOutMessage : public OutMessage {
public:
    CheckVersionOutMessage(engine::Ref<NetManager> sender, std::string lang, std::string platform, std::string channel,
                           std::string version, std::string subChannel);

    /// Missing until the reply has come, and when it had no content.
    const std::optional<VersionReply>& Response() const { return mResponse; }

protected:
    std::string Serialize() const override { return mRequest; }
    void SetResponse(const std::string& data) override;

private:
    std::string mRequest;
    std::optional<VersionReply> mResponse;
};

struct DirectoryServiceInterfaceExtension {
    /// A request that is yet to be sent.
    static std::shared_ptr<CheckVersionOutMessage> CheckVersion(engine::Ref<NetManager> agent, std::string lang,
                                                                std::string platform, std::string channel,
                                                                std::string version, std::string subChannel);
};

/// Sends a version check, whose record is filled in when the answer comes.
std::shared_ptr<VersionCheck> AskForVersion(std::string language, std::string platform, std::string channel,
                                            std::string bigVersion, std::string subChannel);

}  // namespace client
