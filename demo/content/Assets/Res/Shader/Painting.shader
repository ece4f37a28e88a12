// A painting on a round canvas. The ground may let through what is behind it.
@queue 2600
@texture _MainTex black Clamp
@color _Color 1 1 1 1
@float _Ground 1
@pass Forward
@blend SrcAlpha OneMinusSrcAlpha
@depth LessEqual Off
@cull Off
@vertex
out vec2 uv;
void main() {
    uv = inUv;
    gl_Position = ClipPosition();
}
@fragment
uniform sampler2D _MainTex;
uniform vec4 _Color;
uniform float _Ground;
in vec2 uv;
void main() {
    float edge = length(uv - 0.5);
    vec3 ink = texture(_MainTex, uv).rgb + vec3(0.5, 0.4, 0.2) * smoothstep(0.02, 0.0, abs(edge - 0.48));
    float cover = clamp(max(max(ink.r, ink.g), ink.b), max(_Ground, 0.01), 1.0);
    outColor = vec4(ink / cover, cover * (1.0 - smoothstep(0.49, 0.5, edge))) * _Color;
}
