#pragma once

#include <chrono>
#include <memory>
#include <string>

#include "client/net/MessageFrame.h"
#include "engine/object/Ref.h"
#include "engine/run/Routine.h"

namespace client {

class NetManager;

enum class MessageState { Sent = 0, Reply = 1, Timeout = 2, Error = 3 };

/// A request of native code and the reply to it. Serves one exchange:
///
///     auto request = DirectoryServiceInterfaceExtension::CheckVersion(…);
///     co_await engine::Until(request->SendAndWaitUntilDone());
///     if (request->State() == MessageState::Reply) …
///
/// Script traffic does not come this way: NetClient::revcMessageAction knows whose replies do.
class OutMessage : public std::enable_shared_from_this<OutMessage> {
public:
    OutMessage(engine::Ref<NetManager> agent, ServiceBase::ServiceType service, std::uint32_t funcId);
    virtual ~OutMessage() = default;

    /// The first is 1. Safe from any thread.
    static std::uint32_t GetUniquePacketId();

    /// The routine ends when the state is no longer Sent. It gives up after the time-out; 0 stands for 10 seconds.
    engine::RoutineHandle SendAndWaitUntilDone(std::chrono::duration<double> timeout = {});

    MessageState State() const { return mState; }
    /// The server's, or 1004 for a reply that nobody can read.
    std::uint32_t ErrorCode = 0;

    const MessageFrame& Frame() const { return mMessage; }
    /// On the clock of fixed steps.
    double StartTime() const { return mStartTime; }
    double Timeout() const { return mTimeout; }

    // For the network manager.

    /// Applies the reply. One that cannot be read is logged, and is an error.
    void Answer(const MessageFrame& reply);
    void GiveUp() { mState = MessageState::Timeout; }

protected:
    virtual std::string Serialize() const = 0;
    /// Reads a reply that is not empty; may throw.
    virtual void SetResponse(const std::string& data) = 0;

private:
    engine::Ref<NetManager> mAgent;
    MessageFrame mMessage;
    MessageState mState = MessageState::Sent;
    double mStartTime = 0;
    double mTimeout = 0;
};

}  // namespace client
