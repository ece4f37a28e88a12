#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

namespace client {

/// Whether messages of this function may bring a voice clip.
bool BringsVoiceClip(std::uint32_t funcId);

/// Takes the clip out of a received message and gives the payload for the scripts: in it stands the key under which the
/// clip was stored. Throws BadBytes for a message or clip that is damaged.
std::string StoreVoiceClip(std::uint32_t funcId, const std::string& payload,
                           const std::function<void(const std::string& key, const std::string& pcm)>& store);

/// Puts a recorded clip into a chat message that is sent; messages of other functions stay as they are. Throws BadBytes
/// for a payload that is no chat message.
std::string AttachVoiceClip(std::uint32_t funcId, const std::string& payload, std::string_view pcm, double seconds);

}  // namespace client
