#pragma once

#include <optional>
#include <string>

#include "client/core/GameSteps.h"
#include "client/net/OutMessage.h"

namespace client {

constexpr std::uint32_t CheckVersionFunction = 8000;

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

/// Sends a version check for the root object, whose record is filled in when the answer comes.
std::shared_ptr<VersionCheck> AskForVersion(std::string language, std::string platform, std::string channel,
                                            std::string bigVersion, std::string subChannel);

}  // namespace client
