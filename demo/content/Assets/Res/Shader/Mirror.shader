// A mirror, whose picture lies on the screen as the mirror itself does.
@queue 2000
@texture _ReflectionTex black Clamp
@color _Color 0.82 0.88 0.9 1
@pass Forward
@vertex
void main() { gl_Position = ClipPosition(); }
@fragment
uniform sampler2D _ReflectionTex;
uniform vec4 _Color;
void main() { outColor = texture(_ReflectionTex, gl_FragCoord.xy * _Screen.zw) * _Color; }
