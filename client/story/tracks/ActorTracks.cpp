/*
 * Carries out clips that act when they begin, on the node bound to the track, on an object set in
 * the clip or on the open cut-scene. Where the effect must end with the clip, Act remembers the
 * bound node and OnStop undoes the change there. Changes of layers, faces and animator numbers
 * outlast their clip.
 */
#include "client/story/tracks/ActorTracks.h"

#include "client/objects/AnimatorIK.h"
#include "client/story/CutScene.h"
#include "client/story/TimelineMgr.h"
#include "engine/animate/Animator.h"
#include "engine/object/Layers.h"
#include "engine/object/Node.h"

namespace client {

using engine::Animator;
using engine::ClipFrame;
using engine::Node;
using engine::Ref;

namespace {

/// Null without a controller.
Ref<Animator> AnimatorOf(Ref<Node> node) {
    const Ref<Animator> animator = node ? node->Get<Animator>() : nullptr;
    return animator && animator->Controller() ? animator : nullptr;
}

}  // namespace

void TL_AnimatorControllorBehaviour::Act(const ClipFrame& frame) {
    animatorTrans = frame.bound;
    Switch(true);
}

void TL_AnimatorControllorBehaviour::OnStop(const ClipFrame&) {
    // Switches back only if the flag was set, so a stop without a start, or a second stop, changes
    // nothing.
    if (std::exchange(clipPlayed, false)) Switch(false);
}

// Turns one animator on and the other off: that of the node and that of its first child, the
// model. Both at once would move the same bones.
void TL_AnimatorControllorBehaviour::Switch(bool ownAnimator) const {
    if (!animatorTrans) return;
    if (const auto own = animatorTrans->Get<Animator>()) own->SetEnabled(ownAnimator);
    const auto model = animatorTrans->ChildCount() > 0 ? animatorTrans->Child(0)->Get<Animator>() : nullptr;
    if (model) model->SetEnabled(!ownAnimator);
}

void TL_AnimatorIKBehaviour::Act(const ClipFrame& frame) {
    curTrans = frame.bound;
    if (const auto look = curTrans ? curTrans->Get<AnimatorIK>() : nullptr) look->OnSetIKState(true, targetTransform);
}

void TL_AnimatorIKBehaviour::OnStop(const ClipFrame&) {
    clipPlayed = false;
    if (const auto look = curTrans ? curTrans->Get<AnimatorIK>() : nullptr) look->OnSetIKState(false, nullptr);
}

void TL_AnyLayerControllorBehaviour::Act(const ClipFrame&) {
    const auto animator = AnimatorOf(obj);
    if (!animator) return;
    // The base layer gets no weight, so with the default name only the number is set.
    if (layerName != "Base Layer") {
        const int layer = animator->LayerIndex(layerName);
        if (layer < 0) Logger::Error("{0}: its controller has no layer {1}", animator->Description(), layerName);
        animator->SetLayerWeight(layer, layerWeight);
    }
    animator->SetInteger(conditionName, Condition);
}

void TL_FaceControllorBehaviour::Act(const ClipFrame&) {
    const auto animator = AnimatorOf(obj);
    if (!animator || obj->ChildCount() == 0) return;
    // Comes before the changes below, so the cut-scene gets the animator with its former face.
    if (const auto scene = TimelineMgr::Shown()) scene->KeepFace(*animator);
    // -1 takes the weight of the face layer to 0 and leaves facetype alone; 3 gives weight 1 and
    // facetype 3.
    const bool hasFace = FaceCondition != -1;
    animator->SetLayerWeight(animator->LayerIndex("Face Layer"), hasFace ? 1 : 0);
    if (hasFace) animator->SetInteger("facetype", FaceCondition);
}

std::string TL_HideObjBehaviour::Mistake() const {
    return engine::LayerNumber(layerName) < 0 ? "there is no layer \"" + layerName + '"' : "";
}

void TL_HideObjBehaviour::Act(const ClipFrame&) {
    const int layer = engine::LayerNumber(layerName);
    // Mistake only reports an unknown layer, so the number is checked again before use.
    if (obj && layer >= 0) obj->SetLayerBelow(layer);
}

void ControllorOtherPlayable::Act(const ClipFrame&) {
    if (const auto scene = TimelineMgr::Shown()) scene->OnSetDirectorMuteState(mPlayableName, mState);
}

}  // namespace client
