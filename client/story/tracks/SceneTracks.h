#pragma once

#include <string>

#include "client/story/CutScene.h"
#include "client/story/tracks/Clips.h"

namespace client::TarvoTimeline {

struct TL_SkyBoxBehaviour : engine::ClipBehaviour {
    engine::Color color;
    float Exposure = 1;
    /// A file of the folder "Material/SkyBox", without its ending. The sky keeps its material where it is empty.
    std::string matName;

    /// With its folder; empty for none.
    std::string MaterialName() const { return matName.empty() ? "" : "Material/SkyBox/" + matName + ".mat"; }

    BOOST_DESCRIBE_CLASS(TL_SkyBoxBehaviour, (), (color, Exposure, matName), (), ())
};

/// The material, colour and brightness of the sky that it is bound to. Its alpha says how much of the scene it covers.
class TL_SkyBoxMixerBehaviour : public engine::TrackMixer {
public:
    void OnProcess(engine::Director&, engine::Ref<engine::Node>, std::span<const engine::MixerInput> clips) override;
    void OnStop() override;
};

class TL_SkyBoxClip : public engine::TrackClip, public MaterialClip {
public:
    using Behaviour = TL_SkyBoxBehaviour;
    Behaviour data;

    std::string MaterialName() const override { return data.MaterialName(); }
    std::shared_ptr<engine::ClipBehaviour> MakeBehaviour() const override { return std::make_shared<Behaviour>(data); }

private:
    BOOST_DESCRIBE_CLASS(TL_SkyBoxClip, (TrackClip), (data), (), ())
};
using TL_SkyBoxTrack = TrackWith<TL_SkyBoxMixerBehaviour, false>;

struct TL_HideSceneBehaviour : engine::ClipBehaviour {
    BOOST_DESCRIBE_CLASS(TL_HideSceneBehaviour, (), (), (), ())
};

/// While a clip runs, the sky covers the whole scene.
class TL_HideSceneMixerBehaviour : public engine::TrackMixer {
public:
    void OnProcess(engine::Director&, engine::Ref<engine::Node>, std::span<const engine::MixerInput> clips) override;
    void OnStop() override;
};

using TL_HideSceneClip = ClipOf<TL_HideSceneBehaviour>;
using TL_HideSceneTrack = TrackWith<TL_HideSceneMixerBehaviour, false>;

struct TL_MemoryFormatBehaviour : engine::ClipBehaviour {
    bool state = false;
    BOOST_DESCRIBE_CLASS(TL_MemoryFormatBehaviour, (), (state), (), ())
};

/// Clips switch the look of what is remembered, once they have faded in.
class TL_MemoryFormatMixerBehaviour : public engine::TrackMixer {
public:
    void OnProcess(engine::Director&, engine::Ref<engine::Node>, std::span<const engine::MixerInput> clips) override;
    void OnStop() override;
};

using TL_MemoryFormatClip = ClipOf<TL_MemoryFormatBehaviour, true>;
using TL_MemoryFormatTrack = TrackWith<TL_MemoryFormatMixerBehaviour>;

struct TL_AnimatorLayerWeightBehaviour : engine::ClipBehaviour {
    std::string LayerName;
    float weight = 1;
    BOOST_DESCRIBE_CLASS(TL_AnimatorLayerWeightBehaviour, (), (LayerName, weight), (), ())
};

/// How much of one layer is seen of the animator that it is bound to; never of the first layer.
class TL_AnimatorLayerWeightMixerBehaviour : public engine::TrackMixer {
public:
    void OnProcess(engine::Director&, engine::Ref<engine::Node>, std::span<const engine::MixerInput> clips) override;
};

using TL_AnimatorLayerWeightClip = ClipOf<TL_AnimatorLayerWeightBehaviour, true>;
using TL_AnimatorLayerWeightTrack = TrackWith<TL_AnimatorLayerWeightMixerBehaviour>;

}  // namespace client::TarvoTimeline
