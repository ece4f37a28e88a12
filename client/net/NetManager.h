#pragma once

#include <boost/describe/class.hpp>
#include <map>
#include <memory>
#include <string>

#include "client/net/NetClient.h"
#include "client/net/OutMessage.h"
#include "engine/base/Signal.h"
#include "engine/object/Component.h"

namespace engine {
class Task;
}

namespace client {

/// Owns the client's connection and drives it, the timers and the requests that wait for a reply, once a frame. Stands
/// in the start-up scene.
class NetManager : public engine::Component {
public:
    static inline engine::Ref<NetManager> Instance;
    static inline std::shared_ptr<NetClient> client;
    /// A voice clip has come, which chat messages name by that key. It holds 16-bit samples.
    static inline engine::Signal<const std::string&, const std::string&> onVoiceClip;

    bool Connected() const { return client && client->isConnected(); }
    void SendMessage(const MessageFrame& frame);
    /// Sends a request of the scripts. Dropped while there is no connection.
    static void SendCall(std::uint32_t packetId, std::uint32_t funcId, int serviceType, std::string payload);
    /// Closes the connection; no action is called.
    void Stop();
    /// Tells the server of an error; no reply comes.
    void SendClientErrorMsg(std::int32_t errorType, const std::string& errorMsg);

    /// Throws std::logic_error when another request waits under that id.
    void RegisterMessage(std::uint32_t packetId, std::shared_ptr<OutMessage> message);
    void UnRegisterMessage(std::uint32_t packetId) { mDispatcher.erase(packetId); }
    engine::RoutineHandle StartRoutineCall(engine::Routine routine);
    /// Gives a frame to the request that waits for it. Other chat messages go to the scripts, their clips to the voice
    /// recorder.
    void ProcessReplyMessage(const MessageFrame& frame);

    /// Mean seconds between a request and its end.
    float AverageDelay = 0;
    /// Requests that ended in the last second.
    int MessagePerSecond = 0;
    int WaitingMessageCount = 0;

protected:
    void OnCreate() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    void RefreshStatistics(double now);
    void GiveUpLate(double now);
    void Count(const OutMessage& ended, double now);

    std::map<std::uint32_t, std::shared_ptr<OutMessage>> mDispatcher;
    /// Reads the descriptions of the messages while the client still starts.
    std::shared_ptr<engine::Task> mPreparation;

    double mLastStatistics = 0;
    int mEnded = 0;
    // Over the current window of samples.
    double mDelay = 0;
    int mRegistered = 0;

    BOOST_DESCRIBE_CLASS(NetManager, (Component), (AverageDelay, MessagePerSecond, WaitingMessageCount), (), ())
};

}  // namespace client
