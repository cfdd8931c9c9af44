// Hot air, where the mask of the effects is white.
_ZTest 0
_ZWrite 0
_Cull 0
#vertex
#include "picture"
#fragment
#include "picture"
uniform sampler2D _MaskSoildColor;
void main() {
  vec2 waves = sin(uv.yx * vec2(110.0, 170.0) - _Time * vec2(9.0, 6.0));
  pixel = texture(_MainTex, uv + waves * 0.006 * texture(_MaskSoildColor, uv).r);
}
