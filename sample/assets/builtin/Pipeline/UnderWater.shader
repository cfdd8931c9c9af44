// Tints and wobbles what lies below the water line, where the mask has water.
_WaterLine 0
_UnderWaterUtil_Mask white
_ZTest 0
_ZWrite 0
_Cull 0
#vertex
#include "picture"
#fragment
#include "picture"
#include "depth"
uniform sampler2D _UnderWaterUtil_Mask;
uniform float _WaterLine;
void main() {
  float deep = texture(_UnderWaterUtil_Mask, uv).r * max(_WaterLine - WorldAt(uv).y, 0.0);
  pixel = texture(_MainTex, uv + vec2(sin(uv.y * 160.0 + _Time * 3.0) * 0.0012 * min(deep * 4.0, 1.0), 0.0));
  pixel.rgb = mix(pixel.rgb, pixel.rgb * vec3(0.45, 0.85, 1.0) + vec3(0.0, 0.04, 0.12), min(deep * 6.0, 1.0));
}
