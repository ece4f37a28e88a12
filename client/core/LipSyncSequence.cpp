#include "client/core/LipSyncSequence.h"

#include <algorithm>

namespace client {

std::optional<LipSyncSequence::SampleFrame> LipSyncSequence::GetFrameAtTime(float time) const {
    if (!(time < length)) return SampleFrame{};
    if (entries.empty()) return std::nullopt;
    const float share = std::max(time, 0.0f) / length;
    const auto index = static_cast<std::size_t>(share * static_cast<float>(entries.size()));
    return entries[std::min(index, entries.size() - 1)];
}

}  // namespace client
