/*
 * Keeps the time of one clip and puts its pose on the nodes. Play binds the clip and shows its
 * beginning at once; OnAnimate then moves the time on by `speed` until the clip ends or is
 * stopped.
 */
#include "engine/animate/ClipPlayer.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Log.h"
#include "engine/object/Node.h"
#include "engine/run/Clock.h"

namespace engine {

void ClipPlayer::Add(std::shared_ptr<AnimationClip> clip) {
    if (!clip) return;
    std::erase(clips, Find(clip->name));
    clips.push_back(std::move(clip));
}

std::shared_ptr<AnimationClip> ClipPlayer::Find(std::string_view name) const {
    const auto row =
        std::find_if(clips.begin(), clips.end(), [&](const auto& clip) { return clip && clip->name == name; });
    return row == clips.end() ? nullptr : *row;
}

bool ClipPlayer::Play(std::string name) {
    const auto clip = Find(name);
    if (!clip) return false;
    mBinding = ClipBinding(clip, GetNode());
    mTime = 0;
    mPlaying = true;
    mBinding.Apply(0);
    return true;
}

void ClipPlayer::OnStart() {
    // A clip that somebody played before the start is not replaced by `autoplay`.
    if (!autoplay.empty() && !mPlaying && !Play(autoplay)) LogError(GetNode().Path() + " has no clip " + autoplay);
}

void ClipPlayer::OnAnimate() {
    if (!mPlaying) return;
    const float length = mBinding.Clip()->length;
    mTime += Time().delta * speed;
    // A clip without length takes the other branch, since fmod by 0 gives no number.
    if (loops && length > 0) {
        mTime = std::fmod(mTime, length);
        // fmod keeps the sign when `speed` is negative: with a length of 2, -0.5 becomes 1.5.
        if (mTime < 0) mTime += length;
    } else if (mTime >= length) {
        mTime = length;
        mPlaying = false;
    }
    mBinding.Apply(mTime);
}

}  // namespace engine
