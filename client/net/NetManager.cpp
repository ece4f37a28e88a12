/*
 * Runs the network side once a frame: it updates the client, refreshes the statistics, updates the
 * timers and ends requests whose deadline has passed. Requests enter mDispatcher by packet id
 * through RegisterMessage and leave it by a reply, a time-out or UnRegisterMessage; the first two
 * also go through Count, which feeds the statistics. Logged errors are sent to the server over the
 * same connection. Instance and client are static and pass to the newest manager, so teardown has
 * to check whose they are.
 */
#include "client/net/NetManager.h"

#include <algorithm>
#include <utility>

#include "client/core/Logger.h"
#include "client/core/TimeDispatcher.h"
#include "client/net/VoiceClips.h"
#include "client/net/contracts/Contract.h"
#include "engine/base/Log.h"
#include "engine/run/Loop.h"

namespace client {
namespace {

constexpr std::uint32_t ClientErrorFunction = 1999;
// Once this many bytes wait to be sent, error reports are dropped to leave room for other traffic.
constexpr std::size_t MostBeforeReports = 0x4000;
/// A whole one could fill the queue by itself, and that ends the connection.
constexpr std::size_t MostOfReport = 0x4000;
constexpr float LongestDelay = 10000;
constexpr int SamplesInWindow = 10;

/// The beginning of a text, with whole characters: servers refuse a message whose text is no UTF-8.
std::string BeginningOf(const std::string& text, std::size_t most) {
    // Steps back over UTF-8 continuation bytes, 10xxxxxx, until the cut falls before a first byte.
    // The bytes 61 C3 A9 cut at 2 would split the last character, so end moves to 1 and 61 alone
    // stays.
    std::size_t end = std::min(most, text.size());
    while (end > 0 && end < text.size() && (static_cast<unsigned char>(text[end]) & 0xC0) == 0x80) --end;
    return text.substr(0, end);
}

}  // namespace

void NetManager::OnCreate() {
    Instance = this;
    client = NetClient::Create(*this);
    // The descriptions are parsed on a worker, so that the first message need not pay for it on
    // the thread that runs the frames.
    mPreparation = std::make_shared<engine::Job<bool>>([] {
        Contract::Prepare();
        return true;
    });
    engine::Loop::Current().GetWorkers().Do(mPreparation);
    Logger::onError.Add(this, [this](int level, const std::string& text) {
        // Requests and heartbeats leave through the same queue.
        const bool isMine = Instance == *this && Connected();
        if (isMine && client->WaitingBytes() < MostBeforeReports)
            SendClientErrorMsg(level, BeginningOf(text, MostOfReport));
    });
}

void NetManager::OnDestroy() {
    // Comes before the early return, because a replaced manager must take its handler away too:
    // the handler holds this pointer.
    Logger::onError.Remove(this);
    // A new start-up scene may have brought the next one already.
    if (Instance != engine::Ref<NetManager>(*this)) return;
    Stop();
    TimeInstance::instance().Stop();
    Instance = nullptr;
}

void NetManager::OnFrame() {
    // The copy keeps the client alive until update returns, even if the static pointer changes
    // meanwhile.
    if (const auto current = client) current->update();
    const double now = engine::Time().fixed;
    RefreshStatistics(now);
    TimeInstance::instance().Update();
    GiveUpLate(now);
}

void NetManager::RefreshStatistics(double now) {
    if (now - mLastStatistics <= 1) return;
    mLastStatistics = now;
    WaitingMessageCount = static_cast<int>(mDispatcher.size());
    // With no request in the window the delay reads as the longest one.
    AverageDelay =
        mRegistered ? std::clamp(static_cast<float>(mDelay / mRegistered), 0.0f, LongestDelay) : LongestDelay;
    MessagePerSecond = std::exchange(mEnded, 0);
    // The window stays open until more than ten requests were registered: with 10 the sums go on
    // growing, with 11 they start again from zero.
    if (mRegistered <= SamplesInWindow) return;
    mRegistered = 0;
    mDelay = 0;
}

void NetManager::GiveUpLate(double now) {
    std::erase_if(mDispatcher, [&](const auto& waiting) {
        OutMessage& message = *waiting.second;
        // At exactly the deadline a request still waits; it ends on the first frame past it.
        if (message.Timeout() >= now) return false;
        message.GiveUp();
        Count(message, now);
        engine::LogError("FuncID=" + std::to_string(message.Frame().FuncId) + " timeout!");
        return true;
    });
}

// Requests that timed out count as well, with the whole time they waited.
void NetManager::Count(const OutMessage& ended, double now) {
    mDelay += now - ended.StartTime();
    ++mEnded;
}

void NetManager::SendMessage(const MessageFrame& frame) {
    if (const auto current = client) current->sendMessage(frame);
}

void NetManager::SendCall(std::uint32_t packetId, std::uint32_t funcId, int serviceType, std::string payload) {
    if (!Instance) return;
    Instance->SendMessage({.Type = ServiceBase::CS,
                           .ServiceType = serviceType,
                           .FuncId = funcId,
                           .PacketId = packetId,
                           .Data = std::move(payload)});
}

void NetManager::Stop() {
    if (client) client->close();
}

void NetManager::SendClientErrorMsg(std::int32_t errorType, const std::string& errorMsg) {
    Contract error("__RPC_Logic_ClientErrorMessage_ARG_int32_errorType_string_errorMsg__");
    error.SetNumber("ErrorType", errorType);
    error.SetText("ErrorMsg", errorMsg);
    SendMessage({.Type = ServiceBase::CS,
                 .ServiceType = ServiceBase::Logic,
                 .FuncId = ClientErrorFunction,
                 .PacketId = OutMessage::GetUniquePacketId(),
                 .Data = error.Encode()});
}

void NetManager::RegisterMessage(std::uint32_t packetId, std::shared_ptr<OutMessage> message) {
    // On a duplicate id emplace keeps the request that is already there, and the throw leaves
    // mRegistered unchanged.
    if (!mDispatcher.emplace(packetId, std::move(message)).second)
        throw std::logic_error("A request waits already as packet " + std::to_string(packetId));
    ++mRegistered;
}

engine::RoutineHandle NetManager::StartRoutineCall(engine::Routine routine) {
    return engine::Start(*this, std::move(routine));
}

void NetManager::ProcessReplyMessage(const MessageFrame& frame) {
    // Scripts count their packets apart from native code: the function must be the same as well.
    const auto waiting = mDispatcher.find(frame.PacketId);
    if (waiting != mDispatcher.end() && waiting->second->Frame().FuncId == frame.FuncId) {
        // Holds the request past the erase, which drops the map's own reference.
        const std::shared_ptr<OutMessage> message = waiting->second;
        mDispatcher.erase(waiting);
        message->Answer(frame);
        return Count(*message, engine::Time().fixed);
    }
    // A reply that no request waits for ends here, unless its function can bring a voice clip.
    if (!BringsVoiceClip(frame.FuncId) || frame.IsDamaged) return;

    MessageFrame message = frame;
    try {
        // If this throws, Data keeps the payload as it came, and the scripts get that.
        message.Data = StoreVoiceClip(frame.FuncId, frame.Data, onVoiceClip);
    } catch (const std::exception& error) {
        // Only the voice clip, made by another player, is damaged: the text still arrives.
        Logger::Error("voice clip of function {0}: {1}", frame.FuncId, error.what());
    }
    NetClient::GiveToScripts(message);
}

}  // namespace client
