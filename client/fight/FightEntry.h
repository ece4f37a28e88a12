#pragma once

#include <cstdint>
#include <memory>

#include "client/fight/FightRequest.h"
#include "engine/run/Routine.h"

namespace client {

class ObjBaseEx;

/// How the scripts' wish for an action becomes actions that play. Whatever prevents one, the scripts hear of its end,
/// so that a fight never waits for what will not come.
namespace FightEntry {

/// Begins when the usual camera of the fight shows.
engine::Routine StartPlayAction(std::shared_ptr<FightRequest> request);
void PlayAction(const std::shared_ptr<FightRequest>& request);
/// 0 when all who take part have begun; else nobody has.
int TryPlayAction(const std::shared_ptr<FightRequest>& request);
/// The scripts hear of the end of what will not be played.
void TellRefused(const FightRequest& request);
/// Answers in place of a unit that can't end its part any more: when the partners have not done so either, and the
/// scripts have neither removed nor skipped the unit, nor told it to act anew. They may have given it another id.
engine::Routine AnswerFor(std::shared_ptr<FightRun> run, std::weak_ptr<ObjBaseEx> unit);

/// The scripts' answer to a hit: the defender takes it.
void OnPlayDefHit(std::uint64_t defId, std::uint64_t attId, float defSlowdown, float defDelay);
/// Ends what an object plays or is about to play, as if it had never begun.
void OnClearAllSkillEffect(std::uint64_t objId);

// The speed of the whole game.

void SetAllPlayerActionSpeed(float speed);
void PauseAction();
void ResumeAction();

}  // namespace FightEntry
}  // namespace client
