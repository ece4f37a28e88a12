// Shows nothing itself, but shifts what lies behind it, in rings that run outwards.
@queue 3000
@pass Distortion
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
in vec2 uv;
void main() {
    vec2 way = uv * 2.0 - 1.0;
    float far = length(way);
    outColor = vec4(way * sin(far * 22.0 - _Time.x * 9.0) * max(1.0 - far, 0.0) * 0.03, 0.0, 0.0);
}
