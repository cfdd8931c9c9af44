queue 3000
tag UniversalForward
keywords _LINEAR
_MainTex white
_SrcBlend 5
_DstBlend 10
_ZWrite 0
_Cull 0
#vertex
// _LINEAR: the system applies the colour space. The first custom value whitens a particle.
out vec2 uv;
out vec4 tint;
void main() {
  gl_Position = _ViewProjection * _World * vec4(position, 1.0);
  uv = uv0.xy;
  tint = color;
#ifdef _LINEAR
  tint = ToGamma(tint);
#endif
  tint.rgb = mix(tint.rgb, vec3(1.0), uv1.x);
}
#fragment
uniform sampler2D _MainTex;
in vec2 uv;
in vec4 tint;
void main() { pixel = texture(_MainTex, uv) * tint; }
