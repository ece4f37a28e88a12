#pragma once

#include <map>
#include <string>

#include "client/story/tracks/Clips.h"
#include "engine/math/Types.h"
#include "engine/object/Node.h"
#include "engine/render/Renderer.h"

/// Tracks that change the look of the picture while a cut-scene plays. Values add up by the weights of their clips.
namespace client::TarvoTimeline {

/// How a card shines and flows, as its shader knows it.
struct ShaderParam {
    static inline const engine::PropertyId colorName = "_TintColor", flowName = "_FlowSpeed", rollName = "_RollSpeed",
                                           UVName = "_Scale", bloomName = "_BloomScale", V4Name = "_Setting";

    engine::Color color{0, 0, 0, 0};
    float flowSpeed = -0.6f;
    float rollSpeed = 0.5f;
    float UVScale = 3.6f;
    float bloomScale = 0.82f;
    glm::vec4 vector4{-0.5f, 1.5f, 0.6f, 3};

    void Save(const engine::Material& material);
    void Set(engine::Material& material) const;
    void Clear() { *this = {{0, 0, 0, 0}, 0, 0, 0, 0, glm::vec4(0)}; }

    BOOST_DESCRIBE_CLASS(ShaderParam, (), (color, flowSpeed, rollSpeed, UVScale, bloomScale, vector4), (), ())
};

/// The tint of a material alone.
struct TintColor {
    engine::Color color{0, 0, 0, 1};

    void Save(const engine::Material& material) { color = material.GetColor(ShaderParam::colorName); }
    void Set(engine::Material& material) const { material.SetColor(ShaderParam::colorName, color); }
};

/// Writes values into the materials of all meshes below its bound node, each its own, and puts back what they had.
template <class Values>
class MaterialMixer : public engine::TrackMixer {
public:
    static bool Fits(engine::Ref<engine::Node> node) { return bool(node); }
    void OnPlay(engine::Director&, engine::Ref<engine::Node> bound) override {
        renders.clear();
        if (!bound) return;
        for (const auto renderer : bound->GetAllBelow<engine::MeshRenderer>(engine::Search::All))
            if (const auto material = renderer->SharedMaterial()) renders[renderer].Save(*material);
    }
    void OnProcess(engine::Director&, engine::Ref<engine::Node>, std::span<const engine::MixerInput> clips) override {
        const Values values = Blend(clips);
        for (const auto& [renderer, saved] : renders)
            if (const auto material = renderer ? renderer->OwnMaterial() : nullptr) values.Set(*material);
    }
    void OnStop() override {
        for (const auto& [renderer, saved] : renders)
            if (const auto material = renderer ? renderer->OwnMaterial() : nullptr) saved.Set(*material);
    }

protected:
    virtual Values Blend(std::span<const engine::MixerInput> clips) const = 0;

private:
    std::map<engine::Ref<engine::MeshRenderer>, Values> renders;
};

struct CardShaderParamBehaviour : engine::ClipBehaviour {
    ShaderParam param;
    BOOST_DESCRIBE_CLASS(CardShaderParamBehaviour, (), (param), (), ())
};

class CardShaderParamMixerBehaviour : public MaterialMixer<ShaderParam> {
protected:
    ShaderParam Blend(std::span<const engine::MixerInput> clips) const override;
};

using CardShaderParamClip = ClipOf<CardShaderParamBehaviour>;
using CardShaderParamTrack = TrackWith<CardShaderParamMixerBehaviour>;

struct TL_MaterialColorBehaviour : engine::ClipBehaviour {
    engine::Color color;
    BOOST_DESCRIBE_CLASS(TL_MaterialColorBehaviour, (), (color), (), ())
};

/// Black between the clips.
class TL_MaterialColorMixerBehaviour : public MaterialMixer<TintColor> {
protected:
    TintColor Blend(std::span<const engine::MixerInput> clips) const override;
};

using TL_MaterialColorClip = ClipOf<TL_MaterialColorBehaviour>;
using TL_MaterialColorTrack = TrackWith<TL_MaterialColorMixerBehaviour>;

enum class ShaderPropertyType { Color, Vector, Float, Range };
BOOST_DESCRIBE_ENUM(ShaderPropertyType, Color, Vector, Float, Range)

struct TL_MaterialPropertyBehaviour : engine::ClipBehaviour {
    ShaderPropertyType shaderPropertyType = ShaderPropertyType::Color;
    /// For a Float or a Range, x counts.
    glm::vec4 Vector4Property{0};
    BOOST_DESCRIBE_CLASS(TL_MaterialPropertyBehaviour, (), (shaderPropertyType, Vector4Property), (), ())
};

using TL_MaterialPropertyClip = ClipOf<TL_MaterialPropertyBehaviour, true>;

/// Writes one property of the renderer that it is bound to. The last value stays.
class TL_MaterialPropertyTrack : public engine::Track {
public:
    std::string PropertyName;

    std::shared_ptr<engine::TrackMixer> MakeMixer() const override;
    bool Fits(engine::Ref<engine::Node> node) const override { return node && node->Get<engine::Renderer>(); }

private:
    BOOST_DESCRIBE_CLASS(TL_MaterialPropertyTrack, (Track), (PropertyName), (), ())
};

}  // namespace client::TarvoTimeline
