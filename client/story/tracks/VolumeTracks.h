#pragma once

#include "client/core/GameLayer.h"
#include "client/render/VolumeComponents.h"
#include "client/render/VolumeManager.h"
#include "client/story/tracks/Clips.h"
#include "engine/render/PostEffects.h"
#include "engine/render/Tonemapping.h"

namespace client::TarvoTimeline {

/// Adds a volume while its track plays. Only what the mixer overrides in it has an effect.
template <class Effect, int priority>
class VolumeMixer : public engine::TrackMixer {
public:
    void OnPlay(engine::Director&, engine::Ref<engine::Node>) override {
        volume = VolumeManager::QuickVolume(GAMELAYER::PostLayer, priority);
        effect = volume->Profile()->template Add<Effect>();
    }
    void OnStop() override { VolumeManager::DestroyVolume(std::exchange(volume, nullptr)); }

protected:
    /// Not null from OnPlay on.
    std::shared_ptr<Effect> effect;

private:
    engine::Ref<engine::Volume> volume;
};

struct TL_ACESBehaviour : engine::ClipBehaviour {
    float ACESWeight = 0;
    BOOST_DESCRIBE_CLASS(TL_ACESBehaviour, (), (ACESWeight), (), ())
};

/// Sets the weight of the ACES tone mapping. Between the clips other volumes say it.
class TL_ACESMixerBehaviour : public VolumeMixer<engine::Tonemapping, 3> {
public:
    void OnProcess(engine::Director&, engine::Ref<engine::Node>, std::span<const engine::MixerInput> clips) override;
};

using TL_ACESClip = ClipOf<TL_ACESBehaviour, true>;
using TL_ACESTrack = TrackWith<TL_ACESMixerBehaviour>;

struct TL_DOFBehaviour : engine::ClipBehaviour {
    float focusDistance = 5;
    float aperture = 0.5f;
    float focalLength = 50;
    BOOST_DESCRIBE_CLASS(TL_DOFBehaviour, (), (focusDistance, aperture, focalLength), (), ())
};

/// Blurs everything out of focus. Between the clips all is sharp.
class TL_DOFMixerBehaviour : public VolumeMixer<engine::DepthOfField, 3> {
public:
    void OnProcess(engine::Director&, engine::Ref<engine::Node>, std::span<const engine::MixerInput> clips) override;
};

using TL_DOFClip = ClipOf<TL_DOFBehaviour, true>;
using TL_DOFTrack = TrackWith<TL_DOFMixerBehaviour>;

struct TL_RoleLightBehaviour : engine::ClipBehaviour {
    engine::Color LightColor;
    engine::Color AmbientColor;
    glm::vec3 rotate{30, 25, 0};
    BOOST_DESCRIBE_CLASS(TL_RoleLightBehaviour, (), (LightColor, AmbientColor, rotate), (), ())
};

/// Sets the light of the characters.
class TL_RoleLightMixerBehaviour : public VolumeMixer<RoleLight, 1024> {
public:
    void OnProcess(engine::Director&, engine::Ref<engine::Node>, std::span<const engine::MixerInput> clips) override;
};

using TL_RoleLightClip = ClipOf<TL_RoleLightBehaviour>;
using TL_RoleLightTrack = TrackWith<TL_RoleLightMixerBehaviour>;

struct TL_RoleShadowBehaviour : engine::ClipBehaviour {
    /// Without its alpha.
    engine::Color ShadowColor;
    float ShadowAlpha = 1;
    BOOST_DESCRIBE_CLASS(TL_RoleShadowBehaviour, (), (ShadowColor, ShadowAlpha), (), ())
};

/// Sets the shadow of the characters.
class TL_RoleShadowMixerBehaviour : public VolumeMixer<RoleLight, 1024> {
public:
    void OnProcess(engine::Director&, engine::Ref<engine::Node>, std::span<const engine::MixerInput> clips) override;
};

using TL_RoleShadowClip = ClipOf<TL_RoleShadowBehaviour>;
using TL_RoleShadowTrack = TrackWith<TL_RoleShadowMixerBehaviour>;

}  // namespace client::TarvoTimeline
