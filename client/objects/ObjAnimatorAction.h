#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "client/tables/FightActionData.h"
#include "engine/object/Ref.h"

namespace engine {
class AudioSource;
}

namespace client {

class LipSyncSequence;
class ObjAnimator;

enum class AnimatorActionType : std::int32_t { MOUTH, FACE };

/// Moves the mouth or the face through a list of shapes: "200,101|150,100" holds the shape 101 for 200 milliseconds,
/// then 100 for 150, and ends at rest. A time of 0 holds the shape until the next list.
class ObjAnimatorAction {
public:
    ObjAnimatorAction(ObjAnimator& owner, AnimatorActionType kind) : ani(owner), type(kind) {}

    // Only for a mouth: while the source plays the sound of the sequence, the layers of the vowels follow it. Nobody
    // sets the source yet, since LipMgr moves the mouths of those who speak.

    std::shared_ptr<LipSyncSequence> currentSequence;
    engine::Ref<engine::AudioSource> audioSource;

    /// Waits for the animator. Parts without a comma are skipped.
    void Play(const std::string& keys);
    void Stop();
    bool IsPlaying() const { return !Data.empty(); }
    /// Starts the list from its beginning. False when it is empty.
    bool OnRestart();
    void Update();
    /// Milliseconds that the present shape still lasts.
    float Duration() const { return mDuration; }

private:
    struct AnimatorActionData {
        float time = 0;
        int id = 0;
    };
    void Begin(std::size_t index);
    void FollowSound();
    bool IsSoundHeard() const;

    ObjAnimator& ani;
    AnimatorActionType type;
    std::vector<AnimatorActionData> Data;
    bool mHasPlayed = false;
    std::optional<std::size_t> CurIndex;
    float mDuration = 0;
    /// The sound has moved the mouth, which closes after it.
    bool needReset = false;
};

/// Shows single faces, each after a delay and for a duration.
class ObjAnimatorFightFace {
public:
    explicit ObjAnimatorFightFace(ObjAnimator& owner) : ani(owner) {}

    /// Shows a face; times are in seconds. Without a duration it stays until the next one.
    void Play(int face, float delay, float duration);
    void Update();

private:
    void Start(const FaceData& face);

    ObjAnimator& ani;
    std::vector<FaceData> faceList;
    float duration = 0;
};

}  // namespace client
