#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string>

#include "client/objects/ObjAnimatorAction.h"
#include "client/resources/LoadTicket.h"
#include "engine/object/Ref.h"

namespace engine {
class Animator;
class AnimatorController;
}  // namespace engine

namespace client {

/// Gives the parameters that all controllers share the values from which characters begin.
void OnInitAnimatorParam(engine::Animator& animator);

/// Drives the animator of an object's model through the parameters, states and layers that all controllers share.
/// Until there is one, the last call of each kind waits for it.
class ObjAnimator {
public:
    /// A controller by its path without the ending, or empty for none.
    explicit ObjAnimator(const std::string& path);

    /// Calls back with false only when its controller is missing; the log then names the owner.
    void Load(const std::string& owner, std::function<void(bool hasController)> loadBack);
    /// Null takes the animator away; calls then wait for the next one.
    void SetAnimator(engine::Ref<engine::Animator> animator);
    /// Resets the layers and runs the calls that wait. Without any, the character rests.
    void AnimatorStart();
    void RemoveSelf();
    void Update();
    /// Null while there is no model.
    engine::Ref<engine::Animator> Ani() const { return ani; }
    bool bInit() const { return init && ani; }

    void Play(const std::string& parameter, int value);
    void Play(const std::string& trigger);
    void Play(const std::string& parameter, bool value);
    void Play(const std::string& parameter, float value);
    /// A state of the first layer.
    void PlayByPer(const std::string& state, float normalizedTime);
    void SetSpeed(float speed);
    /// Shows a face after a delay and for a duration, in seconds.
    void PlayFace(int face, float delay, float duration);
    void PlayFace(const std::string& keys) { faceAniAction.Play(keys); }
    void PlayMouth(const std::string& keys) { mouthAniAction.Play(keys); }
    /// Loads the shapes of a sound's line. The mouth follows them while its audioSource plays that sound.
    void PlayMouth(int soundId);
    ObjAnimatorAction& Mouth() { return mouthAniAction; }
    /// Shows a face with its mouth, unless the mouth plays a list of its own.
    void ShowFace(int face);
    /// Runs when the animator begins the next time.
    void AddAction(std::function<void()> action) { mWaiting[waitAction] = std::move(action); }
    /// Resets all triggers and plays the resting state.
    void Reset();

    void OnSetAnimatorLayerState(const std::string& layer, bool on);
    void OnSetPostureState(bool on) { OnSetAnimatorLayerState("Posture Layer", on); }

private:
    /// Kinds of calls that wait for the animator, in the order in which they run.
    enum Slot { action, perAction, faceAction, fightFaceAction, speedAction, waitAction, SlotCount };

    /// Runs the call that waits in the slot; false when none does.
    bool Run(Slot slot);
    void ShowMouth(int mouth);

    std::string resPath;
    LoadTicket mLoad;
    LoadTicket mSequenceLoad;
    std::shared_ptr<engine::AnimatorController> ac;
    engine::Ref<engine::Animator> ani;
    bool init = false;
    std::array<std::function<void()>, SlotCount> mWaiting;
    ObjAnimatorFightFace face{*this};
    ObjAnimatorAction faceAniAction{*this, AnimatorActionType::FACE};
    ObjAnimatorAction mouthAniAction{*this, AnimatorActionType::MOUTH};
};

}  // namespace client
