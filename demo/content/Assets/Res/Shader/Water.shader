// Water that mirrors what stands above it: more so, the flatter one looks at it.
@queue 2000
@texture _PlanarReflectionTexture black Clamp
@color _Color 0.07 0.2 0.24 1
@vector _Waves 0.007 1.7 0.9 0
@include Scene
@pass ForwardLit
@vertex
out vec3 place;
void main() {
    place = WorldPosition().xyz;
    gl_Position = ClipPosition();
}
@fragment
uniform sampler2D _PlanarReflectionTexture;
uniform vec4 _Color, _Waves;  // their height, how close they follow each other, and their speed
in vec3 place;
void main() {
    vec3 way = place - _ViewPosition.xyz;
    float far = length(way);
    vec2 at = place.xz * _Waves.y;
    float time = _Time.x * _Waves.z;
    vec2 slope = vec2(sin(at.x * 1.3 + at.y * 0.7 + time) + sin(at.y * 2.9 - time * 1.7) * 0.6,
                      sin(at.y * 2.1 - at.x * 0.6 + time * 1.3) + sin(at.x * 3.7 + time * 2.1) * 0.5);
    slope *= _Waves.x / (1.0 + far * 0.03);
    vec3 mirrored = texture(_PlanarReflectionTexture, gl_FragCoord.xy * _Screen.zw + slope).rgb;
    float flatness = 1.0 + way.y / far + slope.y * 4.0;
    float share = mix(0.25, 0.9, pow(clamp(flatness, 0.0, 1.0), 2.0));
    vec3 deep = _Color.rgb * LightAt(vec3(0.0, 1.0, 0.0), place);
    outColor = vec4(InScene(mix(deep, mirrored, share), place), 1.0);
}
