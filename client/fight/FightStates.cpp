/*
 * Passes what an animator does in a fight on to the FightAction of the object it belongs to.
 * States come in through the behaviours: FightState asks WhoActs for the action and hands it to
 * the hooks that fit entering or leaving. Clip events come in through AnimatorEvent, which looks
 * the object up from the parent of its own node and can be switched off. Both ways drop the call
 * when no object is found, and differ in who hears of it. RegisterFightStates makes the behaviours
 * known to the engine under the names that the hooks carry.
 */
#include "client/fight/FightStates.h"

#include <algorithm>
#include <string_view>

#include "client/core/Logger.h"
#include "client/fight/FightAction.h"
#include "client/objects/ObjBaseEx.h"
#include "client/objects/ObjManagerEx.h"
#include "engine/animate/Animator.h"
#include "engine/base/Log.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"

namespace client {
namespace {

using engine::AnimatorState;

/// Behaviours whose missing objects the engine's log hears of, and not the server.
constexpr std::string_view LoggedByEngine[] = {"AnimatorTargetGo",  "AnimatorTargetBack", "AnimatorDead",
                                               "AnimatorOpenLayer", "AnimatorCloseLayer", "AnimatorDefaultState"};

/// Null for an animator of nobody. One whose object has gone is logged; models of scenes never had any.
FightAction* ActionOf(const engine::Animator& animator, const char* behaviour) {
    // The animator itself is the key here, while AnimatorEvent further down searches by the parent
    // of its node.
    const ObjBaseEx* object = ObjManagerEx::Instance().GetObj(animator);
    if (object) return FightAction::Of(*object);
    // An AnimatorEvent beside the animator is the sign of a character, so only then is a missing
    // object worth a message.
    if (!animator.GetNode().Get<AnimatorEvent>()) return nullptr;
    const std::string& node = animator.GetNode().Name();
    // The list holds string_views, so this compares text and not pointers. "vq AnimatorCastOver"
    // is not in it and goes to the Logger.
    if (std::ranges::find(LoggedByEngine, behaviour) != std::end(LoggedByEngine))
        engine::LogError(std::string(behaviour) + " Obj Missing : " + node);
    else
        Logger::Error("{0} Obj Missing : {1}", behaviour, node);
    return nullptr;
}

/// Null also in the state in which a skill was skipped.
FightAction* WhoActs(const engine::Animator& animator, const AnimatorState& state, const char* behaviour) {
    FightAction* action = ActionOf(animator, behaviour);
    // Without an action there is no skip state to compare with, so null simply passes through.
    const bool isSkipped = action && state.name == action->SkipStateName();
    return isSkipped ? nullptr : action;
}

enum class When { Enter, Exit };

// Used as a template argument by reference, so each hook must be a constant with static storage.
// `act` is a plain function pointer: a lambda given for it may not capture anything.
struct Hook {
    const char* name;
    When when;
    void (*act)(FightAction& action, const AnimatorState& state);
    // Differs from `name` where the log wants a prefix. ActionOf also picks the log by it, so a
    // change here can move the message to the other log.
    const char* logName = name;
};

/// One or two rows of the list below.
template <const Hook&... hooks>
class FightState : public engine::StateBehaviour {
public:
    void OnStateEnter(engine::Animator& animator, const AnimatorState& state, int) override {
        (Act(hooks, When::Enter, animator, state), ...);
    }
    void OnStateExit(engine::Animator& animator, const AnimatorState& state, int) override {
        (Act(hooks, When::Exit, animator, state), ...);
    }

private:
    static void Act(const Hook& hook, When when, const engine::Animator& animator, const AnimatorState& state) {
        // Checked before the action is looked up. Otherwise FightState<Dead, Revived> would report
        // a missing object twice for one change of state.
        if (hook.when != when) return;
        if (FightAction* action = WhoActs(animator, state, hook.logName)) hook.act(*action, state);
    }

    BOOST_DESCRIBE_CLASS(FightState, (engine::StateBehaviour), (), (), ())
};

// A template, so that each move yields a function of its own that fits Hook::act without a
// capture.
template <MoveActionType move>
void Move(FightAction& action, const AnimatorState&) {
    action.ways.OnStateExit(move);
}

// The id is read first, so that the call to the scripts needs nothing from the action after both
// parts have handled the death. The scripts hear of it last.
void Die(FightAction& action, const AnimatorState&) {
    const std::uint64_t id = action.Id();
    action.OnDead();
    action.defence.OnDead();
    LuaCall::Do(LuaFunc::OnDeadOver, id);
}

constexpr Hook MoveGo{"AnimatorMoveGo", When::Exit, Move<MoveActionType::Forword>};
constexpr Hook TargetGo{"AnimatorTargetGo", When::Exit, Move<MoveActionType::TargetGo>};
constexpr Hook TargetBack{"AnimatorTargetBack", When::Exit, Move<MoveActionType::TargetBack>};
constexpr Hook MoveBack{"AnimatorMoveBack", When::Exit, Move<MoveActionType::Back>};
// Lock and unlock hang on two different states: one call comes on entering this state, the other
// on leaving that of MoveBackUnlock.
constexpr Hook MoveBacklock{"AnimatorMoveBacklock", When::Enter,
                            [](FightAction& action, const AnimatorState&) { action.OnStateEnterLock(); }};
constexpr Hook MoveBackUnlock{"AnimatorMoveBackUnlock", When::Exit,
                              [](FightAction& action, const AnimatorState&) { action.OnStateExitUnLock(); }};
/// Shows everything that the action lists for the state.
constexpr Hook PlayEffect{"AnimatorPlayEffect", When::Enter, [](FightAction& action, const AnimatorState& state) {
                              // A state whose name is not known yields nothing, and then no effect
                              // is played.
                              if (const auto name = ObjManagerEx::GetAnimatorStateInfoName(state))
                                  action.show.OnPlayEffect(*name);
                          }};
constexpr Hook CastOver{"AnimatorCastOver", When::Exit,
                        [](FightAction& action, const AnimatorState&) { action.end.PlayOver(true); },
                        "vq AnimatorCastOver"};
constexpr Hook CheckDead{
    "AnimatorCheckDead", When::Enter,
    [](FightAction& action, const AnimatorState&) { action.Tell(LuaFunc::CheckDead, action.Id()); },
    "vq AnimatorCheckDead"};
// Shares its name with Revived below. Both must therefore go into one FightState, which is
// registered once.
constexpr Hook Dead{"AnimatorDead", When::Enter, Die};
constexpr Hook Revived{"AnimatorDead", When::Exit,
                       [](FightAction& action, const AnimatorState&) { action.OnRevived(); }};

/// The character is at rest again, also after a skipped skill.
class AnimatorDefaultState : public engine::StateBehaviour {
public:
    // Asks ActionOf and not WhoActs, which gives null in the skip state and would swallow the rest
    // that follows a skipped skill.
    void OnStateEnter(engine::Animator& animator, const AnimatorState&, int) override {
        if (FightAction* action = ActionOf(animator, "AnimatorDefaultState")) action->OnRest();
    }

private:
    BOOST_DESCRIBE_CLASS(AnimatorDefaultState, (StateBehaviour), (), (), ())
};

/// Leaving the state switches a layer on, or off.
template <bool isOn>
class AnimatorLayer : public engine::StateBehaviour {
public:
    std::string gLayerName;

    // In the skip state the layer stays as it is, because WhoActs gives null there. Both names are
    // in LoggedByEngine, so a missing object goes to the engine's log.
    void OnStateExit(engine::Animator& animator, const AnimatorState& state, int) override {
        if (FightAction* action = WhoActs(animator, state, isOn ? "AnimatorOpenLayer" : "AnimatorCloseLayer"))
            action->OnChangeLayer(gLayerName, isOn ? 1 : 0);
    }

private:
    BOOST_DESCRIBE_CLASS(AnimatorLayer, (engine::StateBehaviour), (gLayerName), (), ())
};

}  // namespace

// A new hook works only once it is added here. Taking the name from the hook keeps registration
// and hook in step.
void RegisterFightStates(engine::Types& types) {
    types.Add<FightState<MoveGo>>(MoveGo.name);
    types.Add<FightState<TargetGo>>(TargetGo.name);
    types.Add<FightState<TargetBack>>(TargetBack.name);
    types.Add<FightState<MoveBack>>(MoveBack.name);
    types.Add<FightState<MoveBacklock>>(MoveBacklock.name);
    types.Add<FightState<MoveBackUnlock>>(MoveBackUnlock.name);
    types.Add<FightState<PlayEffect>>(PlayEffect.name);
    types.Add<FightState<CastOver>>(CastOver.name);
    types.Add<FightState<CheckDead>>(CheckDead.name);
    // Entering the state runs Die, leaving it runs OnRevived; the hook that does not fit returns
    // at once.
    types.Add<FightState<Dead, Revived>>(Dead.name);
    types.Add<AnimatorDefaultState>();
    types.Add<AnimatorLayer<true>>("AnimatorOpenLayer");
    types.Add<AnimatorLayer<false>>("AnimatorCloseLayer");
}

// The events of clips.

namespace {

// One of these three goes to Object() with each event and decides who hears that the object is
// missing.
void TellNobody(const std::string&) {}
void TellEngineLog(const std::string& node) {
    engine::LogError("AnimatorEvent Obj Missing : " + node);
}
void TellLogger(const std::string& node) {
    Logger::Error("vq AnimatorEvent Obj Missing : {0}", node);
}

}  // namespace

// The switch is read before the search, so a component that is switched off reports nothing. The
// result may be null, and callers must check it.
ObjBaseEx* AnimatorEvent::Object(TellMissing tell) const {
    if (!mNeedOperation) return nullptr;
    ObjBaseEx* object = ObjManagerEx::Instance().GetObj(GetNode().Parent());
    if (!object) tell(GetNode().Name());
    return object;
}

// Only a missing object is told. When the object is there, the result of FightAction::Of is passed
// on without a message.
FightAction* AnimatorEvent::Action(TellMissing tell) const {
    const ObjBaseEx* object = Object(tell);
    return object ? FightAction::Of(*object) : nullptr;
}

// OnAttackStartPoint_Over ends up here too, so both events have the same effect.
void AnimatorEvent::OnAttackStartPoint(std::string slowdownData) {
    if (FightAction* action = Action(TellNobody)) action->hits.OnAttackStartPoint(slowdownData);
}
void AnimatorEvent::OnCurePoint() {
    if (FightAction* action = Action(TellNobody)) action->hits.OnCurePoint();
}
void AnimatorEvent::OnCastBulletEvent() {
    if (FightAction* action = Action(TellEngineLog)) action->bullets.OnCastBulletEnvet();
}
void AnimatorEvent::OnAttactOther(float time) {
    if (FightAction* action = Action(TellEngineLog)) action->ways.OnAttactOther(time);
}
void AnimatorEvent::OnFloatDown() {
    if (FightAction* action = Action(TellLogger)) action->hits.OnFloatDown();
}
// This event and the one for the weapon go to the object itself and need no action.
void AnimatorEvent::OnPlayIdle() {
    if (ObjBaseEx* object = Object(TellLogger)) object->OnPlayIdle();
}
void AnimatorEvent::OnHideOrShowWeapon(std::string value) {
    if (ObjBaseEx* object = Object(TellNobody)) object->OnHideOrShowWeapon(value);
}

}  // namespace client
