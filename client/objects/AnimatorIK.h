#pragma once

#include <string>

#include "engine/animate/Animator.h"

namespace client {

/// Lets a character look at a node. The look comes and goes over several frames.
class AnimatorIK : public engine::LookAtComponent {
public:
    engine::Ref<engine::Animator> OwnAnimator;
    engine::Ref<engine::Node> TargetPosition;
    /// The target, or a node of it.
    engine::Ref<engine::Node> LookAtPosition;
    float MaxWeight = 0.7f;
    float CurWeight = 0.7f;
    bool IsOpenIK = false;
    /// Templates name it, but the weight always changes by 0.1.
    float Step = 0.1f;
    /// Looks at the node of that name below the target, if there is one.
    bool FindChildLookAt = false;
    std::string ChildName = "Top";

    void OnInit();
    /// Itself or the first one below with exactly that name.
    static engine::Ref<engine::Node> GetChildByName(engine::Ref<engine::Node> node, const std::string& name);
    /// Switching on begins at no weight, switching off at the full one. Without a target the old one stays.
    void OnSetIKState(bool on, engine::Ref<engine::Node> target);
    void OnAnimatorIK(int layer) override;

protected:
    void OnStart() override { OnInit(); }

private:
    BOOST_DESCRIBE_CLASS(AnimatorIK, (LookAtComponent),
                         (OwnAnimator, TargetPosition, LookAtPosition, MaxWeight, CurWeight, IsOpenIK, Step,
                          FindChildLookAt, ChildName),
                         (), ())
};

}  // namespace client
