/*
 * Plays clips against a clock. Play only sets flags; the next Advance builds a Run, a snapshot of
 * tracks and clips, and each later frame moves the time and has the Run evaluate it. An evaluation
 * either steps forward or, after a set time or a track change, jumps; then it prepares and
 * processes the running clips and feeds the mixers. Clips may stop, rebuild or move their director
 * from within these calls, so flags are changed before calls go out and checked again after them.
 */
#include "engine/cinema/Director.h"

#include <algorithm>
#include <cmath>
#include <ranges>
#include <utility>

#include "engine/base/Log.h"
#include "engine/cinema/Track.h"
#include "engine/object/World.h"
#include "engine/run/Clock.h"

namespace engine {
namespace {

/// From 0 to 1 while a time passes, slowly at both ends.
float Rise(double time, double length) {
    // This also answers for a length of 0, which would otherwise be divided by: a clip without
    // easing gets 1.
    if (time >= length) return 1;
    const auto share = static_cast<float>(std::max(0.0, time) / length);
    return share * share * (3 - 2 * share);
}

}  // namespace

/// A playing of the director, from its first frame to its end.
struct Director::Run {
    struct Line {
        Ref<Track> track;
        /// As the clips and the mixer know it.
        Ref<Node> bound;
        std::shared_ptr<TrackMixer> mixer;
        /// The range of its clips in `clips`; `last` is behind it.
        std::size_t first, last;
        bool isMuted = false;
        bool isMixing = false;
        std::vector<MixerInput> inputs = {};
    };
    struct Clip {
        Line* line;
        std::shared_ptr<ClipBehaviour> behaviour;
        double start, end, easeIn, easeOut;
        bool canBlend;
        /// Its weight is not always 1.
        bool isFading;
        ClipFrame frame;
        bool isRunning = false;
    };

    explicit Run(Director& director);
    void AddLine(Track& track);
    /// `isTimeSet`: it did not come to this moment by itself.
    void Evaluate(double time, bool isTimeSet);
    /// Every running clip ends, then the mixers.
    void End();
    /// The middles of all clips that begin and end within a frame.
    std::vector<double> Between(double from, double to) const;

    void TakeChanges();
    /// Clips and the mixer end on the old node, and begin anew on this one.
    void Rebind(Line& line, Ref<Node> bound);
    /// Ends clips that are over by then, and begins those whose time has come.
    void Advance(double time);
    /// Jumps to any moment, whatever runs now.
    void Jump(double time);
    float Weight(const Clip& clip, double time) const;
    void Begin(Clip& clip, double time);
    void Leave(Clip& clip);
    void Work(double time);
    void Mix(Line& line);
    void Stop(Clip& clip);
    void StopMixer(Line& line);
    template <class Action>
    void Guard(const Line& line, const Action& action);

    Director& director;
    std::vector<Line> lines;
    // The lines that have a mixer, in the order of the tracks.
    std::vector<Line*> mixed;
    /// Track by track, and by their start. So are those that run, and those of them that prepare.
    std::vector<Clip> clips;
    std::vector<Clip*> running, preparing;
    /// All clips in the order in which they begin, and in which they end; the next ones come soonest.
    std::vector<Clip*> byStart, byEnd;
    std::size_t nextStart = 0, nextEnd = 0;
    double duration = 0;
    unsigned seenChanges = 0;
    bool isEvaluating = false;
    /// Set by End; an evaluation in which that happens leaves out the rest.
    bool hasEnded = false;
};

Director::Run::Run(Director& director) : director(director) {
    const std::vector<Ref<Track>> tracks = director.Tracks();
    lines.reserve(tracks.size());  // clips point to them
    for (const Ref<Track> track : tracks) AddLine(*track);
    if (!director.tracks) return;
    for (const Ref<TrackClip> clip : director.tracks->GetAllBelow<TrackClip>(Search::All))
        if (!clip->GetNode().Get<Track>()) LogError(clip->Description() + ": there is no track beside it");
    // Pointers to clips are taken only now: while lines are being added, the vector may still move
    // its elements.
    for (Clip& clip : clips) byStart.push_back(&clip);
    byEnd = byStart;
    // Stable sorting keeps clips with equal times in the order of their tracks.
    std::ranges::stable_sort(byStart, {}, &Clip::start);
    std::ranges::stable_sort(byEnd, {}, &Clip::end);
}

void Director::Run::AddLine(Track& track) {
    if (!track.IsMuted() && !track.isBoundByName && !track.Fits(track.Bound()))
        LogError(track.Description() + ": it plays, but \"bound\" names no node that it can work on");
    const std::size_t first = clips.size();
    Line& line = lines.emplace_back(Line{track, track.Bound(), track.MakeMixer(), first, first});
    std::vector<Ref<TrackClip>> sources = track.Clips();
    // Weight relies on this order: within a track, a clip further back in the list starts later or
    // at the same time.
    std::ranges::stable_sort(sources, {}, [](Ref<TrackClip> clip) { return clip->start; });
    for (const Ref<TrackClip> source : sources) {
        const double start = source->start, end = source->end;
        if (!std::isfinite(start) || !std::isfinite(end) || end <= start) {
            LogError(source->Description() + ": it must end after it starts");
            continue;
        }
        std::shared_ptr<ClipBehaviour> behaviour;
        if (!Guarded(*source, [&] { behaviour = source->MakeBehaviour(); })) continue;
        bool isFading = source->easeIn > 0 || source->easeOut > 0;
        // Clips come sorted by start, so an earlier one overlaps if it ends after this start: with
        // 0 to 4 and 3 to 6, both are marked as fading.
        for (std::size_t i = first; i < clips.size(); ++i)
            if (clips[i].end > start) clips[i].isFading = isFading = true;
        clips.push_back({&line, std::move(behaviour), start, end, source->easeIn, source->easeOut, source->CanBlend(),
                         isFading, ClipFrame{director, line.bound, 0, end - start, 1}});
        duration = std::max(duration, end);
    }
    line.last = clips.size();
    if (line.mixer) mixed.push_back(&line);
}

template <class Action>
void Director::Run::Guard(const Line& line, const Action& action) {
    // An exception from one clip or mixer is logged and goes no further, so the others still get
    // their calls. The track may be gone by now; then the director is named.
    try {
        action();
    } catch (...) {
        LogCaught(line.track ? line.track->Description() : director.Description());
    }
}

void Director::Run::End() {
    // Set before any call goes out, so that an evaluation further up the stack sees it and leaves
    // out the rest.
    hasEnded = true;
    // Uses Stop and not Leave: Work may be walking through the running clips at this moment, and
    // their list must not change under it.
    for (Clip& clip : clips)
        if (clip.isRunning) Stop(clip);
    // The first of several that changed one thing knows how it was.
    for (Line* line : std::views::reverse(mixed)) StopMixer(*line);
}

void Director::Run::Stop(Clip& clip) {
    // Cleared before the call, so a clip whose OnStop ends the run is not stopped a second time.
    clip.isRunning = false;
    Guard(*clip.line, [&] { clip.behaviour->OnStop(clip.frame); });
}

void Director::Run::StopMixer(Line& line) {
    if (std::exchange(line.isMixing, false)) Guard(line, [&] { line.mixer->OnStop(); });
}

std::vector<double> Director::Run::Between(double from, double to) const {
    std::vector<double> moments;
    // A frame from 1.0 to 1.5 would step over a clip from 1.1 to 1.3, so it yields 1.2. Clips that
    // go on past the frame need no extra moment.
    for (std::size_t i = nextStart; i < byStart.size() && byStart[i]->start <= to; ++i)
        if (const Clip& clip = *byStart[i]; !clip.line->isMuted && clip.start > from && clip.end <= to)
            moments.push_back((clip.start + clip.end) / 2);
    // The order of starts is not that of the middles: 1.1 to 1.5 gives 1.3, but 1.2 to 1.3 gives
    // 1.25.
    std::ranges::sort(moments);
    return moments;
}

void Director::Run::Evaluate(double time, bool isTimeSet) {
    isEvaluating = true;
    // The counter is shared by all tracks, so a change in another director's track leads here too;
    // Jump then leaves clips running that still belong to this moment.
    if (isTimeSet || seenChanges != Track::sChanges) {
        TakeChanges();
        Jump(time);
    } else {
        Advance(time);
    }
    Work(time);
    isEvaluating = false;
}

void Director::Run::TakeChanges() {
    // Noted before the loop: a change made by a callback in it counts up again and is seen at the
    // next evaluation.
    seenChanges = Track::sChanges;
    for (Line& line : std::views::reverse(lines)) {
        const Track* track = line.track.Get();
        // A track that no longer exists counts as muted, so Jump ends its clips.
        line.isMuted = !track || track->IsMuted();
        if (line.isMuted) StopMixer(line);
        if (track && track->Bound() != line.bound) Rebind(line, track->Bound());
    }
}

void Director::Run::Rebind(Line& line, Ref<Node> bound) {
    // Clips and mixer stop while their frames still name the old node. The Jump after TakeChanges
    // begins the clips again on the new one.
    for (std::size_t i = line.first; i < line.last; ++i)
        if (clips[i].isRunning) Leave(clips[i]);
    StopMixer(line);
    line.bound = bound;
    for (std::size_t i = line.first; i < line.last; ++i) clips[i].frame.bound = bound;
}

void Director::Run::Advance(double time) {
    // Ends come before starts: where one clip ends at 2 and another starts at 2, the first is
    // stopped before the second plays. A clip covers its start but not its end.
    for (; nextEnd < byEnd.size() && byEnd[nextEnd]->end <= time; ++nextEnd)
        if (byEnd[nextEnd]->isRunning) Leave(*byEnd[nextEnd]);
    for (; !hasEnded && nextStart < byStart.size() && byStart[nextStart]->start <= time; ++nextStart)
        Begin(*byStart[nextStart], time);
}

void Director::Run::Jump(double time) {
    for (Clip& clip : clips)
        if (clip.isRunning && (time < clip.start || clip.end <= time || clip.line->isMuted)) Leave(clip);
    // Counts from the front again, since the time may have gone back. Begin passes over clips that
    // already run, are over or are muted.
    for (nextStart = 0; !hasEnded && nextStart < byStart.size() && byStart[nextStart]->start <= time; ++nextStart)
        Begin(*byStart[nextStart], time);
    // Only the index is set here; the first loop has already ended what was running.
    for (nextEnd = 0; nextEnd < byEnd.size() && byEnd[nextEnd]->end <= time;) ++nextEnd;
}

void Director::Run::Begin(Clip& clip, double time) {
    if (clip.isRunning || clip.end <= time || clip.line->isMuted) return;
    clip.isRunning = true;
    // Both lists are sorted by address. The clips no longer move once the run is built, so this is
    // their order in the list, track by track.
    for (std::vector<Clip*>* list : {&running, &preparing}) list->insert(std::ranges::upper_bound(*list, &clip), &clip);
    clip.frame.time = time - clip.start;
    Guard(*clip.line, [&] { clip.behaviour->OnPlay(clip.frame); });
}

void Director::Run::Leave(Clip& clip) {
    // The clip must be running, as the callers check: the search takes for granted that it is in
    // the list.
    running.erase(std::ranges::lower_bound(running, &clip));
    std::erase(preparing, &clip);
    Stop(clip);
}

void Director::Run::Work(double time) {
    const auto place = [&](Clip& clip) {
        clip.frame.time = time - clip.start;
        // Other clips keep the weight of 1 that they were made with.
        if (clip.isFading) clip.frame.weight = Weight(clip, time);
    };
    std::erase_if(preparing, [&](Clip* clip) {
        // An OnPrepare may have ended the run; its clips are then dropped without a further call.
        if (hasEnded || !clip->isRunning) return true;
        place(*clip);
        Guard(*clip->line, [&] { clip->behaviour->OnPrepare(clip->frame); });
        return !clip->behaviour->mPrepares;
    });
    for (Clip* clip : running) {
        if (hasEnded) return;
        place(*clip);
        Guard(*clip->line, [&] { clip->behaviour->OnProcess(clip->frame); });
    }
    // Mixers come after all clips, so they see finished weights, and they are called even when
    // none of their clips runs.
    for (Line* line : mixed)
        if (!hasEnded && !line->isMuted) Mix(*line);
}

void Director::Run::Mix(Line& line) {
    // The mixer begins at its first use, and again after a mute or a new binding has stopped it.
    if (!std::exchange(line.isMixing, true)) Guard(line, [&] { line.mixer->OnPlay(director, line.bound); });
    if (hasEnded) return;
    line.inputs.clear();
    for (const Clip* clip : running)
        if (clip->line == &line) line.inputs.push_back({*clip->behaviour, clip->frame.weight});
    Guard(line, [&] { line.mixer->OnProcess(director, line.bound, line.inputs); });
}

// Starts from the clip's own easing and then takes in each running neighbour on its track. Clips
// from 0 to 4 and 3 to 6 that can blend share the second from 3 to 4: at 3.25 the later one gets
// 0.156 and the earlier one 0.844, together 1. If either cannot blend, the earlier one drops to 0.
float Director::Run::Weight(const Clip& clip, double time) const {
    float weight = Rise(time - clip.start, clip.easeIn) * Rise(clip.end - time, clip.easeOut);
    for (const Clip* other : running) {
        if (other == &clip || other->line != clip.line) continue;
        const bool isLater = other > &clip;
        if (clip.canBlend && other->canBlend) {
            const double start = std::max(clip.start, other->start);
            const float later = Rise(time - start, std::min(clip.end, other->end) - start);
            weight *= isLater ? 1 - later : later;
        } else if (isLater) {
            weight = 0;
        }
    }
    return weight;
}

void Director::OnEnable() {
    if (playOnAwake) Play();
}

void Director::Play() {
    if (!IsRunning() || mIsPlaying) return;
    mIsPlaying = true;
    // The first frame shows the time as it stands, without adding the length of that frame.
    mIsTimeSet = true;
}

void Director::Stop() {
    // Cleared first, so that a Stop from a clip's OnStop does nothing and onStopped is sent once.
    if (!std::exchange(mIsPlaying, false)) return;
    Rebuild();
    // A clip may have called Play while it was being stopped; then its time, speed and wait are
    // left alone.
    if (!mIsPlaying) {
        mTime = 0;
        speed = 1;
        mWaitAt.reset();
    }
    onStopped(*this);
}

void Director::Rebuild() {
    // The run is detached before it ends, so clips that call back find none. The next Advance
    // builds a new one at the same time.
    if (const auto run = std::exchange(mRun, nullptr)) run->End();
    mIsTimeSet = true;
}

void Director::SetPlayTime(double seconds) {
    if (!std::isfinite(seconds)) return LogError(Description() + ": the time must be a number");
    // Negative times become 0. The upper bound is applied in Advance, where the duration of the
    // run is known.
    mTime = std::max(0.0, seconds);
    mIsTimeSet = true;
}

void Director::Evaluate() {
    if (mIsPlaying) Advance(0);
}

void Director::OnAnimate() {
    if (mIsPlaying) Advance(engine::Time().delta * speed);
}

void Director::Advance(double seconds) {
    if (!mRun) mRun = std::make_shared<Run>(*this);
    // Keeps the run alive until the end of this call, whatever the clips do to their director.
    const auto run = mRun;
    // A clip that evaluates its own director from within a call gets nothing: evaluations do not
    // nest.
    if (run->isEvaluating) return;
    const bool isTimeSet = std::exchange(mIsTimeSet, false);
    double time = std::min(isTimeSet ? mTime : mTime + seconds, run->duration);
    // From 1.9 with 0.2 to go and a wait at 2.0, the frame ends at 2.0 and the remaining 0.1 is
    // dropped. A time that was set never triggers the wait, as it does not pass beyond mTime.
    if (mWaitAt && mTime < *mWaitAt && *mWaitAt <= time) time = *std::exchange(mWaitAt, std::nullopt);
    // A long frame loses no clip.
    if (!isTimeSet)
        for (const double moment : run->Between(mTime, time)) {
            mTime = moment;
            run->Evaluate(moment, false);
            // A clip has stopped the run or set another time: the rest of this frame no longer
            // applies.
            if (run->hasEnded || mIsTimeSet) return;
        }
    mTime = time;
    run->Evaluate(time, isTimeSet);
    // A clip that sets the time in the last frame keeps the director playing, which allows loops.
    // At speed 0 the end is held.
    if (!run->hasEnded && !mIsTimeSet && speed > 0 && time >= run->duration) Stop();
}

// Reads the components themselves, so it works without a run and may differ from the duration of a
// run built earlier.
double Director::Duration() const {
    double duration = 0;
    for (const Ref<Track> track : Tracks())
        for (const Ref<TrackClip> clip : track->Clips()) duration = std::max(duration, clip->end);
    return duration;
}

std::vector<Ref<Track>> Director::Tracks() const {
    return tracks ? tracks->GetAllBelow<Track>(Search::All) : std::vector<Ref<Track>>();
}

}  // namespace engine
