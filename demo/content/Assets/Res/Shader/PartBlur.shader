// Copies a part of a picture, blurred along the offsets if there are some.
@texture _MainTex white Clamp
@vector _BaseMap_ST 1 1 0 0
@vector offsets 0 0 0 0
@pass Copy
@depth Disabled Off
@cull Off
@vertex
out vec2 uv;
void main() { uv = inUv; gl_Position = ClipPosition(); }
@fragment
uniform sampler2D _MainTex;
uniform vec4 _BaseMap_ST, offsets;
in vec2 uv;
void main() {
    vec2 at = uv * _BaseMap_ST.xy + _BaseMap_ST.zw;
    outColor = texture(_MainTex, at) * 0.4;
    for (float i = 1.0; i < 3.0; ++i)
        outColor += (texture(_MainTex, at + offsets.xy * i) + texture(_MainTex, at - offsets.xy * i)) * (0.25 - 0.05 * i - 0.05 * (i - 1.0));
}
