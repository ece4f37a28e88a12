#pragma once

#include "engine/cinema/Track.h"

namespace engine {

class VirtualCamera;

/// Decides which virtual cameras the brain of its bound node shows. Between the clips it shows whatever it would.
class CameraTrack : public Track {
public:
    std::shared_ptr<TrackMixer> MakeMixer() const override;
    bool Fits(Ref<Node> node) const override;

private:
    BOOST_DESCRIBE_CLASS(CameraTrack, (Track), (), (), ())
};

class CameraShot : public TrackClip {
public:
    /// Need not be active.
    Ref<VirtualCamera> camera;

    bool CanBlend() const override { return true; }
    std::shared_ptr<ClipBehaviour> MakeBehaviour() const override;

private:
    BOOST_DESCRIBE_CLASS(CameraShot, (TrackClip), (camera), (), ())
};

}  // namespace engine
