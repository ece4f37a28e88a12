#pragma once

namespace client {

class FightAction;

/// How an action ends. That comes when the animator leaves the state of the attack or is back at rest, and waits for
/// the bullets, the shield, the others who take part, the usual camera and the last reactions.
class FightEnd {
public:
    explicit FightEnd(FightAction& action) : mAction(action) {}

    /// Home again: it ends as soon as the animator is at rest.
    void AttackPlayOver();
    void PlayOver(bool bEvent);
    /// False when the scripts have ended the run.
    bool PlayHitOver();

    // The waits are over.

    /// The last bullet has ended.
    void PlayOverToLua();
    void OnShieldOver();
    /// A defender has taken his last hit.
    void OnReaction();

    /// Once a frame.
    void Update();
    bool MayRest() const { return !waitIdle && !awaitsReactions; }
    bool WaitsForRest() const { return waitIdle; }
    /// Another run takes the place of the present one.
    void Forget() { waitIdle = waitBullet = isWaitSheiding = awaitsReactions = false; }

private:
    void BeHelpOver();
    void PlayOverToLuaEx();
    void Finish();
    void TellLuaCastOver();

    FightAction& mAction;
    bool waitIdle = false, waitBullet = false, isWaitSheiding = false, awaitsReactions = false;
};

}  // namespace client
