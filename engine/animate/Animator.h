#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animate/AnimatorController.h"
#include "engine/animate/PoseMixer.h"
#include "engine/animate/StateBehaviour.h"
#include "engine/math/Types.h"
#include "engine/object/Component.h"

namespace engine {

/// Moves the bones below its node as a controller tells. In each frame it looks for transitions, sends the events that
/// its clips passed, poses the bones, and lets others turn some of them to a point (`LookAtComponent`).
///
/// Unknown names of parameters, layers and states are ignored: controllers differ in what they know.
class Animator : public Component {
public:
    /// 0 holds everything; triggers wait.
    float speed = 1;
    /// Whether clips move the animator's own node too.
    bool rootMotion = false;
    /// Parameters that begin here with other values than those of the controller.
    std::map<std::string, float> startValues;

    const std::shared_ptr<AnimatorController>& Controller() const { return mController; }
    /// Begins it from its start, also when it is the same. Behaviours of the old one are not told.
    void SetController(std::shared_ptr<AnimatorController> controller);
    /// The node that the bones stand below; the animator's own until another is given.
    Ref<Node> Avatar() const;
    void SetAvatar(Ref<Node> root);
    /// Looks for the bones again, after others were put in their place.
    void Rebind();

    /// None without a controller.
    const std::vector<AnimatorController::Parameter>& Parameters() const;
    int Integer(std::string_view parameter);
    float Real(std::string_view parameter);
    bool Switch(std::string_view parameter);
    void SetInteger(std::string_view parameter, int value);
    void SetReal(std::string_view parameter, float value);
    void SetSwitch(std::string_view parameter, bool value);
    /// Stays set until a transition uses it.
    void SetTrigger(std::string_view parameter);
    void ResetTrigger(std::string_view parameter);
    /// Set, and not used yet.
    bool Trigger(std::string_view parameter);

    int LayerCount() const;
    /// -1 for none.
    int LayerIndex(std::string_view name) const;
    float LayerWeight(int layer);
    void SetLayerWeight(int layer, float weight);

    /// The state that was entered last, also while the one before it still fades.
    AnimatorState CurrentState(int layer);
    /// A transition from it needs a later run of its clip.
    bool WaitsForClip(int layer);
    /// The first clip of that state; null when it has none.
    std::shared_ptr<AnimationClip> CurrentClip(int layer);
    /// Enters the state in the next animation of this animator, whatever runs then.
    void Play(std::string_view state, int layer = 0, float normalizedTime = 0);
    void CrossFade(std::string_view state, float seconds, int layer = 0);

    /// Shows a clip over the pose of this frame, from somebody who keeps its time. Several of them share by weight.
    void ShowClip(std::shared_ptr<AnimationClip> clip, float seconds, float weight);

    // Within a look-at pass.

    void SetLookAtPosition(glm::vec3 point) { mLookAt.point = point; }
    /// How much of the way body, head and eyes turn, and all of them.
    void SetLookAtWeight(float all, float body = 0, float head = 1, float eyes = 0) {
        mLookAt = {mLookAt.point, all, body, head, eyes};
    }

protected:
    void OnAnimate() override;

private:
    using ParameterKind = AnimatorController::ParameterKind;
    using State = AnimatorController::State;
    using Transition = AnimatorController::Transition;
    using Notice = void (StateBehaviour::*)(Animator&, const AnimatorState&, int);

    /// A state that is seen on a layer.
    struct Playing {
        int state = 0;
        /// In runs of its clip.
        double time = 0;
        float fadeSeconds = 0;
        /// How far it covers those before it.
        float share = 1;
        /// Events at the very time of its beginning still come.
        bool isNew = true;
    };
    struct Layer {
        float weight = 1;
        /// The last one is current, the others make way.
        std::vector<Playing> playing;
        /// Asked for by Play or CrossFade.
        std::optional<Playing> asked;
    };
    struct DueEvent {
        /// When in this frame, from 0 to 1.
        double moment;
        const AnimatorController::Event* event;
    };
    struct ShownClip {
        std::shared_ptr<AnimationClip> clip;
        PoseMixer::Binding binding;
        float seconds = 0;
        float weight = 0;
    };
    struct LookAtBone {
        Ref<Node> node;
        /// The bone's forward axis when it was bound.
        glm::vec3 forward;
    };

    /// False without a controller. One that a template named begins here.
    bool HasBegun();
    void Begin();
    /// All return null for names that the controller does not know.
    double* Value(std::string_view parameter, ParameterKind kind);
    Layer* FindLayer(int layer);
    const State* FindState(int layer);
    void Ask(std::string_view state, int layer, Playing next);

    // The steps of a frame. They return false when a callback has ended this run of the controller.

    bool StillRuns(unsigned run) const { return run == mRun && IsRunning(); }
    bool ChangeState(int layer, bool mayChange);
    const Transition* FindTransition(const AnimatorController::Layer& layer, const Playing& current) const;
    bool Enter(int layer, Playing next);
    bool Tell(const State& state, Notice notice, const AnimatorState& as, int layer);
    bool Advance(float passed);
    void FindEvents(const State& state, const Playing& playing, double before, std::vector<DueEvent>& due) const;
    bool Send(std::vector<DueEvent> due);
    void Pose();
    void PoseLayer(const Layer& layer, const AnimatorController::Layer& source);
    void LookAt();
    void TurnBones(const std::vector<LookAtBone>& bones, float weight, float limit) const;

    std::shared_ptr<AnimatorController> mController;
    Ref<Node> mAvatar;

    bool mBegun = false;
    /// Counts the controllers that were given.
    unsigned mRun = 0;
    std::vector<double> mValues;
    std::vector<Layer> mLayers;

    PoseMixer mMixer;
    /// For each clip of the controller, found when it is first seen.
    std::vector<PoseMixer::Binding> mBindings;
    std::vector<ShownClip> mShown;

    std::vector<LookAtBone> mBody, mHead, mEyes;
    struct {
        glm::vec3 point{0};
        float all = 0, body = 0, head = 0, eyes = 0;
    } mLookAt;

    BOOST_DESCRIBE_CLASS(Animator, (Component), (speed, rootMotion, startValues, SetTrigger, ResetTrigger, Play), (),
                         (mController, mAvatar))
};

/// Hears of the look-at passes of the animator beside it.
class LookAtComponent : public Component {
public:
    /// After the pose of a layer that has such a pass: the time for SetLookAtPosition and SetLookAtWeight.
    virtual void OnAnimatorIK(int layer) = 0;

    BOOST_DESCRIBE_CLASS(LookAtComponent, (Component), (), (), ())
};

}  // namespace engine
