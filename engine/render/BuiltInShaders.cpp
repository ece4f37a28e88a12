#include <map>

#include "engine/render/Shader.h"

namespace engine {
namespace {

/// Screams instead of hiding what has no shader, or a broken one.
constexpr const char* Error = R"(
@queue 2000
@pass Forward
@cull Off
@vertex
void main() { gl_Position = ClipPosition(); }
@fragment
void main() { outColor = vec4(1.0, 0.0, 1.0, 1.0); }
)";

constexpr const char* Copy = R"(
@texture _MainTex white
@pass Copy
@depth Disabled Off
@cull Off
@vertex
out vec2 uv;
void main() { uv = inUv; gl_Position = ClipPosition(); }
@fragment
uniform sampler2D _MainTex;
in vec2 uv;
void main() { outColor = texture(_MainTex, uv); }
)";

constexpr const char* CopyDepth = R"(
@texture _MainTex white
@pass Copy
@depth Always On
@cull Off
@colormask None
@vertex
out vec2 uv;
void main() { uv = inUv; gl_Position = ClipPosition(); }
@fragment
uniform sampler2D _MainTex;
in vec2 uv;
void main() {
    outColor = vec4(0.0);
    gl_FragDepth = texture(_MainTex, uv).r;
}
)";

/// A picture times the colours of the vertices and the material: what plain surfaces and blended ones have in common.
constexpr const char* PictureCode = R"(
@vertex
uniform vec4 _MainTex_ST;
out vec2 uv;
out vec4 color;
void main() {
    uv = inUv * _MainTex_ST.xy + _MainTex_ST.zw;
    color = inColor;
    gl_Position = ClipPosition();
}
@fragment
uniform sampler2D _MainTex;
uniform vec4 _Color;
in vec2 uv;
in vec4 color;
void main() { outColor = texture(_MainTex, uv) * color * _Color; }
)";

constexpr const char* Unlit = R"(
@queue 2000
@texture _MainTex white
@color _Color 1 1 1 1
@pass Forward
)";

/// Lit by the scene, and in its haze.
constexpr const char* Lit = R"(
@queue 2000
@texture _MainTex white
@color _Color 1 1 1 1
@include Scene
@pass ForwardLit
@vertex
uniform vec4 _MainTex_ST;
out vec2 uv;
out vec3 normal, place;
out vec4 color;
void main() {
    uv = inUv * _MainTex_ST.xy + _MainTex_ST.zw;
    normal = WorldNormal();
    place = WorldPosition().xyz;
    color = inColor;
    gl_Position = ClipPosition();
}
@fragment
uniform sampler2D _MainTex;
uniform vec4 _Color;
in vec2 uv;
in vec3 normal, place;
in vec4 color;
void main() {
    vec4 surface = texture(_MainTex, uv) * color * _Color;
    outColor = vec4(InScene(surface.rgb * LightAt(normal), place), surface.a);
}
)";

/// From the ground over the horizon to the top.
constexpr const char* Sky = R"(
@queue 1000
@color _TopColor 0.25 0.45 0.8 1
@color _HorizonColor 0.8 0.87 0.95 1
@color _GroundColor 0.35 0.33 0.3 1
@include Scene
@pass Skybox
@depth LessEqual Off
@cull Off
@vertex
out vec3 direction;
void main() {
    direction = WorldPosition().xyz - _CameraPosition.xyz;
    // Behind everything, whatever the far plane is.
    gl_Position = ClipPosition().xyww;
}
@fragment
uniform vec4 _TopColor, _HorizonColor, _GroundColor;
in vec3 direction;
void main() {
    vec3 way = normalize(direction);
    vec4 above = mix(_HorizonColor, _TopColor, pow(max(way.y, 0.0), 0.6));
    vec4 color = mix(above, _GroundColor, smoothstep(0.0, 0.08, -way.y));
    outColor = vec4(SkyInScene(color.rgb, way), color.a);
}
)";

/// Two-sided and blended: what sprites, particles and trails usually want.
constexpr const char* Blended = R"(
@queue 3000
@texture _MainTex white
@color _Color 1 1 1 1
@float _SrcBlend 5
@float _DstBlend 10
@pass Forward
@blend [_SrcBlend] [_DstBlend]
@depth LessEqual Off
@cull Off
)";

/// Writes the farthest depth over everything, and takes the marks of masks away.
constexpr const char* ClearDepth = R"(
@pass ClearDepth
@depth Always On
@stencil 0 Always Zero
@cull Off
@colormask None
@vertex
void main() { gl_Position = vec4(inPosition.xy, 1.0, 1.0); }
@fragment
void main() { outColor = vec4(0.0); }
)";

/// The mean of four places around each one, for blurs that go through smaller pictures.
constexpr const char* BoxBlur = R"(
@texture _MainTex white Clamp
@vector _BlurOffset 0 0 0 0
@common
uniform vec4 _BlurOffset;
@pass Step
@depth Disabled Off
@cull Off
@vertex
out vec2 uv;
void main() { uv = inUv; gl_Position = ClipPosition(); }
@fragment
uniform sampler2D _MainTex;
in vec2 uv;
void main() {
    vec4 way = _BlurOffset.xyxy * vec4(1.0, 1.0, -1.0, 1.0);
    outColor = (texture(_MainTex, uv + way.xy) + texture(_MainTex, uv - way.xy) + texture(_MainTex, uv + way.zw) +
                texture(_MainTex, uv - way.zw)) * 0.25;
}
@pass Last
@depth Disabled Off
@cull Off
@vertex
out vec2 uv;
void main() { uv = inUv; gl_Position = ClipPosition(); }
@fragment
uniform sampler2D _MainTex;
in vec2 uv;
void main() { outColor = texture(_MainTex, uv); }
)";

constexpr const char* Post = R"(
@texture _MainTex white
@keywords _TONEMAP_ACES _TONEMAP_NEUTRAL
@float _ACESWeight 1
@pass Post
@depth Disabled Off
@cull Off
@vertex
out vec2 uv;
void main() { uv = inUv; gl_Position = ClipPosition(); }
@fragment
uniform sampler2D _MainTex;
uniform float _ACESWeight;
in vec2 uv;
void main() {
    vec4 source = texture(_MainTex, uv);
    vec3 color = source.rgb;
#ifdef _TONEMAP_ACES
    // The usual fit of the film curve.
    vec3 film = clamp(color * (2.51 * color + 0.03) / (color * (2.43 * color + 0.59) + 0.14), 0.0, 1.0);
    color = mix(color, film, _ACESWeight);
#endif
#ifdef _TONEMAP_NEUTRAL
    color = color / (1.0 + max(color - 0.8, 0.0));
#endif
    outColor = vec4(color, source.a);
}
)";

}  // namespace

std::shared_ptr<Shader> Shader::BuiltIn(const std::string& name) {
    static const std::map<std::string, std::string> texts = {{"Error", Error},
                                                             {"Copy", Copy},
                                                             {"CopyDepth", CopyDepth},
                                                             {"Unlit", std::string(Unlit) + PictureCode},
                                                             {"Lit", Lit},
                                                             {"Sky", Sky},
                                                             {"Blended", std::string(Blended) + PictureCode},
                                                             {"ClearDepth", ClearDepth},
                                                             {"BoxBlur", BoxBlur},
                                                             {"Post", Post}};
    static std::map<std::string, std::shared_ptr<Shader>> made;
    const auto text = texts.find(name);
    if (text == texts.end()) return nullptr;
    auto& shader = made[name];
    if (!shader) shader = Parse(text->second, name);
    return shader;
}

}  // namespace engine
