#pragma once

#include "engine/math/Types.h"
#include "engine/object/Node.h"

namespace engine {

/// Helpers of the toolkit and its users for nodes.
class WidgetToolsEx {
public:
    /// Moves a node below another one and tells the widgets on it and below.
    static void SetParentEX(Ref<Node> trans, Ref<Node> parent);
    /// On the node itself or the nearest one above it that has one.
    template <class T>
    static Ref<T> GetComponentInParentFirst(Ref<Node> trans) {
        return trans ? trans->GetAbove<T>() : nullptr;
    }
    /// The box around all widgets that are active on a node and below it, in the space of another node; empty without
    /// any.
    static Bounds WidgetBounds(const Node& space, const Node& content);
};

}  // namespace engine
