#pragma once

namespace engine {
class Animator;
}

namespace client {

struct FightRun;

/// Names in the row of an action that nothing answers to: parameters that the animator lacks, and states that are no
/// rows of "FightAniState". Without a word the action would stand still, or show nothing. Each is logged once.
void TellRowFaults(const FightRun& run, const engine::Animator& animator);

}  // namespace client
