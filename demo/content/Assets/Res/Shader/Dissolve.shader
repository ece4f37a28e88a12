// A picture of a window that spreads in by "_Threshold", burns away by "_DissolveAmount" and fades out by "_Blend".
@queue 3000
@texture _MainTex white Clamp
@texture _Guide white Repeat
@texture _Ramp white Clamp
@float _Threshold 1.1
@float _DissolveAmount 0
@float _Blend 1
@pass Forward
@blend SrcAlpha OneMinusSrcAlpha
@depth LessEqual Off
@cull Off
@vertex
out vec2 uv;
out vec4 color;
void main() {
    uv = inUv;
    color = inColor;
    gl_Position = ClipPosition();
}
@fragment
uniform sampler2D _MainTex, _Guide, _Ramp;
uniform float _Threshold, _DissolveAmount, _Blend;
in vec2 uv;
in vec4 color;
void main() {
    float spot = texture(_Guide, uv * vec2(1.6, 0.9)).r;
    outColor = texture(_MainTex, uv) * color;
    // From the left to the right, with a ragged edge.
    outColor.a *= smoothstep(0.0, 0.08, _Threshold - mix(uv.x, spot, 0.25));
    // From the bottom upwards; what is about to go glows.
    float left = mix(uv.y, spot, 0.6) + 0.1 - _DissolveAmount * 0.8;
    if (left < 0.0) discard;
    vec4 glow = texture(_Ramp, vec2(left * 10.0, 0.5));
    if (left < 0.1) outColor.rgb = mix(outColor.rgb, glow.rgb, glow.a);
    outColor.a *= _Blend;
}
