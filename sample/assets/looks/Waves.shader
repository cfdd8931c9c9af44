// Crests on the sea, near the camera.
queue 3050
_Fade 1
_Noise white
_SrcBlend 5
_DstBlend 10
_ZWrite 0
#vertex
out vec2 at;
void main() {
  vec4 world = _World * vec4(position, 1.0);
  gl_Position = _ViewProjection * world;
  at = world.xz;
}
#fragment
uniform sampler2D _Noise;
uniform float _Fade;
in vec2 at;
void main() {
  float crest = texture(_Noise, at * vec2(0.05, 0.16) + _Time * 0.01).r * texture(_Noise, at * 0.11 - _Time * 0.015).r;
  pixel = vec4(1.0, 1.0, 1.0, smoothstep(0.42, 0.6, crest) * 0.6 * _Fade);
}
