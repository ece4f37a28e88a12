/*
 * Hands the shots that run on a camera track to the CameraBrain of the bound node. The mixer looks
 * the brain up when it begins, writes the list of shots afresh in each frame and empties it when
 * it stops.
 */
#include "engine/cinema/CameraTrack.h"

#include "engine/cinema/CameraBrain.h"
#include "engine/cinema/VirtualCamera.h"
#include "engine/object/Node.h"

namespace engine {
namespace {

struct ShotBehaviour : ClipBehaviour {
    explicit ShotBehaviour(Ref<VirtualCamera> camera) : camera(camera) {}
    Ref<VirtualCamera> camera;
};

class ShotMixer : public TrackMixer {
public:
    void OnPlay(Director&, Ref<Node> bound) override { mBrain = bound ? bound->Get<CameraBrain>() : nullptr; }
    void OnProcess(Director&, Ref<Node>, std::span<const MixerInput> clips) override {
        if (!mBrain) return;
        // This is also reached when no clip runs: the list then stays empty, and a shot that is
        // over does not linger.
        mBrain->shots.clear();
        for (const MixerInput& clip : clips)
            if (const auto* shot = dynamic_cast<ShotBehaviour*>(&clip.behaviour))
                mBrain->shots.push_back({shot->camera, clip.weight});
    }
    void OnStop() override {
        if (mBrain) mBrain->shots.clear();
    }

private:
    Ref<CameraBrain> mBrain;
};

}  // namespace

std::shared_ptr<TrackMixer> CameraTrack::MakeMixer() const {
    return std::make_shared<ShotMixer>();
}

bool CameraTrack::Fits(Ref<Node> node) const {
    return node && node->Get<CameraBrain>();
}

std::shared_ptr<ClipBehaviour> CameraShot::MakeBehaviour() const {
    return std::make_shared<ShotBehaviour>(camera);
}

}  // namespace engine
