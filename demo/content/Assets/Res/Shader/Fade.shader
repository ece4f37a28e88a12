// One colour that fades by "_Alpha".
@queue 3000
@color _Color 1 1 1 1
@float _Alpha 1
@include Panel
@pass Forward
@blend SrcAlpha OneMinusSrcAlpha
@depth LessEqual Off
@cull Off
@vertex
out vec2 uv;
void main() {
    uv = inUv;
    gl_Position = PanelPosition();
}
@fragment
uniform vec4 _Color;
uniform float _Alpha;
in vec2 uv;
void main() {
    float edge = length(uv * 2.0 - 1.0);
    outColor = InPanel(vec4(_Color.rgb, _Color.a * clamp(_Alpha, 0.0, 1.0) * smoothstep(0.4, 1.4, edge)));
}
