#pragma once

#include <string>

#include "engine/object/Component.h"

namespace client {

/// Beside the collider of a card in the scene: tells the scripts of a tap, and where it was in the units of windows.
class NotifyCardClick : public engine::Component {
public:
    /// The script function, called with the index, x and y.
    std::string FuncName;
    int Index = 0;

    void SetIndex(int index) { Index = index; }
    void NotifyOneCardClick();

private:
    BOOST_DESCRIBE_CLASS(NotifyCardClick, (Component), (FuncName, Index, NotifyOneCardClick), (), ())
};

}  // namespace client
