#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/animate/AnimationClip.h"

namespace engine {

/// Gathers what clips say about the nodes below a root, layer over layer, and moves each of them once.
class PoseMixer {
public:
    /// Where the tracks of a clip go.
    using Binding = std::vector<std::uint32_t>;

    /// Finds the nodes of a clip. Their paths may begin at the root or anywhere below it.
    Binding Bind(const AnimationClip& clip, const Node& root);
    /// A node that others turn after each pose, so that it must come back even when no clip moves it.
    Ref<Node> BindTurning(std::string_view name, const Node& root);
    /// Puts the nodes below the root back to where they were when they were bound, and forgets all nodes.
    void Reset();

    // The steps of one pose: Begin; for each layer Add with every clip that is seen, then EndLayer; at last Write.

    void Begin();
    void Add(const AnimationClip& clip, const Binding& binding, float seconds, float weight);
    void EndLayer(float weight);
    /// The root itself is moved only on demand, and only by clips.
    void Write(bool movesRoot) const;

private:
    struct Part {
        Ref<Node> node;
        AnimationClip::Part part;
        bool isRoot;
        /// By some clip of this pose.
        bool isMoved = false;
        /// Of the layer that is gathered just now.
        float weight = 0;
        glm::vec4 sum{0};
        glm::vec4 rest{0};
        glm::vec4 value{0};
    };
    std::uint32_t FindPart(Ref<Node> node, AnimationClip::Part part, const Node& root);

    std::vector<Part> mParts;
    /// The parts that the layer moves.
    std::vector<std::uint32_t> mTouched;
};

}  // namespace engine
