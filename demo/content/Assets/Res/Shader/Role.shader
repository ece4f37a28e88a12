// Characters: with the light that they have for themselves, an outline, a tint, a flash of their edges, and the way they
// dissolve when they die.
@queue 2000
@texture _MainTex white
@color _Color 1 1 1 1
@color _OutlineColor 0.1 0.08 0.12 1
@float _OutlineWidth 0.0035

@color _AddColor 1 1 1 1
@float _AddColorPower 0

// x cuts what is more transparent, y is how much has gone, z narrows the lit edge, w is how wide it burns
@vector _DissolveAndRimParam 0 0 1 0.12
@keywords _RIMLIGHTFLASH _ROLEDISSOLVED
@color _RimColor 1 1 1 1
@float _RimIntensity 1
@texture _BurnRamp white Clamp
@texture _DisolveGuide white
// for the material of the dead, which lends the last two pictures to others
@float _MaskClipValue 0
@float _BurnRange 0.12

@include Scene

@pass Outline
@cull Front
@vertex
uniform float _OutlineWidth;
void main() {
    vec4 place = WorldPosition();
    float pixel = 2.0 / (_Projection[1][1] * _Screen.y);  // its size at a distance of 1
    // Small figures have none. The distance of the node decides, so that all of a figure loses it at once.
    if (_OutlineWidth < 0.75 * pixel * (_ViewProjection * _World[3]).w) {
        gl_Position = vec4(0.0);
        return;
    }
    // Thinner than a pixel, it would break up into dots.
    place.xyz += normalize(WorldNormal()) * max(_OutlineWidth, pixel * (_ViewProjection * place).w);
    gl_Position = _ViewProjection * place;
}
@fragment
uniform vec4 _OutlineColor;
void main() {
    outColor = _OutlineColor;
}

@pass ForwardLit
@vertex
out vec2 uv, guide;
out vec3 normal, place;
out vec4 color;
void main() {
    uv = inUv;
    // The same spots stay spots wherever the body goes.
    guide = inPosition.xy * 1.3 + inPosition.zx * 0.7;
    normal = WorldNormal();
    place = WorldPosition().xyz;
    color = inColor;
    gl_Position = ClipPosition();
}
@fragment
uniform sampler2D _MainTex, _BurnRamp, _DisolveGuide;
uniform vec4 _Color, _AddColor, _RimColor, _DissolveAndRimParam;
uniform float _AddColorPower, _RimIntensity;
in vec2 uv, guide;
in vec3 normal, place;
in vec4 color;

// Scenes without a light for characters light them like everything else.
vec3 RoleLight(vec3 facing) {
    if (dot(_RoleLightDir.xyz, _RoleLightDir.xyz) == 0.0) return LightAt(facing, place);
    float lit = dot(facing, _RoleLightDir.xyz) * 0.5 + 0.5;
    vec3 light = _RoleAmbient.rgb + _RoleLightColor.rgb * lit * lit * 0.65 * ShadowedLight(facing, place);
    return (light - 0.5) * (1.0 + _RoleContrast) + 0.5 + _RoleBright;
}

void main() {
    vec4 surface = texture(_MainTex, uv) * color * _Color;
    if (surface.a < _DissolveAndRimParam.x) discard;
    vec3 facing = normalize(normal);
    vec3 shown = surface.rgb * RoleLight(facing);
    shown = mix(shown, _AddColor.rgb, clamp(_AddColorPower, 0.0, 1.0));
#ifdef _RIMLIGHTFLASH
    float edge = 1.0 - max(dot(facing, normalize(_ViewPosition.xyz - place)), 0.0);
    shown += _RimColor.rgb * _RimColor.a * _RimIntensity * pow(edge, 1.0 + _DissolveAndRimParam.z);
#endif
    shown = InScene(shown, place);
#ifdef _ROLEDISSOLVED
    float left = texture(_DisolveGuide, guide).r - _DissolveAndRimParam.y * 1.01;
    if (left < 0.0) discard;
    float burning = left / max(_DissolveAndRimParam.w, 0.001);
    if (burning < 1.0 && _DissolveAndRimParam.y > 0.0) {
        vec4 ember = texture(_BurnRamp, vec2(burning, 0.5));
        shown = mix(shown, ember.rgb, ember.a);
    }
#endif
    outColor = vec4(shown, surface.a);
}

@pass ShadowCaster
@colormask None
@vertex
void main() {
    gl_Position = CasterPosition();
}
@fragment
void main() {}
