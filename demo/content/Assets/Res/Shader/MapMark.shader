// A picture that stands on a map and fades with "_Alpha".
@queue 3000
@texture _MainTex white Clamp
@float _Alpha 1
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
uniform float _Alpha;
in vec2 uv;
void main() { outColor = texture(_MainTex, uv) * vec4(1.0, 1.0, 1.0, _Alpha); }
