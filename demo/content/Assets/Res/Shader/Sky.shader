// A sky of six pictures. As "RoleSkybox" it lies over the scene, which shows through as far as its colour is transparent.
@queue 1000
@texture _Cube cube
@color _Color 1 1 1 1
@include Scene
@common
#ifdef VERTEX
out vec3 direction;
void Place() {
    direction = WorldPosition().xyz - _ViewPosition.xyz;
    // Behind everything, whatever the far plane is.
    gl_Position = ClipPosition().xyww;
}
#else
uniform samplerCube _Cube;
uniform vec4 _Color;
in vec3 direction;
void Show() {
    vec3 way = normalize(direction);
    outColor = vec4(SkyInScene(texture(_Cube, way).rgb * _Color.rgb, way), _Color.a);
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
@depth Always Off
@cull Off
@vertex
void main() { Place(); }
@fragment
void main() { Show(); }
