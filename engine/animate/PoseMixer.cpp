/*
 * Blends the poses of several clips and sets each bound position, rotation or scale once per pose.
 * Binding turns the tracks of a clip into indices of one shared list, so clips that move the same
 * part of a node meet in one entry. Each layer gathers a weighted sum there, which is then laid
 * over the result of the layers before it, starting from the rest value. Reset empties the list,
 * so bindings made earlier must not be used after it.
 */
#include "engine/animate/PoseMixer.h"

#include <algorithm>

#include "engine/object/Node.h"

namespace engine {
namespace {

// Keeps the place of a track whose node was not found, because Add pairs indices and tracks by
// their position.
constexpr std::uint32_t Nowhere = ~0u;

// For "Hips/Spine", "Hips" is searched from the root and "Spine" is followed from there. An empty
// path means the root itself.
Ref<Node> FindBone(std::string_view path, const Node& root) {
    if (path.empty()) return const_cast<Node&>(root);
    const auto slash = path.find('/');
    const Ref<Node> first = root.FindChild(path.substr(0, slash));
    return first && slash != std::string_view::npos ? first->FindPath(path.substr(slash + 1)) : first;
}

glm::vec4 Read(const Node& node, AnimationClip::Part part) {
    const glm::quat rotation = node.LocalRotation();
    switch (part) {
        case AnimationClip::Part::Position:
            return glm::vec4(node.LocalPosition(), 0);
        case AnimationClip::Part::Scale:
            return glm::vec4(node.LocalScale(), 0);
        default:
            return {rotation.x, rotation.y, rotation.z, rotation.w};
    }
}

/// Rotations x and -x are the same: the one that is nearer to the other value.
glm::vec4 Nearer(glm::vec4 rotation, glm::vec4 other) {
    return glm::dot(rotation, other) < 0 ? -rotation : rotation;
}

}  // namespace

std::uint32_t PoseMixer::FindPart(Ref<Node> node, AnimationClip::Part part, const Node& root) {
    if (!node) return Nowhere;
    const auto known = std::ranges::find_if(mParts, [&](const Part& p) { return p.node == node && p.part == part; });
    // A known part keeps its first rest value, so a clip that is bound in the middle of a pose
    // does not take that pose for the rest.
    if (known != mParts.end()) return static_cast<std::uint32_t>(known - mParts.begin());
    const glm::vec4 rest = Read(*node, part);
    mParts.push_back({.node = node, .part = part, .isRoot = node.Get() == &root, .rest = rest, .value = rest});
    return static_cast<std::uint32_t>(mParts.size() - 1);
}

PoseMixer::Binding PoseMixer::Bind(const AnimationClip& clip, const Node& root) {
    Binding binding;
    binding.reserve(clip.tracks.size());
    for (const AnimationClip::Track& track : clip.tracks)
        binding.push_back(FindPart(FindBone(track.node, root), track.part, root));
    return binding;
}

Ref<Node> PoseMixer::BindTurning(std::string_view name, const Node& root) {
    const Ref<Node> node = root.FindChild(name);
    FindPart(node, AnimationClip::Part::Rotation, root);
    return node;
}

void PoseMixer::Reset() {
    for (const Part& part : mParts)
        if (part.node && !part.isRoot) SetPart(*part.node, part.part, part.rest);
    mParts.clear();
}

void PoseMixer::Begin() {
    for (Part& part : mParts) {
        part.value = part.rest;
        part.isMoved = false;
    }
}

void PoseMixer::Add(const AnimationClip& clip, const Binding& binding, float seconds, float weight) {
    if (weight <= 0) return;
    for (std::size_t i = 0; i < binding.size(); ++i) {
        if (binding[i] == Nowhere) continue;
        Part& part = mParts[binding[i]];
        const glm::vec4 value = clip.tracks[i].At(seconds);
        // Zero marks the first clip of this layer to reach the part. The sum is set, not added to,
        // because EndLayer clears only the weight.
        if (part.weight == 0) {
            mTouched.push_back(binding[i]);
            part.sum = value * weight;
        } else {
            // Without the flip, x and -x would cancel each other out although they are the same
            // rotation.
            part.sum += (part.part == AnimationClip::Part::Rotation ? Nearer(value, part.sum) : value) * weight;
        }
        part.weight += weight;
    }
}

void PoseMixer::EndLayer(float weight) {
    for (const std::uint32_t index : mTouched) {
        Part& part = mParts[index];
        // Two clips of weight 0.25 give their mean with a share of 0.5, so half of the lower
        // layers still shows. Weights that add up to more than 1 count as 1.
        const float share = std::min(part.weight, 1.0f) * weight;
        const glm::vec4 value = part.sum / part.weight;
        part.weight = 0;
        part.isMoved = true;
        if (share >= 1)
            part.value = value;
        else if (part.part == AnimationClip::Part::Rotation)
            part.value = Nearer(part.value, value) * (1 - share) + value * share;
        else
            part.value += (value - part.value) * share;
    }
    mTouched.clear();
}

void PoseMixer::Write(bool movesRoot) const {
    for (const Part& part : mParts) {
        // Parts below the root are written even when no clip moved them, which brings them back to
        // rest.
        if (!part.node || (part.isRoot && !(movesRoot && part.isMoved))) continue;
        const bool turns = part.part == AnimationClip::Part::Rotation;
        // Weighted sums of quaternions lose their unit length; it is restored here, once for all
        // layers.
        SetPart(*part.node, part.part, turns ? glm::normalize(part.value) : part.value);
    }
}

}  // namespace engine
