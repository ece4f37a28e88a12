/*
 * Takes one native request from construction to its end. SendAndWaitUntilDone sets the deadline,
 * registers the request with NetManager, sends it and starts a routine that lasts while the state
 * is Sent. NetManager ends that wait through Answer or GiveUp.
 */
#include "client/net/OutMessage.h"

#include <atomic>

#include "client/core/Logger.h"
#include "client/net/NetManager.h"
#include "engine/run/Clock.h"

namespace client {
namespace {

constexpr std::chrono::duration<double> UsualTimeout{10};
constexpr std::uint32_t UnreadableReply = 1004;

// The routine holds the request by shared pointer, so it outlives its removal from the manager's
// map.
engine::Routine WaitWhileSent(std::shared_ptr<OutMessage> message) {
    while (message->State() == MessageState::Sent) co_await engine::NextFrame();
}

}  // namespace

OutMessage::OutMessage(engine::Ref<NetManager> agent, ServiceBase::ServiceType service, std::uint32_t funcId)
    : mAgent(agent) {
    mMessage.Type = ServiceBase::CS;
    mMessage.ServiceType = service;
    mMessage.FuncId = funcId;
    mMessage.PacketId = GetUniquePacketId();
}

std::uint32_t OutMessage::GetUniquePacketId() {
    static std::atomic<std::uint32_t> last = 0;
    return ++last;
}

engine::RoutineHandle OutMessage::SendAndWaitUntilDone(std::chrono::duration<double> timeout) {
    mStartTime = engine::Time().fixed;
    mTimeout = mStartTime + (timeout.count() > 0 ? timeout : UsualTimeout).count();
    mMessage.Data = Serialize();
    // Registering comes before sending, so that a reply finds its request, and after Serialize, so
    // that a throw there leaves nothing registered.
    mAgent->RegisterMessage(mMessage.PacketId, shared_from_this());
    mAgent->SendMessage(mMessage);
    return mAgent->StartRoutineCall(WaitWhileSent(shared_from_this()));
}

void OutMessage::Answer(const MessageFrame& reply) {
    ErrorCode = reply.Error;
    try {
        if (reply.IsDamaged) throw BadBytes("The payload is missing.");
        // An empty payload is a valid reply and leaves the response as it was.
        if (!reply.Data.empty()) SetResponse(reply.Data);
        mState = MessageState::Reply;
    } catch (const std::exception& error) {
        mState = MessageState::Error;
        // An error code from the server wins over the local one.
        if (ErrorCode == 0) ErrorCode = UnreadableReply;
        Logger::Error("网络包解析失败 = {0}", error.what());
    }
}

}  // namespace client
