/*
 * Finds the mouth shape for a moment of a recorded line and turns its percentages into weights.
 */
#include "client/core/LipSyncSequence.h"

#include <algorithm>

namespace client {

std::array<float, 5> LipSyncSequence::SampleFrame::Weights() const {
    std::array<float, 5> weights{};
    for (std::size_t i = 0; i < std::min(weights.size(), Visemes.size()); ++i)
        weights[i] = static_cast<float>(Visemes[i]) * 0.01f;
    return weights;
}

std::optional<LipSyncSequence::SampleFrame> LipSyncSequence::GetFrameAtTime(float time) const {
    // Written as a negation so that a time that is not a number also gives the closed mouth.
    if (!(time < length)) return SampleFrame{};
    if (entries.empty()) return std::nullopt;
    const float share = std::max(time, 0.0f) / length;
    // With a length of 2 seconds and 4 entries, time 1.1 gives share 0.55 and 2.2, so entry 2.
    // Rounding can reach the size itself, hence the limit below.
    const auto index = static_cast<std::size_t>(share * static_cast<float>(entries.size()));
    return entries[std::min(index, entries.size() - 1)];
}

}  // namespace client
