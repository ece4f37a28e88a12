#pragma once

#include "engine/object/Component.h"

namespace engine {

/// Shows what a simulated platform asks the player: an account, a permission. It stands for the screens that a phone
/// brings itself, and for its back key, which the platform answers as the function "exit".
class PlatformBox : public Component {
protected:
    void OnCreate() override;
    void OnGui() override;

private:
    std::string mTitle;  // of the question that was shown last

    BOOST_DESCRIBE_CLASS(PlatformBox, (Component), (), (), ())
};

}  // namespace engine
