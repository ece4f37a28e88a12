/*
 * Moves voice clips between chat messages and plain samples. Two tables tell, by function number,
 * which contract a message follows and which field holds its content; payloads of other functions
 * pass unchanged. StoreVoiceClip decodes a received message, unwraps the clip, hands it to the
 * store under a key and encodes the message again, while AttachVoiceClip wraps a recorded clip
 * into a message to send. NewKey remembers keys in static variables without a lock, so received
 * clips must be handled on one thread.
 */
#include "client/net/VoiceClips.h"

#include <algorithm>
#include <set>

#include "client/net/BodyWrapper.h"
#include "client/net/contracts/Contract.h"
#include "engine/base/DateTime.h"
#include "engine/base/Format.h"
#include "engine/base/Numbers.h"

namespace client {
namespace {

/// A message with a field that holds what was said.
struct ChatFunction {
    std::uint32_t funcId;
    const char* contract;
    // Spelled exactly as in the contract, because Contract throws std::logic_error for an unknown
    // field.
    const char* content;
};

// Differs from the other received functions: its clip stands in "bytes", and the message brings
// its own key.
constexpr std::uint32_t CitySound = 5024;
/// Nobody can record more than 32 seconds, of 16,000 samples each.
constexpr std::size_t LongestClip = 32 * 16000 * sizeof(std::int16_t);

constexpr ChatFunction Received[] = {
    {18510, "__RPC_Broadcast_SGBroadcastChatMessage_ARG_ChatMessageContent_content__", "Content"},
    {19253, "__RPC_Fight_NotifyFightMessage_ARG_ChatMessageContent_content__", "Content"},
    {13008, "__RPC_Friend_NotifyFriendRecentChat_ARG_uint64_id_ChatMessageContent_content__", "Content"},
    {31009, "__RPC_ChatGroup_NotifyGroupRecentChat_ARG_uint64_id_ChatMessageContent_conent__", "Conent"},
    {CitySound, "__RPC_Chat_GetChatCitySound_RET_GetChatCitySoundMessage__", "ReturnValue"},
};

constexpr ChatFunction Sent[] = {
    {5020, "__RPC_Chat_SendChatCityMessage_ARG_ChatCityInfo_info_ChatMessageContent_content__", "Content"},
    {40007, "__RPC_Team_SendTeamMessage_ARG_ChatMessageContent_content__", "Content"},
    {1355, "__RPC_Logic_SendAllianceMessage_ARG_ChatMessageContent_content__", "Content"},
    {19252, "__RPC_Fight_SendChatFightMessage_ARG_ChatMessageContent_content__", "Content"},
    {31011, "__RPC_ChatGroup_CommunicationGroupMessage_ARG_ChatMessageContent_content_uint64_toId__", "Content"},
    {40006, "__RPC_Friend_CommunicationFriendMessage_ARG_ChatMessageContent_content_uint64_toId__", "Content"},
};

template <std::size_t N>
const ChatFunction* Find(const ChatFunction (&functions)[N], std::uint32_t funcId) {
    // Searches by the funcId member; the tables are short and need no order.
    const auto* found = std::ranges::find(functions, funcId, &ChatFunction::funcId);
    return found == std::end(functions) ? nullptr : found;
}

/// Joins the sender's id and the time in seconds, with a number behind them when that key is taken.
std::string NewKey(std::uint64_t characterId) {
    static std::set<std::string> taken;
    static std::string lastTime;
    const auto now = engine::DateTime::Now().Split();
    const std::string time = engine::Format("{0:D4}-{1:D2}-{2:D2} {3:D2}:{4:D2}:{5:D2}",
                                            {now.year, now.month, now.day, now.hour, now.minute, now.second});
    // Keys of another second differ by their time, so the old ones need not be remembered.
    if (time != lastTime) taken.clear();
    lastTime = time;
    const std::string first = std::to_string(characterId) + time;
    std::string key = first;
    // insert fails for a key already taken. With K as the id and time joined, three clips of one
    // sender in one second get K, "K 2" and "K 3".
    for (int i = 2; !taken.insert(key).second; ++i) key = first + " " + std::to_string(i);
    return key;
}

/// Clips of one byte or none count as missing.
std::string UnwrapClip(const std::string& clip) {
    // The limit handed to Unwrap is 32 * 16000 * 2 = 1,024,000 bytes.
    return clip.size() > 1 ? Unwrap(clip, LongestClip) : std::string();
}

}  // namespace

bool BringsVoiceClip(std::uint32_t funcId) {
    return Find(Received, funcId);
}

std::string StoreVoiceClip(std::uint32_t funcId, const std::string& payload,
                           const std::function<void(const std::string& key, const std::string& pcm)>& store) {
    const ChatFunction* function = Find(Received, funcId);
    if (!function) return payload;
    Contract message = Contract::Decode(function->contract, payload);
    // Checked first, because SetMessage below would create the missing content.
    if (!message.Count(function->content)) return payload;

    // Returns the content that is already there, so the changes below go into the message itself.
    Contract& content = message.SetMessage(function->content);
    const bool isAsked = funcId == CitySound;
    std::string pcm = UnwrapClip(content.Text(isAsked ? "bytes" : "SoundData"));
    // A chat message without a clip gets no key and is not stored, but is still encoded again.
    if (!pcm.empty()) {
        // The key must be in the content before the next line reads it back for the store.
        if (!isAsked) content.SetText("SoundKey", NewKey(static_cast<std::uint64_t>(content.Number("characterId"))));
        if (store) store(content.Text("SoundKey"), std::move(pcm));
    }
    return message.Encode();
}

std::string AttachVoiceClip(std::uint32_t funcId, const std::string& payload, std::string_view pcm, double seconds) {
    const ChatFunction* function = Find(Sent, funcId);
    if (!function || pcm.empty()) return payload;
    Contract message = Contract::Decode(function->contract, payload);
    // Creates the content if the payload has none; content that is there keeps its other fields,
    // such as the text.
    Contract& content = message.SetMessage(function->content);
    content.SetText("SoundData", Wrap(pcm));
    content.SetNumber("SoundTime", engine::ToInteger(seconds));
    return message.Encode();
}

}  // namespace client
