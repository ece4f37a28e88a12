#pragma once

namespace client {

class FightAction;

/// How an action ends. Whoever knows that something is over says so, in any order. What else has to come before the
/// answer is looked at in one place, and again in each frame: PlayOverToLuaEx.
class FightEnd {
public:
    explicit FightEnd(FightAction& action) : mAction(action) {}

    /// The object is home again. That is an end as soon as its animator is at rest.
    void AttackPlayOver();
    /// The cast is over.
    void PlayOver(bool bEvent);
    /// Nothing is left to hit. False when the scripts have ended the run.
    bool PlayHitOver();
    /// The last bullet has ended.
    void PlayOverToLua();
    /// The scripts have shown the others again.
    void OnShieldOver() { PlayOverToLuaEx(); }
    /// A death or a blow takes away the states that would bring back the tones and the camera, and make further hits.
    void BreakOff();

    /// Once a frame.
    void Update();
    bool WaitsForRest() const { return waitIdle; }
    /// Another run takes the place of the present one.
    void Forget() { waitIdle = false; }

private:
    void BeHelpOver();
    void PlayOverToLuaEx();
    void EndPart();
    void MakeUpForStates();
    void Answer();
    void GiveBackScene();
    void TellLuaCastOver();

    FightAction& mAction;
    bool waitIdle = false;
};

}  // namespace client
