// The picture of the last scene burns away.
@texture _ScreenTex black Clamp
@texture _Guide white Repeat
@texture _Ramp white Clamp
@float _Progress 0
@pass Dissolve
@depth Disabled Off
@cull Off
@vertex
out vec2 uv;
void main() { uv = inUv; gl_Position = ClipPosition(); }
@fragment
uniform sampler2D _ScreenTex, _Guide, _Ramp;
uniform float _Progress;
in vec2 uv;
void main() {
    float left = texture(_Guide, uv * vec2(1.6, 0.9)).r + 0.1 - _Progress * 1.1;
    if (left < 0.0) discard;
    vec4 glow = texture(_Ramp, vec2(left * 10.0, 0.5));
    vec3 picture = texture(_ScreenTex, uv).rgb;
    outColor = vec4(left < 0.1 && _Progress > 0.0 ? mix(picture, glow.rgb, glow.a) : picture, 1.0);
}
