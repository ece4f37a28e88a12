#pragma once

#include <string>

#include "engine/cinema/Track.h"

namespace engine {

/// Moves the figure of its bound node: its clips stand over the pose of the animator there.
class AnimationTrack : public Track {
public:
    bool Fits(Ref<Node> node) const override;

private:
    BOOST_DESCRIBE_CLASS(AnimationTrack, (Track), (), (), ())
};

class AnimationTrackClip : public TrackClip {
public:
    /// By its name in the controller of the animator. What is longer than the recording holds its end.
    std::string clip;

    bool CanBlend() const override { return true; }
    std::shared_ptr<ClipBehaviour> MakeBehaviour() const override;

private:
    BOOST_DESCRIBE_CLASS(AnimationTrackClip, (TrackClip), (clip), (), ())
};

}  // namespace engine
