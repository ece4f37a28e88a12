#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animate/AnimationClip.h"
#include "engine/object/Component.h"

namespace engine {

/// Plays clips by name on its node and those below, one at a time.
class ClipPlayer : public Component {
public:
    float speed = 1;
    bool loops = true;
    /// Played when the component starts.
    std::string autoplay;

    std::vector<std::shared_ptr<AnimationClip>> clips;

    /// Takes the place of a clip of the same name.
    void Add(std::shared_ptr<AnimationClip> clip);
    std::shared_ptr<AnimationClip> Find(std::string_view name) const;
    /// From the beginning. False when there is no such clip.
    bool Play(std::string name);
    void Stop() { mPlaying = false; }
    bool IsPlaying() const { return mPlaying; }
    float PlayTime() const { return mTime; }

protected:
    void OnStart() override;
    void OnAnimate() override;

private:
    ClipBinding mBinding;
    float mTime = 0;
    bool mPlaying = false;

    BOOST_DESCRIBE_CLASS(ClipPlayer, (Component), (speed, loops, autoplay, clips, Play, Stop), (), ())
};

}  // namespace engine
