#pragma once

namespace engine {

/// The names that all shaders of a scene share: what lights, volumes and passes tell them, and how a surface shows it.
/// Shaders take it in with "@include Scene".
constexpr const char* SceneShaderCode = R"(
@vector _LightDirection 0 -1 0 0
@float _TARVO_SceneExposure 1
@float _TARVO_DistanceFogAttenuation 1
@vector _CustomShadowColor 0 0 0 1
@keywords _PEROBJECT_SHADOW
@texture _SceneShadowmap white Clamp
@texture _PerObjectShadowmap white Clamp
@common
// The direction in which the light shines, its colour, and the light that comes from everywhere.
uniform vec4 _LightDirection, _LightColor, _AmbientLight, _GlossyEnvironmentColor;
uniform float _TARVO_SceneExposure;

// Where fog begins and how strong it is; height * z + w is 1 at its lower height and 0 at the upper one.
uniform vec4 _TARVO_FogParam;
uniform vec4 _TARVO_FogDistColor, _TARVO_FogAtmosphereColor, _TARVO_FogSunColor;
uniform float _TARVO_DistanceFogAttenuation, _TARVO_FogHeightOffset, _TARVO_FogHeightScale;

// Characters have a light of their own.
uniform vec4 _RoleLightColor, _RoleLightDir, _RoleAmbient, _RoleOrthoParams;
uniform float _RoleContrast, _RoleBright;
uniform vec4 _CustomShadowColor, _CustomShadowDir;

// The shadows that characters throw on the scene, and those on themselves.
uniform sampler2D _SceneShadowmap, _PerObjectShadowmap;
uniform mat4 _SceneWorldToShadow, _PerObjectWorldToShadow;
uniform vec4 _SceneShadowmapSize, _PerObjectShadowmapSize;
uniform vec4 _SceneShadowDir, _PerObjectShadowDir;  // towards their lights

// 1 in the light, 0 in the shadow, and between them along its edge.
float LightIn(sampler2D map, mat4 worldToShadow, vec4 size, vec3 world) {
    if (size.z == 0.0) return 1.0;
    vec3 place = (worldToShadow * vec4(world, 1.0)).xyz;
    if (place != clamp(place, 0.0, 1.0)) return 1.0;
    vec4 around = size.xyxy * vec4(0.5, 0.5, -0.5, 0.5);
    vec4 depths = vec4(texture(map, place.xy + around.xy).r, texture(map, place.xy - around.xy).r,
                       texture(map, place.xy + around.zw).r, texture(map, place.xy - around.zw).r);
    return dot(step(place.z, depths), vec4(0.25));
}
float SceneLight(vec3 world) { return LightIn(_SceneShadowmap, _SceneWorldToShadow, _SceneShadowmapSize, world); }
float PerObjectLight(vec3 world) {
    return LightIn(_PerObjectShadowmap, _PerObjectWorldToShadow, _PerObjectShadowmapSize, world);
}

// Where the light only grazes a surface, the pixels of the map would show as speckles: there shadows fade out.
float WithoutSpeckles(float light, vec3 normal, vec4 toLight) {
    return mix(1.0, light, smoothstep(0.1, 0.45, dot(normal, toLight.xyz)));
}

// How much light all shadows leave; only characters in the shadow box have one on themselves.
vec3 ShadowedLight(vec3 normal, vec3 world) {
    float light = WithoutSpeckles(SceneLight(world), normal, _SceneShadowDir);
#ifdef _PEROBJECT_SHADOW
    light = min(light, WithoutSpeckles(PerObjectLight(world), normal, _PerObjectShadowDir));
#endif
    return mix(vec3(1.0), _CustomShadowColor.rgb, (1.0 - light) * _CustomShadowColor.a);
}

#ifdef VERTEX
// Where a pass "ShadowCaster" draws: a little behind the surface, or it would throw a shadow on itself.
uniform vec4 _ShadowBias;
vec4 CasterPosition() {
    vec3 place = WorldPosition().xyz + _ShadowBias.xyz - WorldNormal() * _ShadowBias.w;
    vec4 clip = _ViewProjection * vec4(place, 1.0);
    // Casters before the near plane throw their shadow too.
    clip.z = max(clip.z, -clip.w);
    return clip;
}
#endif

vec3 LightAt(vec3 normal, vec3 place) {
    vec3 facing = normalize(normal);
    float light = max(dot(facing, -_LightDirection.xyz), 0.0);
    return _AmbientLight.rgb + _GlossyEnvironmentColor.rgb + _LightColor.rgb * light * ShadowedLight(facing, place);
}

// Towards the light the haze has the colour of the sun.
vec3 HazeColor(vec3 way, float low) {
    float sun = max(dot(way, -_LightDirection.xyz), 0.0);
    sun *= sun;
    sun *= sun;
    return mix(mix(_TARVO_FogDistColor.rgb, _TARVO_FogAtmosphereColor.rgb, low), _TARVO_FogSunColor.rgb, sun * sun);
}

// Applied last to the colour of a surface: exposure and fog.
vec3 InScene(vec3 color, vec3 place) {
    vec3 way = place - _ViewPosition.xyz;
    float far = length(way);
    float low = clamp(place.y * _TARVO_FogParam.z + _TARVO_FogParam.w, 0.0, 1.0);
    float depth = max(far - _TARVO_FogParam.x, 0.0) * _TARVO_DistanceFogAttenuation + far * low;
    float haze = (1.0 - exp(-depth * _TARVO_FogParam.y)) * _Switches.x;
    return mix(color * _TARVO_SceneExposure, HazeColor(way / max(far, 1e-4), low), haze);
}

// Fogs a sky, which is far away in every direction.
vec3 SkyInScene(vec3 color, vec3 way) {
    float haze = clamp((_TARVO_FogHeightOffset - way.y) * _TARVO_FogHeightScale, 0.0, 1.0) * _Switches.x;
    return mix(color * _TARVO_SceneExposure, HazeColor(way, 0.0), haze);
}
)";

}  // namespace engine
