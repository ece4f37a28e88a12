/*
 * Connects dialogue and card clips to the open cut-scene. A line registers itself on its first
 * active frame; the cut-scene then calls Watch in each fixed step until the line is over, and End
 * either holds the cut-scene or lets it go on. A card only sets the target for skipping.
 */
#include "client/story/DialogTrack.h"

#include "client/lua/LuaCall.h"
#include "client/story/CutScene.h"
#include "client/story/TimelineMgr.h"

namespace client {

void TL_DialogBehaviour::OnProcess(const engine::ClipFrame& frame) {
    // Speed 0 means that the cut-scene stands still, so no line opens then.
    if (clipPlayed || frame.weight <= 0 || frame.director.speed <= 0) return;
    const auto scene = TimelineMgr::Shown();
    if (!scene) return;
    clipPlayed = true;
    director = frame.director;
    scene->WatchLine(std::static_pointer_cast<TL_DialogBehaviour>(shared_from_this()));
    // WatchLine ends the previous line, and the scripts called there may have closed the
    // cut-scene.
    if (TimelineMgr::Shown() != scene) return;

    if (mData.dialogId != -1 && mData.stepId != -1)
        LuaCall::Do(LuaFunc::OnTimelineOpenDialog, mData.dialogId, mData.stepId, mData.playerId);
    if (TimelineMgr::Shown() != scene) return;
    pauseScheduled = mData.hasToPause;
    scene->TimelineDialogState = true;
    if (mData.needJump) scene->TimelineJumpTime = endTime;
    // A slow frame would pass over the moments in which the end is seen.
    director->WaitAt(endTime - (EndFrames - 1) / director->frameRate);
}

void TL_DialogBehaviour::Watch(CutScene& scene, float seconds, float voice) {
    if (!director) return;
    mPassed += seconds;
    const double time = director->PlayTime();
    // With an end at 10 s and 30 frames per second, 9.8 s leaves 6 frames and the line runs on,
    // while 9.9 s leaves 3 and it is over.
    if ((endTime - time) * director->frameRate > EndFrames + 0.001) {
        if (scene.TimelineDialogAutoState && voice > 0 && time >= startTime + voice + Breath)
            scene.OnDialogCallTimelineJump();
    } else if (mPassed >= voice) {
        scene.EndLine(true);
    } else if (std::exchange(pauseScheduled, false)) {
        // The voice outlasts the clip. mPassed keeps growing during the hold, so a later step ends
        // the line.
        scene.Hold();
    }
}

void TL_DialogBehaviour::End(CutScene& scene, bool mayWait) {
    if (mData.needJump) scene.TimelineJumpTime = -1;
    const bool wasSkipped = std::exchange(scene.DontPause, false);
    if (mayWait && !wasSkipped && !scene.TimelineDialogAutoState) {
        scene.Hold();
        LuaCall::Do(LuaFunc::OnTimelinePauseCallLua);
    } else {
        if (scene.IsHeld()) scene.Release();
        scene.TimelineDialogState = false;
        LuaCall::Do(LuaFunc::OnTimelineCloseDialog);
    }
}

namespace {

class CardBehaviour : public engine::ClipBehaviour {
public:
    explicit CardBehaviour(double endTime) : endTime(endTime) {}

    void OnProcess(const engine::ClipFrame& frame) override {
        const auto scene = frame.weight > 0 && frame.director.speed > 0 ? TimelineMgr::Shown() : nullptr;
        if (scene) scene->TimelineJumpTime = endTime;
    }

private:
    double endTime;
};

}  // namespace

std::shared_ptr<engine::ClipBehaviour> TL_CallCardClip::MakeBehaviour() const {
    return std::make_shared<CardBehaviour>(end);
}

}  // namespace client
