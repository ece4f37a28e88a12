#pragma once

#include <vector>

#include "engine/object/Ref.h"

namespace engine {
class Node;
class Widget;
}  // namespace engine

namespace client {

/// Holds what is being dragged above everything else.
class DragLift {
public:
    /// Lifts all widgets of the node and below it, unless that was done before.
    void Raise(const engine::Node& node);
    /// Puts them back, but for those that got another depth meanwhile. False when nothing was held.
    bool Lower();
    bool IsRaised() const { return mIsRaised; }

private:
    struct Raised {
        engine::Ref<engine::Widget> widget;
        int depth;
    };
    bool mIsRaised = false;
    std::vector<Raised> mWidgets;
};

}  // namespace client
