// One stamp of the brush: a soft spot, weaker for a fast finger.
@texture _MainTex white
@float _Speed 1
@vector _Setting 0 0 0 0
@pass Stamp
@blend SrcAlpha OneMinusSrcAlpha
@depth Disabled Off
@cull Off
@vertex
out vec2 uv;
void main() { uv = inUv; gl_Position = ClipPosition(); }
@fragment
uniform sampler2D _MainTex;
uniform vec4 _Setting;
uniform float _Speed;
in vec2 uv;
void main() {
    float spot = smoothstep(_Setting.z, _Setting.z * 0.4, length(uv - 0.5)) * mix(0.8, 1.0, _Speed);
    outColor = vec4(vec3(1.0, 0.9, 0.6), spot) * texture(_MainTex, uv);
}
