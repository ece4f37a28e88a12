#pragma once

#include <string>

#include "engine/object/Component.h"

namespace engine {
class Types;
}

namespace client {

class FightAction;
class ObjBaseEx;

/// Beside the animator of a character: hears what its clips tell while a fight plays, and passes it on.
class AnimatorEvent : public engine::Component {
public:
    /// Off for actors of cut-scenes: their clips tell it to nobody.
    bool mNeedOperation = true;

    /// A hit; see FightHits.
    void OnAttackStartPoint(std::string slowdownData);
    void OnAttackStartPoint_Over(std::string slowdownData) { OnAttackStartPoint(std::move(slowdownData)); }
    void OnCurePoint();
    void OnCastBulletEvent();
    void OnCastBulletEvent_Over() { OnCastBulletEvent(); }
    void OnAttactOther(float time);
    void OnFloatDown();
    void OnPlayIdle();
    void OnHideOrShowWeapon(std::string value);

private:
    /// Gets the name of the node when the animator belongs to no object.
    using TellMissing = void (*)(const std::string& node);
    ObjBaseEx* Object(TellMissing tell) const;
    FightAction* Action(TellMissing tell) const;

    BOOST_DESCRIBE_CLASS(AnimatorEvent, (Component),
                         (mNeedOperation, OnAttackStartPoint, OnAttackStartPoint_Over, OnCurePoint, OnCastBulletEvent,
                          OnCastBulletEvent_Over, OnAttactOther, OnFloatDown, OnPlayIdle, OnHideOrShowWeapon),
                         (), ())
};

/// The behaviours for states of a controller in a fight, such as "AnimatorMoveGo". FightStates.cpp lists them.
void RegisterFightStates(engine::Types& types);

}  // namespace client
