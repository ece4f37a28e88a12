#pragma once

#include "engine/animate/Animator.h"

namespace engine {

class Types;

/// Shows an animator of the scene, its layers, states and parameters, and changes them.
class AnimatorPanel : public Component {
public:
    /// The animator that is shown; the user can choose another one.
    Ref<Animator> animator;

protected:
    void OnGui() override;

private:
    void ChooseAnimator();
    void ShowLayers();
    void ShowParameters();
    void ShowTriggers();

    BOOST_DESCRIBE_CLASS(AnimatorPanel, (Component), (animator), (), ())
};

/// Everything of this folder that templates may name.
void RegisterGuiTypes(Types& types);

}  // namespace engine
