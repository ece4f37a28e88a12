#pragma once

#include "engine/cinema/Director.h"
#include "engine/cinema/Track.h"

namespace client {

class CutScene;

struct TL_DialogData {
    /// The cut-scene stands still at the end of the clip until the line was heard.
    bool hasToPause = true;
    /// Skipping leads to the end of the clip.
    bool needJump = true;
    /// For the scripts: a group of lines, one of them, and who speaks. Without the first two they don't hear of it.
    int dialogId = -1;
    int stepId = -1;
    int playerId = -1;

    BOOST_DESCRIBE_CLASS(TL_DialogData, (), (hasToPause, needJump, dialogId, stepId, playerId), (), ())
};

/// A line of a dialogue. Shortly before its end the cut-scene waits for a tap, unless the dialogue goes on by itself or
/// the player has skipped the line.
class TL_DialogBehaviour : public engine::ClipBehaviour {
public:
    TL_DialogBehaviour(const TL_DialogData& data, double startTime, double endTime)
        : mData(data), startTime(startTime), endTime(endTime) {}

    void OnProcess(const engine::ClipFrame& frame) override;
    /// Called in each fixed step, from the beginning of the line until CutScene::EndLine. `voice` is the length of the
    /// spoken line in seconds; 0 while there is none.
    void Watch(CutScene& scene, float seconds, float voice);
    void End(CutScene& scene, bool mayWait);

private:
    /// How many frames before its end a line is over.
    static constexpr double EndFrames = 3;
    /// Seconds after a line was heard until an automatic dialogue goes on.
    static constexpr double Breath = 1;

    TL_DialogData mData;
    double startTime, endTime;
    engine::Ref<engine::Director> director;
    bool clipPlayed = false;
    bool pauseScheduled = false;
    /// Since it began, also while the cut-scene stands still.
    float mPassed = 0;
};

class TL_DialogClip : public engine::TrackClip {
public:
    TL_DialogData data;

    std::shared_ptr<engine::ClipBehaviour> MakeBehaviour() const override {
        return std::make_shared<TL_DialogBehaviour>(data, start, end);
    }

private:
    BOOST_DESCRIBE_CLASS(TL_DialogClip, (TrackClip), (data), (), ())
};

class TL_DialogTrack : public engine::Track {
    BOOST_DESCRIBE_CLASS(TL_DialogTrack, (Track), (), (), ())
};

/// A card of a summoning: skipping leads to its end.
class TL_CallCardClip : public engine::TrackClip {
public:
    std::shared_ptr<engine::ClipBehaviour> MakeBehaviour() const override;

private:
    BOOST_DESCRIBE_CLASS(TL_CallCardClip, (TrackClip), (), (), ())
};

class TL_CallCardTrack : public engine::Track {
    BOOST_DESCRIBE_CLASS(TL_CallCardTrack, (Track), (), (), ())
};

}  // namespace client
