#include "client/objects/StateHooks.h"

#include "client/objects/AniHeightManager.h"
#include "client/objects/FightPlayer.h"
#include "client/objects/ObjBaseEx.h"
#include "client/objects/ObjManagerEx.h"
#include "engine/animate/Animator.h"
#include "engine/base/Log.h"
#include "engine/object/Node.h"

namespace client {
namespace {

/// The object whose animator leaves the state. Null where a fight skipped it, and, after an error line, without an
/// object.
ObjBaseEx* WhoLeaves(const engine::Animator& animator, const engine::AnimatorState& state, const char* behaviour) {
    ObjBaseEx* object = ObjManagerEx::Instance().GetObj(animator);
    if (!object) engine::LogError(std::string(behaviour) + " Obj Missing : " + animator.GetNode().Name());
    const bool isSkipped = object && object->Action() && state.name == object->Action()->SkipStateName();
    return isSkipped ? nullptr : object;
}

}  // namespace

void OnPlayIdel::OnStateExit(engine::Animator& animator, const engine::AnimatorState& state, int) {
    if (ObjBaseEx* object = WhoLeaves(animator, state, "OnPlayIdel")) object->OnPlayIdle();
}

void AnimatorHeightChange::OnStateEnter(engine::Animator& animator, const engine::AnimatorState&, int) {
    AniHeightManager& heights = AniHeightManager::Instance();
    // Where a fight skipped the end of the last jump, its heights are still there.
    heights.Del(animator.GetNode());
    heights.Add(animator.GetNode());
}

void AnimatorHeightChangeOver::OnStateExit(engine::Animator& animator, const engine::AnimatorState& state, int) {
    if (WhoLeaves(animator, state, "AnimatorHeightChangeOver")) AniHeightManager::Instance().Del(animator.GetNode());
}

}  // namespace client
