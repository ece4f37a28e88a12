#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/object/Component.h"

namespace engine {

class Director;

/// Where a clip stands in the present moment of its director.
struct ClipFrame {
    Director& director;
    /// The target of the track.
    Ref<Node> bound;
    /// Since the start of the clip, in seconds.
    double time = 0;
    double duration = 0;
    /// Exactly 1 but where the clip fades, exactly 0 where a later one has taken its place.
    float weight = 0;
};

/// The behaviour of one clip, made anew from it whenever the director begins. Not a component: a routine or a load that
/// outlasts the call holds a weak pointer to it.
class ClipBehaviour : public std::enable_shared_from_this<ClipBehaviour> {
public:
    virtual ~ClipBehaviour() = default;
    /// Time has come to the clip.
    virtual void OnPlay(const ClipFrame&) {}
    /// In each frame, before any clip is processed; also while the director stands still.
    virtual void OnPrepare(const ClipFrame&) { mPrepares = false; }
    virtual void OnProcess(const ClipFrame&) {}
    /// The clip is over, its director stops, or its track is bound to another node. Once for each OnPlay.
    virtual void OnStop(const ClipFrame&) {}

private:
    friend class Director;
    /// Behaviours without a preparation are asked only once.
    bool mPrepares = true;
};

/// A clip that runs just now, as a mixer sees it.
struct MixerInput {
    ClipBehaviour& behaviour;
    float weight;
};

/// Puts together what the clips of one track want.
class TrackMixer : public std::enable_shared_from_this<TrackMixer> {
public:
    virtual ~TrackMixer() = default;
    virtual void OnPlay(Director&, Ref<Node> /*bound*/) {}
    /// In each frame, after all clips, also when none of the track runs.
    virtual void OnProcess(Director&, Ref<Node> /*bound*/, std::span<const MixerInput>) {}
    /// The director stops, or the track is muted or bound to another node. Once for each OnPlay.
    virtual void OnStop() {}
};

/// A stretch of time on the track beside it.
class TrackClip : public Component {
public:
    /// In seconds of the director.
    double start = 0;
    double end = 0;
    /// How long it takes to come in and to go out.
    double easeIn = 0;
    double easeOut = 0;

    /// Two such clips that overlap fade into each other. Of others, the later one counts.
    virtual bool CanBlend() const { return false; }
    virtual std::shared_ptr<ClipBehaviour> MakeBehaviour() const = 0;

private:
    BOOST_DESCRIBE_CLASS(TrackClip, (Component), (start, end, easeIn, easeOut), (), ())
};

/// A line of a director: the clips beside it, in their order. The node's name is the name of the track, and the nodes
/// between it and the director's are groups.
class Track : public Component {
public:
    ~Track() override { ++sChanges; }

    /// The target of the clips: the node itself, or a component of it.
    Ref<Node> Bound() const { return mBound; }
    void Bind(Ref<Node> node);
    /// Its clips do not run.
    bool IsMuted() const { return mMuted; }
    void SetMuted(bool muted);

    std::vector<Ref<TrackClip>> Clips() const;
    /// None for clips that act by themselves.
    virtual std::shared_ptr<TrackMixer> MakeMixer() const { return nullptr; }
    /// Whether the track can work on that node, which may be null. Directors log an error for one that plays and can't.
    virtual bool Fits([[maybe_unused]] Ref<Node> node) const { return true; }
    /// Set when the node is bound by a name that need not exist: then its absence is no error.
    bool isBoundByName = false;

protected:
    void OnCreate() override;

private:
    friend class Director;
    /// Counts the changes of all tracks: directors look at theirs again only when it has moved.
    static inline unsigned sChanges = 0;

    Ref<Node> mBound;
    bool mMuted = false;

    BOOST_DESCRIBE_CLASS(Track, (Component), (), (), (mBound, mMuted))
};

}  // namespace engine
