#pragma once

#include "engine/cinema/Track.h"

namespace engine {

/// Keeps its bound node active only while a clip runs. When the director stops, the node is as it was before.
class ActivationTrack : public Track {
public:
    std::shared_ptr<TrackMixer> MakeMixer() const override;
    bool Fits(Ref<Node> node) const override { return bool(node); }

private:
    BOOST_DESCRIBE_CLASS(ActivationTrack, (Track), (), (), ())
};

class ActivationClip : public TrackClip {
public:
    std::shared_ptr<ClipBehaviour> MakeBehaviour() const override { return std::make_shared<ClipBehaviour>(); }

private:
    BOOST_DESCRIBE_CLASS(ActivationClip, (TrackClip), (), (), ())
};

}  // namespace engine
