/*
 * Blends a look at a node in and out by changing its weight a little on each IK pass. OnInit
 * settles which node is looked at, OnSetIKState sets the switch and the starting weight, and
 * OnAnimatorIK hands place and weight to the animator.
 */
#include "client/objects/AnimatorIK.h"

#include <algorithm>

#include "engine/object/Node.h"

namespace client {

using namespace engine;

void AnimatorIK::OnInit() {
    OwnAnimator = GetNode().Get<Animator>();
    if (!TargetPosition) return;
    const Ref<Node> child = FindChildLookAt ? GetChildByName(TargetPosition, ChildName) : nullptr;
    LookAtPosition = child ? child : TargetPosition;
}

Ref<Node> AnimatorIK::GetChildByName(Ref<Node> node, const std::string& name) {
    if (!node || node->Name() == name) return node;
    for (const Ref<Node> child : node->Children())
        if (const Ref<Node> found = GetChildByName(child, name)) return found;
    return nullptr;
}

void AnimatorIK::OnSetIKState(bool on, Ref<Node> target) {
    // A call that leaves the switch as it is does nothing, so a new target is not taken up then.
    if (on == IsOpenIK) return;
    IsOpenIK = on;
    CurWeight = on ? 0 : MaxWeight;
    if (!on || !target) return;
    TargetPosition = target;
    OnInit();
}

void AnimatorIK::OnAnimatorIK(int) {
    constexpr float step = 0.1f;
    // While fading out, the pass that reaches 0 still writes it to the animator; the passes after
    // it stop here.
    if (!LookAtPosition || !OwnAnimator || (!IsOpenIK && CurWeight == 0)) return;
    CurWeight = IsOpenIK ? std::min(MaxWeight, CurWeight + step) : std::max(0.0f, CurWeight - step);
    OwnAnimator->SetLookAtPosition(LookAtPosition->Position());
    OwnAnimator->SetLookAtWeight(CurWeight);
}

}  // namespace client
