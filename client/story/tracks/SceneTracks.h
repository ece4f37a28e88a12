#pragma once

#include <map>
#include <memory>
#include <string>

#include "client/story/CutScene.h"
#include "client/story/tracks/Clips.h"
#include "engine/render/Renderer.h"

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

/// Sets the material, colour and brightness of the sky that it is bound to, and puts its own back at the end. The
/// colour's alpha says how much of the scene the sky covers.
class TL_SkyBoxMixerBehaviour : public engine::TrackMixer {
public:
    static bool Fits(engine::Ref<engine::Node> node);
    void OnPlay(engine::Director&, engine::Ref<engine::Node> bound) override;
    void OnProcess(engine::Director&, engine::Ref<engine::Node>, std::span<const engine::MixerInput> clips) override;
    void OnStop() override;

private:
    engine::Ref<engine::MeshRenderer> SkyBox;
    // The sky before the cut-scene.
    bool mWasEnabled = false;
    std::shared_ptr<engine::Material> mMaterial;
    engine::PropertySet mBlock;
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

/// Switches the look of memories as its clips say, once they have faded in.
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

/// Weights one layer of the animator that it is bound to, never the first one. Afterwards the layers weigh as before.
class TL_AnimatorLayerWeightMixerBehaviour : public engine::TrackMixer {
public:
    static bool Fits(engine::Ref<engine::Node> node);
    void OnPlay(engine::Director&, engine::Ref<engine::Node> bound) override;
    void OnProcess(engine::Director&, engine::Ref<engine::Node>, std::span<const engine::MixerInput> clips) override;
    void OnStop() override;

private:
    engine::Ref<engine::Animator> mAnimator;
    /// Original weights of the layers that were changed, by their indices.
    std::map<int, float> mWeightsBefore;
    /// The last name of a layer that the animator lacks.
    std::string mMissing;
};

using TL_AnimatorLayerWeightClip = ClipOf<TL_AnimatorLayerWeightBehaviour, true>;
using TL_AnimatorLayerWeightTrack = TrackWith<TL_AnimatorLayerWeightMixerBehaviour>;

}  // namespace client::TarvoTimeline
