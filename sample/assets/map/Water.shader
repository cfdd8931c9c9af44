queue 2900
_SrcBlend 5
_DstBlend 10
_Land white
_Ripples white
#vertex
#include "lighting"
void main() {
  vec4 at = _World * vec4(position, 1.0);
  gl_Position = _ViewProjection * at;
  PassLighting(at.xyz, vec3(0.0, 1.0, 0.0));
}
#fragment
#include "lighting"
uniform sampler2D _Land;
uniform sampler2D _Ripples;
void main() {
  vec2 place = litPosition.xz;
  float depth = (texture(_Land, place / 1400.0).r - 0.09) / 0.91;
  vec2 near = texture(_Ripples, place * vec2(0.11, 0.17) + _Time * vec2(0.021, 0.013)).rg;
  vec2 far = texture(_Ripples, place * vec2(0.023, 0.037) - _Time * vec2(0.004, 0.007)).rg;
  float ripple = near.r + far.r - 1.0;

  vec3 albedo = mix(vec3(0.33, 0.76, 0.76), vec3(0.10, 0.36, 0.62), smoothstep(0.05, 1.0, depth + ripple * 0.1));
  albedo += 0.06 * (far.g - 0.5) + 0.2 * smoothstep(0.2, 0.34, ripple);
  // A rim of foam, and waves that run up to it.
  float wave = sin(depth * 34.0 + _Time * 1.5 + far.r * 9.0) * 0.5 + near.g * 0.8;
  float foam = max(1.0 - smoothstep(0.0, 0.05, depth - near.g * 0.07), smoothstep(0.72, 0.95, wave) * smoothstep(0.36, 0.1, depth));
  albedo = mix(albedo, vec3(0.95, 0.98, 0.98), foam * 0.8);
  float cover = max(mix(0.45, 1.0, smoothstep(0.0, 0.6, depth)), foam * 0.85) * smoothstep(-0.02, 0.02, depth);
  pixel = vec4(Fogged(albedo * Light(vec3(0.0, 1.0, 0.0))), cover);
}
