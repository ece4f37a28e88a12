/*
 * Plays timed faces and mouths through an ObjAnimator. A list goes from Play to Begin, which sends
 * one shape, and Update counts its milliseconds down until the next Begin or Stop. Update also
 * sets the vowel layers from a sequence while its sound is heard. Single faces run beside this, in
 * seconds, with a queue for the delayed ones.
 */
#include "client/objects/ObjAnimatorAction.h"

#include <filesystem>
#include <utility>

#include "client/core/LipSyncSequence.h"
#include "client/objects/ObjAnimator.h"
#include "engine/animate/Animator.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Numbers.h"
#include "engine/base/Text.h"
#include "engine/run/Clock.h"

namespace client {
namespace {

constexpr int RestingFace = 20, RestingMouth = 100;
/// The layers of the vowels follow each other.
constexpr int FirstVowelLayer = 4;

}  // namespace

void ObjAnimatorAction::Play(const std::string& keys) {
    if (keys.empty()) {
        // A face or mouth that never had a list is left as it is, not put to rest.
        if (mHasPlayed) Stop();
        return;
    }
    mHasPlayed = true;
    Data.clear();
    for (const std::string& key : engine::Split(keys, '|')) {
        const auto parts = engine::Split(key, ',');
        if (parts.size() < 2) continue;
        Data.push_back(
            {static_cast<float>(engine::ParseReal(parts[0]).value_or(0)), engine::ParseInt32(parts[1]).value_or(0)});
    }
    // Without an animator the list stays in Data, and AnimatorStart begins it.
    if (ani.Ani()) OnRestart();
}

bool ObjAnimatorAction::OnRestart() {
    if (Data.empty()) return false;
    Begin(0);
    return true;
}

/// Sets the duration before the shape: ObjAnimator blends the mouth over it.
void ObjAnimatorAction::Begin(std::size_t index) {
    CurIndex = index;
    mDuration = Data[index].time;
    const int id = Data[index].id;
    if (type == AnimatorActionType::MOUTH)
        ani.Play("mouthtype", id);
    else
        ani.ShowFace(id);
}

void ObjAnimatorAction::Stop() {
    CurIndex.reset();
    mDuration = 0;
    Data.clear();
    if (type == AnimatorActionType::MOUTH)
        ani.Play("mouthtype", RestingMouth);
    else
        ani.ShowFace(RestingFace);
}

bool ObjAnimatorAction::IsSoundHeard() const {
    if (!audioSource || !audioSource->IsPlaying() || !audioSource->clip || !currentSequence) return false;
    const std::string sound = std::filesystem::path(audioSource->clip->AssetName()).stem();
    return currentSequence->AssetName().find(sound) != std::string::npos;
}

void ObjAnimatorAction::FollowSound() {
    const bool isHeard = IsSoundHeard();
    // Passes while the sound is heard and once more after it, when an empty frame is written to
    // the layers.
    if (!std::exchange(needReset, isHeard) && !isHeard) return;
    const auto shape = isHeard ? currentSequence->GetFrameAtTime(audioSource->PlayTime()) : std::nullopt;
    int layer = FirstVowelLayer;
    for (const float weight : shape.value_or(LipSyncSequence::SampleFrame()).Weights())
        ani.Ani()->SetLayerWeight(layer++, weight);
}

void ObjAnimatorAction::Update() {
    FollowSound();
    // A time of 0 is not counted down, which is how it holds the shape.
    if (!CurIndex || mDuration == 0) return;
    mDuration -= engine::Time().delta * 1000;
    if (mDuration > 0) return;
    if (*CurIndex + 1 < Data.size())
        Begin(*CurIndex + 1);
    else
        Stop();
}

void ObjAnimatorFightFace::Play(int face, float delay, float seconds) {
    if (delay == 0)
        Start({face, 0, seconds});
    else
        faceList.push_back({face, delay, seconds});
}

void ObjAnimatorFightFace::Start(const FaceData& face) {
    ani.Play("facetype", face.id);
    duration = face.duration;
}

/// Of faces that come at once, the one that was asked for first is seen.
void ObjAnimatorFightFace::Update() {
    const float delta = engine::Time().delta;
    // Runs before the queue, so that a face starting in this frame keeps its full duration. The
    // face 0 gets no duration and so does not end again.
    if (duration != 0 && (duration -= delta) <= 0) Start({0, 0, 0});
    // Backwards, so that erasing an entry does not shift those still to be visited.
    for (std::size_t i = faceList.size(); i-- > 0;) {
        if ((faceList[i].delay -= delta) > 0) continue;
        const FaceData due = faceList[i];
        faceList.erase(faceList.begin() + static_cast<std::ptrdiff_t>(i));
        Start(due);
    }
}

}  // namespace client
