/*
 * Turns the weighted clips of a material track into shader values. For cards and tints,
 * MaterialMixer reads each renderer's values with Save on play, lets Blend add up the clips on
 * each frame, and writes with Set, which also puts the saved values back on stop. The property
 * mixer works alone: it writes into the renderer's own block and restores nothing.
 */
#include "client/story/tracks/MaterialTracks.h"

namespace client::TarvoTimeline {

using engine::MixerInput;

// Has to read the same properties that Set writes: one that only Set knew would keep the
// cut-scene's value after OnStop.
void ShaderParam::Save(const engine::Material& material) {
    color = material.GetColor(colorName);
    flowSpeed = material.GetFloat(flowName);
    rollSpeed = material.GetFloat(rollName);
    UVScale = material.GetFloat(UVName);
    bloomScale = material.GetFloat(bloomName);
    vector4 = material.GetVector(V4Name);
}

void ShaderParam::Set(engine::Material& material) const {
    material.SetColor(colorName, color);
    material.SetFloat(flowName, flowSpeed);
    material.SetFloat(rollName, rollSpeed);
    material.SetFloat(UVName, UVScale);
    material.SetFloat(bloomName, bloomScale);
    material.SetVector(V4Name, vector4);
}

ShaderParam CardShaderParamMixerBehaviour::Blend(std::span<const MixerInput> clips) const {
    ShaderParam sum;
    // The defaults of ShaderParam are not zero: without this, a lone clip of UVScale 2 at weight 1
    // would give 3.6 + 2 = 5.6.
    sum.Clear();
    ForEach<CardShaderParamBehaviour>(clips, [&](const CardShaderParamBehaviour& clip, float weight) {
        const ShaderParam& param = clip.param;
        sum.color = AddWeighted(sum.color, param.color, weight);
        sum.flowSpeed += weight * param.flowSpeed;
        sum.rollSpeed += weight * param.rollSpeed;
        sum.UVScale += weight * param.UVScale;
        sum.bloomScale += weight * param.bloomScale;
        sum.vector4 += weight * param.vector4;
    });
    return sum;
}

TintColor TL_MaterialColorMixerBehaviour::Blend(std::span<const MixerInput> clips) const {
    TintColor sum;
    ForEach<TL_MaterialColorBehaviour>(clips, [&](const TL_MaterialColorBehaviour& clip, float weight) {
        sum.color = AddWeighted(sum.color, clip.color, weight);
    });
    return sum;
}

namespace {

class TL_MaterialPropertyMixerBehaviour : public engine::TrackMixer {
public:
    explicit TL_MaterialPropertyMixerBehaviour(engine::PropertyId property) : PropertyId(property) {}

    void OnProcess(engine::Director&, engine::Ref<engine::Node> bound, std::span<const MixerInput> clips) override {
        const auto renderer = bound ? bound->Get<engine::Renderer>() : nullptr;
        if (!renderer || !renderer->SharedMaterial()) return;
        glm::vec4 sum(0);
        float total = 0;
        auto type = ShaderPropertyType::Vector;
        ForEach<TL_MaterialPropertyBehaviour>(clips, [&](const TL_MaterialPropertyBehaviour& clip, float weight) {
            sum += weight * clip.Vector4Property;
            total += weight;
            // A kind cannot be summed, so the last clip that has weight decides how the sum is
            // written.
            if (weight > 0) type = clip.shaderPropertyType;
        });
        // Without weight nothing is written, so the block keeps what the last weighted frame put
        // there.
        if (total <= 0) return;
        // Float and Range share the other branch, which takes x alone: x 2 at weight 0.25 and x 4
        // at 0.75 write 3.5.
        if (type == ShaderPropertyType::Color || type == ShaderPropertyType::Vector)
            renderer->Block().SetVector(PropertyId, sum);
        else
            renderer->Block().SetFloat(PropertyId, sum.x);
    }

private:
    engine::PropertyId PropertyId;
};

}  // namespace

std::shared_ptr<engine::TrackMixer> TL_MaterialPropertyTrack::MakeMixer() const {
    // Without a name there is no property to write to, and the track gets no mixer.
    if (PropertyName.empty()) return nullptr;
    return std::make_shared<TL_MaterialPropertyMixerBehaviour>(PropertyName);
}

}  // namespace client::TarvoTimeline
