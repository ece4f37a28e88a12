#pragma once

#include "engine/object/Component.h"

namespace client {

/// A control that the tutorial can show to the player.
class GuideNode : public engine::Component {
public:
    /// The number by which scripts name the control.
    int Index = 0;
    /// When a cell of a list is to be shown: the list.
    engine::Ref<engine::Node> grid;
    /// Seconds before the control stands out.
    float Delay = 0;
    /// A further hint beside it.
    engine::Ref<engine::Node> SubNode;
    /// Told to the scripts when it is pressed.
    float NextDelay = 0;
    /// Set while the tutorial waits for a control that may still be hidden.
    bool NeedShow = false;

private:
    BOOST_DESCRIBE_CLASS(GuideNode, (Component), (Index, grid, Delay, SubNode, NextDelay, NeedShow), (), ())
};

}  // namespace client
