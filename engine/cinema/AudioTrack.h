#pragma once

#include "engine/cinema/Track.h"

namespace engine {

class AudioClip;

/// Plays sounds through the audio source of its bound node, one at a time; without one, each sound has a source of its
/// own. They follow the director: held with it, slow when it is slow, and moved with its time.
class AudioTrack : public Track {
public:
    /// 0 to 1.
    float volume = 1;

private:
    BOOST_DESCRIBE_CLASS(AudioTrack, (Track), (volume), (), ())
};

class AudioTrackClip : public TrackClip {
public:
    std::shared_ptr<AudioClip> clip;

    std::shared_ptr<ClipBehaviour> MakeBehaviour() const override;

private:
    BOOST_DESCRIBE_CLASS(AudioTrackClip, (TrackClip), (clip), (), ())
};

}  // namespace engine
