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
    void OnProcess(Director&, Ref<Node> bound, std::span<const MixerInput> clips) override {
        const Ref<CameraBrain> brain = bound ? bound->Get<CameraBrain>() : nullptr;
        if (brain != mBrain) OnStop();
        mBrain = brain;
        if (!brain) return;
        brain->shots.clear();
        for (const MixerInput& clip : clips)
            if (const auto* shot = dynamic_cast<ShotBehaviour*>(&clip.behaviour))
                brain->shots.push_back({shot->camera, clip.weight});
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

std::shared_ptr<ClipBehaviour> CameraShot::MakeBehaviour() const {
    return std::make_shared<ShotBehaviour>(camera);
}

}  // namespace engine
