/*
 * Keeps a set of shaders as texts and parses them on demand. Lines with @ declare queue,
 * properties, passes and render state; the GLSL of the two stages stands under `@vertex` and
 * `@fragment`. Some texts draw surfaces, sky or masks, others copy or filter a picture bound as
 * `_MainTex`. `Unlit` and `Blended` are mere heads, which share the stages in `PictureCode`.
 * `BuiltIn` joins those parts in a table, looks a name up there and keeps the parsed shader for
 * later calls.
 */
#include <map>

#include "engine/render/Shader.h"

namespace engine {
namespace {

/// Magenta, so that nobody overlooks a missing or broken shader.
constexpr const char* Error = R"(
@queue 2000
@pass Forward
@cull Off
@vertex
void main() { gl_Position = ClipPosition(); }
@fragment
void main() { outColor = vec4(1.0, 0.0, 1.0, 1.0); }
)";

// Passes a picture on unchanged, alpha included. The depth test is disabled, so nothing already in
// the depth buffer can reject a pixel, and without culling the winding of the drawn surface does
// not matter. `BoxBlur` repeats this code as its pass `Last`; its pass `Step` would give the same
// picture at the default offset of zero, where all four samples fall on one place.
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

// Moves the red channel of a depth picture into the depth buffer and leaves the colours of the
// target alone. The test has to be Always and not Disabled, since OpenGL writes no depth while the
// test is off. Setting `gl_FragDepth` replaces the depth of the drawn surface: where the picture
// holds 0.7 the buffer gets 0.7, however near the surface lies. The colour output is assigned all
// the same, but the colour mask stops it.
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
    gl_Position = PanelPosition();
}
@fragment
uniform sampler2D _MainTex;
uniform vec4 _Color;
in vec2 uv;
in vec4 color;
void main() { outColor = InPanel(texture(_MainTex, uv) * color * _Color); }
)";

// Ends inside its pass, so that the stages of `PictureCode`, appended in `BuiltIn`, belong to that
// pass. They scale the picture's coordinates by the first half of `_MainTex_ST` and then shift
// them by the second: with (2, 2, 0.5, 0) the place (0.25, 0.5) becomes (1, 1). The defaults are
// neutral factors: with a white picture and a `_Color` of ones, the vertex colour reaches
// `InPanel` as it is.
constexpr const char* Unlit = R"(
@queue 2000
@texture _MainTex white
@color _Color 1 1 1 1
@include Panel
@pass Forward
)";

/// Lit by the scene, and in its haze.
constexpr const char* Lit = R"(
@queue 2000
@texture _MainTex white
@color _Color 1 1 1 1
@texture _LightMap white Clamp
@include Scene
@pass ForwardLit
@vertex
uniform vec4 _MainTex_ST, _LightMap_ST;
out vec2 uv, lightUv;
out vec3 normal, place;
out vec4 color;
void main() {
    uv = inUv * _MainTex_ST.xy + _MainTex_ST.zw;
    lightUv = inUv2 * _LightMap_ST.xy + _LightMap_ST.zw;
    normal = WorldNormal();
    place = WorldPosition().xyz;
    color = inColor;
    gl_Position = ClipPosition();
}
@fragment
uniform sampler2D _MainTex, _LightMap;
uniform vec4 _Color;
in vec2 uv, lightUv;
in vec3 normal, place;
in vec4 color;
void main() {
    vec4 surface = texture(_MainTex, uv) * color * _Color;
    vec3 light = LightAt(normal, place) * texture(_LightMap, lightUv).rgb;
    outColor = vec4(InScene(surface.rgb * light, place), surface.a);
}
@pass ShadowCaster
@colormask None
@vertex
void main() { gl_Position = CasterPosition(); }
@fragment
void main() {}
)";

/// A sky in three colours: those of the ground, the horizon and the top.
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
    direction = WorldPosition().xyz - _ViewPosition.xyz;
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
@include Panel
@pass Forward
@blend [_SrcBlend] [_DstBlend]
@depth LessEqual Off
@cull Off
)";

/// Marks where its picture is opaque, and shows nothing.
constexpr const char* Mask = R"(
@queue 2000
@texture _MainTex white Clamp
@float _Cutoff 0.2
@include Panel
@pass Forward
@depth Disabled Off
@cull Off
@colormask None
@vertex
uniform vec4 _MainTex_ST;
out vec2 uv;
void main() {
    uv = inUv * _MainTex_ST.xy + _MainTex_ST.zw;
    gl_Position = PanelPosition();
}
@fragment
uniform sampler2D _MainTex;
uniform float _Cutoff;
in vec2 uv;
void main() {
    outColor = InPanel(texture(_MainTex, uv));
    if (outColor.a < _Cutoff) discard;
}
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

/// Keeps only what is brighter than the threshold.
constexpr const char* Bright = R"(
@texture _MainTex white Clamp
@float _Threshold 1
@pass Bright
@depth Disabled Off
@cull Off
@vertex
out vec2 uv;
void main() { uv = inUv; gl_Position = ClipPosition(); }
@fragment
uniform sampler2D _MainTex;
uniform float _Threshold;
in vec2 uv;
void main() {
    vec3 color = texture(_MainTex, uv).rgb;
    float most = max(color.r, max(color.g, color.b));
    outColor = vec4(color * max(most - _Threshold, 0.0) / max(most, 1e-4), 1.0);
}
)";

/// All post effects but the smoothing of edges, each off at its neutral values. Those that read more than one sample
/// for a pixel are compiled in by _SAMPLES only.
constexpr const char* Post = R"(
@texture _MainTex white Clamp
@texture _DistortionTex black Clamp
@texture _BlurredTex black Clamp
@texture _DepthTex white Clamp
@texture _BloomTex black Clamp
@keywords _SAMPLES
@vector _Tone 0 0 0 0
@color _ColorFilter 1 1 1 1
@vector _Adjustments 1 1 0 0
@pass Post
@depth Disabled Off
@cull Off
@vertex
out vec2 uv;
void main() { uv = inUv; gl_Position = ClipPosition(); }
@fragment
uniform sampler2D _MainTex;
uniform vec4 _Tone, _ColorFilter, _Adjustments;
in vec2 uv;
#ifdef _SAMPLES
uniform sampler2D _DistortionTex, _BlurredTex, _DepthTex, _BloomTex;
uniform vec4 _Radial, _Focus, _Planes;
uniform float _RadialSamples, _BloomIntensity;
vec4 Picture() {
    vec2 at = uv + texture(_DistortionTex, uv).xy;
    // Samples lie on the way to the centre; the closer, the shorter.
    vec2 way = _Radial.xy - at;
    way *= _Radial.z * 0.25 * max(1.0 - _Radial.w / max(length(way), 1e-4), 0.0);
    vec4 color = vec4(0.0);
    for (float i = 0.0; i < _RadialSamples; ++i) color += texture(_MainTex, at + way * (i / _RadialSamples));
    color /= _RadialSamples;
    float distance = _Planes.x / (_Planes.y - texture(_DepthTex, at).r * _Planes.z);
    float blur = clamp(abs(1.0 - _Focus.x / distance) * _Focus.y, 0.0, 1.0);
    color.rgb = mix(color.rgb, texture(_BlurredTex, at).rgb, _Focus.x > 0.0 ? blur : 0.0);
    color.rgb += texture(_BloomTex, at).rgb * _BloomIntensity;
    return color;
}
#else
vec4 Picture() { return texture(_MainTex, uv); }
#endif
void main() {
    vec4 picture = Picture();
    vec3 color = picture.rgb;
    // A common approximation of the film curve (ACES).
    vec3 film = clamp(color * (2.51 * color + 0.03) / (color * (2.43 * color + 0.59) + 0.14), 0.0, 1.0);
    color = mix(color, film, _Tone.x);
    // Bright colours come closer to white, and keep their tint.
    float most = max(color.r, max(color.g, color.b)), over = max(most - 0.8, 0.0);
    color *= mix(1.0, (most - over * over / (over + 0.2)) / max(most, 1e-4), _Tone.y);
    color *= _ColorFilter.rgb;
    color = mix(vec3(dot(color, vec3(0.3, 0.59, 0.11))), color, _Adjustments.x);
    outColor = vec4((color - 0.5) * _Adjustments.y + 0.5, picture.a);
}
)";

/// Smooths the steps of slanting edges: follows each step to its ends, and blends the pixels on it as far as the true
/// edge would cover them.
constexpr const char* SmoothEdges = R"(
@texture _MainTex white Clamp
@pass Smooth
@depth Disabled Off
@cull Off
@vertex
out vec2 uv;
void main() { uv = inUv; gl_Position = ClipPosition(); }
@fragment
uniform sampler2D _MainTex;
in vec2 uv;
float Brightness(vec2 at) { return dot(textureLod(_MainTex, at, 0.0).rgb, vec3(0.3, 0.59, 0.11)); }

// Follows the border between two rows of pixels to the end of its step, where the brightness changes by about `most`.
// Returns the distance in pixels, and the change there.
vec2 EndOfStep(vec2 border, vec2 along, float brightness, float most) {
    float way = 0.5;
    // Two pixels at once.
    for (int i = 0; i < 16 && abs(Brightness(border + along * (way + 1.0)) - brightness) < most * 0.2; ++i) way += 2.0;
    // The first of them may still be like the others.
    if (abs(Brightness(border + along * (way + 0.5)) - brightness) < most * 0.4) way += 1.0;
    return vec2(way, Brightness(border + along * (way + 0.5)) - brightness);
}

void main() {
    vec2 pixel = 1.0 / vec2(textureSize(_MainTex, 0));
    vec4 middle = textureLod(_MainTex, uv, 0.0);
    float here = dot(middle.rgb, vec3(0.3, 0.59, 0.11));
    float up = Brightness(uv + vec2(0.0, pixel.y)), down = Brightness(uv - vec2(0.0, pixel.y));
    float right = Brightness(uv + vec2(pixel.x, 0.0)), left = Brightness(uv - vec2(pixel.x, 0.0));
    float most = max(here, max(max(up, down), max(left, right)));
    float contrast = most - min(here, min(min(up, down), min(left, right)));
    outColor = middle;
    if (contrast <= max(0.05, most * 0.12)) return;

    float upRight = Brightness(uv + pixel), downLeft = Brightness(uv - pixel);
    float upLeft = Brightness(uv + pixel * vec2(-1.0, 1.0)), downRight = Brightness(uv + pixel * vec2(1.0, -1.0));
    float level = abs(up + down - 2.0 * here) * 2.0 + abs(upRight + downRight - 2.0 * right) +
                  abs(upLeft + downLeft - 2.0 * left);
    float upright = abs(left + right - 2.0 * here) * 2.0 + abs(upRight + upLeft - 2.0 * up) +
                    abs(downRight + downLeft - 2.0 * down);
    bool isLevel = level >= upright;
    vec2 along = isLevel ? vec2(pixel.x, 0.0) : vec2(0.0, pixel.y);
    vec2 across = isLevel ? vec2(0.0, pixel.y) : vec2(pixel.x, 0.0);
    float beyond = isLevel ? up : right, other = isLevel ? down : left;
    if (abs(other - here) > abs(beyond - here)) {
        beyond = other;
        across = -across;
    }

    float border = (here + beyond) * 0.5, change = abs(beyond - border);
    vec2 one = EndOfStep(uv + across * 0.5, along, border, change);
    vec2 two = EndOfStep(uv + across * 0.5, -along, border, change);
    if (two.x < one.x) along = -along;
    vec2 nearer = one.x < two.x ? one : two;
    // At one end of a step the true edge lies on this side of the border, at the other end beyond it.
    float crossed = smoothstep(0.4, 0.8, -nearer.y * (here - border) / max(change * change, 1e-6));
    // Behind a corner the next row ends, too.
    bool isCorner = abs(Brightness(uv + along * (nearer.x + 0.5) - across) - here) > change;
    float share = isCorner ? 0.0 : (0.5 - nearer.x / (one.x + two.x)) * crossed;
    // Thin lines have no steps to follow.
    float around = ((up + down + left + right) * 2.0 + upRight + upLeft + downRight + downLeft) / 12.0;
    share = max(share, smoothstep(0.35, 0.75, abs(around - here) / contrast) * 0.5);
    outColor = vec4(textureLod(_MainTex, uv + across * share, 0.0).rgb, middle.a);
}
)";

}  // namespace

// Names are compared exactly, letter case included, and an unknown one gives null. Callers that
// ask for the same name share one object, so a change to it reaches all of them. Nothing locks the
// map of finished shaders, so calls must not overlap.
std::shared_ptr<Shader> Shader::BuiltIn(const std::string& name) {
    // A text is found only if it is listed here. The heads become strings first, because two
    // character pointers cannot be added. Two formulas in these texts are easier to follow with
    // numbers. In `SmoothEdges`, a pixel 2.5 from one end of a step and 7.5 from the other gets
    // 0.5 - 2.5 / 10 = 0.25 and, fully `crossed`, is sampled a quarter pixel towards its
    // neighbour; in the middle of the step the share is 0. In `Post`, with `_Tone.y` at 1, a
    // strongest channel of 1 is 0.2 over and becomes 1 - 0.04 / 0.4 = 0.9; brighter ones approach
    // 1 but do not pass it.
    static const std::map<std::string, std::string> texts = {{"Error", Error},
                                                             {"Copy", Copy},
                                                             {"CopyDepth", CopyDepth},
                                                             {"Unlit", std::string(Unlit) + PictureCode},
                                                             {"Lit", Lit},
                                                             {"Sky", Sky},
                                                             {"Blended", std::string(Blended) + PictureCode},
                                                             {"Mask", Mask},
                                                             {"ClearDepth", ClearDepth},
                                                             {"BoxBlur", BoxBlur},
                                                             {"Bright", Bright},
                                                             {"SmoothEdges", SmoothEdges},
                                                             {"Post", Post}};
    // Holds a reference to each finished shader, so none is freed when its last user lets go. It
    // starts empty: a shader that nobody asks for costs no more than its text.
    static std::map<std::string, std::shared_ptr<Shader>> made;
    const auto text = texts.find(name);
    // Comes before `made[name]`, which would otherwise add an empty entry for every unknown name.
    // The magenta `Error` shader is not put in place here; a caller that wants it on null has to
    // ask for it by name.
    if (text == texts.end()) return nullptr;
    // A reference to the map's own entry, which is created null on the first request, so the
    // assignment below fills the map as well. The first call for "Copy" finds null and parses; the
    // second finds the shader and skips that. References into a `std::map` stay valid when other
    // entries are added, so this one would survive even if parsing asked for another built-in
    // shader.
    auto& shader = made[name];
    // Parsing happens inside the call, so the first use of a shader takes longer than later ones.
    // If it throws or gives null, the entry stays null and the next call for that name tries
    // again.
    if (!shader) shader = Parse(text->second, name);
    return shader;
}

}  // namespace engine
