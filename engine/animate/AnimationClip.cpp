/*
 * Samples recorded tracks and writes the values into nodes. A ClipBinding looks up the node of
 * each track once; Apply then asks Track::At for the value at a time and passes it to SetPart.
 * Values travel as four floats, whatever part they are for.
 */
#include "engine/animate/AnimationClip.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Space.h"
#include "engine/object/Node.h"

namespace engine {
namespace {

// The constructor of glm::quat takes w first, while keys store it last.
glm::quat ToRotation(glm::vec4 value) {
    return glm::quat(value.w, value.x, value.y, value.z);
}

/// Neighbouring keys are mostly a few degrees apart. Linear interpolation is then within 0.001 degrees of the arc, and
/// takes no trigonometry.
glm::vec4 Turned(glm::vec4 from, glm::vec4 to, float factor) {
    constexpr float Close = 0.998f;  // the cosine of half of 7 degrees
    const float cosine = glm::dot(from, to);
    // A quaternion and its negative are the same rotation, so the sign is flipped to go the short
    // way. A point on the straight line between them is shorter than 1, hence the normalizing.
    if (std::abs(cosine) > Close) return glm::normalize(from + ((cosine < 0 ? -to : to) - from) * factor);
    const glm::quat rotation = Slerp(ToRotation(from), ToRotation(to), factor);
    return {rotation.x, rotation.y, rotation.z, rotation.w};
}

}  // namespace

std::size_t AnimationClip::MemorySize() const {
    // Counts the keys only, at 4 + 16 = 20 bytes each.
    std::size_t bytes = 0;
    for (const Track& track : tracks) bytes += track.times.size() * (sizeof(float) + sizeof(glm::vec4));
    return bytes;
}

glm::vec4 ClipData::Track::At(float time) const {
    if (values.empty()) return glm::vec4(0, 0, 0, 1);
    // Finds the first key later than the time, so the times must be sorted. With keys at 0, 1 and
    // 3, time 2 gives the factor (2 - 1) / (3 - 1) = 0.5. Keys at equal times are passed together,
    // so the divisor is not zero.
    const auto next = static_cast<std::size_t>(std::upper_bound(times.begin(), times.end(), time) - times.begin());
    if (next == 0) return values.front();
    if (next == times.size() || steps) return values[next - 1];
    const float factor = (time - times[next - 1]) / (times[next] - times[next - 1]);
    const glm::vec4 from = values[next - 1], to = values[next];
    return part == Part::Rotation ? Turned(from, to, factor) : from + (to - from) * factor;
}

void SetPart(Node& node, ClipData::Part part, glm::vec4 value) {
    switch (part) {
        case ClipData::Part::Position:
            return node.SetLocalPosition(value);
        case ClipData::Part::Rotation:
            return node.SetLocalRotation(ToRotation(value));
        case ClipData::Part::Scale:
            return node.SetLocalScale(value);
    }
}

ClipBinding::ClipBinding(std::shared_ptr<AnimationClip> clip, const Node& root) : mClip(std::move(clip)) {
    // Keeps one entry per track, found or not, because Apply pairs nodes and tracks by index.
    for (const AnimationClip::Track& track : mClip->tracks)
        mNodes.push_back(track.node.empty() ? Ref<Node>(const_cast<Node&>(root)) : root.FindPath(track.node));
}

void ClipBinding::Apply(float time) const {
    for (std::size_t i = 0; i < mNodes.size(); ++i) {
        const AnimationClip::Track& track = mClip->tracks[i];
        if (mNodes[i]) SetPart(*mNodes[i], track.part, track.At(time));
    }
}

}  // namespace engine
