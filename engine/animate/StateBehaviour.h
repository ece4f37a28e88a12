#pragma once

#include <boost/describe/class.hpp>
#include <string>

#include "engine/object/Asset.h"

namespace engine {

class Animator;

/// A state of an animator's layer, as it is or was.
struct AnimatorState {
    std::string name;
    /// 1 is the end of the clip, 2.5 the middle of its third run.
    float normalizedTime = 0;
};

/// Code that runs with a state of a controller. One object serves all animators, so it keeps nothing about any of them.
/// It may stop them, destroy them or start other states.
class StateBehaviour : public DataRecord {
public:
    virtual void OnStateEnter(Animator&, const AnimatorState&, int /*layer*/) {}
    /// Before the next state is entered. Not told when the controller is taken away.
    virtual void OnStateExit(Animator&, const AnimatorState&, int /*layer*/) {}

    BOOST_DESCRIBE_CLASS(StateBehaviour, (DataRecord), (), (), ())
};

}  // namespace engine
