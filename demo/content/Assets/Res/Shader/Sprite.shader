// Small pictures that shine, many in one draw: the number of each is its vertex colour, and leads to its own colour.
@queue 3000
@texture _MainTex white Clamp
@pass Forward
@blend SrcAlpha One
@depth LessEqual Off
@cull Off
@vertex
uniform vec4 _Colors[128];
out vec2 uv;
out vec4 color;
void main() {
    uv = inUv;
    color = _Colors[min(int(inColor.r * 255.0 + 0.5), 127)];
    gl_Position = RigidPosition();
}
@fragment
uniform sampler2D _MainTex;
in vec2 uv;
in vec4 color;
void main() { outColor = texture(_MainTex, uv) * color; }
