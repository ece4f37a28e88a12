#pragma once

namespace engine {

/// How effects between widgets follow their panel: bent with it, and cut at its soft edge. Shaders take it in with
/// "@include Panel".
constexpr const char* PanelShaderCode = R"(
@keywords _UICLIP _UIBLEND
@common
// From a rectangle of the world onto a free quadrilateral.
uniform vec4 _PanelDefaultPos1, _PanelDefaultPos2, _PanelOffsetPos1, _PanelOffsetPos2;
vec4 Bend(vec4 world) {
    vec2 size = vec2(_PanelDefaultPos2.x, _PanelDefaultPos1.y) - _PanelDefaultPos1.zw;
    if (size.x * size.y == 0.0) return world;
    vec2 part = (world.xy - _PanelDefaultPos1.zw) / size;
    vec2 left = mix(_PanelOffsetPos1.zw, _PanelOffsetPos1.xy, part.y);
    vec2 right = mix(_PanelOffsetPos2.zw, _PanelOffsetPos2.xy, part.y);
    return vec4(mix(left, right, part.x), world.zw);
}

// 1 inside of a region from -1 to 1, 0 outside.
float Inside(vec2 place, vec2 sharpness) {
    vec2 edge = (vec2(1.0) - abs(place)) * sharpness;
    return clamp(min(edge.x, edge.y), 0.0, 1.0);
}

#ifdef VERTEX
#ifdef _UICLIP
uniform vec4 _UIClipRange;
out vec3 placeInPanel;
#endif
// Replaces ClipPosition() in effects between widgets.
vec4 PanelPosition() {
#ifdef _UIBLEND
    vec4 clip = _ViewProjection * Bend(WorldPosition());
#else
    vec4 clip = ClipPosition();
#endif
#ifdef _UICLIP
    placeInPanel = vec3((clip.xy * 0.5 + (_UIClipRange.xy + 0.5) * clip.w) * _UIClipRange.zw, clip.w);
#endif
    return clip;
}
#else
#ifdef _UICLIP
uniform vec4 _UIClipSharpness;
in vec3 placeInPanel;
#endif
// Applied last to a fragment's colour: fades it out at the edge of the panel.
vec4 InPanel(vec4 color) {
#ifdef _UICLIP
    float inside = Inside(placeInPanel.xy / placeInPanel.z, _UIClipSharpness.xy);
    if (inside == 0.0) discard;
    color.a *= inside;
#endif
    return color;
}
#endif
)";

}  // namespace engine
