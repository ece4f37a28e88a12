#pragma once

#include <optional>

#include "engine/object/Node.h"

namespace client {

/// The scale that a node had before a curve changed it, also when the node is used again after that.
class StartScale {
public:
    void Take(const engine::Node& node) {
        if (node.LocalScale() != mApplied) mStart = node.LocalScale();
    }
    void Apply(engine::Node& node, float factor) {
        mApplied = mStart * factor;
        node.SetLocalScale(*mApplied);
    }

private:
    glm::vec3 mStart{1};
    std::optional<glm::vec3> mApplied;
};

}  // namespace client
