// A sky full of stars. As "RoleSkybox" cut-scenes and fights put it over their scene: only characters stand before it.
@queue 1000
@color _Tint 1 1 1 1
@float _Exposure 1
@color _TopColor 0.03 0.05 0.16 1
@color _HorizonColor 0.2 0.2 0.42 1
@include Scene
@common
#ifdef VERTEX
out vec3 direction;
void Place() {
    direction = WorldPosition().xyz - _ViewPosition.xyz;
    gl_Position = ClipPosition().xyww;
}
#else
uniform vec4 _Tint, _TopColor, _HorizonColor;
uniform float _Exposure;
in vec3 direction;

float Random(vec3 cell) {
    return fract(sin(dot(cell, vec3(12.99, 78.23, 37.72))) * 43758.55);
}

void Show() {
    vec3 way = normalize(direction);
    vec3 color = mix(_HorizonColor.rgb, _TopColor.rgb, smoothstep(-0.1, 0.6, way.y));
    // One star in some of the small cells around the viewer.
    vec3 place = way * 46.0;
    vec3 cell = floor(place);
    float chance = Random(cell);
    float star = smoothstep(0.3, 0.05, length(fract(place) - 0.5)) * step(0.955, chance);
    color += star * (0.4 + 0.6 * Random(cell + 7.0)) * mix(vec3(0.7, 0.8, 1.0), vec3(1.0, 0.9, 0.7), fract(chance * 91.0));
    outColor = vec4(color * _Tint.rgb * _Exposure, _Tint.a);
}
#endif
@pass Skybox
@depth LessEqual Off
@cull Off
@vertex
void main() { Place(); }
@fragment
void main() { Show(); }
@pass RoleSkybox
@blend SrcAlpha OneMinusSrcAlpha
// Whatever stood there no longer hides the characters.
@depth Always On
@cull Off
@vertex
void main() { Place(); }
@fragment
void main() { Show(); }
