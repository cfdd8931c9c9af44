// Smears the picture outwards from its middle.
_RadiusIteration 1
_ZTest 0
_ZWrite 0
_Cull 0
#vertex
#include "picture"
#fragment
#include "picture"
uniform float _RadiusIteration;
void main() {
  float looks = clamp(_RadiusIteration, 1.0, 16.0);
  pixel = vec4(0.0);
  for (float i = 0.0; i < looks; ++i) pixel += texture(_MainTex, mix(uv, vec2(0.5), i * 0.018)) / looks;
}
