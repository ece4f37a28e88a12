// What lies behind everything in a mirror: a cube of pictures, taken from the middle of a room.
@queue 1000
@texture _Cube0 cube
@vector _Center0 0 0 0 0
@vector _BoxMin0 -1 -1 -1 0
@vector _BoxMax0 1 1 1 0
@float _Roughness 0
@pass Forward
@depth LessEqual Off
@cull Off
@vertex
out vec3 place;
void main() {
    place = WorldPosition().xyz;
    gl_Position = ClipPosition();
}
@fragment
uniform samplerCube _Cube0;
uniform vec4 _Center0, _BoxMin0, _BoxMax0;
uniform float _Roughness;
in vec3 place;
void main() {
    // From the middle towards the wall that is seen.
    vec3 way = normalize(place - _ViewPosition.xyz);
    vec3 walls = max((_BoxMin0.xyz - place) / way, (_BoxMax0.xyz - place) / way);
    vec3 seen = place + way * max(min(min(walls.x, walls.y), walls.z), 0.0) - _Center0.xyz;
    outColor = vec4(textureLod(_Cube0, seen, _Roughness * 8.0).rgb, 1.0);
}
