// The ground of a flat map, which a BendControllerRadial bends away at the horizon.
@queue 2000
@texture _MainTex white Clamp
@color _FarColor 0.07 0.13 0.2 1
@vector _BendOrigin 0 0 0 1
@vector _BendScale 1 1 0 0
@vector _BendShape 0 0 0 0
@pass Forward
@vertex
uniform vec4 _BendOrigin, _BendScale, _BendShape;
out vec2 uv;
out float depth;
void main() {
    uv = inUv;
    vec4 place = WorldPosition();
    vec2 way = (place.xz - _BendOrigin.xy) / _BendScale.xy;
    float far = length(way), wave = 1.0;
    if (_BendShape.z > 0.0) {
        vec2 ahead = mix(_BendOrigin.zw, way, min(far, 1.0));
        wave = cos(acos(clamp(dot(ahead / max(length(ahead), 0.0001), _BendOrigin.zw), -1.0, 1.0)) * _BendShape.w);
    }
    float bent = max(far - _BendShape.y, 0.0);
    depth = -wave * bent * bent * _BendShape.x;
    place.y -= depth;
    gl_Position = _ViewProjection * place;
}
@fragment
uniform sampler2D _MainTex;
uniform vec4 _FarColor;
in vec2 uv;
in float depth;
void main() { outColor = mix(texture(_MainTex, uv), _FarColor, smoothstep(2.0, 9.0, depth)); }
