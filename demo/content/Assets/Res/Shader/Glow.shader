// A blurred picture that shines over what lies behind it.
@queue 2620
@texture _BaseMap black Clamp
@pass Forward
@blend One One
@depth LessEqual Off
@cull Off
@vertex
out vec2 uv;
void main() {
    uv = inUv;
    gl_Position = ClipPosition();
}
@fragment
uniform sampler2D _BaseMap;
in vec2 uv;
void main() { outColor = vec4(texture(_BaseMap, uv).rgb * 0.5, 0.0); }
