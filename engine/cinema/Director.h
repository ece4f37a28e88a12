#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/base/Signal.h"
#include "engine/object/Component.h"

namespace engine {

class Track;

/// Plays the tracks below a node: clips that begin and end at their times. In each frame the clips that are over end
/// first, then new ones begin, then all are prepared, then all are processed. Clips, bindings, mutes and the time may
/// be changed at any moment, also by the clips; that counts from the next frame on, and for clips from the next
/// beginning.
class Director : public Component {
public:
    /// Plays before whatever it directs.
    static constexpr int AnimateOrder = -1;

    /// The tracks stand below this node. It is inactive, so that nothing there runs by itself.
    Ref<Node> tracks;
    /// For whoever counts in frames.
    double frameRate = 30;
    bool playOnAwake = false;
    /// 0 holds the time, but the clips go on: a subtitle stays. 1 again after each stop.
    double speed = 1;

    /// Once for each time that it plays: at the end, by Stop, or when it is switched off.
    Signal<Director&> onStopped;

    /// From the time that was set, else from the beginning.
    void Play();
    void Stop();
    bool IsPlaying() const { return mIsPlaying; }
    /// In seconds of game time.
    double PlayTime() const { return mTime; }
    /// Clips between the two moments are skipped.
    void SetPlayTime(double seconds);
    /// The next frame that would pass this moment ends there, once.
    void WaitAt(double seconds) { mWaitAt = seconds; }
    /// Shows the present time at once.
    void Evaluate();
    /// Makes the clips anew from their components, without a stop.
    void Rebuild();

    /// Until the end of the last clip.
    double Duration() const;
    /// In the order of their nodes.
    std::vector<Ref<Track>> Tracks() const;

protected:
    void OnEnable() override;
    void OnAnimate() override;
    void OnDisable() override { Stop(); }

private:
    struct Run;

    void Advance(double seconds);

    bool mIsPlaying = false;
    double mTime = 0;
    /// The time was set: the next frame shows it as it is.
    bool mIsTimeSet = false;
    std::optional<double> mWaitAt;
    /// Built from the tracks, from the first frame on.
    std::shared_ptr<Run> mRun;

    BOOST_DESCRIBE_CLASS(Director, (Component), (tracks, frameRate, playOnAwake, speed, Play, Stop), (), ())
};

}  // namespace engine
