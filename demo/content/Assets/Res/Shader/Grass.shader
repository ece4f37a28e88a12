// Grass that bends in waves, its tips the most; a TerrainDetailCellManager above it tells the phase.
@queue 2000
@vector _WaveAndDistance 0 0 0 0
@float _WaveRatio 0.5
@include Scene
@pass ForwardLit
@cull Off
@vertex
uniform vec4 _WaveAndDistance, _CameraPosition, _CameraRight;
uniform float _WaveRatio;
out vec3 place;
out vec4 color;
void main() {
    place = WorldPosition().xyz;
    float wave = sin(_WaveAndDistance.x + place.x * _WaveAndDistance.z) + sin(_WaveAndDistance.x * 1.7 + place.z * 2.3);
    place.x += wave * _WaveAndDistance.y * _WaveRatio * inPosition.y;
    // Narrow towards the tip, but never narrower than a pixel, or it would break up into dots.
    float pixel = distance(place, _CameraPosition.xyz) * 0.0008;
    place += _CameraRight.xyz * inNormal.x * max(0.014 * (1.0 - inPosition.y * 2.0), pixel);
    // Far from the camera it sinks into the ground.
    place.y *= clamp(2.0 - 2.0 * distance(place, _CameraPosition.xyz) * _CameraPosition.w, 0.0, 1.0);
    color = inColor;
    gl_Position = _ViewProjection * vec4(place, 1.0);
}
@fragment
in vec3 place;
in vec4 color;
void main() { outColor = vec4(InScene(color.rgb * LightAt(vec3(0.0, 1.0, 0.0), place), place), 1.0); }
