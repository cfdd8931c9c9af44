// A line along the outside of the white shapes.
_Color 1 0.85 0.3 1
_SrcBlend 5
_DstBlend 10
_ZTest 0
_ZWrite 0
_Cull 0
#vertex
#include "picture"
#fragment
#include "picture"
uniform vec4 _Color;
void main() {
  vec2 a = 1.5 / vec2(textureSize(_MainTex, 0)), b = vec2(a.x, -a.y);
  float near = max(max(texture(_MainTex, uv + a).r, texture(_MainTex, uv - a).r), max(texture(_MainTex, uv + b).r, texture(_MainTex, uv - b).r));
  pixel = vec4(_Color.rgb, _Color.a * min(near * 2.0, 1.0) * (1.0 - texture(_MainTex, uv).r));
}
