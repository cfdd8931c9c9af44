// Four looks around each pixel, for the blur behind windows.
_SampleOffset 0.5
_ZTest 0
_ZWrite 0
_Cull 0
#vertex
#include "picture"
#fragment
#include "picture"
uniform float _SampleOffset;
void main() {
  vec2 a = (1.0 + _SampleOffset) / vec2(textureSize(_MainTex, 0)), b = vec2(a.x, -a.y);
  pixel = (texture(_MainTex, uv + a) + texture(_MainTex, uv - a) + texture(_MainTex, uv + b) + texture(_MainTex, uv - b)) * 0.25;
}
