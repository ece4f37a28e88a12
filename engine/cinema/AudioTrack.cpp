#include "engine/cinema/AudioTrack.h"

#include <cmath>

#include "engine/audio/AudioSource.h"
#include "engine/cinema/Director.h"
#include "engine/object/World.h"
#include "engine/run/Clock.h"

namespace engine {
namespace {

/// A sound that is further from its place than this is moved there: less is not noticed, and moving clicks.
constexpr double LargestDrift = 0.15;

class AudioBehaviour : public ClipBehaviour {
public:
    AudioBehaviour(std::shared_ptr<AudioClip> clip, Ref<AudioTrack> track) : mClip(std::move(clip)), mTrack(track) {}

    void OnPlay(const ClipFrame& frame) override {
        mSource = frame.bound ? frame.bound->Get<AudioSource>() : nullptr;
        if (mSource) return;
        mOwn = NewNode("Sound", frame.director.GetNode());
        mSource = mOwn->Add<AudioSource>();
    }

    void OnProcess(const ClipFrame& frame) override {
        // While a later sound has the source, this one leaves it alone.
        if (!mSource || !mClip || (frame.weight == 0 && !mOwn)) return;
        const double speed = frame.director.speed * Time().scale;
        mSource->volume = (mTrack ? mTrack->volume : 1) * frame.weight;
        mSource->pitch = static_cast<float>(speed);
        if (speed <= 0) return mSource->Pause();
        mSource->Resume();
        const bool isMine = mSource->clip == mClip && mSource->IsPlaying();
        const double drift = isMine ? std::abs(mSource->PlayTime() - frame.time) : LargestDrift;
        if (drift < LargestDrift) return;
        // The last moments of a sound that has just ended are not played again.
        const bool isOver = frame.time + 2 * LargestDrift > mClip->Length();
        if (isMine || !isOver) mSource->Stop();
        if (isOver) return;
        mSource->clip = mClip;
        mSource->SetPlayTime(static_cast<float>(frame.time));
        mSource->Play();
    }

    void OnStop(const ClipFrame&) override {
        if (mSource && mSource->clip == mClip) mSource->Stop();
        Destroy(mOwn);
    }

private:
    std::shared_ptr<AudioClip> mClip;
    Ref<AudioTrack> mTrack;
    Ref<AudioSource> mSource;
    Ref<Node> mOwn;
};

}  // namespace

std::shared_ptr<ClipBehaviour> AudioTrackClip::MakeBehaviour() const {
    return std::make_shared<AudioBehaviour>(clip, GetNode().Get<AudioTrack>());
}

}  // namespace engine
