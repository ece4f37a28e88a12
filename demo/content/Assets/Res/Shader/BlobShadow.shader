// Many spots on the ground in one draw, such as shadows and the cells of a fight. Their vertices carry the number of
// the spot as a colour, which is none here.
@queue 2450
@texture _MainTex white
@color _Color 0 0 0 0.5

@pass Forward
@blend SrcAlpha OneMinusSrcAlpha
@depth LessEqual Off
@vertex
out vec2 uv;
void main() {
    uv = inUv;
    gl_Position = RigidPosition();
}
@fragment
uniform sampler2D _MainTex;
uniform vec4 _Color;
in vec2 uv;
void main() {
    outColor = vec4(_Color.rgb, _Color.a * texture(_MainTex, uv).a);
}
