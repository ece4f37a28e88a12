/*
 * Shows a recording on the animator of the bound node, at the time and weight that each frame
 * brings. The clip is known only by name, so the behaviour looks it up in the animator's
 * controller and keeps the result until the controller changes.
 */
#include "engine/cinema/AnimationTrack.h"

#include <algorithm>

#include "engine/animate/AnimationClip.h"
#include "engine/animate/Animator.h"
#include "engine/base/Log.h"
#include "engine/object/Node.h"

namespace engine {
namespace {

class AnimationBehaviour : public ClipBehaviour {
public:
    explicit AnimationBehaviour(std::string name) : mName(std::move(name)) {}

    void OnProcess(const ClipFrame& frame) override {
        const Ref<Animator> animator = frame.bound ? frame.bound->Get<Animator>() : nullptr;
        if (!animator) return;
        // Searching only on a change also means that a missing clip is logged once for a
        // controller, not in every frame.
        if (animator->Controller() != mController) Find(*animator);
        if (mClip) animator->ShowClip(mClip, static_cast<float>(frame.time), frame.weight);
    }

private:
    void Find(const Animator& animator) {
        mController = animator.Controller();
        // Cleared first, so that a clip of the former controller is not shown when the new one
        // lacks the name.
        mClip = nullptr;
        if (!mController) return;
        const auto found = std::ranges::find_if(mController->clips,
                                                [&](const auto& row) { return row.clip && row.clip->name == mName; });
        if (found != mController->clips.end())
            mClip = found->clip;
        else
            LogError(animator.Description() + ": its controller has no clip " + mName);
    }

    std::string mName;
    std::shared_ptr<AnimatorController> mController;
    std::shared_ptr<AnimationClip> mClip;
};

}  // namespace

bool AnimationTrack::Fits(Ref<Node> node) const {
    return node && node->Get<Animator>();
}

std::shared_ptr<ClipBehaviour> AnimationTrackClip::MakeBehaviour() const {
    return std::make_shared<AnimationBehaviour>(clip);
}

}  // namespace engine
