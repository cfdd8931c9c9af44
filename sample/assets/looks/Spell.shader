// Added light in a pattern that can run, keep its size, be tinted, fade and dissolve.
queue 3000
tag UniversalForward
_MainTex white
_TintColor 1 1 1 1
_Alpha 1
_Scale 1
_DissolveAmount 0
_SrcBlend 5
_DstBlend 1
_ZWrite 0
_Cull 0
#vertex
uniform vec4 _MainTex_ST;
uniform float _Scale;
out vec2 uv;
void main() {
  gl_Position = _ViewProjection * (_World * vec4(position, 1.0));
  uv = uv0.xy * _MainTex_ST.xy / _Scale + _MainTex_ST.zw;
}
#fragment
uniform sampler2D _MainTex;
uniform vec4 _TintColor;
uniform float _Alpha;
uniform float _DissolveAmount;
in vec2 uv;
void main() {
  float pattern = texture(_MainTex, uv).r;
  pixel = vec4(_TintColor.rgb, _TintColor.a * _Alpha * pattern * step(_DissolveAmount * 1.01, pattern));
}
