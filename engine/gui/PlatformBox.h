#pragma once

#include "engine/math/Types.h"
#include "engine/object/Component.h"

namespace engine {

class SimulatedPlugin;

/// Shows what a simulated platform asks the player: an account, a permission. It stands for the screens that a phone
/// brings itself: while one is open the game hears nothing. Its back key gives the last answer; without a question the
/// platform answers it as the function "exit".
class PlatformBox : public Component {
protected:
    void OnCreate() override;
    void OnGui() override;

private:
    void Show(SimulatedPlugin& plugin);

    /// Where the player touched last before the question came, from the top left. No answer lies there.
    glm::vec2 mFinger{0};
    /// As a phone does, the back key then only puts the keyboard away.
    bool mIsTyping = false;

    BOOST_DESCRIBE_CLASS(PlatformBox, (Component), (), (), ())
};

}  // namespace engine
