/*
 * Asks the directory service for version details without blocking the caller. AskForVersion
 * returns a shared record at once and starts a routine on the NetManager that sends the request,
 * waits for its end and fills the record. The request encodes its arguments when it is built and
 * decodes the answer in SetResponse, from where the routine copies it.
 */
#include "client/net/CheckVersion.h"

#include "client/net/NetManager.h"
#include "client/net/contracts/Contract.h"

namespace client {
namespace {

VersionReply ReadVersions(const Contract& info) {
    // Each number is narrowed to 32 bits. The initializers below must keep the order in which
    // VersionReply declares its members.
    const auto number = [&](const char* field) { return static_cast<std::int32_t>(info.Number(field)); };
    VersionReply versions{.smallVersion = number("SmallVersion"),
                          .hasNewVersion = number("HasNewVersion"),
                          .newVersionUrl = info.Text("NewVersionURL"),
                          .gateAddress = info.Text("GateAddress"),
                          .announcementUrl = info.Text("AnnoucementURL"),
                          .reviewState = number("ReviewState")};
    // This field repeats, so it is read by index; with a count of 0 no address is added.
    for (std::size_t i = 0; i < info.Count("ResourceURL"); ++i)
        versions.resourceUrls.push_back(info.Text("ResourceURL", i));
    return versions;
}

// Both pointers are taken by value, so the suspended routine keeps the record and the request
// alive even when the caller lets go of its own. References would dangle once AskForVersion
// returns.
engine::Routine FillIn(std::shared_ptr<VersionCheck> check, std::shared_ptr<CheckVersionOutMessage> request) {
    co_await engine::Until(request->SendAndWaitUntilDone());
    // The error code and the response are copied whatever the state is, so a reader has to look at
    // hasReply before using the reply.
    check->hasReply = request->State() == MessageState::Reply;
    check->errorCode = static_cast<std::int32_t>(request->ErrorCode);
    check->reply = request->Response();
    // Set last, so that whoever sees it finds the other fields filled in.
    check->isDone = true;
}

}  // namespace

CheckVersionOutMessage::CheckVersionOutMessage(engine::Ref<NetManager> sender, std::string lang, std::string platform,
                                               std::string channel, std::string version, std::string subChannel)
    : OutMessage(sender, ServiceBase::Directory, CheckVersionFunction) {
    Contract request(
        "__RPC_Directory_CheckVersion_ARG_string_lang_string_platform_string_channel_string_version_string_subChannel"
        "__");
    request.SetText("Lang", std::move(lang));
    request.SetText("Platform", std::move(platform));
    request.SetText("Channel", std::move(channel));
    request.SetText("Version", std::move(version));
    request.SetText("SubChannel", std::move(subChannel));
    // Encoding has to follow the last SetText, since mRequest holds the result and not the
    // contract.
    mRequest = request.Encode();
}

void CheckVersionOutMessage::SetResponse(const std::string& data) {
    const Contract reply = Contract::Decode("__RPC_Directory_CheckVersion_RET_VersionInfo__", data);
    // The message is reached through a pointer obtained from the local reply, so its fields are
    // read out here. Without a ReturnValue, mResponse stays as it was.
    if (const Contract* info = reply.Message("ReturnValue")) mResponse = ReadVersions(*info);
}

std::shared_ptr<CheckVersionOutMessage> DirectoryServiceInterfaceExtension::CheckVersion(
    engine::Ref<NetManager> agent, std::string lang, std::string platform, std::string channel, std::string version,
    std::string subChannel) {
    // This only builds the message; it is sent when FillIn calls SendAndWaitUntilDone.
    return std::make_shared<CheckVersionOutMessage>(agent, std::move(lang), std::move(platform), std::move(channel),
                                                    std::move(version), std::move(subChannel));
}

std::shared_ptr<VersionCheck> AskForVersion(std::string language, std::string platform, std::string channel,
                                            std::string bigVersion, std::string subChannel) {
    auto check = std::make_shared<VersionCheck>();
    const engine::Ref<NetManager> manager = NetManager::Instance;
    // With no manager nothing could ever finish the check, so it comes back as done and a caller
    // that waits for it does not hang.
    check->isDone = !manager;
    if (check->isDone) return check;
    // The strings are moved on, but check is copied, because it is still returned below.
    manager->StartRoutineCall(FillIn(check, DirectoryServiceInterfaceExtension::CheckVersion(
                                                manager, std::move(language), std::move(platform), std::move(channel),
                                                std::move(bigVersion), std::move(subChannel))));
    return check;
}

}  // namespace client
