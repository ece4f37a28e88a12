// One side of a card, and what the player has painted on it.
@queue 2610
@texture _BaseMap white Clamp
@texture _DrawMap black Clamp
@vector _DrawMap_ST 1 1 0 0
@color _DrawColor 0 0 0 0
@pass Forward
@blend SrcAlpha OneMinusSrcAlpha
@depth LessEqual On
@cull Back
@vertex
uniform vec4 _BaseMap_ST;
out vec2 uv, baseUv;
void main() {
    uv = inUv;
    baseUv = inUv * _BaseMap_ST.xy + _BaseMap_ST.zw;
    gl_Position = ClipPosition();
}
@fragment
uniform sampler2D _BaseMap, _DrawMap;
uniform vec4 _DrawMap_ST, _DrawColor;
in vec2 uv, baseUv;
void main() {
    vec4 card = texture(_BaseMap, baseUv);
    if (card.a < 0.05) discard;
    vec3 painting = texture(_DrawMap, uv * _DrawMap_ST.xy + _DrawMap_ST.zw).rgb;
    float ink = max(max(painting.r, painting.g), painting.b) * _DrawColor.a;
    outColor = vec4(mix(card.rgb, painting * _DrawColor.rgb, ink), card.a);
}
