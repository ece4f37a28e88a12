/*
 * Switches the bound node on while the mixer is handed at least one clip, and off otherwise.
 * OnPlay has to come first: it notes the node and its state, which OnStop puts back.
 */
#include "engine/cinema/ActivationTrack.h"

#include "engine/object/Node.h"

namespace engine {
namespace {

class ActivationMixer : public TrackMixer {
public:
    void OnPlay(Director&, Ref<Node> bound) override {
        mNode = bound;
        mWasActive = bound && bound->Active();
    }
    void OnProcess(Director&, Ref<Node>, std::span<const MixerInput> clips) override {
        if (mNode) mNode->SetActive(!clips.empty());
    }
    void OnStop() override {
        if (mNode) mNode->SetActive(mWasActive);
    }

private:
    Ref<Node> mNode;
    bool mWasActive = false;
};

}  // namespace

std::shared_ptr<TrackMixer> ActivationTrack::MakeMixer() const {
    return std::make_shared<ActivationMixer>();
}

}  // namespace engine
