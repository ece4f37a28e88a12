#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "client/fight/FightDefence.h"
#include "client/lua/LuaFunc.h"
#include "client/tables/FightRecords.h"
#include "engine/run/Routine.h"

namespace client {

class FightAction;

/// Shows what the lists of an action name for a state of its animator or for a hit. Whatever waits is started with
/// FightAction::Order, so that a reset ends it.
class FightPresentation {
public:
    /// The summoning of characters leaves the pictures out.
    static inline bool isNeedJumpAoYi = false;

    explicit FightPresentation(FightAction& action) : mAction(action) {}

    /// The animator enters a state.
    void OnPlayEffect(const std::string& stateName);
    /// Pictures that come before the first animation; the state does not show them again.
    void OnPlayTexture(const std::string& stateName);
    /// A defender has taken the hit with that number, from 0.
    void OnPlayHit(const FightDefence::Attack& attack, int hit);

    void StopSounds();
    /// The end of an action: its sounds go on.
    void ForgetSounds() { SoundTagList.clear(); }

private:
    void PlayEffect(int id);
    void PlayTexture(int id);
    void PlaySound(int id);

    // Routines. They hold the player, whose object may go meanwhile.

    using Player = std::shared_ptr<FightAction>;
    static engine::Routine RunTexture(Player action, std::shared_ptr<const FightRun> run,
                                      std::shared_ptr<const FightTextureRecord> row);
    static engine::Routine RunSoundHit(Player action, float time);
    static engine::Routine RunCut(LuaFunc cut, float time);

    FightAction& mAction;
    /// By the tags of their plays.
    std::vector<std::uint32_t> SoundTagList;
};

}  // namespace client
