// Fog that lies in low ground: whole up to _Heights.x, gone at .y, and thicker with the way through it.
_FogTint 0.8 0.8 0.8 0.8
_Heights 0 2 0 0
_Density 0.05
_ZTest 0
_ZWrite 0
_Cull 0
#vertex
#include "picture"
#fragment
#include "picture"
#include "depth"
uniform mat4 _CornerVector;
uniform vec4 _FogTint;
uniform vec4 _Heights;
uniform float _Density;
void main() {
  vec4 share = vec4((1.0 - uv.x) * uv.y, (1.0 - uv.x) * (1.0 - uv.y), uv.x * uv.y, uv.x * (1.0 - uv.y));
  vec3 way = (share * _CornerVector).xyz * EyeDepth(uv), at = _CameraPosition + way;
  float wisps = sin(at.x * 0.35 + _Time * 0.3) * sin(at.z * 0.45 - _Time * 0.2) * 0.3;
  float low = 1.0 - smoothstep(_Heights.x, _Heights.y, at.y + wisps);
  pixel = texture(_MainTex, uv);
  pixel.rgb = mix(pixel.rgb, _FogTint.rgb, _FogTint.a * low * (1.0 - exp(-length(way) * _Density)));
}
