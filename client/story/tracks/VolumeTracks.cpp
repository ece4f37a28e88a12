/*
 * Blends clips into the tone mapping, depth of field, role light and role shadow settings held by
 * `effect`. Each OnProcess makes one pass over its clips for the weighted sums and for whether any
 * clip has weight, then writes the result. Without weight the overrides are released, or for depth
 * of field the mode is set to Off, while the values themselves stay as they were.
 */
#include "client/story/tracks/VolumeTracks.h"

#include "engine/math/Space.h"

namespace client::TarvoTimeline {

using engine::Color;
using engine::Director;
using engine::MixerInput;
using engine::Node;
using engine::Ref;

void TL_ACESMixerBehaviour::OnProcess(Director&, Ref<Node>, std::span<const MixerInput> clips) {
    bool isActive = false;
    float sum = 0;
    ForEach<TL_ACESBehaviour>(clips, [&](const TL_ACESBehaviour& clip, float weight) {
        isActive |= weight > 0;
        sum += weight * clip.ACESWeight;
    });
    // The mode is set on each frame, with or without a weighted clip; only the weight depends on
    // the clips.
    effect->mode.Override(engine::TonemappingMode::ACES);
    if (isActive) effect->ACESWeight.Override(sum);
    // Follows the clips both ways, so the override ends on the first frame without weight.
    effect->ACESWeight.overrideState = isActive;
}

void TL_DOFMixerBehaviour::OnProcess(Director&, Ref<Node>, std::span<const MixerInput> clips) {
    bool isActive = false;
    TL_DOFBehaviour sum;
    // The sum borrows the behaviour's type, so its default values have to be cleared or they would
    // be added to those of the clips.
    sum.focusDistance = sum.aperture = sum.focalLength = 0;
    ForEach<TL_DOFBehaviour>(clips, [&](const TL_DOFBehaviour& clip, float weight) {
        isActive |= weight > 0;
        sum.focusDistance += weight * clip.focusDistance;
        sum.aperture += weight * clip.aperture;
        sum.focalLength += weight * clip.focalLength;
    });
    effect->mode.Override(isActive ? engine::DepthOfFieldMode::Bokeh : engine::DepthOfFieldMode::Off);
    // The mode is already Off, so zero sums are not written over the last distance, aperture and
    // focal length.
    if (!isActive) return;
    effect->focusDistance.Override(sum.focusDistance);
    effect->aperture.Override(sum.aperture);
    effect->focalLength.Override(sum.focalLength);
}

void TL_RoleLightMixerBehaviour::OnProcess(Director&, Ref<Node>, std::span<const MixerInput> clips) {
    // Blended as four plain numbers.
    glm::quat turn(0, 0, 0, 0);
    Color light{0, 0, 0, 1}, ambient{0, 0, 0, 1};
    float total = 0;
    ForEach<TL_RoleLightBehaviour>(clips, [&](const TL_RoleLightBehaviour& clip, float weight) {
        turn = turn + engine::FromEuler(clip.rotate) * weight;
        light = AddWeighted(light, clip.LightColor, weight);
        ambient = AddWeighted(ambient, clip.AmbientColor, weight);
        total += weight;
    });
    // Turns that are nearly opposite as numbers cancel out, and so short a sum has no direction to
    // normalise. The last values then stay, though the override below remains on. Normalising also
    // makes the turn independent of the total weight, unlike the colours: a lone clip at weight
    // 0.5 turns the light fully but adds half its colour.
    if (total > 0 && glm::length(turn) > 0.01f) {
        effect->LightRotation.value = engine::ToEuler(glm::normalize(turn));
        effect->LightColor.value = light;
        effect->AmbientColor.value = ambient;
    }
    effect->LightRotation.overrideState = effect->LightColor.overrideState = effect->AmbientColor.overrideState =
        total > 0;
}

void TL_RoleShadowMixerBehaviour::OnProcess(Director&, Ref<Node>, std::span<const MixerInput> clips) {
    Color sum{0, 0, 0, 0};
    float total = 0;
    ForEach<TL_RoleShadowBehaviour>(clips, [&](const TL_RoleShadowBehaviour& clip, float weight) {
        const Color& color = clip.ShadowColor;
        // Alpha comes from ShadowAlpha, and that of ShadowColor is ignored: a ShadowAlpha of 0.6
        // at weight 0.5 gives 0.3.
        sum = AddWeighted(sum, {color.r, color.g, color.b, clip.ShadowAlpha}, weight);
        total += weight;
    });
    if (total > 0) effect->ShadowColor.Override(sum);
    effect->ShadowColor.overrideState = total > 0;
}

}  // namespace client::TarvoTimeline
