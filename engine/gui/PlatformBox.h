#pragma once

#include "engine/object/Component.h"

namespace engine {

/// Shows what a simulated platform asks the player: an account, a permission. It stands for the screens that a phone
/// brings itself.
class PlatformBox : public Component {
protected:
    void OnCreate() override;
    void OnGui() override;

private:
    BOOST_DESCRIBE_CLASS(PlatformBox, (Component), (), (), ())
};

}  // namespace engine
