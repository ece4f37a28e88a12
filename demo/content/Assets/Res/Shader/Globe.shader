// The seas of a globe whose surface faces -z in the middle of its picture. There it has a finer one.
@queue 2000
@texture _MainTex white Clamp
@texture _NearTex white Clamp
@vector _NearPart 0.2333 0.4667 0 0  // how much of the other it covers
@color _HazeColor 0.5 0.74 0.95 1
@include Scene
@pass ForwardLit
@vertex
out vec2 uv;
out vec3 normal, place;
void main() {
    uv = inUv;
    normal = WorldNormal();
    place = WorldPosition().xyz;
    gl_Position = ClipPosition();
}
@fragment
uniform sampler2D _MainTex, _NearTex;
uniform vec4 _NearPart, _HazeColor;
in vec2 uv;
in vec3 normal, place;
void main() {
    vec2 near = (uv - 0.5) / _NearPart.xy;
    vec3 color = mix(texture(_NearTex, near + 0.5).rgb, texture(_MainTex, uv).rgb,
                     smoothstep(0.46, 0.49, max(abs(near.x), abs(near.y))));
    // Air lies over its edge.
    float facing = dot(normalize(normal), normalize(_ViewPosition.xyz - place));
    outColor = vec4(mix(_HazeColor.rgb, color * 1.15, smoothstep(0.0, 0.45, facing)), 1.0);
}
