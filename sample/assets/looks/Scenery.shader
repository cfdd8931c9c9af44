// What stands in sub-scenes: it can pulse, take the baker's light, and lies in the fog of a VkFogSetting.
tag UniversalForward
keywords EVALUATE_SH_VERTEX _ZARN_BAKE_ADDITIONAL_LIGHTING
_BaseColor 1 1 1 1
_BaseColorIndensity 1
#vertex
#include "lighting"
uniform vec4 _BaseColor;
uniform vec4 custom_SHAr;
uniform vec4 custom_SHAg;
uniform vec4 custom_SHAb;
uniform vec4 custom_SHBr;
uniform vec4 custom_SHBg;
uniform vec4 custom_SHBb;
uniform vec4 custom_SHC;
in float _BaseColorIndensity;
out vec3 tint;
out vec3 around;
void main() {
  vec4 at = _World * vec4(position, 1.0), n = vec4(normalize(WorldNormal(normal)), 1.0);
  gl_Position = _ViewProjection * at;
  PassLighting(at.xyz, n.xyz);
  tint = _BaseColor.rgb * color.rgb * _BaseColorIndensity;
  around = ToGamma(vec3(dot(custom_SHAr, n), dot(custom_SHAg, n), dot(custom_SHAb, n)) +
                   vec3(custom_SHBr.z, custom_SHBg.z, custom_SHBb.z) * n.z * n.z + custom_SHC.rgb * (n.x * n.x - n.y * n.y));
}
#fragment
#include "lighting"
uniform vec4 vk_FogParams;
uniform vec4 vk_PointFogParams;
uniform vec4 vk_NoiseTillingOffset;
uniform sampler2D vk_NoiseTex;
in vec3 tint;
in vec3 around;
// By distance, below a height, or around the origin.
float StageFog() {
  float noise = (1.0 - texture(vk_NoiseTex, litPosition.xz * vk_NoiseTillingOffset.xy + vk_NoiseTillingOffset.zw).r) * vk_PointFogParams.w;
  float thick = (1.0 + vk_FogParams.x) * (distance(litPosition, _CameraPosition) + noise) * 0.02 +
                vk_FogParams.z * max(vk_FogParams.y + noise - litPosition.y, 0.0) +
                vk_PointFogParams.y * max(6.0 + noise - length(litPosition), 0.0) * 0.3;
  return vk_FogParams.w * (1.0 - exp(-thick));
}
void main() {
  vec3 n = normalize(litNormal);
#ifdef EVALUATE_SH_VERTEX
  vec3 light = around + SunLight(n) * SunShadow() + Lamps(n);
#else
  vec3 light = Light(n);
#endif
#ifdef _ZARN_BAKE_ADDITIONAL_LIGHTING
  light = Lamps(n);
#endif
  pixel = vec4(Fogged(mix(tint * light, vec3(0.7, 0.75, 0.85) * vk_PointFogParams.x, StageFog())), 1.0);
}
