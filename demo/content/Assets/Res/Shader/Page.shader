// A picture that turns like a page to the left, from "_Param" 0 to 1. Behind it the new one shows.
@queue 3000
@texture _MainTex white Clamp
@float _Param 0
@pass Forward
@blend SrcAlpha OneMinusSrcAlpha
@depth Always Off
@cull Off
@vertex
out vec2 uv;
void main() {
    uv = inUv;
    gl_Position = ClipPosition();
}
@fragment
uniform sampler2D _MainTex;
uniform float _Param;
in vec2 uv;
void main() {
    // The page is folded here, slightly aslant; what was to the right of it lies on its left.
    float fold = 1.0 - _Param * 1.1 + (uv.y - 0.5) * 0.1 * _Param;
    float beyond = uv.x - fold;
    if (beyond > 0.0) {
        float shadow = 0.4 * (1.0 - smoothstep(0.0, 0.06, beyond)) * step(0.001, _Param);
        outColor = vec4(0.0, 0.0, 0.0, shadow);
        return;
    }
    vec3 color = texture(_MainTex, uv).rgb;
    float back = fold - beyond;
    if (back < 1.0) {
        vec3 paper = vec3(0.93, 0.88, 0.76) * (0.8 + 0.2 * smoothstep(0.0, 0.08, -beyond));
        color = mix(paper, texture(_MainTex, vec2(back, uv.y)).rgb, 0.12);
    } else {
        color *= 0.75 + 0.25 * smoothstep(1.0, 1.05, back);
    }
    outColor = vec4(color, 1.0);
}
