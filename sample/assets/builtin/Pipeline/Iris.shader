// Black beyond a circle whose radius is _Center_X, in heights of the picture.
_Center_X 1
_ZTest 0
_ZWrite 0
_Cull 0
#vertex
#include "picture"
#fragment
#include "picture"
uniform float _Center_X;
uniform vec4 _PictureSize;
void main() {
  float far = length((uv - 0.5) * vec2(_PictureSize.x * _PictureSize.w, 1.0));
  pixel = vec4(texture(_MainTex, uv).rgb * (1.0 - smoothstep(_Center_X - 0.04, _Center_X, far)), 1.0);
}
