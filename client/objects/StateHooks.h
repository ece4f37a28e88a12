#pragma once

#include "engine/animate/StateBehaviour.h"

namespace client {

// Callbacks for the states of a character's controller. Leaving a state in which a fight skipped its skill does
// nothing.

/// When its state is left, the character rests, and the scripts hear of it.
class OnPlayIdel : public engine::StateBehaviour {
public:
    void OnStateExit(engine::Animator& animator, const engine::AnimatorState& state, int layer) override;
    BOOST_DESCRIBE_CLASS(OnPlayIdel, (StateBehaviour), (), (), ())
};

/// From entering its state on, large and small models jump equally high; see AniHeightManager.
class AnimatorHeightChange : public engine::StateBehaviour {
public:
    void OnStateEnter(engine::Animator& animator, const engine::AnimatorState& state, int layer) override;
    BOOST_DESCRIBE_CLASS(AnimatorHeightChange, (StateBehaviour), (), (), ())
};

/// Ends the effect of AnimatorHeightChange when its state is left.
class AnimatorHeightChangeOver : public engine::StateBehaviour {
public:
    void OnStateExit(engine::Animator& animator, const engine::AnimatorState& state, int layer) override;
    BOOST_DESCRIBE_CLASS(AnimatorHeightChangeOver, (StateBehaviour), (), (), ())
};

/// Controllers name it; it does nothing.
class AnimatorSpringBoneExtend : public engine::StateBehaviour {
    BOOST_DESCRIBE_CLASS(AnimatorSpringBoneExtend, (StateBehaviour), (), (), ())
};

}  // namespace client
