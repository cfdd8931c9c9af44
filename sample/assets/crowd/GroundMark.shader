queue 2900
tag UniversalForward
keywords _DARK_IS_CLEAR
_MainTex white
_SrcBlend 5
_DstBlend 10
_ZWrite 0
_Cull 0
#vertex
in vec4 _Color;
in vec4 _TextureST;
out vec2 uv;
out vec4 tint;
void main() {
  gl_Position = _ViewProjection * (_World * vec4(position, 1.0) + vec4(0.0, 0.03, 0.0, 0.0));
  uv = uv0.xy * _TextureST.xy + _TextureST.zw;
  tint = ToGamma(_Color);
}
#fragment
uniform sampler2D _MainTex;
in vec2 uv;
in vec4 tint;
void main() {
  pixel = texture(_MainTex, uv) * tint;
#ifdef _DARK_IS_CLEAR
  // For marks that are faded from and to black.
  float light = max(max(tint.r, tint.g), max(tint.b, 0.001));
  pixel = vec4(pixel.rgb / light, pixel.a * light);
#endif
}
