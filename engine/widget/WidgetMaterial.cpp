/*
 * Holds the shader text for widgets and the one material built from it. The material is made at
 * the first request and shared by whoever asks afterwards, so a change to it shows in all of them.
 * The warm-up works on copies and needs a render pipeline; without one it does nothing.
 */
#include "engine/widget/WidgetMaterial.h"

#include "engine/render/Material.h"
#include "engine/render/RenderPipeline.h"

namespace engine {
namespace {

// InRegion turns a place, scales it and shifts it, so that the region spans -1 to 1 on both axes;
// the mask lookup maps this to 0 to 1. The mask reads clip0, which exists only under _CLIP, so
// _TEXTURE_CLIP needs _CLIP as well. In a warped panel, _ClipsOwn decides whether the first region
// is measured at the flat or the bent place; the other two use the bent one.
constexpr const char* WidgetShader = R"(
@queue 3000
@texture _MainTex white Clamp
@texture _ClipTex white Clamp
@keywords _CLIP _TEXTURE_CLIP
@include Panel
@pass Forward
@blend SrcAlpha OneMinusSrcAlpha
@depth LessEqual Off
@cull Off
@vertex
out vec2 uv;
out vec4 color;
#ifdef _CLIP
uniform vec4 _ClipRange0, _ClipRange1, _ClipRange2, _ClipArgs0, _ClipArgs1, _ClipArgs2;
out vec2 clip0, clip1, clip2;
vec2 InRegion(vec2 place, vec4 range, vec4 turn) {
    vec2 turned = vec2(place.x * turn.w - place.y * turn.z, place.x * turn.z + place.y * turn.w);
    return turned * range.zw + range.xy;
}
#endif
#ifdef _UIBLEND
uniform float _ClipsOwn;
#endif
void main() {
    uv = inUv;
    color = inColor;
    vec2 first = inPosition.xy, others = first;
#ifdef _UIBLEND
    vec4 bent = Bend(WorldPosition());
    others = bent.xy;
    if (_ClipsOwn == 0.0) first = others;
    gl_Position = _ViewProjection * bent;
#else
    gl_Position = ClipPosition();
#endif
#ifdef _CLIP
    clip0 = InRegion(first, _ClipRange0, _ClipArgs0);
    clip1 = InRegion(others, _ClipRange1, _ClipArgs1);
    clip2 = InRegion(others, _ClipRange2, _ClipArgs2);
#endif
}
@fragment
uniform sampler2D _MainTex;
in vec2 uv;
in vec4 color;
#ifdef _CLIP
uniform vec4 _ClipArgs0, _ClipArgs1, _ClipArgs2;
in vec2 clip0, clip1, clip2;
#endif
#ifdef _TEXTURE_CLIP
uniform sampler2D _ClipTex;
#endif
void main() {
    // Only the full picture: in smaller ones the neighbours of an atlas run into each other.
    outColor = textureLod(_MainTex, uv, 0.0) * color;
#ifdef _CLIP
    outColor.a *= Inside(clip0, _ClipArgs0.xy) * Inside(clip1, _ClipArgs1.xy) * Inside(clip2, _ClipArgs2.xy);
#endif
#ifdef _TEXTURE_CLIP
    outColor.a *= texture(_ClipTex, clip0 * 0.5 + 0.5).a;
#endif
}
)";

}  // namespace

const std::shared_ptr<Material>& DefaultWidgetMaterial() {
    static const auto material = std::make_shared<Material>(Shader::Parse(WidgetShader, "Widget"));
    return material;
}

void WarmUpWidgetMaterial() {
    RenderPipeline* pipeline = RenderPipeline::Find();
    if (!pipeline) return;
    for (const bool isClipped : {false, true}) {
        // The keyword is set on a copy, since the shared material must not keep it.
        Material material(*DefaultWidgetMaterial());
        material.SetKeyword("_CLIP", isClipped);
        pipeline->Context().WarmUp(material);
    }
}

}  // namespace engine
