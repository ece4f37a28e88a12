/*
 * Reduces the touches of a frame to one kind of gesture and its points, and remembers across
 * frames which finger started it. GetTouchType lets FollowOwner update the owner first, because
 * the classification needs its answer and the place it stores. Actions queued through AtEnd wait
 * until Finish finds the gesture over.
 */
#include "client/input/Gesture.h"

#include <algorithm>
#include <utility>

#include "client/core/Extensions.h"
#include "engine/input/Input.h"
#include "engine/run/Clock.h"

namespace client {

using engine::Touch;
using engine::TouchPhase;

namespace {

bool HasLeft(const Touch& touch) {
    return touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled;
}

}  // namespace

void Gesture::GetTouchType() {
    mCurrentType = eOperationType::None;
    const std::vector<Touch>& touches = engine::Input::Current().Touches();
    const bool isOwned = FollowOwner(touches);
    if (touches.size() == 2) {
        mCurrentType = eOperationType::Zoom;
        mPressBeginPt = touches[0].position;
        mPressEndPt = touches[1].position;
    }
    if (touches.size() != 1) return;
    const Touch& touch = touches[0];
    if (touch.phase == TouchPhase::Ended) {
        mCurrentType = eOperationType::ClickUp;
        // The owner's last place counts, not that of the touch that lifts: a second finger leaving
        // last still releases where the owner left.
        mPressEndPt = mOwnersPlace;
    } else if (touch.phase == TouchPhase::Began && isOwned) {
        mCurrentType = eOperationType::ClickDown;
        mPressBeginPt = touch.position;
    } else if (touch.phase == TouchPhase::Moved && isOwned) {
        mCurrentType = eOperationType::Drag;
        mPressMovePt = touch.position;
        mMoveDeltaPt = touch.delta;
    }
}

bool Gesture::FollowOwner(const std::vector<Touch>& touches) {
    // An owner is chosen only between gestures. Once it has left, mOwner is empty and equals no
    // finger, so the remaining ones own nothing.
    if (!mIsRunning && !touches.empty()) mOwner = touches[0].finger;
    mIsRunning = !std::ranges::all_of(touches, HasLeft);
    const auto owner = std::ranges::find_if(touches, [this](const Touch& touch) { return touch.finger == mOwner; });
    const bool isOwned = owner != touches.end();
    mIsOver = (!mIsRunning && !touches.empty()) || (isOwned && owner->phase == TouchPhase::Cancelled);
    if (!isOwned) return false;
    mOwnersPlace = owner->position;
    mHeldFor = owner->HeldFor();
    if (HasLeft(*owner)) mOwner.reset();
    return true;
}

void Gesture::AtEnd(std::function<void()> end) {
    mEnds.push_back({engine::Time().frame, std::move(end)});
}

void Gesture::Finish() {
    if (!std::exchange(mIsOver, false)) return;
    // The list is emptied before any action runs, so an action may queue another without
    // disturbing this loop.
    for (End& end : std::exchange(mEnds, {})) {
        if (end.since < engine::Time().frame)
            end.run();
        else
            mEnds.push_back(std::move(end));
    }
}

bool Gesture::HasMoved() const {
    return !VectorExtension::Equal(glm::vec3(mPressMovePt, 0), glm::vec3(mPressBeginPt, 0));
}

}  // namespace client
