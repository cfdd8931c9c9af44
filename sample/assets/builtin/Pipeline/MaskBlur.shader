// Takes sharpness and colour away, as far as the mask is white.
_Mask white
_BlurStrength 0
_DesaturateStrength 0
_ZTest 0
_ZWrite 0
_Cull 0
#vertex
#include "picture"
#fragment
#include "picture"
uniform sampler2D _Mask;
uniform float _BlurStrength;
uniform float _DesaturateStrength;
void main() {
  float mask = texture(_Mask, uv).r;
  vec2 a = vec2(3.0, 1.2) * _BlurStrength * mask / vec2(textureSize(_MainTex, 0)), b = vec2(-a.y, a.x);
  pixel = (texture(_MainTex, uv + a) + texture(_MainTex, uv - a) + texture(_MainTex, uv + b) + texture(_MainTex, uv - b)) * 0.25;
  pixel.rgb = mix(pixel.rgb, vec3(dot(pixel.rgb, vec3(0.3, 0.59, 0.11))), _DesaturateStrength * mask);
}
