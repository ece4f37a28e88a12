// Takes the place of the scene behind fighters: darker above, and brighter where the horizon is.
@queue 1000
@color _Tint 1 1 1 1
@float _Exposure 1
@pass RoleSkybox
@blend SrcAlpha OneMinusSrcAlpha
@depth Always Off
@cull Off
@vertex
out vec3 place;
void main() {
    place = WorldPosition().xyz;
    gl_Position = ClipPosition();
}
@fragment
uniform vec4 _Tint;
uniform float _Exposure;
in vec3 place;
void main() {
    float height = normalize(place - _ViewPosition.xyz).y;
    outColor = vec4(_Tint.rgb * _Exposure * (0.45 + 0.75 * exp(-abs(height) * 5.0)), _Tint.a);
}
