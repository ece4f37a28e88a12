#pragma once

#include <string>
#include <vector>

#include "engine/math/Types.h"
#include "engine/object/Asset.h"
#include "engine/object/Enlisted.h"
#include "engine/object/Ref.h"

namespace engine {

class Node;

/// The content of a clip.
struct ClipData {
    enum class Part { Position, Rotation, Scale };
    /// How one part of one node's local pose changes. Rotations are quaternions (x, y, z, w).
    struct Track {
        /// The node's path below the one that the clip is played on; empty for that itself.
        std::string node;
        Part part = Part::Position;
        /// Holds each value until the next key.
        bool steps = false;
        std::vector<float> times;
        std::vector<glm::vec4> values;

        glm::vec4 At(float time) const;
    };

    std::string name;
    float length = 0;
    std::vector<Track> tracks;
};

/// Sets a part of a node's local pose to the value of a track.
void SetPart(Node& node, ClipData::Part part, glm::vec4 value);

/// Recorded movements of nodes. Made on the main thread.
class AnimationClip : public Asset, public ClipData {
public:
    AnimationClip() = default;
    explicit AnimationClip(ClipData data) : ClipData(std::move(data)) {}

    /// In bytes.
    std::size_t MemorySize() const;

private:
    Enlisted<AnimationClip> mEnlisted{*this};
};

/// The nodes that a clip moves, found once.
class ClipBinding {
public:
    ClipBinding() = default;
    ClipBinding(std::shared_ptr<AnimationClip> clip, const Node& root);
    /// Moves the nodes to where they are at that time.
    void Apply(float time) const;
    const std::shared_ptr<AnimationClip>& Clip() const { return mClip; }

private:
    std::shared_ptr<AnimationClip> mClip;
    std::vector<Ref<Node>> mNodes;
};

}  // namespace engine
